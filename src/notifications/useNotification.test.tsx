import { act, renderHook, waitFor } from '@testing-library/react-native';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import type { PayloadServices } from './incoming/payloadHandler';
import { NotificationManager } from './notificationManager';
import { useNotification } from './useNotification';

let notificationManager: NotificationManager;

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  notificationManager = new NotificationManager({ eventEmitter: bus } as PayloadServices, () => undefined);
  setPartyServices({ notificationManager } as unknown as PartyServices);
});
afterEach(() => {
  notificationManager.cleanup();
  clearPartyServices();
  jest.restoreAllMocks();
  standIns.reset();
});

async function start() {
  const { result } = await renderHook(useNotification);
  await waitFor(() => expect(result.current.isInitialized).toBe(true));
  return result;
}

it('follows the number on the icon, which is never below none', async () => {
  const shown = await start();
  await act(() => notificationManager.setBadgeCount(4));
  expect(shown.current.badgeCount).toBe(4);
  await act(() => shown.current.setBadgeCount(-2));
  expect([shown.current.badgeCount, await notificationManager.getBadgeCount()]).toEqual([0, 0]);
});

it('asks for the permission, and tells what failed instead of throwing it', async () => {
  const shown = await start();
  expect(await act(() => shown.current.requestPermission())).toBe(true);
  expect(shown.current).toMatchObject({ hasPermission: true, isRequestingPermission: false, error: null });

  jest.spyOn(permissions, 'requestNotifications').mockRejectedValue(new Error('No such service'));
  expect(await act(() => shown.current.requestPermission())).toBe(false);
  expect(shown.current).toMatchObject({ isRequestingPermission: false, error: expect.any(String) });

  notificationManager.cleanup();
  await act(() => shown.current.displayNotification({ title: 'Hello' } as never));
  expect(shown.current).toMatchObject({ isLoading: false, error: 'Notification system not initialized' });
});
