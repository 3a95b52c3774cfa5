import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { NotificationEventType } from '../incoming/notificationRecord';
import { NotifeeProvider } from './notifeeProvider';
import { hasNotificationSchedulingCapability } from './provider';
import { createProvider, getAvailableProviders } from './providers';
import { parseFCMNotificationData, parseJPushNotificationData } from './pushProviders';

beforeAll(() => globalI18nManager.init());

it('makes the providers of this build, and refuses others', async () => {
  expect(getAvailableProviders()).toEqual(['notifee', 'fcm']);
  expect((await createProvider('jpush')).isInitialized).toBe(false);
  await expect(createProvider('apns')).rejects.toThrow('APNs provider can only be used on iOS');
  await expect(createProvider('pigeon')).rejects.toThrow('Unsupported notification provider: pigeon');
  expect(hasNotificationSchedulingCapability(new NotifeeProvider())).toBe(true);
  expect(hasNotificationSchedulingCapability({ scheduleNotification: () => undefined })).toBe(false);
});

it('ends all that a provider follows, also when one end fails', async () => {
  const provider = new NotifeeProvider();
  await provider.initialize();
  const ended = jest.fn();
  provider.addUnsubscriber(() => {
    throw new Error('gone');
  });
  provider.addUnsubscriber(ended);
  provider.cleanup();
  expect([ended.mock.calls.length, provider.isInitialized]).toEqual([1, false]);
});

it('reads a notification of unknown form', () => {
  const provider = new NotifeeProvider();
  const read = provider.parseNotificationData({ notification: { title: 'Hello' }, data: { sound: 'wifion' } });
  expect(read).toMatchObject({ title: 'Hello', body: '', sound: 'wifion', provider: 'notifee' });
  expect(read?.id).toMatch(/^notification_\d+$/);
  expect(provider.parseNotificationData(null)).toBeNull();
  expect([{ id: 'a', title: 'b' }, { id: 'a' }].map((one) => provider.validateNotificationData(one))).toEqual([
    true,
    false,
  ]);
});

const { RECEIVED } = NotificationEventType;

it.each([
  ['with its text', { title: ' Hello ', body: 'You' }, { title: 'Hello', body: 'You', channelId: undefined }],
  ['without a title', { title: '  ', body: 'You' }, { title: 'Notification', body: 'You' }],
  ['for the app', {}, { title: '', body: '', channelId: 'silent' }],
  ['that is quiet', { title: 'Hello', data: { silent: ' Yes ' } }, { title: 'Hello', channelId: 'silent' }],
  ['with a picture', { body: 'You', imageUrl: 'https://x/y.png' }, { image: 'https://x/y.png' }],
])('reads a message %s', (_how, message, expected) => {
  const record = parseFCMNotificationData({ id: 'm', data: {}, ...message }, RECEIVED);
  expect(record).toMatchObject({ id: 'm', provider: 'fcm', eventType: 'received', processed: true, isRead: false });
  expect({ channelId: undefined, ...record }).toMatchObject(expected);
});

it('reads what messages in China carry, all of which comes as texts', () => {
  const extras = { payload: '{"nav":{"route":[]}}', count: '7', campaign: 'spring' };
  const record = parseJPushNotificationData({ data: extras, title: '', isShown: true }, RECEIVED);
  expect(record).toMatchObject({ title: 'Notification', data: { count: 7, campaign: 'spring' }, isShown: true });
  expect(record.payload?.nav).toMatchObject({ route: [] });
  expect(record.id).toMatch(/^jpush_/);
});

it('tells which button was pressed, and what was wiped away', async () => {
  const told: unknown[] = [];
  for (const name of [Events.NOTIFICATION_OPENED, Events.NOTIFICATION_DISMISSED] as const) {
    globalEventEmitter.on(name, ({ notificationId, actionId, notification }) =>
      told.push([notification.eventType, notificationId, actionId]),
    );
  }
  const phone = new NotifeeProvider();
  await phone.initialize();
  const interactiveActions = [{ id: 'redeem', title: 'Redeem' }];
  await phone.displayNotification({
    id: 'a',
    title: 'Offer',
    interactiveActions,
    sound: 'none',
    importance: 'critical',
  });
  expect(standIns.shownNotifications()).toMatchObject([
    { id: 'a', channelId: 'notify', actions: interactiveActions, sound: null, importance: 'high' },
  ]);
  standIns.pressNotification('a', 'redeem');
  await phone.displayNotification({ id: 'b' });
  standIns.dismissNotification('b');
  expect(told).toEqual([
    ['opened', 'a', 'redeem'],
    ['dismissed', 'b', undefined],
  ]);
  phone.cleanup();
});
