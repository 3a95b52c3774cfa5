import * as Notifications from 'expo-notifications';
import { NativeModules } from 'react-native';
import { handleInBackground, isNews, isPushed, type RawPush, takeUnheard } from '../notifications/arrivals';
import { chinaPush } from './china';
import type { Push, PushMessage } from './types';

const toMessage = ({ messageId, data = {}, notification }: RawPush): PushMessage => ({
  id: messageId,
  data,
  title: notification?.title ?? undefined,
  body: notification?.body ?? undefined,
  imageUrl: notification?.imageUrl ?? undefined,
});

function fromNotification({ request }: Notifications.Notification): PushMessage {
  const { identifier, content, trigger } = request;
  const remote = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage : undefined;
  return {
    id: remote?.messageId ?? identifier,
    data: remote?.data ?? content.data ?? {},
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    imageUrl: remote?.notification?.imageUrl ?? undefined,
  };
}

const googlePush: Push = {
  register: async () => String((await Notifications.getDevicePushTokenAsync()).data),
  unregister: () => Notifications.unregisterForNotificationsAsync(),
  watchToken: (listener) => {
    const subscription = Notifications.addPushTokenListener(({ data }) => listener(String(data)));
    return () => subscription.remove();
  },
  watch: (listener) => {
    const subscription = Notifications.addNotificationReceivedListener((notification) => {
      if (isPushed(notification)) listener(fromNotification(notification));
    });
    return () => subscription.remove();
  },
  onBackgroundMessage: (handler) => handleInBackground((message) => handler(toMessage(message))),
  takeUnheardPress: async () => {
    const response = takeUnheard(isPushed);
    return response && fromNotification(response.notification);
  },
  watchOpened: (listener) => {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
      if (isPushed(response.notification) && isNews(response)) listener(fromNotification(response.notification));
    });
    return () => subscription.remove();
  },
};

/** Builds for China alone have the other service, since its users can't reach this one. */
export const push: Push = NativeModules.JPushModule ? chinaPush : googlePush;
