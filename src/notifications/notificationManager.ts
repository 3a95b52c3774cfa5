/**
 * All that the app has to do with notifications while somebody is signed in: messages of the server that arrive or are
 * pressed, and those that the app shows by itself, now or later.
 */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { parseValueToDate } from '@/core/time/dateValues';
import { getText, objectsIn } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { localNotifications } from '@/platform/notifications';
import type { LocalNotification } from '@/platform/notifications/types';
import { push } from '@/platform/push';
import type { PushMessage } from '@/platform/push/types';
import type { NotificationRecord } from './notificationRecord';
import { NotificationPayloadHandler, type PayloadServices, type PrepareMessage } from './payloadHandler';
import { isQuiet, isSilent, readPayload } from './pushPayload';

/** A notification that anybody asks for; its payload says what a press does. */
interface RequestedNotification {
  readonly notification: {
    readonly id: string;
    readonly title?: string;
    readonly body?: string;
    readonly image?: unknown;
  };
  readonly payload?: object;
}

const EMITTER = 'NotificationManager';
const log = logger(EMITTER);

const SOUND = 'wifion.m4a';
/** The ids are in use on people's phones, where each has its own settings. */
const CHANNELS = [
  { id: 'notify', importance: 'default', sound: SOUND },
  { id: 'critical', importance: 'high', sound: SOUND },
  { id: 'silent', importance: 'min', sound: null },
] as const;

const createChannels = (): Promise<unknown> =>
  Promise.all(
    CHANNELS.map((channel) => {
      const name = translate(`reminders.channels.${channel.id}.name`);
      const description = translate(`reminders.channels.${channel.id}.description`);
      return localNotifications.createChannel({ ...channel, name, description });
    }),
  );

const readPush = ({ id, title, body, data }: PushMessage): NotificationRecord => ({
  id: id ?? `push_${Date.now()}`,
  title: title ?? getText(data, 'title'),
  body: body ?? getText(data, 'body'),
  data,
  payload: readPayload(data),
});

const readOwn = ({ id, title, body, data = {} }: LocalNotification): NotificationRecord => ({
  id,
  title,
  body,
  data,
  payload: readPayload(data),
});

const asShown = ({ notification: { id, title, body, image }, payload = {} }: RequestedNotification) => ({
  id,
  title,
  body,
  imageUrl: typeof image === 'string' ? image : undefined,
  data: { data: JSON.stringify(payload) },
  channelId: 'critical',
});

export class NotificationManager {
  private lastTap: { readonly id: string; readonly at: number } | null = null;
  /** Of the mode that follows notifications. */
  private ended: AbortSignal | null = null;
  private channels: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly services: PayloadServices,
    private readonly prepareMessage: PrepareMessage,
  ) {}

  // --- shown by the app

  /** Now, or at its time. In the place of one with the same id. */
  async show(notification: LocalNotification): Promise<void> {
    const { ended } = this;
    if (!ended || ended.aborted) return;
    await this.channels;
    await localNotifications.show({ channelId: 'notify', ...notification });
    // The phone may have been emptied for the next person while it took this one.
    if (ended.aborted) await localNotifications.cancel(notification.id);
  }

  readonly cancel = (id: string): Promise<void> => localNotifications.cancel(id);
  readonly scheduled = (): Promise<LocalNotification[]> => localNotifications.scheduled();

  async setBadgeCount(count: number): Promise<void> {
    await localNotifications.setBadge(count);
    this.services.eventEmitter.emit(Events.NOTIFICATION_BADGE_UPDATED, { count }, 'NotificationManager');
  }

  // --- what brought the person here

  /** The id of the last notification that was pressed, unless that was before `since`. Told once. */
  consumeLaunchTap(since = 0): string | null {
    const tap = this.lastTap;
    this.lastTap = null;
    return tap && tap.at >= since ? tap.id : null;
  }

  // --- arrivals

  /** Follows notifications until the answer is called. The first screen waits for it, and may be what was pressed. */
  async begin({ isNewSignIn = false } = {}): Promise<() => void> {
    const session = new AbortController();
    this.ended = session.signal;
    this.channels = createChannels().catch((cause: unknown) => log.warn('No notification channels', {}, cause));
    const handler = new NotificationPayloadHandler(this.services, this.prepareMessage, session.signal);
    const { eventEmitter: bus } = this.services;
    const tryTo = (work: Promise<unknown>): void =>
      void work.catch((cause: unknown) => log.warn('Failed to display notification', {}, cause));
    const stops = [
      push.watch((message) => this.receive(message, handler)),
      push.watchOpened((message) => void this.open(readPush(message), handler)),
      localNotifications.watchPressed((notification) => void this.open(readOwn(notification), handler)),
      bus.on(Events.NOTIFICATION_DISPLAY_REQUESTED, (request) => tryTo(this.show(asShown(request)))),
      bus.on(Events.NOTIFICATION_SCHEDULE_REQUESTED, (request) => {
        const fireAt = parseValueToDate(request.date);
        if (fireAt) tryTo(this.show({ ...asShown(request), fireAt }));
      }),
      bus.on(Events.NOTIFICATION_CANCEL_REQUESTED, ({ id }) => tryTo(this.cancel(id))),
    ];
    await this.openUnheard(handler, session.signal, isNewSignIn);
    return () => {
      session.abort();
      for (const stop of stops) stop();
    };
  }

  private receive(message: PushMessage, handler: NotificationPayloadHandler): void {
    const record = readPush(message);
    const { payload, ...told } = record;
    const { id, title, body, data } = told;
    const silent = isSilent(data, payload) || !(message.title || message.body);
    this.services.eventEmitter.emit(Events.NOTIFY_RECEIVED, { ...told, inApp: true, silent }, EMITTER);
    // A payload says itself whether it wants to be seen. Without one, what the phone wouldn't show is for the app.
    const isShown = (title || body) && (payload ? payload.options.banner !== false : !silent);
    // With its own data, so that a press on it is a press on the message.
    const banner = { id, title, body, data, imageUrl: payload?.image };
    const manner = isQuiet(payload) ? { channelId: 'silent', sound: null } : { channelId: 'critical' };
    if (isShown) {
      this.show({ ...banner, ...manner }).catch((cause: unknown) =>
        log.warn('Failed to display notification', {}, cause),
      );
    }
    void handler.receive(record);
  }

  private async open(record: NotificationRecord, handler: NotificationPayloadHandler, isLaunch = false): Promise<void> {
    const { id } = record;
    this.lastTap = { id, at: Date.now() };
    this.services.eventEmitter.emit(Events.NOTIFICATION_OPENED, { notificationId: id, initial: isLaunch }, EMITTER);
    await handler.open(record, { isLaunch });
  }

  /** One that was pressed before anybody followed them. */
  private async openUnheard(
    handler: NotificationPayloadHandler,
    ended: AbortSignal,
    isNewSignIn: boolean,
  ): Promise<void> {
    const [message, own] = await Promise.all([push.takeUnheardPress(), localNotifications.takeUnheardPress()]);
    const pressed = (message && readPush(message)) ?? (own && readOwn(own));
    if (!pressed) return;
    if (isNewSignIn) void this.leadAfterSignIn(pressed, ended);
    else await this.open(pressed, handler, true);
  }

  /**
   * Pressed while nobody was signed in. Whoever is now may be somebody else: only their own card opens, and nothing
   * that the message wants is done.
   */
  private async leadAfterSignIn({ payload }: NotificationRecord, ended: AbortSignal): Promise<void> {
    const { eventEmitter, routerService, arrivals } = this.services;
    const nav = payload?.nav;
    const cardId = getText(objectsIn(nav?.route)[0], 'card.id');
    if (!nav || !cardId) return;
    await new Promise<void>((resolve) => {
      const stop = eventEmitter.once(Events.PARTY_CARD_RESTORATION_COMPLETED, () => resolve());
      ended.addEventListener('abort', stop);
    });
    await routerService.ready;
    if (!ended.aborted && DatabaseManager.getInstance().objectForPrimaryKey('Card', cardId)) {
      arrivals.leadToNotification(nav);
    }
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NOTIFICATION_DISPLAY_REQUESTED]: RequestedNotification;
    [Events.NOTIFICATION_SCHEDULE_REQUESTED]: RequestedNotification & { readonly date: string };
    [Events.NOTIFICATION_CANCEL_REQUESTED]: { readonly id: string };
  }
}
declare module '@/core/services' {
  interface PartyServices {
    notificationManager: NotificationManager;
  }
}
