/** Carries out engagements that have their turn: shows them, or does what the server has left for the person. */
import { isDeferred } from '@/actions/command/results';
import { PENDING_ACTION_TTL_MS } from '@/actions/service/pendingActions';
import type { ActionResult } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { isNetworkError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { getText, getValue, isObject, type PlainObject } from '@/core/util/objects';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { idsOf, presentApplet, presentAuth, presentPopUp, readRatingOptions } from '../popup/presenter';
import type { AnsweringServices } from './answers';
import type { Engage, EngagementRequest, Outcome } from './engagement';

export type RunServices = AnsweringServices & Pick<PartyServices, 'actionService' | 'actionRepository'>;

/** What became of one, for whoever asked for it. */
export interface EngageRun {
  readonly outcome: Outcome;
  readonly message: string;
  /** What is shown. */
  readonly props?: unknown;
  /** What an action has answered. */
  readonly result?: unknown;
  readonly error?: string;
}

const EMITTER = 'EngageService';

const log = logger(EMITTER);

const nothing = (message = 'Engagement executed successfully'): EngageRun => ({ outcome: 'void', message });

export class EngageRuns {
  /** Stored engagements that wait for a brand's card, by the brand. */
  private readonly held = new Map<string, readonly string[]>();

  constructor(private readonly services: RunServices) {}

  /** `isKept` says that the server has it, or a record: it comes again by itself. */
  async run(engage: Engage, isKept: boolean): Promise<EngageRun> {
    try {
      return await this.carryOut(engage);
    } catch (cause) {
      const { engageId, action } = engage;
      log.error('engagement.execution.error', { engageId, action }, cause);
      const error = messageOr(cause);
      if (!isKept) await this.postpone(engage, error);
      return { outcome: 'void', message: 'Engagement postponed due to error', error };
    }
  }

  /** The person has answered it, or it was done. */
  async complete(engageId: string): Promise<void> {
    await this.services.actionRepository
      .markActionCompleted(engageId)
      .catch((cause: unknown) => log.warn('The engagement will come again', { engageId }, cause));
  }

  /** The person doesn't want the card that they waited for. */
  completeHeld(masterId: string): void {
    for (const engageId of this.held.get(masterId) ?? []) void this.complete(engageId);
    this.held.delete(masterId);
  }

  private async carryOut(engage: Engage): Promise<EngageRun> {
    const { action, data } = engage;
    const options = isObject(data.options) ? data.options : {};
    switch (action) {
      case EngageAction.ZARBO: {
        const props = presentPopUp(this.services, engage);
        if (props) return this.announce(engage, { props }, 'Zarbo props generated');
        if (engage.isStored) await this.complete(engage.engageId);
        return nothing();
      }
      case EngageAction.TICKET:
        return this.announce(engage, { props: { ids: idsOf(engage) } }, 'Ticket props generated');
      case EngageAction.RATEAPP: {
        const props = readRatingOptions(data.options);
        return this.announce(engage, { type: 'rateapp', props }, 'RateApp props generated');
      }
      case EngageAction.PRIMER: {
        const permission = getText(options, 'permission') ?? 'notifications';
        const variant = getText(options, 'variant') ?? 'scheduled';
        const { force, resumeAction } = options;
        const request = { type: 'primer', permission, variant, force, resumeAction };
        return this.announce(engage, request, 'Primer engagement emitted');
      }
      case EngageAction.ACTION:
        return this.execute(engage);
      case EngageAction.APPLET:
        return this.ask(engage, presentApplet(engage), 'Applet props generated');
      case EngageAction.AUTH:
        return this.ask(engage, presentAuth(engage), 'Auth props generated');
      case EngageAction.DIALOG:
        return this.ask(engage, { object: ActionObject.ENGAGE, action, data: options });
      case EngageAction.UPDATE_REQUIRED:
      case EngageAction.UPDATE_RECOMMENDED:
        return this.announce(engage, { props: data }, 'Update engage presented');
      default:
        log.warn('engagement.unknown.action', { engageId: engage.engageId, action });
        return nothing();
    }
  }

  private async announce(
    { engageId, action, object }: Engage,
    more: Partial<EngagementRequest>,
    message: string,
  ): Promise<EngageRun> {
    const outcome = await new Promise<Outcome>((onOutcome) => {
      const request = { ...more, engageId, action, object, onOutcome };
      this.services.eventEmitter.emit(Events.ENGAGEMENT_READY, request, EMITTER);
    });
    return { outcome, message, props: more.props };
  }

  private async start({ cardId }: Engage, command: PlainObject): Promise<ActionResult> {
    const { actionService, eventEmitter } = this.services;
    const context = isObject(command.context) ? command.context : {};
    const result = await actionService.execute(cardId ? { ...command, context: { ...context, cardId } } : command);
    showUIActions(result.uiActions, eventEmitter, EMITTER);
    return result;
  }

  /** Has an action show it, and is over with the person's answer. */
  private async ask(engage: Engage, command: PlainObject, message?: string): Promise<EngageRun> {
    const { data: result } = await this.start(engage, command);
    return { ...nothing(message), props: engage.data.options, result };
  }

  /** What finds no network or no server stays, and is tried another time. */
  private async execute(engage: Engage): Promise<EngageRun> {
    const { engageId, data, isStored } = engage;
    const { nestedAction } = data;
    if (!isObject(nestedAction) || !nestedAction.object) {
      log.warn('engagement.action.missing_nested', { engageId });
      return nothing('Action skipped - invalid structure');
    }
    // It would keep everything else waiting for seconds, or tell of the network somebody who has asked for nothing.
    if (isStored && !NetworkMonitor.isNetworkAvailable()) return nothing('Action waits for a network');
    const result = await this.start(engage, nestedAction);
    const masterId = getText(result.data, 'masterId');
    const isHeld = isDeferred(result) || getValue(result.data, 'cardAdditionTriggered') === true;
    if (isHeld && masterId) {
      this.held.set(masterId, [...(this.held.get(masterId) ?? []), engageId]);
      const replay = () => this.complete(engageId);
      const expiresAt = Date.now() + PENDING_ACTION_TTL_MS;
      this.services.actionService.addPendingAction(masterId, { id: `engage:${engageId}`, expiresAt, replay });
    } else if (result.isQueued || !isNetworkError(result.error)) {
      await this.complete(engageId);
    }
    return { ...nothing('Action executed'), result: result.data, error: result.error?.message };
  }

  private async postpone({ engageId, action, cardId, data }: Engage, message: string): Promise<void> {
    const nested = action === EngageAction.ACTION ? getValue(data, 'nestedAction') : undefined;
    const error = { message, code: 'ENGAGEMENT_POSTPONED' };
    const postponed = { ...(isObject(nested) ? nested : data), error };
    await this.services.actionRepository
      .create({ object: ActionObject.ENGAGE, action, cardId, data: postponed })
      .catch((cause: unknown) => log.error('engagement.postpone.failed', { engageId }, cause));
  }
}
