/** What happens to notifications while the app is behind, in a process that may have been woken for it alone. */
import { globalI18nManager } from '@/core/i18n/manager';
import { localNotifications } from '@/platform/notifications';
import type { NotificationEvent } from '@/platform/notifications/types';
import type { PushMessage } from '@/platform/push/types';
import { isRecentMixedPayload } from './duplicateGuard';
import { toBanner } from './incoming/eventListeners';
import { NotificationEventType } from './incoming/notificationRecord';
import { getUsualChannels } from './providers/channels';
import { announceNews, NotifeeProvider } from './providers/notifeeProvider';
import { parseFCMNotificationData } from './providers/pushProviders';

/** A press or a dismissal is told as it is in front; of a message that the phone shows already, the copy goes. */
export async function handleNotifeeBackgroundEvent({ type, notification }: NotificationEvent): Promise<void> {
  if (type !== 'delivered') announceNews(type, notification, 'notifeeBackgroundHandler');
  else if (isRecentMixedPayload(notification.data ?? {})) await localNotifications.cancel(notification.id);
}

/** A message that came for the app alone may still have something to say to the person, in its data. */
export async function showSilentPush(message: PushMessage): Promise<void> {
  const { title, body, data } = message;
  // Phones show by themselves what has a text, and what has one of these in its data.
  const isShown = [title, body, data.title, data.message].some(Boolean);
  const record = parseFCMNotificationData(message, NotificationEventType.RECEIVED);
  if (isShown || !record.body || !record.payload || record.payload.options.banner === false) return;
  const phone = new NotifeeProvider();
  // An update may have come since the last start of the screens.
  await globalI18nManager.init();
  await phone.createChannels(getUsualChannels());
  await phone.displayNotification(toBanner(record));
}
