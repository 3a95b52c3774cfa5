/** The services by which the server's messages come: Google's for most of the world, another one in China, Apple's. */
import { IS_IOS } from '@/core/device/deviceFacts';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getValue, type PlainObject, parseJson } from '@/core/util/objects';
import { localNotifications } from '@/platform/notifications';
import { push } from '@/platform/push';
import type { PushMessage } from '@/platform/push/types';
import { NotificationEventType, type NotificationRecord } from '../incoming/notificationRecord';
import { payloadOf } from '../incoming/seal';
import { isSilent, readPayload } from '../pushPayload';
import { notePushToken, noteServed, pushReturned } from '../pushReturn';
import { announce, BaseNotificationProvider } from './provider';

/** Numbers and flags are texts, too; blanks are none. */
function toOptionalString(value: unknown): string | undefined {
  if (!['string', 'number', 'boolean'].includes(typeof value)) return undefined;
  return String(value).trim() || undefined;
}

abstract class PushProvider extends BaseNotificationProvider {
  protected abstract readonly emitter: string;
  protected abstract readonly parse: (message: PushMessage, eventType: NotificationEventType) => NotificationRecord;

  async initialize(): Promise<void> {
    const tell = (eventType: NotificationEventType) => (message: PushMessage) => {
      const notification = this.parse(message, eventType);
      if (this.isNews(notification)) announce(notification, this.emitter);
    };
    this.addUnsubscriber(push.watch(tell(NotificationEventType.RECEIVED)));
    this.addUnsubscriber(push.watchOpened(tell(NotificationEventType.OPENED)));
    this.addUnsubscriber(push.watchToken((token) => this.tellToken(token)));
    this.setInitialized(true);
  }

  /** A phone whose last person has signed out gives its token back first. */
  async getToken(): Promise<string | null> {
    await pushReturned();
    notePushToken();
    const token = await push.register();
    if (token) noteServed();
    return token || null;
  }

  async getInitialNotification(): Promise<NotificationRecord | null> {
    const message = await push.takeUnheardPress();
    return message && this.parse(message, NotificationEventType.OPENED);
  }

  protected isNews(_notification: NotificationRecord): boolean {
    return true;
  }

  private tellToken(token: string): void {
    const { provider } = this;
    if (!token) return;
    noteServed();
    const tokenData = { provider, token, isActive: true, updatedAt: new Date().toISOString() } as const;
    globalEventEmitter.emit(Events.NOTIFICATION_TOKEN_REFRESHED, { tokenData }, this.emitter);
  }
}

export function parseFCMNotificationData(
  { id, title, body, data, imageUrl }: PushMessage,
  eventType: NotificationEventType,
): NotificationRecord {
  const payload = payloadOf(data, eventType);
  // Without a text of its own it was sent for the app.
  const silent = (title === undefined && body === undefined) || isSilent(data, payload);
  return {
    id: id || `fcm_${Date.now()}`,
    title: toOptionalString(title ?? data.title) ?? (silent ? '' : translate('reminders.untitled')),
    body: toOptionalString(body ?? data.body) ?? '',
    image: toOptionalString(imageUrl),
    data,
    payload,
    ...(silent && { channelId: 'silent' }),
    provider: 'fcm',
    receivedAt: new Date().toISOString(),
    eventType,
    processed: true,
    isRead: false,
  };
}

export class FCMProvider extends PushProvider {
  protected readonly emitter = 'FCMProvider';
  protected readonly parse = parseFCMNotificationData;

  constructor() {
    super('fcm');
  }
}

export function parseJPushNotificationData(
  { id, title, body, data: extras, isShown }: PushMessage,
  eventType: NotificationEventType,
): NotificationRecord {
  // All that a message carries comes as texts, numbers and objects, too.
  const read = (value: unknown): unknown => (typeof value === 'string' ? (parseJson(value) ?? value) : value);
  const data = Object.fromEntries(Object.entries(extras).map(([name, value]) => [name, read(value)]));
  return {
    id: id || `jpush_${Date.now()}`,
    title: title || translate('reminders.untitled'),
    body: body ?? '',
    data,
    payload: payloadOf(data, eventType),
    isShown,
    provider: 'jpush',
    receivedAt: new Date().toISOString(),
    eventType,
    processed: true,
    isRead: false,
  };
}

export class JPushProvider extends PushProvider {
  protected readonly emitter = 'JPushProvider';
  protected readonly parse = parseJPushNotificationData;

  constructor() {
    super('jpush');
  }
}

export function parseAPNsNotificationData(
  { id, title, body, data }: PushMessage,
  eventType: NotificationEventType,
): NotificationRecord {
  const sound = toOptionalString(data.sound);
  return {
    id: id || `apns_${Date.now()}`,
    title: title ?? toOptionalString(data.title) ?? '',
    body: body ?? toOptionalString(data.body) ?? '',
    data,
    // No other app can pass for Apple's service.
    payload: readPayload(data),
    ...(sound && { sound }),
    provider: 'apns',
    receivedAt: new Date().toISOString(),
    eventType,
    processed: true,
    isRead: false,
  };
}

export const ONLY_ON_IPHONES = 'APNs provider can only be used on iOS';

/** By which the server knows the message, however often it has sent it. */
function extractNotificationId(data: PlainObject): string | undefined {
  const payload = typeof data.payload === 'string' ? parseJson(data.payload) : data.payload;
  return toOptionalString(data.id) ?? toOptionalString(getValue(payload, 'id'));
}

export class APNsProvider extends PushProvider {
  protected readonly emitter = 'APNsProvider';
  protected readonly parse = parseAPNsNotificationData;
  private readonly decidedBackendIds = new Set<string>();

  constructor() {
    super('apns');
  }

  override async initialize(): Promise<void> {
    if (!IS_IOS) this.throwError('PLATFORM_UNSUPPORTED', ONLY_ON_IPHONES);
    await super.initialize();
  }

  readonly setBadgeCount = localNotifications.setBadge;
  readonly getBadgeCount = localNotifications.readBadge;

  /** A message that was sent twice leads on once. */
  protected override isNews({ eventType, data }: NotificationRecord): boolean {
    const id = eventType === NotificationEventType.OPENED ? extractNotificationId(data) : undefined;
    if (!id) return true;
    const isNew = !this.decidedBackendIds.has(id);
    this.decidedBackendIds.add(id);
    return isNew;
  }
}
