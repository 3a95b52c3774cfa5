import * as Notifications from 'expo-notifications';
import { clock } from '../clock';
import { handleInBackground, isPushed, launchResponse } from './arrivals';
import type { LocalNotification, LocalNotificationEvent, LocalNotifications, NotificationChannel } from './types';

const { AndroidImportance, SchedulableTriggerInputTypes, DEFAULT_ACTION_IDENTIFIER } = Notifications;

const IMPORTANCES: Record<NonNullable<NotificationChannel['importance']>, Notifications.AndroidImportance> = {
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

function toEvent({ actionIdentifier, notification }: Notifications.NotificationResponse): LocalNotificationEvent {
  const isPress = actionIdentifier === DEFAULT_ACTION_IDENTIFIER;
  return {
    type: isPress ? 'pressed' : 'action',
    notification: toLocal(notification.request),
    actionId: isPress ? undefined : actionIdentifier,
  };
}

export const localNotifications: LocalNotifications = {
  createChannel: async ({ id, name, importance = 'default', sound }) => {
    await Notifications.setNotificationChannelAsync(id, { name, importance: IMPORTANCES[importance], sound });
  },
  show: async (notification) => {
    const { id, title, body, data, sound } = notification;
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: { title, body, data, sound: sound ?? true },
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
  initial: async () => {
    const response = launchResponse();
    return response && !isPushed(response.notification) ? toEvent(response) : null;
  },
  watch: (listener) => {
    const subscriptions = [
      Notifications.addNotificationReceivedListener((notification) => {
        if (!isPushed(notification)) listener({ type: 'delivered', notification: toLocal(notification.request) });
      }),
      Notifications.addNotificationResponseReceivedListener((response) => {
        if (!isPushed(response.notification)) listener(toEvent(response));
      }),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  },
  onBackgroundEvent: (handler) => handleInBackground({ response: (response) => handler(toEvent(response)) }),
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
  },
};
