import * as Notifications from 'expo-notifications';
import { NativeModules } from 'react-native';
import { handleInBackground, isNews, isPushed, silentArrivals, takeUnheard } from '../notifications/arrivals';
import { chinaPush } from './china';
import { fromNotification, toMessage } from './messages';
import type { Push } from './types';

const systemPush: Push = {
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
    const stop = silentArrivals.add((message) => listener(toMessage(message)));
    return () => {
      subscription.remove();
      stop();
    };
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
export const push: Push = NativeModules.JPushModule ? chinaPush : systemPush;
