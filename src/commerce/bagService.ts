/**
 * Everything that changes the bags of a card, for screens, widgets, pages and actions alike. While a checkout
 * works with a bag, nobody changes it: what was added in between would be emptied unpaid.
 */
import { AppError, toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, REPOSITORY, SYSTEM } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { Place } from '@/data/records/places/place';
import { DEFAULT_BAG, type BagService as SharedBagService } from '@/shared/bag/bagService';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import type { Bag } from './bag';
import type { BagPolicy } from './bagPolicy';
import type { BagAddon, BagPersistence } from './bagRecord';
import type { CheckoutRequest, CheckoutResult, PreparedCheckout } from './checkout';
import { CheckoutOrchestrator, type CheckoutSources } from './checkout/orchestrator';
import type { FulfillmentChoice } from './fulfillmentChoice';
import type { OrderNote } from './openOrders';
import { bagPolicyOf, currencyCodeOf } from './programs';
import { mapMethodToFulfillmentInfo, repriceFulfillment } from './service/fulfillments';
import { type BagNews, BagObservers } from './service/observers';
import { applyOffers } from './service/offers';
import { buildBagPolicy } from './service/policy';
import { addTableFee, closedUntil, followCheckIn, leaveClosedPlace, type PresenceSources } from './service/presence';
import { autoLoadReceipt, putReceipt, type ReceiptSources } from './service/receipts';
import { RemovedOffers } from './service/removedOffers';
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

export interface BagServices
  extends BagDataSources,
    ReceiptSources,
    Pick<PresenceSources, 'spotSessionManager'>,
    CheckoutSources {
  readonly eventEmitter: EventBus;
  readonly cardRepository: BagDataSources['cardRepository'] &
    ReceiptSources['cardRepository'] & { findOneActiveById(id: string): Promise<Card | null> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  readonly offerRepository: { findValidDiscountOffers(cardId: string): Promise<readonly Offer[]> };
  readonly placeListService: { getPlacesForCard(cardId: string): Promise<readonly Place[]> };
  readonly rewardService: { projectUpsellOpportunity(cardId: string, bag: unknown): Promise<unknown> };
}

interface PolicyOptions {
  readonly guest?: boolean;
}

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
  private readonly removedOffers = new RemovedOffers();
  /** Bags whose fulfillment the person took out: none is proposed again. */
  private readonly withoutFulfillment = new Set<string>();
  /** By the bag's key, the checkouts that work with it. */
  private readonly locks = new Map<string, string>();

  constructor(
    persistence: BagPersistence,
    private readonly services: BagServices,
  ) {
    this.storage = new BagDataService(persistence, services);
    this.observers = new BagObservers(services.eventEmitter, this.follow);
    this.orchestrator = new CheckoutOrchestrator(services, {
      findBag: (cardId, bagName) => this.storage.find(cardId, bagName),
      clearBag: (cardId, bagName) => this.empty(cardId, bagName),
    });
  }

  dispose(): void {
    this.observers.dispose();
    this.orchestrator.dispose();
    this.locks.clear();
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
      await this.requireFree(cardId, bagName);
      const bag = await this.storage.createBag(cardId, bagName);
      this.publish(Events.BAG_CREATED, bag);
      return bag;
    });
  }

  /** With its prices and discounts, but kept nowhere. */
  async buildTransientBag(
    cardId: string,
    { items = [], policy, currency }: { items?: readonly PlainObject[]; policy?: BagPolicy; currency?: string },
  ): Promise<Bag> {
    const bag = await this.storage.buildTransientBag(cardId, items, currency);
    if (policy?.offers?.length) await this.applyRules(bag, policy);
    return bag;
  }

  switchCurrentBag(cardId: string, bagName: string): Promise<void> {
    return this.storage.switchCurrentBag(cardId, bagName);
  }

  async clearBag(cardId: string, bagName: string): Promise<Bag> {
    await this.requireFree(cardId, bagName);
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
      await this.requireFree(cardId, bagName);
      const item = transformItem(given);
      const { bag, isNew } = await this.storage.changeOrCreate(cardId, bagName, (held) => {
        // Whether it gets a receipt is decided anew for each filling.
        if (held.items.length === 0 && (held.receiptAutoLoaded || held.receipt?.taxId)) {
          held.receipt = undefined;
          held.receiptAutoLoaded = undefined;
        }
        held.addItem(item);
        held.through ??= through;
      });
      if (isNew) this.publish(Events.BAG_CREATED, bag);
      this.tellOfItem(bag, item, toast);
      return bag;
    });
  }

  async removeItem(cardId: string, bagName: string, itemId: string): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.removeItem(itemId));
    this.publish(Events.BAG_ITEM_REMOVED, bag, { itemId, totalItems: bag.itemCount });
    return bag;
  }

  /** 0 removes the line. */
  async updateItemQuantity(cardId: string, bagName: string, itemId: string, quantity: number): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.updateItemQuantity(itemId, quantity));
    this.publish(Events.BAG_ITEM_UPDATED, bag, { itemId, quantity });
    return bag;
  }

  async updateItem(cardId: string, bagName: string, itemId: string, updates: PlainObject): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.updateItem(itemId, updates));
    const { price: _price, discount: _discount, ...changes } = updates;
    this.publish(Events.BAG_ITEM_UPDATED, bag, { itemId, updates: changes });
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
    this.publish(Events.BAG_ITEM_UPDATED, await this.storage.change(cardId, bagName, note, { isCurrent: false }));
  }

  // --- what goes with them

  async setAddon(cardId: string, bagName: string, addon: BagAddon | PlainObject | null): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.setAddon(addon));
    this.publish(Events.BAG_ITEM_UPDATED, bag, { addon: bag.addon });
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
    await this.requireFree(cardId, bagName);
    const placeId = choice?.type === FulfillmentType.DIGITAL ? undefined : choice?.location?.id;
    const place = placeId ? await this.services.placeService.getPlaceById(placeId) : null;
    const closed = choice && place && closedUntil(place, choice.type, choice.scheduledRange?.minTime);
    if (closed) throw new AppError({ code: COMMERCE.PLACE_CLOSED, message: 'Place is closed', details: closed });
    const ofCard = placeId ? await this.findPlace(cardId, placeId) : null;
    const key = keyOf(cardId, bagName);
    if (choice) this.withoutFulfillment.delete(key);
    else this.withoutFulfillment.add(key);
    const bag = await this.change(cardId, bagName, (held) => {
      held.fulfillment = choice ? mapMethodToFulfillmentInfo(choice, held, ofCard) : undefined;
      held.calculateTotals();
    });
    this.publish(Events.BAG_ITEM_UPDATED, bag);
    return bag;
  }

  // --- what they cost

  /** Works out discounts, gifts, fulfillment and totals. The same rules twice give the same bag. */
  async applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: BagPolicy,
    source = 'generic',
    options: PolicyOptions = {},
  ): Promise<Bag> {
    let isReceiptNew = false;
    try {
      const apply = async (bag: Bag): Promise<void> => {
        if (source === 'widget') bag.isWidget = true;
        isReceiptNew = await this.applyRules(bag, policy, options);
      };
      const bag = await this.storage.change(cardId, bagName, apply, { isCurrent: false });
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
    const { cardRepository, cardMasterRepository, offerRepository } = this.services;
    const card = await cardRepository.findOneActiveById(cardId);
    const master = card && (await cardMasterRepository.findById(card.masterId));
    if (!master?.bagPolicy) return bag;
    const [image] = master.images;
    const policy = buildBagPolicy({
      isWidgetBag: bag.isWidget && bag.policy !== undefined,
      existingPolicy: bag.policy,
      staticPolicy: bagPolicyOf(master),
      memberOffers: await offerRepository.findValidDiscountOffers(cardId),
      fallbackImage: image?.front || image?.thumbnail || undefined,
      cardCurrency: currencyCodeOf(master),
    });
    return this.applyPolicyToBag(cardId, bagName, policy, source, options);
  }

  /** Until `resetOffers`, in all bags of the card. */
  async removeDiscount(cardId: string, bagName: string, offerMasterId: string, offerId?: string): Promise<Bag> {
    const bag = await this.storage.find(cardId, bagName);
    if (!bag) throw bagMissing();
    const discount = bag.discountsApplied.find((held) =>
      offerId ? held.offerId === offerId : held.offerMasterId === offerMasterId,
    );
    this.removedOffers.add(cardId, { offerId, masterId: offerMasterId, multiple: discount?.multiple === true });
    try {
      return (await this.refresh(cardId, bagName, 'removeDiscount')) ?? bag;
    } catch (cause) {
      log.warn('policy re-application failed in removeDiscount', { cardId, bagName }, cause);
      return bag;
    }
  }

  async resetOffers(cardId: string, bagName: string): Promise<Bag> {
    this.removedOffers.forget(cardId);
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

  /** While somebody looks at a bag it follows offers, rewards and check-ins. */
  observeBag(cardId: string, bagName: string = DEFAULT_BAG): void {
    this.observers.observe(cardId, bagName);
  }

  unobserveBag(cardId: string, bagName: string = DEFAULT_BAG): void {
    this.observers.unobserve(cardId, bagName);
  }

  isLocked(cardId: string, bagName?: string): boolean {
    const isHeld = bagName
      ? this.locks.has(keyOf(cardId, bagName))
      : [...this.locks.keys()].some((key) => key.startsWith(keyOf(cardId, '')));
    return isHeld || this.services.openOrders.findByBag(cardId, bagName).length > 0;
  }

  // --- orders

  /** Locks the bag until the server has answered, or the person gives up (`cancelCheckout`). */
  async prepareCheckout(request: CheckoutRequest): Promise<PreparedCheckout> {
    const { cardId, bagData } = request;
    const key = keyOf(cardId, bagData.name);
    const earlier = this.locks.get(key);
    if (earlier) {
      // Of one that somebody has walked away from nothing was sent; one that is on its way refuses.
      this.orchestrator.cancelCheckout(earlier, 'Prepared anew');
      this.locks.delete(key);
    }
    await this.requireFree(cardId, bagData.name);
    const prepared = await this.orchestrator.prepareCheckout(request);
    this.locks.set(key, prepared.checkoutId);
    return prepared;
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

  /** Nothing was sent, or the server has refused it. */
  async cancelCheckout(checkoutId: string, reason: string): Promise<void> {
    this.orchestrator.cancelCheckout(checkoutId, reason);
    this.unlock(checkoutId);
  }

  /** For an order of which the phone hears only after its checkout is gone. */
  readonly completeOrder = (note: OrderNote): Promise<void> => this.orchestrator.complete(note);

  // --- inside

  /** The rules in their order: where it goes decides what that costs, and both decide which discounts it earns. */
  private async applyRules(bag: Bag, policy: BagPolicy, { guest }: PolicyOptions = {}): Promise<boolean> {
    const checkout = policy.checkout ?? bag.policy?.checkout;
    bag.policy = checkout ? { ...policy, checkout } : policy;
    if (guest !== undefined) bag.guest = guest || undefined;
    const { cardId = '', name } = bag;
    const sources = this.presence;
    const isFixed = bag.guest === true || this.withoutFulfillment.has(keyOf(cardId, name));
    await followCheckIn(bag, sources, { isFixed });
    await addTableFee(bag, sources);
    repriceFulfillment(bag);
    const isReceiptNew = await autoLoadReceipt(bag, this.services);
    applyOffers(bag, this.removedOffers.without(cardId, policy.offers ?? []));
    return isReceiptNew;
  }

  private get presence(): PresenceSources {
    const { spotSessionManager } = this.services;
    return { spotSessionManager, findPlace: (cardId, placeId) => this.findPlace(cardId, placeId) };
  }

  private async findPlace(cardId: string, placeId: string): Promise<Place | null> {
    const places = await this.services.placeListService.getPlacesForCard(cardId);
    return places.find(({ id }) => id === placeId) ?? null;
  }

  private readonly follow = async (cardId: string, bagName: string, source: BagNews): Promise<void> => {
    if (this.isLocked(cardId, bagName)) return;
    try {
      const before = await this.storage.find(cardId, bagName);
      const after = await this.refresh(cardId, bagName, source);
      if (source !== 'locationChange' || !after) return;
      const { fulfillment } = await this.storage.change(
        cardId,
        bagName,
        async (bag) => {
          await leaveClosedPlace(bag, this.presence);
          bag.calculateTotals();
        },
        { isCurrent: false },
      );
      // Screens read the bag again at this event, and work its rules out again: without a change it would not end.
      if (JSON.stringify(before?.fulfillment) !== JSON.stringify(fulfillment)) {
        this.publish(Events.BAG_ITEM_UPDATED, after);
      }
    } catch (cause) {
      log.error('A bag can’t follow what has happened', { cardId, bagName, source }, cause);
    }
  };

  /** Somebody else's lock refuses; an order that nobody heard of any more is looked into first. */
  private async requireFree(cardId: string, bagName: string): Promise<void> {
    const { openOrders } = this.services;
    const isHeld = (): boolean => this.locks.has(keyOf(cardId, bagName));
    for (const { orderId } of isHeld() ? [] : openOrders.findByBag(cardId, bagName)) {
      await openOrders.settle(orderId, { isWanted: true }).catch(() => undefined);
    }
    if (!isHeld() && openOrders.findByBag(cardId, bagName).length === 0) return;
    throw new AppError({ code: COMMERCE.BAG_LOCKED, message: 'Cannot modify bag during checkout' });
  }

  /** Events that came in the meantime were passed over. */
  private unlock(checkoutId: string): void {
    for (const [key, holder] of this.locks) {
      if (holder !== checkoutId) continue;
      this.locks.delete(key);
      const [cardId = '', bagName = ''] = splitKey(key);
      void this.refresh(cardId, bagName, 'unlocked').catch((cause: unknown) =>
        log.warn('policy re-application failed after a checkout', { cardId, bagName }, cause),
      );
    }
  }

  private change(cardId: string, bagName: string, edit: (bag: Bag) => unknown): Promise<Bag> {
    return attempting('change bag', async () => {
      await this.requireFree(cardId, bagName);
      return this.storage.change(cardId, bagName, edit);
    });
  }

  /** Also a locked one: its order stands. */
  private async empty(cardId: string, bagName: string): Promise<Bag> {
    const bag = await this.storage.change(cardId, bagName, (held) => held.empty());
    this.publish(Events.BAG_CLEARED, bag);
    return bag;
  }

  private publish(event: string, { id: bagId, name: bagName, cardId }: Bag, more: PlainObject = {}): void {
    this.services.eventEmitter.emit<string>(event, { bagId, bagName, cardId, ...more }, EMITTER);
  }

  private tellOfItem(bag: Bag, item: ReturnType<typeof transformItem>, toast: boolean | undefined): void {
    const { id: itemId, quantity = 1, price, title, variantId, unitPrice, tags, images } = item;
    const [image] = images ?? [];
    if (image) preloadImages([{ source: { uri: image }, priority: 'high' }]);
    const itemTotalQuantity = bag.items.find(({ id }) => id === itemId)?.quantity ?? quantity;
    this.publish(Events.BAG_ITEM_ADDED, bag, { itemId, quantity, itemTotalQuantity, price, image, toast });
    const { id, name, cardId, currency, totalTax, totalPrice } = bag;
    const told = { id, name, currency, totalTax, totalPrice };
    const items = [{ variantId, title, quantity, unitPrice, tags }];
    const facts = { cardId, bag: told, items, first: bag.items.length === 1 };
    this.services.eventEmitter.emit<string>(Events.BAG_ADD_ITEMS, facts, EMITTER);
  }

  /** The next receipt is proposed with it, unless somebody else ordered. */
  private tellOfReceipt(bag: Bag): void {
    this.publish(Events.BAG_ITEM_UPDATED, bag, { receipt: bag.receipt });
    const taxId = getText(bag.receipt, 'taxId');
    if (!taxId || bag.guest) return;
    void this.services.userSettingsRepository
      .setTaxPreference(taxId)
      .catch((cause: unknown) => log.warn('A tax id is not remembered', {}, cause));
  }
}

const keyOf = (cardId: string, bagName: string): string => `${cardId}:${bagName}`;
const splitKey = (key: string): string[] => [key.slice(0, key.indexOf(':')), key.slice(key.indexOf(':') + 1)];
