/**
 * Everything that changes the bags of a card, for screens, widgets, pages and actions alike. While a checkout
 * works with a bag, nobody changes it: what was added in between would be emptied unpaid.
 */
import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { SharedRuns } from '@/core/util/sharedRuns';
import type { PaymentMethod } from '@/payments/methods';
import type { SelectedPayment } from '@/payments/request';
import { DEFAULT_BAG, type BagService as SharedBagService } from '@/shared/bag/bagService';
import type { Bag } from './bag';
import type { BagPersistence } from './bagRecord';
import type { CheckoutRequest, CheckoutResult, CheckoutSession, PreparedCheckout } from './checkout/checkout';
import { CheckoutOrchestrator, newCheckoutId } from './checkout/orchestrator';
import { systemError } from './checkout/preparation';
import { generateStateHash, validateStateHash } from './checkout/stateHash';
import type { FulfillmentChoice } from './fulfillment/fulfillmentChoice';
import type { OrderNote } from './openOrders';
import { hearOfBags, hearOfOrders, isOrdered } from './orderedBags';
import type { Order } from './orders';
import { type BagServices, bagMissing } from './service/keptBags';
import { type BagChange, BagObservers } from './service/observers';
import { leaveClosedPlace } from './service/presence';
import { PricedBags } from './service/pricedBags';
import type { Through } from './through';
import { CheckoutMode } from './vocabulary';

const changed = (): AppError =>
  new AppError({ code: COMMERCE.ORDER_PRICE_MISMATCH, message: 'The bag has changed meanwhile' });

interface CheckoutChoice {
  readonly paymentMethod?: PaymentMethod;
  /** The bag takes it over first. */
  readonly fulfillmentMethod?: FulfillmentChoice;
  readonly mode?: CheckoutMode;
  readonly through?: Through;
}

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
      hearOfBags,
      clearBag: (cardId, bagName, left) => this.empty(cardId, bagName, left),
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

  /** Before anybody orders: what another phone has ordered meanwhile is no longer in the bag. */
  hearOfOrders(): Promise<void> {
    return hearOfOrders(this.services.widgetDataRepository, this);
  }

  /** Also a bag that somebody has looked at a while ago. */
  isOrdered(bag: Pick<Bag, 'cardId' | 'items'>): Promise<boolean> {
    return isOrdered(bag, this.services.widgetDataRepository);
  }

  /** Locks the bag until the server has answered, or the person gives up (`cancelCheckout`). */
  prepareCheckout(request: CheckoutRequest): Promise<PreparedCheckout> {
    return this.begin(request, (checkoutId) => this.orchestrator.prepareCheckout(request, checkoutId));
  }

  /** For whoever has no screen for it: `executeCheckout` then orders the bag as it is, and pays it, too. */
  async initiateCheckout(
    cardId: string,
    bagName: string = DEFAULT_BAG,
    { paymentMethod: method, fulfillmentMethod, mode = CheckoutMode.ORDERPAY, through }: CheckoutChoice = {},
  ): Promise<string> {
    const userId = this.services.personService.getPerson()?.id;
    if (!userId) throw systemError('No authenticated person');
    await this.hearOfOrders();
    if (fulfillmentMethod) await this.updateFulfillment(cardId, bagName, fulfillmentMethod);
    const bag = await this.refresh(cardId, bagName);
    if (!bag) throw bagMissing();
    const { guest, totalPrice: amount } = bag;
    const payments = method && [{ method, amount }];
    const request = { cardId, bagData: bag.toJSON(), mode, userId, through, guest, payments };
    const { checkoutId } = await this.begin(request, (id) => this.orchestrator.initiateCheckout(request, id));
    this.news.tellOfCheckout(bag);
    return checkoutId;
  }

  getCheckoutSession(checkoutId: string): CheckoutSession | undefined {
    return this.orchestrator.getCheckoutSession(checkoutId);
  }

  /** Null once it has ended. */
  getCheckoutStatus(checkoutId: string): CheckoutSession | null {
    return this.getCheckoutSession(checkoutId) ?? null;
  }

  /** What was ordered, as the server gets it. */
  getOrderData(checkoutId: string): Order | undefined {
    return this.getCheckoutSession(checkoutId)?.payload.order;
  }

  private begin(
    { cardId, bagData }: CheckoutRequest,
    prepare: (checkoutId: string) => Promise<PreparedCheckout>,
  ): Promise<PreparedCheckout> {
    const { name } = bagData;
    return this.preparations.run(`${cardId}:${name}`, async () => {
      const earlier = this.locks.find(cardId, name)?.checkoutId;
      if (earlier && this.getCheckoutSession(earlier)) {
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
        if (stored && !validateStateHash(stored.toJSON(), generateStateHash(bagData))) throw changed();
        return await prepare(checkoutId);
      } catch (cause) {
        this.locks.release(checkoutId);
        throw cause;
      }
    });
  }

  /** Orders what costs nothing, or what was said to be paid how. */
  executeCheckout(checkoutId: string): Promise<CheckoutResult> {
    return this.execute(checkoutId);
  }

  /** Vouchers and balances pay their parts, another method the rest. */
  async executeCheckoutWithMultiPayment(
    checkoutId: string,
    payments: readonly SelectedPayment[],
  ): Promise<CheckoutResult> {
    if (this.getCheckoutSession(checkoutId)?.decision.skipPayment)
      throw systemError('Multi-payment checkout not available for FREE or ZERO_TOTAL orders');
    return this.execute(checkoutId, payments);
  }

  private async execute(checkoutId: string, payments?: readonly SelectedPayment[]): Promise<CheckoutResult> {
    try {
      return await this.orchestrator.executeCheckout(checkoutId, payments);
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

  /** The person has closed the sheet while the payment or the order goes on. Who wants the bag then ends it. */
  leaveCheckout(checkoutId: string): void {
    this.locks.leave(checkoutId);
    const { openOrders } = this.services;
    const sent = openOrders.findByCheckout(checkoutId);
    if (sent) openOrders.leave(sent.orderId);
  }

  /** Nothing was sent, or the server has refused it. */
  async cancelCheckout(checkoutId: string, reason: string): Promise<void> {
    this.orchestrator.cancelCheckout(checkoutId, reason);
    this.unlock(checkoutId);
  }

  /** For an order of which the phone hears only after its checkout is gone. */
  readonly completeOrder = (note: OrderNote): Promise<void> => this.orchestrator.complete(note);

  /** Whoever is told that a price or an offer has changed finds that in the bag, or would be refused for ever. */
  readonly learnFromRefusal = async (note: OrderNote, cause: unknown): Promise<void> => {
    this.orchestrator.learnFromRefusal(note, cause);
    const { cardId, bagName } = note;
    if (!cardId || !bagName || !AppError.is(cause, COMMERCE.ORDER_PRICE_MISMATCH)) return;
    try {
      await this.hearOfOrders();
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
