/**
 * The person's answer to a card that somebody has sent. The card may be gone by then, because the
 * sender took it back, say. That is an outcome and no failure: the person is told, and led away.
 */
import { toCardList } from '@/actions/routes';
import { AppError } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getValue, isObject } from '@/core/util/objects';
import { shouldAutoDefer } from '@/remote/api/retry';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { RemoteService } from '@/remote/service';
import { deferOperation } from '@/settings/deferredOperations';
import { progressCardFlow } from '../flow/steps';
import type { CardRepositoryService } from '../records/cardRepository';
import { cardMissing, orCardFailure } from './failures';
import { syncNow } from './syncNow';

const EMITTER = 'CardService';
/** Over a quarter of an hour: a server that never hears of it takes the card out of the wallet again. */
export const TRIES_TO_TELL = 20;
const log = logger(EMITTER);

type EndedOutcome = 'orphan' | 'recalled' | 'inconsistent' | 'taken';
export type AcceptResult =
  { cardId: string; outcome: 'accepted'; acceptedAt: Date } | { cardId: string; outcome: EndedOutcome };
export type DeclineResult = { cardId: string; outcome: 'declined' | EndedOutcome };

export interface AnswerOptions {
  /** False for the queue of deferred operations, which keeps what fails by itself. */
  deferOnFailure?: boolean;
}

interface Ending {
  outcome: EndedOutcome;
  title: TranslationKey;
  message: TranslationKey;
}

/** By the codes with which the server refuses. */
const ENDINGS: Readonly<Record<string, Ending>> = {
  [Service.SHARE.SHARE_NOT_FOUND]: {
    outcome: 'orphan',
    title: 'card.ended.gone',
    message: 'err.share_not_found',
  },
  [Service.SHARE.SHARE_RECALLED]: {
    outcome: 'recalled',
    title: 'card.ended.recalled',
    message: 'err.share_recalled',
  },
  [Service.SHARE.SHARE_INCONSISTENT]: {
    outcome: 'inconsistent',
    title: 'card.ended.inconsistent',
    message: 'err.share_inconsistent',
  },
};

/** A no that comes after the yes of another phone: the card is the person's, and stays. */
const TAKEN: Ending = { outcome: 'taken', title: 'card.ended.taken', message: 'card.ended.takenMessage' };

function endingOf(code: string, answer?: 'accept' | 'decline'): Ending | undefined {
  if (answer === 'decline' && code === NETWORK.REQUEST_CONFLICT) return TAKEN;
  return Object.hasOwn(ENDINGS, code) ? ENDINGS[code] : undefined;
}

export class CardInvitations {
  constructor(
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
    /** Ends with the person's session. */
    private readonly session: AbortSignal,
  ) {}

  accept(cardId: string, at: Date, options?: AnswerOptions): Promise<AcceptResult> {
    return this.answer('accept', cardId, at, options, async () => {
      const card = await this.cardRepository.findById(cardId);
      if (!card) throw cardMissing({ cardId, reason: 'not_found_after_accept' });
      const { flow } = card;
      if (flow?.steps && (flow.at ?? 0) < 0) await this.cardRepository.update(cardId, { flow: progressCardFlow(flow) });
      this.eventEmitter.emit(Events.CARD_ACCEPT, { cardId }, EMITTER);
      return { cardId, outcome: 'accepted', acceptedAt: card.when?.accepted ?? new Date() };
    });
  }

  decline(cardId: string, at: Date, options?: AnswerOptions): Promise<DeclineResult> {
    return this.answer('decline', cardId, at, options, async () => {
      const card = await this.cardRepository.findById(cardId, { includeSoftDeleted: true });
      if (!card) throw cardMissing({ cardId, reason: 'not_found_after_decline' });
      this.eventEmitter.emit(Events.CARD_DECLINE, { cardId }, EMITTER);
      void syncNow('Card');
      return { cardId, outcome: 'declined' };
    });
  }

  private async answer<Result>(
    answer: 'accept' | 'decline',
    cardId: string,
    at: Date,
    { deferOnFailure = true }: AnswerOptions = {},
    settle: () => Promise<Result>,
  ): Promise<Result | { cardId: string; outcome: EndedOutcome }> {
    let personId: string | undefined;
    try {
      return await orCardFailure({ cardId }, async () => {
        // A no that waited for the network may be about a card that has been deleted since.
        const card = await this.cardRepository.findById(cardId, { includeSoftDeleted: answer === 'decline' });
        if (!card) throw cardMissing({ cardId, reason: 'not_found_in_repository' });
        personId = card.personId;
        // Without a network the answer waits anyway, and the person must not wait with it.
        const retry = NetworkMonitor.isNetworkAvailable() ? undefined : false;
        await this.remoteService.call('Cards', answer, { id: cardId, at: at.getTime() }, { personId, retry });
        return settle();
      });
    } catch (cause) {
      const ending = cause instanceof AppError ? endingOf(cause.code, answer) : undefined;
      if (ending && cause instanceof AppError) {
        await this.end(cause, ending, cardId, personId);
        return { cardId, outcome: ending.outcome };
      }
      // After a sign-out nobody is told, and nothing kept: it would be sent in the name of the next person.
      if (!this.session.aborted) {
        const isUnheard = cause instanceof AppError && shouldAutoDefer(cause);
        const data = { id: cardId, at: at.getTime() };
        if (isUnheard && deferOnFailure) deferOperation(`cards_${answer}`, data, { maxRetries: TRIES_TO_TELL });
        emitError(cause, 'card');
      }
      throw cause;
    }
  }

  private async end(refusal: AppError, ending: Ending, cardId: string, personId?: string): Promise<void> {
    const rows = getValue(refusal.formErrors, 'sync');
    // The card as it is now, mostly gone.
    if (Array.isArray(rows)) await this.remoteService.applyErrorSync(rows.filter(isObject), personId);
    if (ending.outcome === 'inconsistent') {
      log.warn('inconsistent share — ops investigation required', { cardId, code: refusal.code });
    }
    this.tell(ending);
  }

  /** Says what has become of a card that was sent, by the code with which the server refuses it. */
  showTerminalDialog(code: string): void {
    const ending = endingOf(code);
    if (ending) this.tell(ending);
  }

  private tell({ outcome, title, message }: Ending): void {
    // Nothing has to be left of a card that stays.
    const onPress = outcome === 'taken' ? undefined : this.leaveForCards;
    const dialog = {
      title: translate(title),
      message: translate(message),
      buttons: [{ text: translate('buttons.ok'), style: 'default', onPress }],
      cancelable: false,
    } as const;
    this.eventEmitter.emit(Events.UI_DIALOG_SHOW, dialog, EMITTER);
  }

  readonly leaveForCards = (): void => this.eventEmitter.emit(Events.NAVIGATION_REQUESTED, toCardList(), EMITTER);
}
