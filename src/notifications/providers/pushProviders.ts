/** The services by which the server's messages come: one for most of the world, another one in China. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { parseJson } from '@/core/util/objects';
import { push } from '@/platform/push';
import type { PushMessage } from '@/platform/push/types';
import { NotificationEventType, type NotificationRecord } from '../notificationRecord';
import { isSilent, readPayload } from '../pushPayload';
import { notePushToken, pushReturned } from '../pushReturn';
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
    const tell = (eventType: NotificationEventType) => (message: PushMessage) =>
      announce(this.parse(message, eventType), this.emitter);
    this.addUnsubscriber(push.watch(tell(NotificationEventType.RECEIVED)));
    this.addUnsubscriber(push.watchOpened(tell(NotificationEventType.OPENED)));
    this.addUnsubscriber(push.watchToken((token) => this.tellToken(token)));
    this.setInitialized(true);
  }

  /** A phone whose last person has signed out gives its token back first. */
  async getToken(): Promise<string | null> {
    await pushReturned();
    notePushToken();
    return (await push.register()) || null;
  }

  async getInitialNotification(): Promise<NotificationRecord | null> {
    const message = await push.takeUnheardPress();
    return message && this.parse(message, NotificationEventType.OPENED);
  }

  private tellToken(token: string): void {
    const { provider } = this;
    const tokenData = { provider, token, isActive: true, updatedAt: new Date().toISOString() } as const;
    if (token) globalEventEmitter.emit(Events.NOTIFICATION_TOKEN_REFRESHED, { tokenData }, this.emitter);
  }
}

export function parseFCMNotificationData(
  { id, title, body, data, imageUrl }: PushMessage,
  eventType: NotificationEventType,
): NotificationRecord {
  const payload = readPayload(data);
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
    payload: readPayload(data),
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
