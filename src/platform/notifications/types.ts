export type NotificationImportance = 'min' | 'low' | 'default' | 'high';

/** A button below a notification. Pressing it opens the app, too. */
export interface NotificationAction {
  readonly id: string;
  readonly title: string;
  /** The address of a picture. */
  readonly icon?: string;
  /** Asks for a text in the place of a press. */
  readonly input?: boolean;
  /** Drawn as one that takes something away, where the system does so. */
  readonly destructive?: boolean;
}

export interface LocalNotification {
  id: string;
  title?: string;
  subtitle?: string;
  body?: string;
  data?: Record<string, unknown>;
  channelId?: string;
  /** A file that the build brings, null for none; absent, the channel's. */
  sound?: string | null;
  /** An address or a file; without it when it can't be had. */
  imageUrl?: string;
  /** Of the icon and the app's name, as #rrggbb. */
  color?: string;
  /** Milliseconds: how long to wait, to vibrate, to wait, … */
  vibration?: readonly number[];
  /** Of the lamp that few phones still have. */
  lightColor?: string;
  /** In the place of the channel's. */
  importance?: NotificationImportance;
  actions?: readonly NotificationAction[];
  /** Shown at once when absent or past. */
  fireAt?: Date;
  /** What only iPhones know: the number on the icon, what is piled up together, who may be disturbed. */
  badge?: number;
  threadId?: string;
  interruptionLevel?: 'passive' | 'active' | 'timeSensitive' | 'critical';
}

/** With the button that was pressed; none for the notification itself. */
export interface PressedNotification extends LocalNotification {
  actionId?: string;
}

export interface NotificationEvent {
  readonly type: 'delivered' | 'pressed' | 'dismissed';
  readonly notification: PressedNotification;
}

export interface NotificationChannel {
  id: string;
  /** People read both in the phone's settings. */
  name: string;
  description?: string;
  importance?: NotificationImportance;
  /** A file that the build brings; null for none. */
  sound?: string | null;
}

export interface LocalNotifications {
  createChannel(channel: NotificationChannel): Promise<void>;
  show(notification: LocalNotification): Promise<void>;
  /** Also takes it away when it is shown. */
  cancel(id: string): Promise<void>;
  cancelScheduled(id: string): Promise<void>;
  /** Also takes away the server's messages that the phone shows. */
  cancelAll(): Promise<void>;
  /** Takes away those that the phone shows; what is planned comes all the same. */
  clearShown(): Promise<void>;
  scheduled(): Promise<LocalNotification[]>;
  /** Those that the phone shows now. */
  shown(): Promise<LocalNotification[]>;
  /** One that was pressed while nobody watched, such as the one that started the app. Handed out once. */
  takeUnheardPress(): Promise<PressedNotification | null>;
  watchPressed(listener: (notification: PressedNotification) => void): () => void;
  watchDismissed(listener: (notification: LocalNotification) => void): () => void;
  /**
   * Hears what becomes of notifications while the app is behind, in the place of those who watch. Registered at process
   * start, for the system may wake the process to tell it. A press that nobody watches for is kept as unheard.
   */
  onBackgroundEvent(handler: (event: NotificationEvent) => Promise<void>): void;
  /** The number on the app's icon. */
  readBadge(): Promise<number>;
  setBadge(count: number): Promise<void>;
}
