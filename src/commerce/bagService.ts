/**
 * Everything that changes the bags of a card, for screens, widgets, pages and actions alike. While a checkout
 * works with a bag, nobody changes it: what was added in between would be emptied unpaid.
 */
import { AppError, toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, REPOSITORY, SYSTEM } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { DEFAULT_BAG, type BagService as SharedBagService } from '@/shared/bag/bagService';
import type { Bag } from './bag';
import type { BagPolicy } from './bagPolicy';
import type { BagAddon, BagItem, BagPersistence, BagRecord } from './bagRecord';
import type { CheckoutRequest, CheckoutResult, PreparedCheckout } from './checkout';
import { CheckoutOrchestrator, type CheckoutSources, newCheckoutId } from './checkout/orchestrator';
import { consequenceOf } from './checkout/refusals';
import type { FulfillmentChoice } from './fulfillmentChoice';
import type { OrderNote } from './openOrders';
import { lookupByVariant } from './products';
import { mapMethodToFulfillmentInfo } from './service/fulfillments';
import { BagLocks } from './service/locks';
import { BagNews } from './service/news';
import { type BagChange, BagObservers } from './service/observers';
import { closedUntil, leaveClosedPlace } from './service/presence';
import { putReceipt } from './service/receipts';
import { BagRules, type RuleSources } from './service/rules';
import { BagDataService, type BagDataSources } from './storage/bagDataService';
import { transformItem } from './storage/newItem';
import type { Through } from './through';
import { FulfillmentType } from './vocabulary';

const EMITTER = 'BagService';
const log = logger(EMITTER);

/** What a shop has no more of than `quantity`. */
export interface OutOfStock {
  readonly variantId?: string;
  readonly sku?: string;
  readonly quantity?: number;
}

export interface BagServices extends BagDataSources, RuleSources, CheckoutSources {
  readonly cardRepository: BagDataSources['cardRepository'] & RuleSources['cardRepository'];
  readonly cardMasterRepository: RuleSources['cardMasterRepository'];
  readonly rewardService: { projectUpsellOpportunity(cardId: string, bag: unknown): Promise<unknown> };
}

interface PolicyOptions {
  readonly guest?: boolean;
}

const changed = (): AppError =>
  new AppError({ code: COMMERCE.ORDER_PRICE_MISMATCH, message: 'The bag has changed meanwhile' });

const isSameContent = (stored: Bag, seen: BagRecord): boolean =>
  stored.totalPrice === seen.totalPrice &&
  stored.items.length === seen.items.length &&
  stored.items.every(({ id, quantity }, at) => seen.items[at]?.id === id && seen.items[at]?.quantity === quantity);

const bagMissing = (): AppError => new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Bag not found' });

/** Failures with a code say enough; the others say at least what was tried. */
async function attempting<Answer>(operation: string, work: () => Promise<Answer>): Promise<Answer> {
  try {
    return await work();
  } catch (cause) {
    if (cause instanceof AppError) throw cause;
    const message = `Failed to ${operation}: ${messageOr(cause)}`;
    throw new AppError({ code: REPOSITORY.REPOSITORY_OPERATION_FAILED, message, cause });
  }
}

export class BagService implements SharedBagService {
  private readonly storage: BagDataService;
  private readonly observers: BagObservers;
  private readonly orchestrator: CheckoutOrchestrator;
  private readonly preparations = new SharedRuns<PreparedCheckout>();
  private readonly rules: BagRules;
  private readonly locks: BagLocks;
  private readonly news: BagNews;

  constructor(
    persistence: BagPersistence,
    private readonly services: BagServices,
  ) {
    this.storage = new BagDataService(persistence, services);
    this.rules = new BagRules(services);
    this.locks = new BagLocks(services.openOrders);
    this.news = new BagNews(services.eventEmitter);
    this.observers = new BagObservers(services.eventEmitter, this.follow);
    this.orchestrator = new CheckoutOrchestrator(services, {
      findBag: (cardId, bagName) => this.storage.find(cardId, bagName),
      clearBag: (cardId, bagName) => this.empty(cardId, bagName),
    });
  }

  dispose(): void {
    this.observers.dispose();
    this.orchestrator.dispose();
  }

  // --- bags

  getBagByName(cardId: string, bagName: string): Promise<Bag | null> {
    return this.storage.find(cardId, bagName);
  }

  getCurrentBag(cardId: string): Promise<Bag | null> {
    return this.storage.find(cardId);
  }

  createBag(cardId: string, bagName: string = DEFAULT_BAG): Promise<Bag> {
    return attempting('create bag', async () => {
      await this.locks.requireFree(cardId, bagName);
      const bag = await this.storage.createBag(cardId, bagName);
      this.news.tell(Events.BAG_CREATED, bag);
      return bag;
    });
  }

  /** With its prices and discounts, but kept nowhere. */
  async buildTransientBag(
    cardId: string,
    { items = [], policy, currency }: { items?: readonly PlainObject[]; policy?: BagPolicy; currency?: string },
  ): Promise<Bag> {
    const bag = await this.storage.buildTransientBag(cardId, items, currency);
    if (policy?.offers?.length) await this.rules.apply(bag, policy);
    return bag;
  }

  switchCurrentBag(cardId: string, bagName: string): Promise<void> {
    return this.storage.switchCurrentBag(cardId, bagName);
  }

  async clearBag(cardId: string, bagName: string): Promise<Bag> {
    await this.locks.requireFree(cardId, bagName);
    return this.empty(cardId, bagName);
  }

  // --- what is in them

  addItem(
    cardId: string,
    bagName: string,
    given: PlainObject,
    { toast, through }: { toast?: boolean; through?: Through } = {},
  ): Promise<Bag> {
    return attempting('add item to bag', async () => {
      await this.locks.requireFree(cardId, bagName);
      const item = transformItem(given);
      let itemId = item.id;
      const { bag, isNew } = await this.storage.changeOrCreate(cardId, bagName, (held) => {
        this.locks.refuse(cardId, bagName);
        // Whether it gets a receipt is decided anew for each filling.
        if (held.items.length === 0 && (held.receiptAutoLoaded || held.receipt?.taxId)) {
          held.receipt = undefined;
          held.receiptAutoLoaded = undefined;
        }
        itemId = held.addItem(item);
        held.through ??= through;
        return this.rules.reprice(held);
      });
      if (isNew) this.news.tell(Events.BAG_CREATED, bag);
      this.news.tellOfItem(bag, { ...item, id: itemId }, toast);
      return bag;
    });
  }

  async removeItem(cardId: string, bagName: string, itemId: string): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.removeItem(itemId));
    this.news.tell(Events.BAG_ITEM_REMOVED, bag, { itemId, totalItems: bag.itemCount });
    return bag;
  }

  /** 0 removes the line. */
  async updateItemQuantity(cardId: string, bagName: string, itemId: string, quantity: number): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.updateItemQuantity(itemId, quantity));
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { itemId, quantity });
    return bag;
  }

  async updateItem(cardId: string, bagName: string, itemId: string, updates: PlainObject): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.updateItem(itemId, updates));
    const { price: _price, discount: _discount, ...changes } = updates;
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { itemId, updates: changes });
    return bag;
  }

  /** One line in the ways that the person wants it now, all of them or none. */
  async configureItem(
    cardId: string,
    bagName: string,
    itemId: string,
    ways: readonly Partial<BagItem>[],
  ): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.configureItem(itemId, ways));
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { itemId });
    return bag;
  }

  /** What a refused order says is not there. */
  async applyInventory(cardId: string, bagName: string, items: readonly OutOfStock[]): Promise<void> {
    const setAt = new Date().toISOString();
    const marksFor = (bag: Bag) =>
      items.flatMap(({ variantId, sku, quantity = 0 }) => {
        const known =
          sku || bag.items.find((item) => variantId && item.variantId === String(variantId) && item.sku)?.sku;
        if (!known) log.warn('applyInventory: unresolved sku for OOS item, skipping', { variantId, sku });
        return known ? [[known, { supply: quantity, setAt }] as const] : [];
      });
    const before = await this.storage.find(cardId, bagName);
    if (!before || marksFor(before).length === 0) return;
    const note = (bag: Bag): void => {
      bag.inventory = { ...bag.inventory, ...Object.fromEntries(marksFor(bag)) };
    };
    this.news.tell(Events.BAG_ITEM_UPDATED, await this.storage.change(cardId, bagName, note, { isWorkedOut: true }));
  }

  // --- what goes with them

  async setAddon(cardId: string, bagName: string, addon: BagAddon | PlainObject | null): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.setAddon(addon));
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { addon: bag.addon });
    return bag;
  }

  /** Without a tax id there is no receipt. What else the form asked for goes to the recipient. */
  async setReceipt(cardId: string, bagName: string, receipt: PlainObject | null): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => putReceipt(held, receipt));
    this.tellOfReceipt(bag);
    return bag;
  }

  /** Null takes it out, and none is proposed again. Fails with "place_closed" where nobody would serve the person. */
  async updateFulfillment(cardId: string, bagName: string, choice: FulfillmentChoice | null): Promise<Bag> {
    await this.locks.requireFree(cardId, bagName);
    const placeId = choice?.type === FulfillmentType.DIGITAL ? undefined : choice?.location?.id;
    const place = placeId ? await this.services.placeService.getPlaceById(placeId) : null;
    const closed = choice && place && closedUntil(place, choice.type, choice.scheduledRange?.minTime);
    if (closed) throw new AppError({ code: COMMERCE.PLACE_CLOSED, message: 'Place is closed', details: closed });
    const ofCard = placeId ? await this.rules.findPlace(cardId, placeId) : null;
    this.rules.setFulfillmentWanted(cardId, bagName, choice !== null);
    const bag = await this.change(cardId, bagName, (held) => {
      held.fulfillment = choice ? mapMethodToFulfillmentInfo(choice, held, ofCard) : undefined;
    });
    this.news.tell(Events.BAG_ITEM_UPDATED, bag);
    return bag;
  }

  // --- what they cost

  /** Works out discounts, gifts, fulfillment and totals. The same rules twice give the same bag. */
  async applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: BagPolicy,
    source = 'generic',
    { guest }: PolicyOptions = {},
  ): Promise<Bag> {
    let isReceiptNew = false;
    try {
      const apply = async (bag: Bag): Promise<void> => {
        if (source === 'widget') {
          bag.isWidget = true;
          bag.widgetPolicy = policy;
        }
        isReceiptNew = await this.rules.apply(bag, policy, guest);
      };
      // Whoever only looks at a bag must not send it: it may have been paid on another phone.
      const bag = await this.storage.change(cardId, bagName, apply, { isWorkedOut: true });
      if (isReceiptNew) this.tellOfReceipt(bag);
      return bag;
    } catch (cause) {
      const message = `Failed to apply policy to bag: ${messageOr(cause)}`;
      throw new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message, details: toAppError(cause).details, cause });
    }
  }

  /**
   * Applies the rules that hold now: the program's, or a widget's, with the person's offers. Null without the bag.
   * A card that is out of use, or whose program has no rules for bags, leaves the bag as it is.
   */
  async refresh(cardId: string, bagName: string, source = 'refresh', options: PolicyOptions = {}): Promise<Bag | null> {
    const bag = await this.storage.find(cardId, bagName);
    if (!bag) return null;
    const policy = await this.rules.findPolicy(bag);
    return policy ? this.applyPolicyToBag(cardId, bagName, policy, source, options) : bag;
  }

  /** Until `resetOffers`, in all bags of the card. */
  async removeDiscount(cardId: string, bagName: string, offerMasterId: string, offerId?: string): Promise<Bag> {
    const bag = await this.storage.find(cardId, bagName);
    if (!bag) throw bagMissing();
    const discount = bag.discountsApplied.find((held) =>
      offerId ? held.offerId === offerId : held.offerMasterId === offerMasterId,
    );
    this.rules.removedOffers.add(cardId, { offerId, masterId: offerMasterId, multiple: discount?.multiple === true });
    try {
      return (await this.refresh(cardId, bagName, 'removeDiscount')) ?? bag;
    } catch (cause) {
      log.warn('policy re-application failed in removeDiscount', { cardId, bagName }, cause);
      return bag;
    }
  }

  /** Whether the person has taken offers out, which `resetOffers` brings back. */
  hasRemovedOffers(cardId: string): boolean {
    return this.rules.removedOffers.has(cardId);
  }

  async resetOffers(cardId: string, bagName: string): Promise<Bag> {
    this.rules.removedOffers.forget(cardId);
    const bag = await this.refresh(cardId, bagName, 'resetOffers');
    if (!bag) throw bagMissing();
    return bag;
  }

  /** What is missing to the next reward. */
  async calculateUpsellOpportunity(cardId: string, bagName: string, given?: Bag): Promise<unknown> {
    const bag = given ?? (await this.storage.find(cardId, bagName));
    if (!bag) throw bagMissing();
    return this.services.rewardService.projectUpsellOpportunity(cardId, bag.toJSON());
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
  readonly learnFromRefusal = async ({ cardId, bagName }: OrderNote, cause: unknown): Promise<void> => {
    if (cause instanceof AppError) consequenceOf(cause)?.react?.(this.services.eventEmitter);
    if (!cardId || !bagName || !AppError.is(cause, COMMERCE.ORDER_PRICE_MISMATCH)) return;
    try {
      await this.renewPrices(cardId, bagName);
    } catch (failure) {
      log.warn('A bag keeps its old prices', { cardId, bagName }, failure);
    }
  };

  // --- inside

  /** Also in a locked bag: its order was refused. What the shop doesn't know keeps its price. */
  private async renewPrices(cardId: string, bagName: string): Promise<void> {
    const bag = await this.storage.find(cardId, bagName);
    const variantIds = bag?.items.flatMap(({ variantId }) => variantId ?? []) ?? [];
    const master = await this.services.cardMasterRepository.findById(bag?.masterId ?? '');
    const states = await lookupByVariant(variantIds, master?.tenant?.code ?? undefined);
    const prices = new Map(states.map(({ variantId, unitPrice }) => [variantId, unitPrice]));
    const renew = (held: Bag): Promise<void> => {
      for (const { id, variantId = '' } of held.items) {
        const unitPrice = prices.get(variantId);
        if (unitPrice) held.updateItem(id, { unitPrice });
      }
      return this.rules.reprice(held);
    };
    this.news.tell(Events.BAG_ITEM_UPDATED, await this.storage.change(cardId, bagName, renew, { isWorkedOut: true }));
  }

  private readonly follow = async (cardId: string, bagName: string, source: BagChange): Promise<void> => {
    if (this.isLocked(cardId, bagName)) return;
    try {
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
      log.error('A bag can’t follow what has happened', { cardId, bagName, source }, cause);
    }
  };

  /** Events that came in the meantime were passed over. */
  private unlock(checkoutId: string): void {
    const { cardId, bagName } = this.locks.release(checkoutId) ?? {};
    if (!cardId || !bagName) return;
    void this.refresh(cardId, bagName, 'unlocked').catch((cause: unknown) =>
      log.warn('policy re-application failed after a checkout', { cardId, bagName }, cause),
    );
  }

  private change(cardId: string, bagName: string, edit: (bag: Bag) => void): Promise<Bag> {
    return attempting('change bag', async () => {
      await this.locks.requireFree(cardId, bagName);
      return this.storage.change(cardId, bagName, (bag) => {
        // Its turn may have come only after a checkout has begun.
        this.locks.refuse(cardId, bagName);
        edit(bag);
        return this.rules.reprice(bag);
      });
    });
  }

  /** Also a locked one: its order stands. */
  private async empty(cardId: string, bagName: string): Promise<Bag> {
    const bag = await this.storage.change(cardId, bagName, (held) => held.empty());
    this.news.tell(Events.BAG_CLEARED, bag);
    // The person's other phones would offer it to be paid again.
    this.services.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'WidgetData' }, 'BagService');
    return bag;
  }

  /** The next receipt is proposed with it, unless somebody else ordered. */
  private tellOfReceipt(bag: Bag): void {
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { receipt: bag.receipt });
    const taxId = getText(bag.receipt, 'taxId');
    if (!taxId || bag.guest) return;
    void this.services.userSettingsRepository
      .setTaxPreference(taxId)
      .catch((cause: unknown) => log.warn('A tax id is not remembered', {}, cause));
  }
}
