/**
 * Everything that changes the bags of a card, for screens, widgets, pages and actions alike. While a checkout
 * works with a bag, nobody changes it: what was added in between would be emptied unpaid.
 */
import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { SharedRuns } from '@/core/util/sharedRuns';
import { DEFAULT_BAG, type BagService as SharedBagService } from '@/shared/bag/bagService';
import type { Bag } from './bag';
import type { BagPersistence, BagRecord } from './bagRecord';
import type { CheckoutRequest, CheckoutResult, PreparedCheckout } from './checkout';
import { CheckoutOrchestrator, newCheckoutId } from './checkout/orchestrator';
import { consequenceOf } from './checkout/refusals';
import type { OrderNote } from './openOrders';
import type { BagServices } from './service/keptBags';
import { type BagChange, BagObservers } from './service/observers';
import { leaveClosedPlace } from './service/presence';
import { PricedBags } from './service/pricedBags';

const changed = (): AppError =>
  new AppError({ code: COMMERCE.ORDER_PRICE_MISMATCH, message: 'The bag has changed meanwhile' });

const isSameContent = (stored: Bag, seen: BagRecord): boolean =>
  stored.totalPrice === seen.totalPrice &&
  stored.items.length === seen.items.length &&
  stored.items.every(({ id, quantity }, at) => seen.items[at]?.id === id && seen.items[at]?.quantity === quantity);

/** Whoever holds a bag without a checkout. */
const holderOf = (cardId: string, bagName: string): string => `${cardId}:${bagName}`;

export class BagService extends PricedBags implements SharedBagService {
  private readonly observers: BagObservers;
  private readonly orchestrator: CheckoutOrchestrator;
  private readonly preparations = new SharedRuns<PreparedCheckout>();

  constructor(persistence: BagPersistence, services: BagServices) {
    super(persistence, services);
    this.observers = new BagObservers(services.eventEmitter, this.follow);
    this.orchestrator = new CheckoutOrchestrator(services, {
      findBag: (cardId, bagName) => this.storage.find(cardId, bagName),
      clearBag: (cardId, bagName) => this.empty(cardId, bagName),
    });
  }

  protected onDispose(): void {
    this.observers.dispose();
    this.orchestrator.dispose();
  }

  // --- who looks at them, and who holds them

  /** While somebody looks at a bag it follows offers and check-ins. */
  observeBag(cardId: string, bagName: string = DEFAULT_BAG): void {
    this.observers.observe(cardId, bagName);
  }

  unobserveBag(cardId: string, bagName: string = DEFAULT_BAG): void {
    this.observers.unobserve(cardId, bagName);
  }

  isLocked(cardId: string, bagName?: string): boolean {
    return this.locks.isLocked(cardId, bagName);
  }

  /** Until `unlockBag`. A checkout locks its bag itself. */
  async lockBag(cardId: string, bagName: string = DEFAULT_BAG): Promise<void> {
    this.locks.lock(cardId, bagName, holderOf(cardId, bagName));
  }

  async unlockBag(cardId: string, bagName: string = DEFAULT_BAG): Promise<void> {
    this.unlock(holderOf(cardId, bagName));
  }

  // --- orders

  /** Locks the bag until the server has answered, or the person gives up (`cancelCheckout`). */
  prepareCheckout(request: CheckoutRequest): Promise<PreparedCheckout> {
    const { cardId, bagData } = request;
    const { name } = bagData;
    return this.preparations.run(`${cardId}:${name}`, async () => {
      const earlier = this.locks.find(cardId, name)?.checkoutId;
      if (earlier) {
        // Of one that somebody has walked away from nothing was sent; one that is on its way refuses.
        this.orchestrator.cancelCheckout(earlier, 'Prepared anew');
        this.locks.release(earlier);
      }
      await this.locks.requireFree(cardId, name);
      const checkoutId = newCheckoutId();
      this.locks.lock(cardId, name, checkoutId);
      try {
        // What came in after the person last saw the bag would be ordered unseen, or emptied unpaid.
        const stored = await this.storage.find(cardId, name);
        if (stored && !isSameContent(stored, bagData)) throw changed();
        return await this.orchestrator.prepareCheckout(request, checkoutId);
      } catch (cause) {
        this.locks.release(checkoutId);
        throw cause;
      }
    });
  }

  /** Orders what costs nothing. */
  async executeCheckout(checkoutId: string): Promise<CheckoutResult> {
    try {
      return await this.orchestrator.executeCheckout(checkoutId);
    } finally {
      this.unlock(checkoutId);
    }
  }

  /** After the payment sheet has paid. Never fails: whoever has paid gets an empty bag. */
  async finalizeCheckout(checkoutId: string, paymentResult?: unknown): Promise<CheckoutResult> {
    try {
      return await this.orchestrator.finalizeCheckout(checkoutId, paymentResult);
    } finally {
      this.unlock(checkoutId);
    }
  }

  /** The person has closed the payment sheet while the payment goes on. Who wants the bag then ends it. */
  leaveCheckout(checkoutId: string): void {
    this.locks.leave(checkoutId);
  }

  /** Nothing was sent, or the server has refused it. */
  async cancelCheckout(checkoutId: string, reason: string): Promise<void> {
    this.orchestrator.cancelCheckout(checkoutId, reason);
    this.unlock(checkoutId);
  }

  /** For an order of which the phone hears only after its checkout is gone. */
  readonly completeOrder = (note: OrderNote): Promise<void> => this.orchestrator.complete(note);

  /** Whoever is told that a price or an offer has changed finds that in the bag, or would be refused for ever. */
  readonly learnFromRefusal = async ({ orderId, cardId, bagName }: OrderNote, cause: unknown): Promise<void> => {
    this.orchestrator.releaseOffers(orderId);
    if (cause instanceof AppError) consequenceOf(cause)?.react?.(this.services.eventEmitter);
    if (!cardId || !bagName || !AppError.is(cause, COMMERCE.ORDER_PRICE_MISMATCH)) return;
    try {
      const bag = await this.storage.find(cardId, bagName);
      if (bag) await this.renewProducts(bag, bag.items);
    } catch (failure) {
      this.logger.warn('A bag keeps its old prices', { cardId, bagName }, failure);
    }
  };

  // --- inside

  private readonly follow = async (
    cardId: string,
    bagName: string,
    source: BagChange,
    data: unknown,
  ): Promise<void> => {
    if (this.isLocked(cardId, bagName)) return;
    try {
      if (source === 'inventoryUpdate') {
        await this.noteStock(cardId, bagName, data);
        return;
      }
      const before = await this.storage.find(cardId, bagName);
      const after = await this.refresh(cardId, bagName, source);
      if (source !== 'locationChange' || !after) return;
      const { fulfillment } = await this.storage.change(
        cardId,
        bagName,
        async (bag) => {
          await leaveClosedPlace(bag, this.rules);
          await this.rules.reprice(bag);
        },
        { isWorkedOut: true },
      );
      // Screens read the bag again at this event, and work its rules out again: without a change it would not end.
      if (JSON.stringify(before?.fulfillment) !== JSON.stringify(fulfillment)) {
        this.news.tell(Events.BAG_ITEM_UPDATED, after);
      }
    } catch (cause) {
      this.logger.error('A bag can’t follow what has happened', { cardId, bagName, source }, cause);
    }
  };

  /** Events that came in the meantime were passed over. */
  private unlock(checkoutId: string): void {
    const { cardId, bagName } = this.locks.release(checkoutId) ?? {};
    if (!cardId || !bagName) return;
    void this.refresh(cardId, bagName, 'unlocked').catch((cause: unknown) =>
      this.logger.warn('policy re-application failed after a checkout', { cardId, bagName }, cause),
    );
  }
}
