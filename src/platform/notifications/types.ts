export interface LocalNotification {
  id: string;
  title?: string;
  body?: string;
  data?: Record<string, unknown>;
  channelId?: string;
  /** A file that the build brings, null for none; absent, the phone's own. */
  sound?: string | null;
  imageUrl?: string;
  /** Shown at once when absent or past. */
  fireAt?: Date;
}

export interface NotificationChannel {
  id: string;
  /** People read both in the phone's settings. */
  name: string;
  description?: string;
  importance?: 'min' | 'default' | 'high';
  /** A file that the build brings; null for none. */
  sound?: string | null;
}

export interface LocalNotifications {
  createChannel(channel: NotificationChannel): Promise<void>;
  show(notification: LocalNotification): Promise<void>;
  cancel(id: string): Promise<void>;
  cancelAll(): Promise<void>;
  scheduled(): Promise<LocalNotification[]>;
  /** Those that the phone shows now. */
  shown(): Promise<LocalNotification[]>;
  /** One that was pressed while nobody watched, such as the one that started the app. Handed out once. */
  takeUnheardPress(): Promise<LocalNotification | null>;
  watchPressed(listener: (notification: LocalNotification) => void): () => void;
  /** The number on the app's icon. */
  readBadge(): Promise<number>;
  setBadge(count: number): Promise<void>;
}
