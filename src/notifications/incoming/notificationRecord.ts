import type { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { PushPayload } from '../pushPayload';

/** "notifee" shows what the app itself has to say; the others bring the server's messages. */
export type NotificationProviderId = 'notifee' | 'fcm' | 'jpush' | 'apns';

export const NotificationEventType = { RECEIVED: 'received', OPENED: 'opened', DISMISSED: 'dismissed' } as const;
export type NotificationEventType = (typeof NotificationEventType)[keyof typeof NotificationEventType];

/** A message of the server's, or one that the app shows by itself: both are pressed alike. */
export interface NotificationRecord {
  readonly id: string;
  readonly title: string;
  readonly subtitle?: string;
  readonly body: string;
  readonly data: PlainObject;
  /** What it wants of the app; a plain text wants nothing. */
  readonly payload?: PushPayload;
  readonly image?: string;
  readonly sound?: string;
  /** "silent" for one that is to disturb nobody. */
  readonly channelId?: string;
  /** When it is to be shown, in milliseconds. */
  readonly timestamp?: number;
  /** The phone shows it by itself, though the app is in front. */
  readonly isShown?: boolean;
  readonly provider: NotificationProviderId;
  readonly receivedAt: string;
  readonly eventType: NotificationEventType;
  readonly processed: true;
  readonly isRead: false;
}

/** What was done with a notification, by a press on it or on one of its buttons. */
interface NotificationNews {
  readonly notificationId: string;
  readonly notification: NotificationRecord;
  readonly actionId?: string;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** A message that arrived while the app was in front, as it is recorded. */
    [Events.NOTIFY_RECEIVED]: Pick<
      NotificationRecord,
      'id' | 'title' | 'subtitle' | 'body' | 'image' | 'sound' | 'data'
    > & { readonly inApp: boolean; readonly silent: boolean };
    [Events.NOTIFICATION_RECEIVED]: NotificationNews;
    /** With `initial`, the press has started the app. */
    [Events.NOTIFICATION_OPENED]: NotificationNews & { readonly initial?: boolean };
    [Events.NOTIFICATION_DISMISSED]: NotificationNews;
    /** The server was told of it, or will be. */
    [Events.NOTIFICATION_TOKEN_UPDATED]: {
      readonly provider: string;
      readonly token: string;
      readonly deviceId: string;
      readonly timestamp: string;
    };
    [Events.NOTIFICATION_TOKEN_REFRESHED]: {
      readonly tokenData: {
        readonly provider: NotificationProviderId;
        readonly token: string;
        readonly isActive: true;
        readonly updatedAt: string;
      };
    };
  }
}
