/** The bags of a card and what is in them. While a checkout works with a bag, nobody changes it. */
import { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, REPOSITORY } from '@/core/errors/codes';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { BaseService } from '@/data/repositoryBase/baseService';
import type { RewardService } from '@/rewards/rewardService';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import type { Bag } from '../bag';
import { type Line, leftBy } from '../bag/ordered';
import type { BagAddon, BagItem, BagPersistence, BagReceipt, BagRecord, StockMarks } from '../bagRecord';
import type { CheckoutSources } from '../checkout/orchestrator';
import type { FulfillmentChoice } from '../fulfillment/fulfillmentChoice';
import { isPayment, type OrderNote } from '../openOrders';
import type { PolicyEngine } from '../policyEngine';
import { BagDataService, type BagDataSources } from '../storage/bagDataService';
import { transformItem } from '../storage/newItem';
import type { Through } from '../through';
import { FulfillmentType } from '../vocabulary';
import { mapMethodToFulfillmentInfo, scheduleAt } from './fulfillments';
import { type FulfillmentCheck, type FulfillmentRequest, InventoryService, updateStatus } from './inventory';
import { BagLocks } from './locks';
import { BagNews } from './news';
import { closedUntil } from './presence';
import { putReceipt } from './receipts';
import { BagRules, type RuleSources } from './rules';

/** What a shop has no more of than `quantity`. */
export interface OutOfStock {
  readonly variantId?: string;
  readonly sku?: string;
  readonly quantity?: number;
}

export interface BagServices extends BagDataSources, RuleSources, CheckoutSources {
  readonly cardRepository: BagDataSources['cardRepository'] & RuleSources['cardRepository'];
  readonly cardMasterRepository: RuleSources['cardMasterRepository'];
  readonly policyEngine: PolicyEngine;
  readonly widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKey'>;
  readonly rewardService: Pick<
    RewardService,
    'projectUpsellOpportunity' | 'qualifyRewardsForBag' | 'calculateStampEarning' | 'getRewardProgress'
  >;
}

const SERVICE = 'BagService';
const DEPENDENCIES = [
  'persistence',
  'personService',
  'bagDataService',
  'inventoryService',
  'discountEngine',
  'policyEngine',
  'rewardService',
  'offerIntegrationService',
  'productService',
  'eventEmitter',
  'cardRepository',
  'cardMasterRepository',
  'offerRepository',
  'spotSessionManager',
] as const;

export const bagMissing = (): AppError => new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Bag not found' });

/** Failures with a code say enough; the others say at least what was tried. */
export async function attempting<Answer>(
  operation: string,
  work: () => Promise<Answer>,
  code: string = REPOSITORY.REPOSITORY_OPERATION_FAILED,
): Promise<Answer> {
  try {
    return await work();
  } catch (cause) {
    if (cause instanceof AppError) throw cause;
    throw new AppError({ code, message: `Failed to ${operation}: ${messageOr(cause)}`, cause });
  }
}

/** The first that is named: by its sku, else as the line of the variant knows it. */
export function resolveInventorySku(
  items: readonly BagItem[],
  sku: string | undefined,
  variantId: unknown,
): string | undefined {
  return sku || items.find((item) => variantId && item.variantId === String(variantId) && item.sku)?.sku;
}

export abstract class KeptBags extends BaseService {
  protected readonly storage: BagDataService;
  protected readonly rules: BagRules;
  protected readonly locks: BagLocks;
  protected readonly news: BagNews;
  private readonly inventory: InventoryService;

  /** What a shop says of things, laid over lines of a bag. */
  static readonly updateStatus = updateStatus;

  constructor(
    persistence: BagPersistence,
    protected readonly services: BagServices,
  ) {
    super(SERVICE, DEPENDENCIES);
    this.storage = new BagDataService(persistence, services);
    this.rules = new BagRules(services);
    this.locks = new BagLocks(services.openOrders);
    this.news = new BagNews(services.eventEmitter);
    this.inventory = new InventoryService(this.storage, services.spotSessionManager);
  }

  protected onInitialize(): void {}

  // --- bags

  getBagByName(cardId: string, bagName: string): Promise<Bag | null> {
    return this.storage.find(cardId, bagName);
  }

  getCurrentBag(cardId: string): Promise<Bag | null> {
    return this.storage.find(cardId);
  }

  /** As it is stored; without a name the current one. */
  async getBagData(cardId: string, bagName?: string): Promise<BagRecord | undefined> {
    return (await this.storage.find(cardId, bagName || undefined))?.toJSON();
  }

  createBag(cardId: string, bagName: string = DEFAULT_BAG, tenant = ''): Promise<Bag> {
    return attempting('create bag', async () => {
      await this.locks.requireFree(cardId, bagName);
      const bag = await this.storage.createBag(cardId, bagName, tenant);
      this.tellOfNew(bag);
      return bag;
    });
  }

  switchCurrentBag(cardId: string, bagName: string): Promise<void> {
    return this.storage.switchCurrentBag(cardId, bagName);
  }

  async clearBag(cardId: string, bagName: string): Promise<Bag> {
    await this.locks.requireFree(cardId, bagName);
    return this.empty(cardId, bagName);
  }

  /** That the person has left, to be finished elsewhere or ended. */
  findOpenPayment(cardId: string, bagName: string): OrderNote | undefined {
    return this.services.openOrders.findByBag(cardId, bagName).find(isPayment);
  }

  /** Unless it is paid already: then the bag is empty. Fails as long as nobody can say. */
  endPayment(cardId: string, bagName: string): Promise<void> {
    return this.locks.requireFree(cardId, bagName);
  }

  /** For orders that this phone has not sent, or has forgotten. Those that it knows empty their bags themselves. */
  async emptyOrdered(cardId: string, ordered: readonly Line[]): Promise<void> {
    const left = leftBy(ordered);
    for (const name of await this.storage.list(cardId)) {
      const bag = this.locks.isLocked(cardId, name) ? null : await this.storage.find(cardId, name);
      if (!bag?.items.some((line) => left(line) < line.quantity)) continue;
      const { items } = await this.empty(cardId, name, left);
      // Nobody may think that the rest is ordered, too.
      const news =
        items.length > 0
          ? ({ message: translate('bag.hasChanged'), type: 'info' } as const)
          : ({ message: translate('bag.orderSent'), type: 'success' } as const);
      emitSystemEvent(Events.UI_TOAST_SHOW, news);
    }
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
      if (isNew) this.tellOfNew(bag);
      this.news.tellOfItem(bag, { ...item, id: itemId }, toast);
      return bag;
    });
  }

  async removeItem(cardId: string, bagName: string, itemId: string): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.removeItem(itemId));
    this.news.tell(Events.BAG_ITEM_REMOVED, bag, { itemId, totalItems: bag.itemCount });
    return bag;
  }

  /** For whoever has taken a line out of `before` by mistake. */
  async restoreItem(cardId: string, bagName: string, itemId: string, before: Bag): Promise<Bag> {
    const bag = await this.change(cardId, bagName, (held) => held.restoreItem(itemId, before));
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { itemId });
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

  resolveInventorySku(items: readonly BagItem[], sku?: string, variantId?: unknown): string | undefined {
    return resolveInventorySku(items, sku, variantId);
  }

  /** What a refused order says is not there. */
  async applyInventory(cardId: string, bagName: string, items: readonly OutOfStock[]): Promise<void> {
    const setAt = new Date().toISOString();
    const marksFor = (bag: Bag) =>
      items.flatMap(({ variantId, sku, quantity = 0 }) => {
        const known = resolveInventorySku(bag.items, sku, variantId);
        if (!known) this.logger.warn('applyInventory: unresolved sku for OOS item, skipping', { variantId, sku });
        return known ? [[known, { supply: quantity, setAt }] as const] : [];
      });
    const before = await this.storage.find(cardId, bagName);
    if (!before || marksFor(before).length === 0) return;
    const note = (bag: Bag): void => {
      bag.inventory = { ...bag.inventory, ...Object.fromEntries(marksFor(bag)) };
    };
    this.news.tell(Events.BAG_ITEM_UPDATED, await this.storage.change(cardId, bagName, note, { isWorkedOut: true }));
  }

  /** A shop says that it has something again, or no more of it than `quantity`. */
  protected async noteStock(cardId: string, bagName: string, news: unknown): Promise<void> {
    const [variantId, productId] = ['variantId', 'itemId'].map((name) => getText(news, name));
    const available = getField(news, 'available', 'flag') === true;
    const mark = { supply: getField(news, 'quantity', 'number') ?? 0, setAt: new Date().toISOString() };
    const marksFor = ({ items, inventory = {} }: Bag): StockMarks => {
      const isMeant = (item: BagItem) =>
        (variantId && item.variantId === variantId) || (productId && item.productId === productId);
      const skus = new Set(items.filter(isMeant).flatMap(({ sku }) => sku || []));
      const others = Object.entries(inventory).filter(([sku]) => !skus.has(sku));
      return Object.fromEntries([...others, ...(available ? [] : [...skus].map((sku) => [sku, mark] as const))]);
    };
    const before = await this.storage.find(cardId, bagName);
    if (!before || JSON.stringify(marksFor(before)) === JSON.stringify(before.inventory ?? {})) return;
    const note = (bag: Bag): void => {
      bag.inventory = marksFor(bag);
    };
    const bag = await this.storage.change(cardId, bagName, note, { isWorkedOut: true });
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { itemId: variantId || productId, available });
  }

  /** Adds up once more what is in it. */
  async calculateTotals(cardId: string, bagName: string): Promise<BagRecord> {
    const add = (bag: Bag): void => bag.calculateTotals();
    return (await this.storage.change(cardId, bagName, add, { isWorkedOut: true })).toJSON();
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

  async getReceipt(cardId: string, bagName: string): Promise<BagReceipt | undefined> {
    return (await this.storage.find(cardId, bagName))?.receipt;
  }

  /** Null takes it out, and none is proposed again. Fails with "place_closed" where nobody would serve the person. */
  async updateFulfillment(cardId: string, bagName: string, choice: FulfillmentChoice | null): Promise<Bag> {
    await this.locks.requireFree(cardId, bagName);
    const placeId = choice?.type === FulfillmentType.DIGITAL ? undefined : choice?.location?.id;
    if (choice && placeId) await this.requireOpen(placeId, choice.type, choice.scheduledRange?.minTime);
    const ofCard = placeId ? await this.rules.findPlace(cardId, placeId) : null;
    const wanted = choice && { timeZone: await this.rules.findZone(cardId, choice), ...choice };
    this.rules.setFulfillmentWanted(cardId, bagName, choice !== null);
    const bag = await this.change(cardId, bagName, (held) => {
      held.fulfillment = wanted ? mapMethodToFulfillmentInfo(wanted, held, ofCard) : undefined;
    });
    this.news.tell(Events.BAG_ITEM_UPDATED, bag);
    return bag;
  }

  /** At another time; where, how and for whom stays. */
  async rescheduleFulfillment(
    cardId: string,
    bagName: string,
    range: NonNullable<FulfillmentChoice['scheduledRange']>,
  ): Promise<Bag> {
    const { type, destination } = (await this.storage.find(cardId, bagName))?.fulfillment ?? {};
    if (type && destination?.id) await this.requireOpen(destination.id, type, range.minTime);
    const bag = await this.change(cardId, bagName, (held) => {
      if (held.fulfillment) held.fulfillment = { ...held.fulfillment, ...scheduleAt(range) };
    });
    this.news.tell(Events.BAG_ITEM_UPDATED, bag);
    return bag;
  }

  /** Whether the bag could be had in that way, for whoever asks before the person has chosen. */
  validateFulfillment(cardId: string, bagName: string, request: FulfillmentRequest): Promise<FulfillmentCheck> {
    return this.inventory.validateFulfillment(cardId, bagName, request);
  }

  // --- inside

  private async requireOpen(placeId: string, type: FulfillmentType, at: Date | undefined): Promise<void> {
    const place = await this.services.placeService.getPlaceById(placeId);
    const closed = place && closedUntil(place, type, at);
    if (closed) throw new AppError({ code: COMMERCE.PLACE_CLOSED, message: 'Place is closed', details: closed });
  }

  protected change(cardId: string, bagName: string, edit: (bag: Bag) => void): Promise<Bag> {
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

  /** Also a locked one: its order stands. What it leaves of the lines stays: another phone has put it there. */
  protected async empty(cardId: string, bagName: string, left: (line: BagItem) => number = () => 0): Promise<Bag> {
    const bag = await this.storage.change(cardId, bagName, (held) => {
      if (held.items.every((line) => line.injected || left(line) === 0)) return held.empty();
      for (const line of held.items) if (left(line) < line.quantity) held.leaveOfItem(line.id, left(line));
      return this.rules.reprice(held);
    });
    this.news.tell(Events.BAG_CLEARED, bag);
    // The person's other phones would offer it to be paid again.
    this.services.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'WidgetData' }, SERVICE);
    return bag;
  }

  /** The next receipt is proposed with it, unless somebody else ordered. */
  protected tellOfReceipt(bag: Bag): void {
    this.news.tell(Events.BAG_ITEM_UPDATED, bag, { receipt: bag.receipt });
    const taxId = getText(bag.receipt, 'taxId');
    if (!taxId || bag.guest) return;
    void this.services.userSettingsRepository
      .setTaxPreference(taxId)
      .catch((cause: unknown) => this.logger.warn('A tax id is not remembered', {}, cause));
  }

  private tellOfNew(bag: Bag): void {
    this.news.tell(Events.BAG_CREATED, bag, { personId: this.services.personService.getPerson()?.id });
  }
}
