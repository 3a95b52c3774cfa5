/** What all ways by which notifications reach somebody have in common, and how the manager tells what each can do. */
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { type Logger, logger } from '@/core/log/logger';
import { NATIVE_STATUS_MAP, PermissionFeature, PermissionStatus, PermissionUtils } from '@/core/permissions/vocabulary';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import type { NotificationAction, NotificationChannel } from '@/platform/notifications/types';
import { permissions } from '@/platform/permissions';
import type { NotificationPermission } from '@/platform/permissions/types';
import {
  NotificationEventType,
  type NotificationProviderId,
  type NotificationRecord,
} from '../incoming/notificationRecord';

interface ProviderError {
  /** In capitals, such as "PLATFORM_UNSUPPORTED". */
  readonly code: string;
  readonly message: string;
  readonly provider: NotificationProviderId;
  readonly context?: PlainObject;
}

/** What the app wants to show. */
export interface NotificationRequest {
  readonly id: string;
  readonly title?: string;
  readonly subtitle?: string;
  readonly body?: string;
  /** Comes back with a press; what that does stands in it as JSON text, under "data". */
  readonly data?: PlainObject;
  /** "notify" when absent. */
  readonly channelId?: string;
  /** An address or a file. */
  readonly image?: string;
  /** A file that the build brings; "none" for silence. */
  readonly sound?: string;
  /** "min", "low", "default", "high" or "critical". */
  readonly importance?: string;
  readonly color?: string;
  readonly vibration?: readonly number[];
  readonly ledColor?: string;
  readonly interactiveActions?: readonly NotificationAction[];
  /** These only iPhones heed. */
  readonly badge?: number;
  readonly threadId?: string;
  readonly interruptionLevel?: string;
}

export interface LocalCapabilities {
  displayNotification(request: NotificationRequest): Promise<void>;
  /** In the place of one with the same id. Answers the id. */
  scheduleNotification(request: NotificationRequest, date: Date): Promise<string>;
  getScheduledNotifications(): Promise<NotificationRecord[]>;
  /** Scheduled or shown. */
  cancelNotification(id: string): Promise<void>;
  /** Leaves one that is shown. */
  cancelTriggerNotification(id: string): Promise<void>;
  cancelAllNotifications(): Promise<void>;
  createChannels(channels: readonly NotificationChannel[]): Promise<void>;
  /** The number on the app's icon. */
  setBadgeCount(count: number): Promise<void>;
  getBadgeCount(): Promise<number>;
}

export type NotificationPermissionRecord = ReturnType<typeof PermissionUtils.create>;

/** Only a yes counts as one; a phone may also let notifications in quietly. */
function toPermission({ status }: NotificationPermission): NotificationPermissionRecord {
  const known = NATIVE_STATUS_MAP[status];
  const isGranted = known === PermissionStatus.ALLOWED || known === PermissionStatus.LIMITED;
  return PermissionUtils.create(PermissionFeature.NOTIFICATIONS, isGranted ? known : PermissionStatus.DENIED);
}

const EVENTS = {
  [NotificationEventType.RECEIVED]: Events.NOTIFICATION_RECEIVED,
  [NotificationEventType.OPENED]: Events.NOTIFICATION_OPENED,
  [NotificationEventType.DISMISSED]: Events.NOTIFICATION_DISMISSED,
} as const;

/** Tells everybody what has become of a notification. */
export function announce(notification: NotificationRecord, emitter: string, actionId?: string): void {
  const news = { notificationId: notification.id, source: EventSource.USER, notification };
  globalEventEmitter.emit(EVENTS[notification.eventType], actionId ? { ...news, actionId } : news, emitter);
}

export abstract class BaseNotificationProvider {
  private unsubscribers: Array<() => void> = [];
  private initialized = false;
  readonly logger: Logger;

  constructor(readonly provider: NotificationProviderId) {
    this.logger = logger(provider);
  }

  get isInitialized(): boolean {
    return this.initialized;
  }

  abstract initialize(): Promise<void>;
  /** Empty or null while there is none. */
  abstract getToken(): Promise<string | null>;
  /** One that was pressed before anybody followed them. Handed out once. */
  abstract getInitialNotification(): Promise<NotificationRecord | null>;

  readonly requestPermissions = async (): Promise<NotificationPermissionRecord> =>
    toPermission(await permissions.requestNotifications(['alert', 'badge', 'sound']));

  readonly getPermissions = async (): Promise<NotificationPermissionRecord> =>
    toPermission(await permissions.checkNotifications());

  setInitialized(isInitialized: boolean): void {
    this.initialized = isInitialized;
  }

  addUnsubscriber(unsubscribe: () => void): void {
    this.unsubscribers.push(unsubscribe);
  }

  cleanup(): void {
    for (const unsubscribe of this.unsubscribers) {
      try {
        unsubscribe();
      } catch (cause) {
        this.logger.error('Error during cleanup', {}, cause);
      }
    }
    this.unsubscribers = [];
    this.initialized = false;
  }

  createError(code: string, message: string, context?: PlainObject): ProviderError {
    return { code, message, provider: this.provider, ...(context && { context }) };
  }

  throwError(code: string, message: string, context?: PlainObject): never {
    throw Object.assign(new Error(message), this.createError(code, message, context));
  }

  /** For a notification of which nobody knows the form. */
  parseNotificationData(raw: unknown) {
    if (!isObject(raw)) {
      this.logger.error('Failed to parse notification data');
      return null;
    }
    const first = (...paths: string[]): unknown =>
      paths.map((path) => getValue(raw, path)).find((value) => value !== null && value !== undefined);
    const anywhere = (name: string): unknown => first(name, `notification.${name}`, `data.${name}`);
    return {
      id: first('messageId', 'id', 'identifier') ?? `notification_${Date.now()}`,
      title: first('title', 'notification.title') ?? translate('reminders.untitled'),
      body: first('body', 'notification.body', 'message') ?? '',
      subtitle: first('subtitle', 'notification.subtitle'),
      image: anywhere('image'),
      sound: anywhere('sound'),
      badge: anywhere('badge'),
      data: first('data') ?? {},
      timestamp: first('timestamp', 'sentTime') ?? Date.now(),
      provider: this.provider,
    };
  }

  validateNotificationData({ id, title }: { readonly id?: unknown; readonly title?: unknown }): boolean {
    if (id && title) return true;
    this.logger.warn('Invalid notification data: missing id or title');
    return false;
  }
}

const offers =
  <Name extends keyof LocalCapabilities>(...names: readonly Name[]) =>
  (provider: object): provider is Pick<LocalCapabilities, Name> =>
    names.every((name) => typeof Reflect.get(provider, name) === 'function');

export const hasLocalNotificationCapability = offers('displayNotification');
export const hasNotificationSchedulingCapability = offers(
  'scheduleNotification',
  'getScheduledNotifications',
  'cancelNotification',
  'cancelAllNotifications',
);
export const hasTriggerCancellationCapability = offers('cancelTriggerNotification');
export const hasChannelManagementCapability = offers('createChannels');
export const hasBadgeManagementCapability = offers('setBadgeCount', 'getBadgeCount');
