import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { NotifeeProvider, parseNotifeeNotification } from '../providers/notifeeProvider';
import { FCMProvider, parseAPNsNotificationData, parseFCMNotificationData } from '../providers/pushProviders';
import { NotificationEventType } from './notificationRecord';

const { OPENED, RECEIVED } = NotificationEventType;
const action = { object: 'pay', action: 'send' };
const data = { data: JSON.stringify({ action, nav: { route: ['Wallet'], asker: {} }, sync: [{ id: 'x' }] }) };
const STRANGER = { open: 'notification' };
const strange = { action, asker: STRANGER, nav: { route: ['Wallet'], asker: STRANGER }, options: { sync: 'all' } };
const provider = new NotifeeProvider();
const pressed = async () => {
  const [shown] = await localNotifications.shown();
  return parseNotifeeNotification(JSON.parse(JSON.stringify(shown)), OPENED).payload;
};

afterEach(() => {
  openStore(MMKV_INSTANCE_IDS.PUSH).clearAll();
  standIns.reset();
});

it('takes what the app has shown at its word, as long as its person is there', async () => {
  await provider.displayNotification({ id: 'a', data });
  expect(await pressed()).toMatchObject({ action, sync: [{ id: 'x' }] });
  expect((await pressed())?.asker).toBeUndefined();
  openStore(MMKV_INSTANCE_IDS.NOTIFICATION_GUARD).clearAll();
  expect(await pressed()).toMatchObject(strange);
});

it.each([
  ['another app’s notification', parseNotifeeNotification({ id: 'a', data }, OPENED)],
  ['one with a seal of its own making', parseNotifeeNotification({ id: 'a', data: { ...data, seal: 'x' } }, OPENED)],
  ['a message that only its press tells of', parseFCMNotificationData({ id: 'a', data }, OPENED)],
])('takes for a link %s', (_, { payload }) => {
  expect(payload).toMatchObject(strange);
  expect(payload?.sync).toBeUndefined();
});

it('takes nothing from a press that brings more than a push service carries', () => {
  const actions = Array.from({ length: 1000 }, () => action);
  const long = { data: JSON.stringify({ action: { actions } }) };
  expect(parseNotifeeNotification({ id: 'a', data: long }, OPENED).payload).toBeUndefined();
});

it('believes what arrives where the server can reach the phone, and Apple’s service', async () => {
  expect(parseFCMNotificationData({ id: 'a', data }, RECEIVED).payload).toMatchObject(strange);
  await new FCMProvider().getToken();
  const records = [parseFCMNotificationData({ id: 'a', data }, RECEIVED), parseAPNsNotificationData({ data }, OPENED)];
  for (const { payload } of records) expect([payload?.action, payload?.asker]).toEqual([action, undefined]);
});
