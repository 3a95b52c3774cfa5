/** Offers that a bag would earn with a little more in it. */

import { type Currency, roundToCurrency } from '@/core/money/money';
import { sumOf } from '@/core/util/numbers';
import { getField, getText, getValue, isEmptyObj, isObject, objectsIn, parseJson } from '@/core/util/objects';
import { DiscountKind, DiscountTargetType, DiscountUse } from '@/data/records/offers/offerVocabulary';

export interface OfferInReach {
  readonly id: string;
  readonly offerId: string;
  readonly name: string;
  readonly image?: string;
  readonly spend: number;
  readonly discount: { readonly kind: DiscountKind; readonly value: number; readonly targetType: string };
  /** Better than the discount that the bag has, and in its place. */
  readonly isUpgrade: boolean;
}

interface ShoppingFacts {
  readonly bag: unknown;
  readonly currency: Currency;
  readonly canShip: boolean;
}

const MOST = 5;
/** Less is not worth the change. */
const CLEARLY_BETTER = 1.05;

const keyOf = (offer: unknown): string =>
  getText(offer, 'discount.offerMasterId') || getText(offer, 'id') || getText(offer, 'masterId') || '';

/** A part of the conditions, which may be a text. */
function conditionsOf(offer: unknown, part: 'redeem' | 'prerequisite' | 'entitled'): Record<string, unknown> {
  const value = getValue(offer, `discount.qualifiers.${part}`);
  const conditions = typeof value === 'string' ? parseJson(value) : value;
  return isObject(conditions) ? conditions : {};
}

const thresholdOf = (offer: unknown): number =>
  getField(conditionsOf(offer, 'redeem'), 'subtotalPrice.$gte', 'number') ?? 0;

/** Money alone does not earn it. */
function needsMore(offer: unknown): boolean {
  const { itemCount, customerSegment, loyaltyTier } = conditionsOf(offer, 'redeem');
  const isPair = (['prerequisite', 'entitled'] as const).every((part) => !isEmptyObj(conditionsOf(offer, part)));
  const segments = Array.isArray(customerSegment) ? customerSegment.length : customerSegment;
  return isPair || Boolean(itemCount || segments || loyaltyTier);
}

/** 0.1 is a tenth of the price. */
export function estimateOfferSavings(discount: unknown, spend: number): number {
  const value = getField(discount, 'value', 'number') ?? 0;
  return getText(discount, 'kind') === DiscountKind.PERCENTAGE ? spend * value : value;
}

export function offersInReach({ bag, currency, canShip }: ShoppingFacts): readonly OfferInReach[] {
  const items = objectsIn(getValue(bag, 'items'));
  const applied = objectsIn(getValue(bag, 'discountsApplied'));
  const offers = objectsIn(getValue(bag, 'policy.offers'));
  const net = sumOf(items.map((item) => getField(item, 'price', 'number') ?? 0));
  const gross = net + sumOf(items.map((item) => getField(item, 'discount.amount', 'number') ?? 0));

  const appliedKeys = applied.flatMap((discount) => getText(discount, 'offerMasterId') ?? []);
  const isDeliveryCheaper = applied.some(({ targetType }) => targetType === DiscountTargetType.SHIPPING);
  const exclusive =
    applied.find(({ use }) => use === DiscountUse.ONE) ?? applied.find(({ use }) => use === DiscountUse.ALONE);
  const replaced = exclusive?.offerMasterId && offers.find((offer) => keyOf(offer) === exclusive.offerMasterId);

  const isBetter = (offer: unknown, threshold: number, spent: number): boolean => {
    const savings = getField(exclusive, 'amount', 'number') ?? 0;
    if (!replaced || threshold <= thresholdOf(replaced)) return false;
    return estimateOfferSavings(getValue(offer, 'discount'), Math.max(threshold, spent)) > savings * CLEARLY_BETTER;
  };

  const found = offers.flatMap((offer) => {
    const discount = getField(offer, 'discount', 'object');
    const isOfDelivery = discount?.targetType === DiscountTargetType.SHIPPING;
    const [key, threshold, spent] = [keyOf(offer), thresholdOf(offer), isOfDelivery ? net : gross];
    if (!discount || threshold <= 0 || spent >= threshold || appliedKeys.includes(key)) return [];
    if (isOfDelivery && (isDeliveryCheaper || !canShip)) return [];
    const isAlone = discount.use === DiscountUse.ONE || discount.use === DiscountUse.ALONE;
    const isUpgrade = Boolean(exclusive) && isAlone && isBetter(offer, threshold, spent);
    if (exclusive && !isUpgrade && (isAlone || discount.use === DiscountUse.COMBINE)) return [];
    const excluded = getField(discount, 'excludeOffers', 'list') ?? [];
    if (appliedKeys.some((other) => excluded.includes(other)) || needsMore(offer)) return [];
    const inReach: OfferInReach = {
      id: key,
      offerId: key,
      name: getText(discount, 'name') || getText(offer, 'name') || '',
      image: getText(offer, 'images.0.url'),
      spend: roundToCurrency(threshold - spent, currency),
      discount: {
        kind: discount.kind === DiscountKind.PERCENTAGE ? DiscountKind.PERCENTAGE : DiscountKind.FIXED,
        value: getField(discount, 'value', 'number') ?? 0,
        targetType: getText(discount, 'targetType') ?? DiscountTargetType.ITEM,
      },
      isUpgrade,
    };
    return [{ inReach, threshold }];
  });
  return found
    .sort((a, b) => Number(b.inReach.isUpgrade) - Number(a.inReach.isUpgrade) || a.threshold - b.threshold)
    .slice(0, MOST)
    .map(({ inReach }) => inReach);
}
