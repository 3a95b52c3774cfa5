import type { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { PushPayload } from './pushPayload';

/** A message of the server's, or one that the app shows by itself: both are pressed alike. */
export interface NotificationRecord {
  readonly id: string;
  readonly title?: string;
  readonly body?: string;
  readonly data: PlainObject;
  /** What it wants of the app; a plain text wants nothing. */
  readonly payload?: PushPayload;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** A message that arrived while the app was in front. */
    [Events.NOTIFY_RECEIVED]: Omit<NotificationRecord, 'payload'> & { inApp: boolean; silent: boolean };
    /** The person has pressed it. */
    [Events.NOTIFICATION_OPENED]: { notificationId: string; initial: boolean };
  }
}
