import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { push } from '@/platform/push';
import { standIns } from '@/platform/standIns';
import type { PayloadServices } from './incoming/payloadHandler';
import { NotificationManager } from './notificationManager';

let manager: NotificationManager;
const told = (event: string) => {
  const handler = jest.fn();
  bus.on(event, handler);
  return handler;
};

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  manager = new NotificationManager({ eventEmitter: bus } as PayloadServices, () => undefined);
});
afterEach(() => {
  manager.cleanup();
  jest.restoreAllMocks();
  standIns.reset();
});

it('begins once, and answers only until its end', async () => {
  const begun = told(Events.NOTIFICATION_SYSTEM_INITIALIZED);
  await expect(manager.getBadgeCount()).rejects.toMatchObject({ code: 'notification_not_initialized' });
  await manager.initialize();
  await manager.initialize();
  expect(begun).toHaveBeenCalledTimes(1);
  expect([manager.isInitialized, manager.activeProviders]).toEqual([true, ['notifee', 'fcm']]);
  await manager.setBadgeCount(3);
  expect(await manager.getBadgeCount()).toBe(3);
  manager.cleanup();
  expect([manager.isInitialized, manager.activeProviders]).toEqual([false, []]);
});

it('does without the pushes where they fail, but not without any provider', async () => {
  jest.spyOn(push, 'watch').mockImplementation(() => {
    throw new Error('No such service');
  });
  await manager.initialize();
  expect(manager.activeProviders).toEqual(['notifee']);
  expect(await manager.getToken()).toBeNull();
  await expect(manager.getPermissions()).rejects.toThrow('fcm');
  manager.cleanup();

  const failing = manager.initialize({ enabledProviders: ['apns'] });
  await expect(failing).rejects.toMatchObject({
    code: 'notification_init_failed',
    cause: { code: 'notification_no_providers' },
  });
  expect(manager.isInitialized).toBe(false);
});

it('tells once what was pressed last, and nothing of an earlier visit', () => {
  jest.spyOn(Date, 'now').mockReturnValue(1000);
  manager.recordTap('a');
  expect([manager.consumeLaunchTap(1000), manager.consumeLaunchTap()]).toEqual(['a', null]);
  manager.recordTap('b');
  expect([manager.consumeLaunchTap(2000), manager.consumeLaunchTap()]).toEqual([null, null]);
});
