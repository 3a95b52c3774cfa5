/** Messages in the words of Apple's push service: its own part is "aps", and everything beside it the server's data. */
import type * as Notifications from 'expo-notifications';
import type { RawPush } from '../notifications/arrivals';
import type { PushMessage } from './types';

/** A text alone is the body. */
export function toMessage({ data = {}, notification }: RawPush): PushMessage {
  const { title, body } = typeof notification === 'string' ? { title: null, body: notification } : (notification ?? {});
  return { data, title: title ?? undefined, body: body ?? undefined };
}

export function fromNotification({ request }: Notifications.Notification): PushMessage {
  const { identifier: id, content, trigger } = request;
  const payload: Record<string, unknown> = (trigger && 'payload' in trigger && trigger.payload) || {};
  const { aps: _aps, ...data } = payload;
  return { id, data, title: content.title ?? undefined, body: content.body ?? undefined };
}
