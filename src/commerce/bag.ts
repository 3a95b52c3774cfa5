/**
 * One bag of a card: what is in it, how that reaches the person, and what it costs. It stores nothing and
 * asks nobody. Whoever changes a bag builds one from its record and stores the record that it gives.
 */

import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { precisionOf, roundToCurrency } from '@/core/money/money';
import { parseValueToDate } from '@/core/time/dateValues';
import { isAhead, isOver } from '@/core/time/period';
import { generateId } from '@/core/util/ids';
import { getField, getText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { DiscountKind } from '@/data/records/offers/offerVocabulary';
import { type BagItemReference, DEFAULT_BAG } from '@/shared/bag/bagService';
import { bookingSummaryOf } from './bag/booking';
import { resolveFeeConfig } from './bag/fees';
import {
  type FulfillmentMethod,
  type FulfillmentMode,
  fulfillmentModeOf,
  intersectedFulfillmentMethods,
  itemRequiresFulfillment,
  mismatchedItems,
  policyFulfillmentMethods,
} from './bag/methods';
import { beganAt } from './bag/ordered';
import { configuredUnitPrice, taxOf } from './bag/prices';
import { findLineOf } from './bag/sameThing';
import type {
  BagAddon,
  BagCurrency,
  BagFulfillment,
  BagItem,
  BagReceipt,
  BagRecord,
  DiscountApplied,
  StockMarks,
  Tax,
} from './bagRecord';
import type { BagPolicy } from './policy/bagPolicy';
import { invalidOrder, validateQuantity } from './policy/quantities';
import type { Through } from './through';
import { FulfillmentType } from './vocabulary';

const log = logger('[Bag]');

const DAY = 86_400_000;
const DAYS_TO_LIVE = 7;
const NO_SHARES = { amount: 0, allocations: [] } as const;

/** An item as it comes in: what is left out is worked out or empty. */
export type NewBagItem = Pick<BagItem, 'id' | 'title'> & Partial<BagItem>;

/** Of a line. What else a page or a form gave it lives only as long as this object. */
const WRITTEN_FIELDS = [
  'id',
  'productId',
  'variantId',
  'merchantId',
  'sku',
  'title',
  'quantity',
  'unitPrice',
  'price',
  'units',
  'images',
  'tags',
  'properties',
  'options',
  'bundles',
  'fulfillments',
  'taxes',
  'discount',
  'ttl',
  'modifiedAt',
  'begunAt',
  'injected',
  'offerMasterId',
  'saidBy',
  'kind',
  'metadata',
  'status',
] as const satisfies readonly (keyof BagItem)[];

/** The bag works them out itself. */
const OWN_FIELDS: ReadonlySet<string> = new Set(['price', 'discount']);

/** Numbers from outside can be endless, too. Nobody orders more of a thing, and no bag could show what it costs. */
const MOST_OF_A_THING = 100_000;
const isCount = (value: unknown): boolean => typeof value === 'number' && value > 0 && value <= MOST_OF_A_THING;

const now = (): string => new Date().toISOString();
const notFound = (message: string): AppError => new AppError({ code: Service.ORDER.ITEM_NOT_FOUND, message });

/** Records come from the phone, the server and pages: a list that isn't one is empty. */
const listOf = <T extends PlainObject>(data: object, name: string): readonly T[] =>
  objectsIn(Reflect.get(data, name)) as unknown as readonly T[];
const partOf = <T extends object>(data: object, name: string): T | undefined => {
  const part: unknown = Reflect.get(data, name);
  return isObject(part) ? (part as unknown as T) : undefined;
};
const amountOf = (data: object, name: string): number => getField(data, name, 'number') ?? 0;
const timeOf = (data: object, name: string): string | undefined =>
  parseValueToDate(Reflect.get(data, name))?.toISOString();

const isGiven = ({ variantId }: BagRecord['injectedItems'][number], item: BagItem): boolean =>
  [item.variantId, item.id].includes(variantId);

export class Bag {
  readonly id: string | undefined;
  readonly name: string;
  readonly cardId: string | undefined;
  readonly masterId: string | undefined;
  readonly tenant: string;
  items: readonly BagItem[];
  subtotalPrice: number;
  totalPrice: number;
  totalDiscounts: number;
  totalTax: number;
  readonly currency: BagCurrency;
  readonly taxIncluded: boolean;
  readonly taxes: readonly Tax[];
  discountsApplied: readonly DiscountApplied[];
  fulfillment: BagFulfillment | undefined;
  addon: BagAddon | undefined;
  receipt: BagReceipt | undefined;
  readonly startTime: string | undefined;
  endTime: string | undefined;
  modifiedAt: string;
  inventory: StockMarks | undefined;
  policy: BagPolicy | undefined;
  readonly type: string | undefined;
  through: Through | undefined;
  readonly toQualify: unknown;
  readonly qualified: unknown;
  injectedItems: BagRecord['injectedItems'];
  isWidget: boolean;
  widgetPolicy: BagPolicy | undefined;
  receiptAutoLoaded: boolean | undefined;
  guest: boolean | undefined;

  /** Totals are taken as they are; the lines get their full prices back. */
  constructor(data: Partial<BagRecord> | PlainObject = {}) {
    const currency = partOf<Partial<BagCurrency>>(data, 'currency');
    const code = currency?.code ?? '';
    this.id = getText(data, 'id');
    this.name = getText(data, 'name') ?? DEFAULT_BAG;
    this.cardId = getText(data, 'cardId');
    this.masterId = getText(data, 'masterId');
    this.tenant = getText(data, 'tenant') ?? '';
    this.currency = { ...currency, code, precision: currency?.precision ?? precisionOf(code) };
    this.items = listOf<BagItem>(data, 'items').map((item) => this.atFullPrice(item));
    this.subtotalPrice = amountOf(data, 'subtotalPrice');
    this.totalPrice = amountOf(data, 'totalPrice');
    this.totalDiscounts = amountOf(data, 'totalDiscounts');
    this.totalTax = amountOf(data, 'totalTax');
    this.taxIncluded = getField(data, 'taxIncluded', 'flag') ?? false;
    this.taxes = listOf(data, 'taxes');
    this.discountsApplied = listOf(data, 'discountsApplied');
    this.fulfillment = partOf(data, 'fulfillment');
    this.addon = partOf(data, 'addon');
    this.receipt = partOf(data, 'receipt');
    this.startTime = timeOf(data, 'startTime');
    this.endTime = timeOf(data, 'endTime');
    this.modifiedAt = timeOf(data, 'modifiedAt') ?? now();
    this.inventory = partOf(data, 'inventory');
    this.policy = partOf(data, 'policy');
    this.type = getText(data, 'type');
    this.through = partOf(data, 'through');
    this.toQualify = data.toQualify;
    this.qualified = data.qualified;
    this.injectedItems = listOf(data, 'injectedItems');
    this.isWidget = getField(data, 'isWidget', 'flag') ?? false;
    this.widgetPolicy = partOf(data, 'widgetPolicy');
    this.receiptAutoLoaded = getField(data, 'receiptAutoLoaded', 'flag');
    this.guest = getField(data, 'guest', 'flag');
    if (!code) {
      log.warn('missing currency code from server data', { bag: this.id ?? this.name, cardId: this.cardId });
    }
  }

  static generateId(): string {
    return generateId();
  }

  /** Changes to it don't reach this one. */
  clone(): Bag {
    return new Bag(JSON.parse(JSON.stringify(this.toJSON())));
  }

  // --- what is in it

  /**
   * Counts up the line of the same thing if there is one, and answers the id of its line. Chosen in another way, or
   * at another price, such as a second donation, it is a line of its own. Refused when it goes against a limit.
   */
  addItem(item: NewBagItem): string {
    const { quantity = 1 } = item;
    if (!item.id || !item.title || !isCount(quantity)) throw invalidOrder('Invalid item data');
    const known = findLineOf(item, this.items);
    if (known) {
      const { id, injected } = known;
      this.updateItemQuantity(id, known.quantity + quantity);
      // A gift says less of itself than the shop does.
      if (injected) this.updateItem(id, { ...item, id, quantity: known.quantity + quantity });
      return id;
    }
    const line: BagItem = {
      discount: NO_SHARES,
      price: 0,
      ...item,
      id: this.freeId(item.id),
      quantity,
      modifiedAt: now(),
    };
    const items = [...this.items, this.atFullPrice(line)];
    validateQuantity(line, { quantity, before: 0 }, items, this.policy);
    if (this.items.length === 0) {
      const days = this.policy?.options?.itemsTTL ?? DAYS_TO_LIVE;
      this.endTime = new Date(Date.now() + days * DAY).toISOString();
    }
    this.setItems(items);
    return line.id;
  }

  /** One line in several ways: the first takes its place and its id. None takes it out. */
  configureItem(itemId: string, [first, ...others]: readonly Partial<BagItem>[]): void {
    const line = this.requireLine(itemId);
    const { injected: _gift, offerMasterId: _offer, discount: _shares, begunAt: _before, ...product } = line;
    this.updateItem(itemId, first ?? { quantity: 0 });
    for (const other of others) this.addItem({ ...product, ...other });
  }

  /** An order has taken the others of it. What is left begins anew: the same order takes no more. */
  leaveOfItem(itemId: string, quantity: number): void {
    if (quantity > 0) this.updateItem(itemId, { quantity, begunAt: now() });
    else this.removeItem(itemId);
  }

  /** With the last line go the discounts and the way in which the bag was to reach the person. */
  removeItem(itemId: string): void {
    const items = this.items.filter(({ id }) => id !== itemId);
    if (items.length === this.items.length) throw notFound('Item not found in bag');
    if (items.length === 0) {
      this.fulfillment = undefined;
      this.discountsApplied = [];
    }
    this.setItems(items);
  }

  /** A line that was just taken out of `before`, where it stood; the first one brings the way to the person along. */
  restoreItem(itemId: string, before: Pick<Bag, 'items' | 'fulfillment'>): void {
    const place = before.items.findIndex(({ id }) => id === itemId);
    const line = before.items[place];
    if (!line || this.items.some(({ id }) => id === itemId)) return;
    const items = [...this.items.slice(0, place), line, ...this.items.slice(place)];
    validateQuantity(line, { quantity: line.quantity, before: 0 }, items, this.policy);
    if (this.items.length === 0) this.fulfillment ??= before.fulfillment;
    this.setItems(items);
  }

  /** 0 removes the line. A gift of which the person wants another number is theirs, as far as nobody pays for it. */
  updateItemQuantity(itemId: string, quantity: number): void {
    if (quantity !== 0 && !isCount(quantity)) throw invalidOrder('Quantity cannot be negative');
    const line = this.requireLine(itemId);
    if (quantity === 0) {
      this.removeItem(itemId);
      return;
    }
    const items = this.withLine(itemId, { quantity, injected: undefined });
    validateQuantity(line, { quantity, before: line.quantity }, items, this.policy);
    this.setItems(items);
  }

  /** Changes anything of a line but what the bag works out itself. No limit counts here. */
  updateItem(itemId: string, updates: PlainObject): void {
    if (!this.items.some(({ id }) => id === itemId)) throw notFound(`Item '${itemId}' not found in bag`);
    if (updates.quantity === 0) {
      this.removeItem(itemId);
      return;
    }
    if ('quantity' in updates && !isCount(updates.quantity)) throw invalidOrder('Invalid item data');
    const changes = Object.fromEntries(Object.entries(updates).filter(([name]) => !OWN_FIELDS.has(name)));
    this.setItems(this.withLine(itemId, changes));
  }

  /** One without anything chosen is none. */
  setAddon(addon: BagAddon | PlainObject | null): void {
    // Three times 0.1 is a little more than 0.3.
    const priceOf = (priced: unknown) => this.round(getField(priced, 'price', 'number') ?? 0);
    const items = objectsIn(addon?.items).map((item) => ({ ...item, price: priceOf(item) }));
    const price = priceOf(addon);
    this.addon = items.length > 0 ? { ...addon, price, items } : undefined;
    this.modifiedAt = now();
    this.calculateTotals();
  }

  /** Who has paid, or gives up, begins anew; the receipt and the rules stay. */
  empty(): void {
    this.items = [];
    this.discountsApplied = [];
    this.injectedItems = [];
    this.subtotalPrice = 0;
    this.totalPrice = 0;
    this.totalDiscounts = 0;
    this.totalTax = 0;
    this.fulfillment = undefined;
    this.addon = undefined;
    this.endTime = undefined;
    this.receiptAutoLoaded = undefined;
    this.modifiedAt = now();
  }

  resolveItemId({ id, sku, variantId }: BagItemReference): string | undefined {
    const { items } = this;
    const found =
      (id && items.find((item) => item.id === id)) ||
      (sku && items.find((item) => item.sku === sku)) ||
      (variantId && items.find((item) => item.variantId === variantId));
    return found ? found.id : undefined;
  }

  /** Takes out what discounts have put in. What the person added to a gift is theirs. */
  removeInjectedItems(): void {
    const givenOf = (item: BagItem): number => {
      if (!item.injected) return 0;
      if (this.injectedItems.length === 0) return item.quantity;
      const given = this.injectedItems.find((one) => isGiven(one, item));
      return given?.quantity ?? 0;
    };
    this.items = this.items.flatMap((item) => {
      const given = givenOf(item);
      if (given === 0) return item;
      const { injected: _gift, ...own } = item;
      return given < item.quantity ? this.atFullPrice({ ...own, quantity: item.quantity - given }) : [];
    });
    this.injectedItems = this.injectedItems.filter((given) => this.items.some((item) => isGiven(given, item)));
    this.calculateTotals();
  }

  /** As far as there is still a line of them. It is marked again, or the next removal would leave them in the bag. */
  restoreInjectedItems(): void {
    this.items = this.items.map((item) => {
      const given = item.injected ? undefined : this.injectedItems.find((one) => isGiven(one, item));
      return given ? this.atFullPrice({ ...item, injected: true, quantity: item.quantity + given.quantity }) : item;
    });
    this.calculateTotals();
  }

  // --- what it costs

  round(amount: number): number {
    return roundToCurrency(amount, this.currency);
  }

  /** Of the whole line, before discounts. */
  calculateItemPrice(item: BagItem): number {
    const count = item.quantity > 0 ? item.quantity : 1;
    return this.round(count * (item.units ?? 1) * configuredUnitPrice(item));
  }

  calculateTotals(at = new Date()): void {
    const sold = this.items.filter(({ status }) => status?.soldout !== true);
    const subtotal = this.round(sold.reduce((sum, item) => sum + this.netPriceOf(item), 0));
    this.chargeForTable(subtotal, at);
    const handling = this.fulfillmentCost + (this.addon?.price ?? 0);
    const discounts = this.discountsApplied.reduce((sum, { amount }) => sum + amount, 0);
    // What no line carries, such as a discount on the delivery. Sold-out lines take theirs along.
    const ofLines = this.items.reduce((sum, { discount }) => sum + (discount?.amount ?? 0), 0);
    const ofOrder = Math.max(0, discounts - ofLines);
    this.subtotalPrice = subtotal;
    this.totalDiscounts = this.round(discounts);
    this.totalTax = this.round(taxOf(subtotal + handling, this.taxes, this.taxIncluded));
    const onTop = this.taxIncluded ? 0 : this.totalTax;
    this.totalPrice = this.round(Math.max(0, subtotal + handling + onTop - ofOrder));
  }

  get fulfillmentCost(): number {
    return this.fulfillment?.price ?? 0;
  }

  get hasFulfillmentCost(): boolean {
    return this.fulfillmentCost > 0;
  }

  get hasDiscounts(): boolean {
    return this.totalDiscounts > 0;
  }

  get hasTax(): boolean {
    return this.totalTax > 0;
  }

  get itemCount(): number {
    return this.items.reduce((sum, { quantity }) => sum + quantity, 0);
  }

  // --- how it reaches the person

  get fulfillmentMode(): FulfillmentMode {
    return fulfillmentModeOf(this.items, this.policy);
  }

  /** What the person can choose from. */
  get fulfillments(): readonly FulfillmentMethod[] {
    return this.fulfillmentMode === 'select' ? intersectedFulfillmentMethods(this.items, this.policy) : [];
  }

  get fulfillmentMismatchedItemIds(): readonly string[] {
    return mismatchedItems(this.items, this.fulfillment).map(({ id }) => id);
  }

  get canShip(): boolean {
    if (!this.items.some(itemRequiresFulfillment)) return false;
    if (policyFulfillmentMethods(this.policy).length === 0) return true;
    return intersectedFulfillmentMethods(this.items, this.policy).some(({ type }) => type === FulfillmentType.DELIVER);
  }

  // --- its time

  get isExpired(): boolean {
    return isOver(this.endTime);
  }

  /** Whether it can be ordered at all. */
  isValid(): boolean {
    return this.items.length > 0 && !this.isExpired;
  }

  /** Whether the rules take orders now. */
  getBagCheckoutState(): 'notStarted' | 'active' | 'ended' {
    const [start, end] = [this.policy?.checkout?.startTime, this.policy?.checkout?.endTime].map(parseValueToDate);
    if (isAhead(start)) return 'notStarted';
    return isOver(end) ? 'ended' : 'active';
  }

  toJSON(): BagRecord {
    const { id, name, cardId, masterId, tenant, items, subtotalPrice, totalPrice, totalDiscounts, totalTax } = this;
    const { currency, taxIncluded, taxes, discountsApplied, fulfillment, addon, receipt, startTime, endTime } = this;
    const { modifiedAt, inventory, policy, type, through, toQualify, qualified, injectedItems, isWidget } = this;
    const { widgetPolicy, receiptAutoLoaded, guest } = this;
    return {
      id,
      name,
      cardId,
      masterId,
      tenant,
      items: items.map((item) => this.writtenLine(item)),
      subtotalPrice,
      totalPrice,
      totalDiscounts,
      totalTax,
      currency,
      taxIncluded,
      taxes,
      discountsApplied,
      fulfillment,
      addon,
      receipt,
      startTime,
      endTime,
      modifiedAt,
      inventory,
      policy,
      type,
      through,
      toQualify,
      qualified,
      injectedItems,
      isWidget,
      widgetPolicy,
      receiptAutoLoaded,
      guest,
      booking: bookingSummaryOf(items),
    };
  }

  /** A discount given on more than is left of the line takes no more than its price. */
  private netPriceOf(item: BagItem): number {
    const price = this.calculateItemPrice(item);
    return this.round(price - Math.min(item.discount?.amount ?? 0, Math.max(0, price)));
  }

  private writtenLine(item: BagItem): BagItem {
    const line = Object.fromEntries(WRITTEN_FIELDS.map((name) => [name, item[name]])) as BagItem;
    return { ...line, price: this.netPriceOf(item), images: item.images ?? [], tags: item.tags ?? [] };
  }

  private requireLine(itemId: string): BagItem {
    const line = this.items.find(({ id }) => id === itemId);
    if (line) return line;
    throw notFound('Item not found in bag');
  }

  /** What is there has it already. */
  private freeId(id: string): string {
    const taken = new Set(this.items.map((line) => line.id));
    let free = id;
    for (let at = 2; taken.has(free); at += 1) free = `${id}_${at}`;
    return free;
  }

  private atFullPrice(item: BagItem): BagItem {
    return typeof item.unitPrice === 'number' ? { ...item, price: this.calculateItemPrice(item) } : item;
  }

  private withLine(itemId: string, changes: Partial<BagItem>): BagItem[] {
    const modifiedAt = now();
    return this.items.map((item) =>
      item.id === itemId ? this.atFullPrice({ ...item, begunAt: beganAt(item), ...changes, modifiedAt }) : item,
    );
  }

  private setItems(items: readonly BagItem[]): void {
    this.items = items;
    this.modifiedAt = now();
    this.calculateTotals();
  }

  /** A table may cost something, or a part of what is ordered at it. */
  private chargeForTable(subtotal: number, at: Date): void {
    if (this.fulfillment?.type !== FulfillmentType.DINEIN) return;
    const { type, value } = this.fulfillment.fee ?? resolveFeeConfig(this.policy?.fulfillments?.dinein?.fee, at) ?? {};
    if (value === undefined) return;
    if (type === DiscountKind.PERCENTAGE) {
      this.fulfillment = { ...this.fulfillment, price: this.round(subtotal * value) };
    } else if (type === DiscountKind.FIXED) this.fulfillment = { ...this.fulfillment, price: value };
  }
}
