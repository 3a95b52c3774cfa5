export interface LocalNotification {
  id: string;
  title?: string;
  body?: string;
  data?: Record<string, unknown>;
  channelId?: string;
  sound?: string;
  imageUrl?: string;
  /** Shown at once when absent or past. */
  fireAt?: Date;
}

type LocalNotificationEventType = 'delivered' | 'pressed' | 'dismissed' | 'action';

export interface LocalNotificationEvent {
  type: LocalNotificationEventType;
  notification: LocalNotification;
  actionId?: string;
}

export interface NotificationChannel {
  id: string;
  name: string;
  importance?: 'low' | 'default' | 'high';
  sound?: string;
}

export interface LocalNotifications {
  createChannel(channel: NotificationChannel): Promise<void>;
  show(notification: LocalNotification): Promise<void>;
  cancel(id: string): Promise<void>;
  cancelAll(): Promise<void>;
  scheduled(): Promise<LocalNotification[]>;
  /** The notification whose press started the app. */
  initial(): Promise<LocalNotificationEvent | null>;
  watch(listener: (event: LocalNotificationEvent) => void): () => void;
  /** Events while the app has no screens; registered at process start. */
  onBackgroundEvent(handler: (event: LocalNotificationEvent) => Promise<void>): void;
  /** The number on the app's icon. */
  readBadge(): Promise<number>;
  setBadge(count: number): Promise<void>;
}
