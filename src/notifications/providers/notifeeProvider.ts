import { translate } from '@/core/i18n/translate';
import { localNotifications } from '@/platform/notifications';
import type {
  LocalNotification,
  NotificationChannel,
  NotificationImportance,
  PressedNotification,
} from '@/platform/notifications/types';
import { NotificationEventType, type NotificationRecord } from '../incoming/notificationRecord';
import { payloadOf, withSeal } from '../incoming/seal';
import { announce, BaseNotificationProvider, type LocalCapabilities, type NotificationRequest } from './provider';

const EMITTER = 'NotifeeProvider';

const IMPORTANCES: Readonly<Record<string, NotificationImportance>> = {
  min: 'min',
  low: 'low',
  high: 'high',
  critical: 'high',
};

const LEVELS = ['passive', 'active', 'timeSensitive', 'critical'] as const;
const findLevel = (given: string | undefined) => LEVELS.find((level) => level === given);

const toLocal = (request: NotificationRequest, fireAt?: Date): LocalNotification => {
  const { data, sound, importance, image, ledColor, interactiveActions, interruptionLevel, ...rest } = request;
  return {
    channelId: 'notify',
    ...rest,
    data: withSeal({ ...data }),
    fireAt,
    ...(sound && { sound: sound === 'none' ? null : sound }),
    ...(importance && { importance: IMPORTANCES[importance] ?? 'default' }),
    ...(image && { imageUrl: image }),
    ...(ledColor && { lightColor: ledColor }),
    ...(interactiveActions?.length && { actions: interactiveActions }),
    ...(interruptionLevel && { interruptionLevel: findLevel(interruptionLevel) }),
  };
};

export function parseNotifeeNotification(
  { id, title, body, data = {}, fireAt }: LocalNotification,
  eventType: NotificationEventType,
): NotificationRecord {
  return {
    id: id || `notifee_${Date.now()}`,
    title: title ?? translate('reminders.untitled'),
    body: body ?? '',
    data,
    payload: payloadOf(data, eventType),
    ...(fireAt && { timestamp: fireAt.getTime() }),
    provider: 'notifee',
    receivedAt: new Date().toISOString(),
    eventType,
    processed: true,
    isRead: false,
  };
}

const NEWS = { pressed: NotificationEventType.OPENED, dismissed: NotificationEventType.DISMISSED } as const;

/** Tells of a press, on one of its buttons or itself, and of one that somebody wiped away. */
export function announceNews(type: keyof typeof NEWS, notification: PressedNotification, emitter = EMITTER): void {
  announce(parseNotifeeNotification(notification, NEWS[type]), emitter, notification.actionId);
}

/** Shows what the app itself has to say, now or later. */
export class NotifeeProvider extends BaseNotificationProvider implements LocalCapabilities {
  constructor() {
    super('notifee');
  }

  async initialize(): Promise<void> {
    this.addUnsubscriber(localNotifications.watchPressed((pressed) => announceNews('pressed', pressed)));
    this.addUnsubscriber(localNotifications.watchDismissed((gone) => announceNews('dismissed', gone)));
    this.setInitialized(true);
  }

  async getToken(): Promise<null> {
    return null;
  }

  async getInitialNotification(): Promise<NotificationRecord | null> {
    const pressed = await localNotifications.takeUnheardPress();
    return pressed && parseNotifeeNotification(pressed, NotificationEventType.OPENED);
  }

  displayNotification(request: NotificationRequest): Promise<void> {
    return localNotifications.show(toLocal(request));
  }

  async scheduleNotification(request: NotificationRequest, date: Date): Promise<string> {
    await localNotifications.show(toLocal(request, date));
    return request.id;
  }

  async getScheduledNotifications(): Promise<NotificationRecord[]> {
    const scheduled = await localNotifications.scheduled();
    return scheduled.map((one) => parseNotifeeNotification(one, NotificationEventType.RECEIVED));
  }

  readonly cancelNotification = localNotifications.cancel;
  readonly cancelTriggerNotification = localNotifications.cancelScheduled;
  readonly cancelAllNotifications = localNotifications.cancelAll;

  async createChannels(channels: readonly NotificationChannel[]): Promise<void> {
    await Promise.all(channels.map(localNotifications.createChannel));
  }

  readonly setBadgeCount = localNotifications.setBadge;
  readonly getBadgeCount = localNotifications.readBadge;
}
