import * as Notifications from 'expo-notifications';
import { clock } from '../clock';
import { isNews, isPushed, takeUnheard } from './arrivals';
import type { LocalNotification, LocalNotifications, NotificationChannel } from './types';

const { AndroidImportance, SchedulableTriggerInputTypes } = Notifications;

const IMPORTANCES: Record<NonNullable<NotificationChannel['importance']>, Notifications.AndroidImportance> = {
  min: AndroidImportance.MIN,
  default: AndroidImportance.DEFAULT,
  high: AndroidImportance.HIGH,
};

function toTrigger({ fireAt, channelId }: LocalNotification): Notifications.NotificationTriggerInput {
  // The system would drop one whose time has come while it was prepared.
  if (fireAt && fireAt.getTime() > clock.deviceNow())
    return { type: SchedulableTriggerInputTypes.DATE, date: fireAt, channelId };
  return channelId ? { channelId } : null;
}

function toLocal({ identifier, content, trigger }: Notifications.NotificationRequest): LocalNotification {
  // What is asked for as `date` comes back under another name, which the library's types lack.
  const time = trigger && 'value' in trigger ? trigger.value : undefined;
  return {
    id: identifier,
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    data: content.data,
    fireAt: typeof time === 'number' ? new Date(time) : undefined,
  };
}

const isOwn = (notification: Notifications.Notification): boolean => !isPushed(notification);

export const localNotifications: LocalNotifications = {
  createChannel: async ({ id, importance = 'default', ...channel }) => {
    await Notifications.setNotificationChannelAsync(id, { ...channel, importance: IMPORTANCES[importance] });
  },
  show: async (notification) => {
    const { id, title, body, data, sound } = notification;
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: { title, body, data, sound: sound === null ? false : (sound ?? true) },
      trigger: toTrigger(notification),
    });
  },
  cancel: async (id) => {
    await Notifications.cancelScheduledNotificationAsync(id);
    await Notifications.dismissNotificationAsync(id);
  },
  cancelAll: async () => {
    await Notifications.cancelAllScheduledNotificationsAsync();
    await Notifications.dismissAllNotificationsAsync();
  },
  scheduled: async () => (await Notifications.getAllScheduledNotificationsAsync()).map(toLocal),
  shown: async () =>
    (await Notifications.getPresentedNotificationsAsync()).filter(isOwn).map(({ request }) => toLocal(request)),
  takeUnheardPress: async () => {
    const response = takeUnheard(isOwn);
    return response && toLocal(response.notification.request);
  },
  watchPressed: (listener) => {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
      if (isOwn(response.notification) && isNews(response)) listener(toLocal(response.notification.request));
    });
    return () => subscription.remove();
  },
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
  },
};
