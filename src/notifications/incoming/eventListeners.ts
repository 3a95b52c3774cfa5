/** Carries out what anybody asks of the phone's notifications, and what its notifications ask of the app. */
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { parseValueToDate } from '@/core/time/dateValues';
import { asText, isObject } from '@/core/util/objects';
import { appState } from '@/platform/appState';
import type { NotificationManager } from '../notificationManager';
import type { NotificationRequest } from '../providers/provider';
import { isForAnother, isQuiet, isSilent, type PushPayload, readPayload } from '../pushPayload';
import { isUnserved } from '../pushReturn';
import type { NotificationRecord } from './notificationRecord';
import type { NotificationPayloadHandler, PayloadServices } from './payloadHandler';
import { markStrange } from './seal';

/** A notification that anybody asks for; its payload says what a press does. */
interface RequestedNotification {
  readonly notification: Omit<NotificationRequest, 'image'> & { readonly image?: unknown };
  readonly payload?: object;
}

const EMITTER = 'NotificationEventIntegration';
const log = logger(EMITTER);

/** Whether nobody is to be disturbed by it. */
export const isNotificationSilentIntent = (notification: unknown): boolean =>
  isObject(notification) &&
  (notification.channelId === 'silent' ||
    isSilent(isObject(notification.data) ? notification.data : {}, notification.payload as PushPayload | undefined));

/** The payload comes back with a press on it. */
function toRequest({ notification, payload = {} }: RequestedNotification): NotificationRequest {
  const image = readPayload({ payload })?.image ?? asText(notification.image);
  const data = { data: JSON.stringify(payload) };
  return { title: '', body: '', ...notification, image, data, channelId: 'critical' };
}

/** Heard as the payload wants it, else as whoever asks does. */
function inItsManner(request: NotificationRequest, payload: PushPayload | undefined): NotificationRequest {
  if (isQuiet(payload) || payload?.options.banner === false) return { ...request, channelId: 'silent', sound: 'none' };
  return { ...request, sound: payload?.options.sound ?? request.sound };
}

/** A message that arrives in front is the app's to show; with its own data, so that a press on it is one on the message. */
export function toBanner({ id, title, body, data, image, sound, payload }: NotificationRecord): NotificationRequest {
  const shown = { id, title, body, data: markStrange(data, payload), image: payload?.image ?? image, sound };
  return inItsManner({ ...shown, channelId: 'critical' }, payload);
}

/** A payload says itself whether it wants to be seen. Without one, what the phone wouldn't show is for the app. */
const isForPerson = (record: NotificationRecord): boolean =>
  Boolean(record.title || record.body) &&
  !record.isShown &&
  (record.payload ? record.payload.options.banner !== false : !isNotificationSilentIntent(record));

/** Until the answer is called. */
export function initializeNotificationEventListeners(
  manager: NotificationManager,
  handler: NotificationPayloadHandler,
  { eventEmitter: bus }: Pick<PayloadServices, 'eventEmitter'>,
): () => void {
  const tryTo = (work: Promise<unknown>): void =>
    void work.catch((cause: unknown) => log.debug('A notification was not shown or taken away', {}, cause));

  const stops = [
    bus.on(Events.NOTIFICATION_RECEIVED, ({ notification }) => {
      if (isUnserved() || isForAnother(notification.data)) return;
      const { id, title, subtitle, body, image, sound, data } = notification;
      const inApp = appState.current === 'active';
      const silent = isNotificationSilentIntent(notification);
      const told = { id, title, subtitle, body, image, sound, data, inApp, silent };
      bus.emit(Events.NOTIFY_RECEIVED, told, EMITTER);
      if (isForPerson(notification)) tryTo(manager.displayNotification(toBanner(notification)));
      void handler.receive(notification);
    }),
    bus.on(Events.NOTIFICATION_OPENED, ({ notification, initial = false }) => {
      if (isForAnother(notification.data)) return;
      manager.recordTap(notification.id);
      void handler.open(notification, { isLaunch: initial });
    }),
    bus.on(Events.NOTIFICATION_DISPLAY_REQUESTED, (request) => {
      // The manager announces by the same event what it is about to show.
      const { payload } = request;
      if (payload) tryTo(manager.displayNotification(inItsManner(toRequest(request), readPayload({ payload }))));
    }),
    bus.on(Events.NOTIFICATION_SCHEDULE_REQUESTED, (request) => {
      const date = parseValueToDate(request.date);
      if (date) tryTo(manager.scheduleNotification(toRequest(request), date));
    }),
    bus.on(Events.NOTIFICATION_CANCEL_REQUESTED, ({ id }) => {
      if (id) tryTo(manager.cancelNotification(id));
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NOTIFICATION_DISPLAY_REQUESTED]: RequestedNotification;
    [Events.NOTIFICATION_SCHEDULE_REQUESTED]: RequestedNotification & { readonly date: string };
    [Events.NOTIFICATION_CANCEL_REQUESTED]: { readonly id: string };
  }
}
