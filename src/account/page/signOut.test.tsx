import { act, renderHook } from '@testing-library/react-native';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { setSignOutSteps } from '@/data/auth/authState';
import { standIns } from '@/platform/standIns';
import { useSignOut } from './signOut';

beforeAll(() => globalI18nManager.init());
afterEach(() => {
  setSignOutSteps(null);
  standIns.reset();
});

const pageThat = (isFocused: () => boolean) => ({ canGoBack: () => false, isFocused }) as never;

it.each([
  { answer: 'Stay signed in', leaves: [] },
  { answer: 'Sign out anyway', leaves: [{ accountDeleted: false, leavesUnsent: true }] },
])('tells of what can’t be sent before it is gone: "$answer"', async ({ answer, leaves }) => {
  const left: object[] = [];
  globalEventEmitter.once(Events.AUTH_USER_LOGOUT, () => emitSystemEvent('RECEPTION_SERVICES_READY', {}));
  setSignOutSteps({
    disableAutoLogin: () => undefined,
    sendUnsent: async () => 2,
    flushLocalChanges: async (options) => left.push(options),
    endSession: async () => undefined,
  });
  const { result } = renderHook(() =>
    useSignOut(
      pageThat(() => true),
      null,
    ),
  );
  await act(async () => void result.current.start());
  await act(async () => standIns.pressAlertButton('Sign out'));
  await until(() => standIns.shownAlerts.length);
  expect(standIns.shownAlerts[0]?.message).toMatch(/^2 things/);
  await act(async () => standIns.pressAlertButton(answer));
  expect(left).toEqual(leaves);
});

it('signs nobody out who has left the page while their changes were sent', async () => {
  let finish = (_unsent: number) => {};
  const flushLocalChanges = jest.fn(async () => undefined);
  setSignOutSteps({
    disableAutoLogin: () => undefined,
    sendUnsent: () => new Promise((resolve) => (finish = resolve)),
    flushLocalChanges,
    endSession: async () => undefined,
  });
  let isOpen = true;
  const { result } = renderHook(() =>
    useSignOut(
      pageThat(() => isOpen),
      null,
    ),
  );
  await act(async () => void result.current.start());
  await act(async () => standIns.pressAlertButton('Sign out'));
  expect(result.current.isBusy).toBe(true);
  isOpen = false;
  await act(async () => finish(0));
  expect([result.current.isBusy, standIns.shownAlerts.length]).toEqual([false, 0]);
  expect(flushLocalChanges).not.toHaveBeenCalled();
});
