/**
 * Which discounts a bag or an order earns, which of them go together best, and what each takes off.
 * The steps, in turn: `buildQualificationContext`, `qualifyDiscounts`, `bestDiscounts`, `applyDiscounts`.
 */

import { logger } from '@/core/log/logger';
import { describeMoment } from '@/core/time/describeMoment';
import { addZero } from '@/core/time/hourMinute';
import { matchesCondition } from '@/core/util/conditions';
import { sumOf } from '@/core/util/numbers';
import type { PlainObject } from '@/core/util/objects';
import {
  DiscountAllocationMethod,
  DiscountKind,
  DiscountTargetType,
  DiscountUse,
} from '@/data/records/offers/offerVocabulary';
import type { BagAddon, BagCurrency, BagFulfillment, BagItem, BagRecord, DiscountApplied } from '../bagRecord';
import { allocate, isWorthIt } from './allocation';
import { type Basket, type Line, lineOf, NO_SHARES, type Take, take } from './basket';
import type { DiscountCandidate, QualifiedDiscount } from './discountRules';
import { type Contender, contenderOf } from './targets';

const log = logger('DiscountEngine');

/** What the conditions of discounts may ask about. */
export type DiscountContext = {
  readonly items: readonly BagItem[];
  readonly subtotalPrice: number;
  readonly totalPrice: number;
  readonly currency: BagCurrency;
  readonly addonFees: readonly { readonly id: string; readonly name: string; readonly amount: number }[];
  readonly shippingCost: number;
  readonly addon?: BagAddon;
  readonly fulfillment?: BagFulfillment;
} & ReturnType<typeof momentOf>;

function momentOf(now: Date) {
  const { time, date } = describeMoment(now);
  const { year, month, day } = date;
  return { time, date: { ...date, fullDate: [year, addZero(month), addZero(day)].join('-') } };
}

type Priced = Pick<BagRecord, 'items' | 'totalPrice' | 'currency' | 'addon' | 'fulfillment'>;

export function buildQualificationContext(bag: Priced, now = new Date()): DiscountContext {
  const { items, totalPrice, currency, addon, fulfillment } = bag;
  const addonPrice = addon?.price ?? 0;
  return {
    items,
    subtotalPrice: sumOf(items.map(({ price }) => price ?? 0)),
    totalPrice,
    currency,
    addonFees: addonPrice > 0 ? [{ id: 'addon-fee', name: 'Addon Fee', amount: addonPrice }] : [],
    shippingCost: fulfillment?.price ?? 0,
    addon,
    fulfillment,
    ...momentOf(now),
  };
}

const basketOf = ({ items, currency, addonFees, shippingCost, fulfillment }: DiscountContext): Basket => ({
  lines: items.map(lineOf),
  addon: { price: sumOf(addonFees.map(({ amount }) => amount)), discount: NO_SHARES },
  shipping: { price: shippingCost, discount: fulfillment?.discount ?? NO_SHARES },
  applied: [],
  currency,
});

const oneOf = <T extends string>(values: Readonly<Record<string, T>>, value: unknown): T | undefined =>
  Object.values(values).find((known) => known === value);

/** Nothing for a discount that is no discount. */
function readDiscount({ id: offerId, masterId = '', multiple, discount }: DiscountCandidate): QualifiedDiscount | null {
  const { id, value, allocation, entitled, qualifiers } = discount;
  const kind = oneOf(DiscountKind, discount.kind);
  const method = oneOf(DiscountAllocationMethod, allocation?.method ?? DiscountAllocationMethod.ACROSS);
  const isAmount = typeof value === 'number' && value >= 0;
  const isInRange = kind === DiscountKind.PERCENTAGE ? Number(value) <= 1 : Number(value) > 0;
  if (!id || !kind || !method || !isAmount || !isInRange) return null;
  const targetType = oneOf(DiscountTargetType, discount.targetType);
  const isGift = kind === DiscountKind.PERCENTAGE && value === 1 && targetType === DiscountTargetType.ITEM;
  const entitledItems = entitled?.items ?? [];
  // What a brand puts into the bag is one piece: whoever wants more of it pays for them.
  const usual = isGift && entitledItems.length > 0 ? { buy: 0, get: 1 } : undefined;
  const hasOwn = discount.prerequisiteQuantity != null && discount.entitledQuantity != null;
  const quantities = hasOwn ? discount : entitled;
  const buy = quantities?.prerequisiteQuantity ?? usual?.buy;
  const get = quantities?.entitledQuantity ?? usual?.get;
  return {
    id,
    offerId,
    offerMasterId: masterId,
    name: discount.name ?? undefined,
    kind,
    value,
    currency: discount.currency ?? undefined,
    use: oneOf(DiscountUse, discount.use),
    priority: discount.priority ?? 0,
    excludeOffers: discount.excludeOffers ?? [],
    targetType,
    targetSelection: discount.targetSelection ?? undefined,
    qualifiers: qualifiers ?? {},
    allocation: { method, limit: allocation?.limit ?? null, remain: allocation?.remain ?? allocation?.limit ?? null },
    multiple: multiple === true,
    images: discount.images ?? undefined,
    isBuyXgetY: buy != null && get != null && get > 0,
    prerequisiteQuantity: buy ?? 0,
    entitledQuantity: get ?? 0,
    isGift,
    entitledItems,
    save: 0,
    waste: 0,
  };
}

function rated(discount: QualifiedDiscount, { amount, base }: Take): QualifiedDiscount {
  const waste = discount.kind === DiscountKind.FIXED ? Math.max(0, discount.value - base) : 0;
  return { ...discount, save: amount, waste };
}

/** What the condition on the whole bag is asked about: for a delivery, what the goods cost after their discounts. */
function redeemFacts(context: DiscountContext, targetType: string | undefined, now: Date): PlainObject {
  const isShipping = targetType === DiscountTargetType.SHIPPING;
  const prices = context.items.map(({ price, discount }) => price - (isShipping ? (discount?.amount ?? 0) : 0));
  return { ...context, subtotalPrice: sumOf(prices), now };
}

/** The discounts that save something, the largest saving first. */
export function qualifyDiscounts(
  targetType: DiscountTargetType | null,
  context: DiscountContext,
  candidates: readonly DiscountCandidate[],
): QualifiedDiscount[] {
  const now = new Date();
  const basket = basketOf(context);
  const qualified = candidates.flatMap((candidate) => {
    const { discount } = candidate;
    if (targetType && discount.targetType !== targetType) return [];
    const read = readDiscount(candidate);
    if (!read) {
      log.warn('Invalid discount data detected', { discount });
      return [];
    }
    try {
      if (!matchesCondition(read.qualifiers.redeem, redeemFacts(context, read.targetType, now))) return [];
      const taken = allocate(contenderOf(read), basket);
      return isWorthIt(read, taken) ? rated(read, taken) : [];
    } catch (cause) {
      log.warn('Discount qualification error', { discount: discount.id }, cause);
      return [];
    }
  });
  return qualified.sort((one, other) => other.save - one.save);
}

const byScore = (one: QualifiedDiscount, other: QualifiedDiscount): number =>
  other.priority - one.priority || other.save - one.save || one.waste - other.waste;

/** One discount on the delivery, and of the others those that go together and save most. */
export function bestDiscounts(qualified: readonly QualifiedDiscount[]): QualifiedDiscount[] {
  const ranked = [...qualified].sort(byScore);
  const shipping = ranked.filter(({ targetType }) => targetType === DiscountTargetType.SHIPPING).slice(0, 1);
  const others = ranked.filter(({ targetType }) => targetType !== DiscountTargetType.SHIPPING);
  const usedAs = (use: DiscountUse) => others.filter((discount) => discount.use === use);
  const [alone] = usedAs(DiscountUse.ALONE);
  const [one] = usedAs(DiscountUse.ONE);
  const apart: ReadonlySet<unknown> = new Set([DiscountUse.ALWAYS, DiscountUse.ALONE, DiscountUse.ONE]);
  const together = others.filter((discount) => discount === one || !apart.has(discount.use));
  const savedTogether = sumOf(together.map(({ save }) => save));
  const chosen = alone && alone.save >= savedTogether ? [alone] : together;
  return [...shipping, ...chosen, ...usedAs(DiscountUse.ALWAYS)];
}

export interface AppliedDiscounts {
  readonly totalDiscount: number;
  readonly updatedItems: readonly BagItem[];
  /** Gifts, which are among the items, too. */
  readonly injectedItems: readonly BagItem[];
  readonly fulfillment?: BagFulfillment;
  /** Those that took something, with their `calculatedAmount`; the shares of lines name their places here. */
  readonly discounts: readonly QualifiedDiscount[];
}

/** Without `taken` others have taken since then from what it makes cheaper: its saving is the most that it can be. */
interface Waiting extends Contender {
  readonly taken?: Take;
}

function weigh(waiting: Waiting, basket: Basket): Waiting {
  const taken = allocate(waiting, basket);
  return { ...waiting, taken, discount: rated(waiting.discount, taken) };
}

/** Most discounts have nothing to do with what the last one has changed. */
function isTouched({ discount, isEntitled, isPrerequisite }: Waiting, changed: readonly Line[]): boolean {
  if (discount.targetType !== DiscountTargetType.ITEM) return changed.length === 0;
  return changed.some(({ item }) => isEntitled(item) || (discount.isBuyXgetY && isPrerequisite(item)));
}

/** What gives pieces away may give dearer ones when others are taken. All others can only lose. */
const canGain = ({ discount }: Waiting): boolean => discount.isBuyXgetY || discount.isGift;

const byScoreOfDiscount = (one: Waiting, other: Waiting): number => byScore(one.discount, other.discount);

/** Takes them off one after the other; what one leaves decides which is the next. */
export function applyDiscounts(
  chosen: readonly QualifiedDiscount[],
  context: DiscountContext,
  indexOffset = 0,
): AppliedDiscounts {
  let basket = basketOf(context);
  let open: Waiting[] = chosen.map(contenderOf);
  while (open.length > 0) {
    const [next, ...others] = open as [Waiting, ...Waiting[]];
    const { discount, taken } = next;
    if (!taken) {
      const weighed = weigh(next, basket);
      open = [weighed, ...others];
      if (byScoreOfDiscount(weighed, next) > 0) open.sort(byScoreOfDiscount);
      continue;
    }
    open = others;
    if (!isWorthIt(discount, taken)) continue;
    const before = new Set(basket.lines);
    basket = take(basket, discount, taken, indexOffset + basket.applied.length);
    const changed = basket.lines.filter((line) => !before.has(line));
    const look = (waiting: Waiting): Waiting => {
      if (!isTouched(waiting, changed)) return waiting;
      return canGain(waiting) ? weigh(waiting, basket) : { ...waiting, taken: undefined };
    };
    open = others.map(look).sort(byScoreOfDiscount);
  }
  const updatedItems = basket.lines.map(({ item, discount }) => ({ ...item, discount }));
  const known = new Set(context.items.map(({ id }) => id));
  const { fulfillment } = context;
  return {
    totalDiscount: sumOf(basket.applied.map(({ calculatedAmount = 0 }) => calculatedAmount)),
    updatedItems,
    injectedItems: updatedItems.filter(({ id, injected }) => injected && !known.has(id)),
    fulfillment: fulfillment && { ...fulfillment, discount: basket.shipping.discount },
    discounts: basket.applied,
  };
}

/** As bags and orders keep it. */
export function toDiscountApplied(discount: QualifiedDiscount, imageUrl?: string | null): DiscountApplied {
  const { offerId, offerMasterId, name, kind, value, targetType, targetSelection, use, allocation } = discount;
  const { currency, priority, multiple, images, isBuyXgetY, prerequisiteQuantity, entitledQuantity } = discount;
  const uri = imageUrl || images?.[0]?.url;
  return {
    offerId: offerId || discount.id,
    offerMasterId,
    amount: discount.calculatedAmount ?? 0,
    name: name || 'Discount',
    kind,
    value,
    targetType,
    targetSelection,
    use,
    allocation: { method: allocation.method, limit: allocation.limit },
    ...(currency && { currency }),
    priority,
    ...(isBuyXgetY && { entitled: { prerequisiteQuantity, entitledQuantity, items: discount.entitledItems } }),
    multiple,
    ...(uri && { image: { uri } }),
    excludeOffers: discount.excludeOffers,
  };
}
