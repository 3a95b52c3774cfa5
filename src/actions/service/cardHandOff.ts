/**
 * Runs what waited for a card as soon as the person has it.
 *
 * The card is there before the person is done with getting it: the form is still open, the card still
 * flies to its place. So nothing runs while anybody asks not to be disturbed, and for as long as it
 * runs, this asks for the same. Time does not run out on an action while something is open, either:
 * that may be the very form.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { delay } from '@/core/util/timing';
import { type Card, isCardActive } from '@/data/records/cards/card';
import { DND_ALL, lock, release, selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { needsRegistration } from '../command/heldCards';
import type { CommandServices, ServicesOf } from '../command/services';
import { type PendingAction, PendingActions } from './pendingActions';

const EMITTER = 'ActionService';
const CARD_WAIT_MS = 3000;
const CARD_LOOK_MS = 100;

const log = logger(EMITTER);

const isDisturbing = (): boolean => selectLocks(store.getState()).length > 0;

interface ReadyCard {
  readonly cardId: string;
  readonly masterId: string;
}

export class CardHandOff {
  private readonly pending = new PendingActions();
  /** Cards that have come while their actions could not run yet, by program. */
  private readonly ready = new Map<string, string>();
  private readonly releases: ReadonlyArray<() => void>;
  private isReplaying = false;
  private isOver = false;

  constructor(
    private readonly eventEmitter: EventBus,
    private readonly servicesOf: ServicesOf<CommandServices>,
  ) {
    this.releases = [
      eventEmitter.on(Events.CARD_CREATED, this.onCardReady, EMITTER),
      eventEmitter.on(Events.CARD_REGISTRATION_COMPLETE, this.onCardReady, EMITTER),
      eventEmitter.on(Events.CARD_ZARBO_DECLINE, ({ masterId }) => this.pending.drain(masterId), EMITTER),
      eventEmitter.on(Events.SYNC_MODEL_COMPLETED, this.onSynchronized, EMITTER),
      store.subscribe(() => this.goOn()),
    ];
  }

  hold(masterId: string, action: PendingAction): void {
    if (!this.isOver) this.pending.add(masterId, action);
  }

  dispose(): void {
    this.isOver = true;
    for (const end of this.releases) end();
    this.pending.clear();
    this.ready.clear();
  }

  private readonly onCardReady = ({ cardId, masterId }: Partial<ReadyCard>): void => {
    this.sweep();
    if (!cardId || !masterId || !this.pending.has(masterId)) return;
    this.ready.set(masterId, cardId);
    this.goOn();
  };

  /** Cards that were joined at the till or on another phone come without an event of their own. */
  private readonly onSynchronized = async ({ models }: { models: readonly string[] }): Promise<void> => {
    if (!models.includes('Card')) return;
    this.sweep();
    for (const masterId of this.pending.masterIds) {
      const cards = await this.servicesOf().cardRepository.findByMasterIds([masterId]);
      const card = cards.find((candidate) => isCardActive(candidate));
      if (card) this.onCardReady({ cardId: card.id, masterId });
    }
  };

  private sweep(): void {
    if (!isDisturbing()) this.pending.sweep();
  }

  /** The hold is taken at once: whoever else waits for this moment looks a moment later. */
  private goOn(): void {
    if (this.isReplaying || this.isOver || this.ready.size === 0 || isDisturbing()) return;
    this.isReplaying = true;
    store.dispatch(lock(DND_ALL));
    void this.replayAll().finally(() => {
      this.isReplaying = false;
      // The holds of the next person are not this one's to release.
      if (this.isOver) return;
      store.dispatch(release(DND_ALL));
      this.eventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_ALL }, EMITTER);
    });
  }

  private async replayAll(): Promise<void> {
    for (let next = this.takeReady(); next; next = this.takeReady()) {
      try {
        const card = await this.findUsableCard(next);
        if (card) await this.replay(card, this.pending.drain(next.masterId));
      } catch (cause) {
        log.warn('latch.failed', { masterId: next.masterId }, cause);
      }
    }
  }

  /** One that fails doesn't keep the others from running. */
  private async replay(card: Card, actions: readonly PendingAction[]): Promise<void> {
    for (const { id, replay } of actions) {
      if (this.isOver) return;
      await replay(card).catch((cause: unknown) => log.warn('latch.replay.failed', { id }, cause));
    }
  }

  private takeReady(): ReadyCard | undefined {
    const [entry] = this.ready;
    if (!entry || this.isOver) return undefined;
    const [masterId, cardId] = entry;
    this.ready.delete(masterId);
    return { masterId, cardId };
  }

  /** One that has ended, is hidden or still has to be registered is no use yet; its actions wait on. */
  private async findUsableCard({ cardId, masterId }: ReadyCard): Promise<Card | null> {
    const card = await this.waitForCard(cardId);
    if (!card) {
      log.warn('latch.card_not_visible_keep_bucket', { masterId, cardId });
      return null;
    }
    if (!isCardActive(card)) return null;
    const cardMaster = await this.servicesOf().cardMasterService.findById(masterId);
    return cardMaster && needsRegistration(card, cardMaster) ? null : card;
  }

  private async waitForCard(cardId: string): Promise<Card | null> {
    const { cardRepository } = this.servicesOf();
    for (const deadline = Date.now() + CARD_WAIT_MS; ; await delay(CARD_LOOK_MS)) {
      const card = await cardRepository.findById(cardId);
      if (card || this.isOver || Date.now() >= deadline) return card ?? null;
    }
  }
}
