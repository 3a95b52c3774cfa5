/**
 * Makes the person a member: the brand gets the form, the person the card.
 *
 * Each press is one attempt, since a repeated one could make a second member. The answer may get lost
 * all the same when the work is done, so before it is called a failure the server is asked for cards.
 */
import { AppError } from '@/core/errors/appError';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { isDoneWithin } from '@/core/util/timing';
import { type Card, CardState } from '@/data/records/cards/card';
import type { Stored } from '@/platform/database/types';
import { isConnectionLevelError } from '@/remote/api/retry';
import type { RemoteService } from '@/remote/service';
import type { CardRepositoryService } from '../records/cardRepository';
import { cardMissing, orCardFailure } from './failures';
import { syncNow } from './syncNow';

const EMITTER = 'CardService';
/** The person waits meanwhile. */
export const LOOK_BACK_MS = 10_000;

export interface RegistrationSync {
  /** Doesn't wait for a synchronisation: the reply brings the card. */
  deferSync?: boolean;
  /** The synchronisation begins when this event comes, so that no animation stumbles over it. */
  deferUntilEvent?: string;
}

type Found = Promise<Stored<Card> | null | undefined>;

export class CardRegistration {
  private readonly runs = new SharedRuns<Stored<Card>>();

  constructor(
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
    private readonly session: AbortSignal,
  ) {}

  register(
    masterId: string,
    personId: string,
    formData: PlainObject,
    options: PlainObject,
    sync: RegistrationSync,
  ): Promise<Stored<Card>> {
    const findAll = async () => {
      const cards = await this.cardRepository.findByMasterId(masterId);
      return cards.filter((card) => card.personId === personId && card.state === CardState.ACTIVE);
    };
    const findRegistered = async () => (await findAll()).filter(({ when }) => when?.registered);
    return this.runs.run(masterId, () =>
      this.reported({ masterId, personId }, async () => {
        const known = new Set((await findRegistered()).map(({ id }) => id));
        const findNew = async () => (await findRegistered()).find(({ id }) => !known.has(id));
        await this.send('register', { masterId, personId, formData, options }, findNew);
        // A member who registers once more gets the card that is there.
        const card = (await this.bringCard(findNew, sync)) ?? (await findAll())[0];
        if (!card) throw cardMissing({ masterId, personId, reason: 'not_found_after_sync' });
        return card;
      }),
    );
  }

  /** For a card that the person has got already. */
  registerIssued(
    id: string,
    profile: PlainObject,
    options: PlainObject,
    sync: RegistrationSync,
  ): Promise<Stored<Card>> {
    const find = () => this.cardRepository.findById(id);
    const findRegistered = async () => {
      const card = await find();
      return card?.when?.registered ? card : null;
    };
    return this.runs.run(id, () =>
      this.reported({ cardId: id }, async () => {
        const sharer = (await find())?.sharer?.personId;
        const origin = sharer ? { sharer, ...options } : options;
        await this.send('registerIssued', { id, profile, options: origin }, findRegistered);
        const card = await this.bringCard(find, sync);
        if (!card) throw cardMissing({ cardId: id, reason: 'not_found_after_registration' });
        const { masterId, personId } = card;
        const news = { cardId: id, masterId, personId, source: EventSource.USER };
        this.eventEmitter.emit(Events.CARD_REGISTER, news, EMITTER);
        return card;
      }),
    );
  }

  /** Done as well when only the answer was lost: then the card is there, or changed, after a synchronisation. */
  private async send(call: 'register' | 'registerIssued', body: PlainObject, findResult: () => Found): Promise<void> {
    try {
      await this.remoteService.call('Cards', call, body);
    } catch (cause) {
      if (!(cause instanceof AppError) || !isConnectionLevelError(cause) || this.session.aborted) throw cause;
      await isDoneWithin(LOOK_BACK_MS, syncNow('Card'));
      if (this.session.aborted || !(await findResult())) throw cause;
    }
  }

  private async bringCard(find: () => Found, { deferSync, deferUntilEvent }: RegistrationSync): Found {
    if (!deferSync) {
      await syncNow('Card');
      return find();
    }
    const request = (): void => this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Card' }, EMITTER);
    if (deferUntilEvent) {
      const forget = this.eventEmitter.once(deferUntilEvent, request);
      this.session.addEventListener('abort', forget);
    } else request();
    const card = await find();
    if (card) return card;
    // The person is a member by now, so a reply without the card is no reason to fail.
    await syncNow('Card');
    return find();
  }

  private async reported<R>(about: { masterId?: string; personId?: string; cardId?: string }, work: () => Promise<R>) {
    try {
      return await orCardFailure(about, work);
    } catch (cause) {
      if (cause instanceof AppError && !this.session.aborted) {
        const { code: errorCode, message: errorMessage } = cause;
        this.eventEmitter.emit(Events.CARD_REGISTRATION_FAILED, { ...about, errorCode, errorMessage }, EMITTER);
      }
      throw cause;
    }
  }
}
