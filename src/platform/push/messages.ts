/** Messages in the words of the phone's push service. */
import type * as Notifications from 'expo-notifications';
import type { RawPush } from '../notifications/arrivals';
import type { PushMessage } from './types';

export const toMessage = ({ messageId, data = {}, notification }: RawPush): PushMessage => ({
  id: messageId,
  data,
  title: notification?.title ?? undefined,
  body: notification?.body ?? undefined,
  imageUrl: notification?.imageUrl ?? undefined,
});

export function fromNotification({ request }: Notifications.Notification): PushMessage {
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
