import { LED_WORD } from '@/actions/asker';
import { showUIActions } from '@/actions/uiActions';
import { ActionObject, OrvikCodeAction } from '@/actions/vocabulary';
import { isRetryableError } from '@/core/errors/actionErrors';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { getText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { getSyncProcessor } from '@/remote/api/replySync';
import { fetchRecords } from '@/remote/sync/awaitRecords';
import { findMessageId, type NotificationNav, type PushPayload, readSubject } from '../pushPayload';
import type { NotificationRecord } from './notificationRecord';

export type PayloadServices = Pick<
  PartyServices,
  'actionService' | 'arrivals' | 'engageService' | 'eventEmitter' | 'personService' | 'routerService'
>;

/** Fetches its pages ahead. */
export type PrepareMessage = (messageId: string) => unknown;

const EMITTER = 'NotificationPayloadHandler';
/** Phones tell of some presses twice. */
const SAME_PRESS_MS = 10_000;
/** A message that arrives in front is pressed soon after, on the banner that tells of it. */
const SAME_ARRIVAL_MS = 30_000;
const FETCH_PATIENCE_MS = 8000;
const FOR_THE_WALLET = ['Settings', 'CardMaster', 'Card'];

const log = logger(EMITTER);

/**
 * As a printed code would name it: what the server has there is the product's word, whoever leads to it. A press that
 * anybody can have made says nothing about where the person is.
 */
const keptUnder = (id: string, asker: PushPayload['asker']): PlainObject => ({
  object: ActionObject.ORVIKCODE,
  action: OrvikCodeAction.HANDLE,
  data: { qrcode: `https://${BASE_SETTINGS.App.ownCodes.host}/${encodeURIComponent(id)}` },
  ...(asker && { context: { asker: LED_WORD } }),
});

/** What has happened lately, by any name. */
class Recent {
  private readonly times = new Map<string, number>();

  note(name: string): void {
    for (const [known, at] of this.times) if (Date.now() - at > SAME_ARRIVAL_MS) this.times.delete(known);
    this.times.set(name, Date.now());
  }

  forget(name: string): void {
    this.times.delete(name);
  }

  has(name: string, withinMs = SAME_ARRIVAL_MS): boolean {
    return Date.now() - (this.times.get(name) ?? -Infinity) < withinMs;
  }
}

interface Press {
  readonly isLaunch?: boolean;
}

/** Does what a notification wants of the app, when it arrives and when somebody presses it. */
export class NotificationPayloadHandler {
  private readonly recent = new Recent();

  constructor(
    private readonly services: PayloadServices,
    private readonly prepareMessage: PrepareMessage,
    private readonly ended: AbortSignal,
  ) {}

  /** It has come while the app was in front. */
  async receive({ id, payload }: NotificationRecord): Promise<void> {
    if (!payload || this.isRepeated(`received ${id}`)) return;
    const fetched = await this.bringRecords(payload, false);
    if (!this.ended.aborted) await this.act(id, payload, fetched, false);
  }

  /** Leads the person there first: pop-ups and actions come over what they asked for. */
  async open({ id, payload }: NotificationRecord, { isLaunch = false }: Press = {}): Promise<void> {
    if (!payload || this.isRepeated(`pressed ${id}`)) return;
    const fetched = await this.bringRecords(payload, true);
    if (this.ended.aborted) return;
    if (!payload.nav && !payload.action) return;
    const { arrivals, routerService } = this.services;
    arrivals.leadToNotification(payload.nav ?? {}, {
      isLaunch,
      onArrival: async () => {
        await routerService.ready;
        if (!this.ended.aborted) await this.act(id, payload, fetched, true);
      },
    });
  }

  private isRepeated(name: string): boolean {
    if (this.recent.has(name, SAME_PRESS_MS)) return true;
    this.recent.note(name);
    return false;
  }

  /** Settles when what the message itself brings is stored; what has to be fetched goes on in the answer's promise. */
  private async bringRecords(payload: PushPayload, isPressed: boolean): Promise<{ readonly done: Promise<unknown> }> {
    const { eventEmitter: bus, personService } = this.services;
    const { fetch, sync, nav, options } = payload;
    const done = Promise.all(fetch.map(({ model, ids }) => this.fetch(model, ids, isPressed)));
    if (sync) {
      const reply = { data: {}, status: 200, headers: {}, sync };
      await getSyncProcessor().process(reply, personService.getPersonId(), () => !this.ended.aborted);
    }
    const messageId = nav && findMessageId(nav);
    if (messageId) this.prepareMessage(messageId);
    if (options.sync === 'all') bus.emit(Events.SYNC_ALL_REQUESTED, {}, EMITTER);
    else if (options.sync) bus.emit(Events.SYNC_MODEL_REQUESTED, { models: FOR_THE_WALLET }, EMITTER);
    return { done };
  }

  /** A press doesn't ask again for what came with the arrival; a second arrival does, for it tells of another change. */
  private async fetch(model: string, ids: readonly string[], isPressed: boolean): Promise<void> {
    const nameOf = (id: string): string => `fetched ${model} ${id}`;
    const wanted = ids.filter((id) => !(isPressed && this.recent.has(nameOf(id))));
    if (wanted.length === 0) return;
    for (const id of wanted) this.recent.note(nameOf(id));
    const outcome = await fetchRecords(model, wanted, this.ended);
    if (!outcome?.success) for (const id of wanted) this.recent.forget(nameOf(id));
  }

  private async act(
    id: string,
    payload: PushPayload,
    { done }: { readonly done: Promise<unknown> },
    isPressed: boolean,
  ): Promise<void> {
    try {
      if (payload.nav) await this.engage(payload.nav, done, isPressed);
      if (payload.action && !this.ended.aborted) await this.run(id, payload.action, payload.asker);
    } catch (cause) {
      log.warn('A notification’s action failed', { id }, cause);
    }
  }

  /** Something new gets its pop-up once it is there. */
  private async engage(nav: NotificationNav, fetched: Promise<unknown>, isAwaited: boolean): Promise<void> {
    const { kind: object, id, cardId = '*' } = readSubject(nav);
    if (!object) return;
    await isDoneWithin(FETCH_PATIENCE_MS, fetched);
    if (this.ended.aborted) return;
    const about = { object, id };
    await this.services.engageService.nextEngage(cardId, { includeCards: object === 'card', about, isAwaited });
  }

  /** Once, for the arrival and the press of its banner together. */
  private async run(id: string, action: PlainObject, asker: PushPayload['asker']): Promise<void> {
    if (this.recent.has(`action ${id}`)) return;
    this.recent.note(`action ${id}`);
    const { actionService } = this.services;
    const keptId = getText(action, 'id');
    const isBare = !action.object && !action.actions;
    if (keptId && (isBare || (asker && (await this.isKept(keptId)))))
      return actionService.start(keptUnder(keptId, asker));
    const steps = (Array.isArray(action.actions) ? objectsIn(action.actions) : [action]).filter(
      (step) => getText(step, 'object') && getText(step, 'action'),
    );
    const commands = steps.map(({ object, action: verb, data, key, id: commandId }) => ({
      object,
      action: verb,
      data: isObject(data) ? data : {},
      context: { timestamp: new Date(), ...(asker && { asker }) },
      key,
      id: commandId,
    }));
    const [only, ...others] = commands;
    if (!only) return;
    if (others.length === 0) return actionService.start(only);
    const { uiActions } = await actionService.executeMultiple(commands);
    showUIActions(uiActions, this.services.eventEmitter, EMITTER);
  }

  /**
   * Then the server's word counts, and not what a press brings along, which anybody can have made. Where the server can't
   * be asked, running it by its id says so.
   */
  private isKept(id: string): Promise<boolean> {
    return this.services.actionService.fetchDefinition(id).then(() => true, isRetryableError);
  }
}
