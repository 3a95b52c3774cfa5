import * as Notifications from 'expo-notifications';
import { clock } from '../clock';
import { isNews, isPushed, takeUnheard, toLocal } from './arrivals';
import type { LocalNotification, LocalNotifications, NotificationChannel } from './types';

const { AndroidImportance, SchedulableTriggerInputTypes } = Notifications;

const IMPORTANCES: Record<NonNullable<NotificationChannel['importance']>, Notifications.AndroidImportance> = {
  min: AndroidImportance.MIN,
  low: AndroidImportance.LOW,
  default: AndroidImportance.DEFAULT,
  high: AndroidImportance.HIGH,
};

function toTrigger({ fireAt, channelId }: LocalNotification): Notifications.NotificationTriggerInput {
  // The system would drop one whose time has come while it was prepared.
  if (fireAt && fireAt.getTime() > clock.deviceNow())
    return { type: SchedulableTriggerInputTypes.DATE, date: fireAt, channelId };
  return channelId ? { channelId } : null;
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
  cancelScheduled: Notifications.cancelScheduledNotificationAsync,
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
  watchDismissed: () => () => undefined,
  onBackgroundEvent: () => undefined,
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
  },
};
