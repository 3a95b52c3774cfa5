/** Gives a bag the discounts that it earns, and takes away those that it no longer does. */
import { getField, getText, isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { DiscountTargetType } from '@/data/records/offers/offerVocabulary';
import type { Bag } from '../bag';
import type { BagItem } from '../bagRecord';
import type { DiscountCandidate, OfferDiscountRules, QualifiedDiscount } from '../discounts/discountRules';
import {
  type AppliedDiscounts,
  applyDiscounts,
  bestDiscounts,
  buildQualificationContext,
  type DiscountContext,
  qualifyDiscounts,
  toDiscountApplied,
} from '../discounts/discounts';
import type { PolicyOffer } from '../policy/bagPolicy';

/** Conditions may arrive as text; one that can't be read asks for nothing. */
function conditionOf(discount: PlainObject, name: string): PlainObject {
  const given = getField(discount, 'qualifiers', 'object')?.[name];
  const condition = typeof given === 'string' ? parseJson(given) : given;
  return isObject(condition) ? condition : {};
}

/** Nothing for an offer that only stands in the list, without a discount. */
export function candidateOf({ id, masterId, discount, redemption }: PolicyOffer): DiscountCandidate[] {
  if (!discount) return [];
  const ofDiscount = getText(discount, 'offerMasterId');
  const rules: OfferDiscountRules = {
    ...discount,
    id: getText(discount, 'id') || ofDiscount,
    qualifiers: {
      redeem: conditionOf(discount, 'redeem'),
      prerequisite: conditionOf(discount, 'prerequisite'),
      entitled: conditionOf(discount, 'entitled'),
    },
  };
  const multiple = redemption?.multiple === true;
  return [{ id: id || ofDiscount || '', masterId: masterId || ofDiscount, multiple, discount: rules }];
}

const withoutDiscount = ({ discount: _discount, ...item }: BagItem): BagItem => item;

/** As if it had never had a discount. */
export function removeDiscounts(bag: Bag): void {
  bag.items = bag.items.map(withoutDiscount);
  bag.discountsApplied = [];
  bag.calculateTotals();
}

function pictureOf({ offerId, offerMasterId }: QualifiedDiscount, offers: readonly PolicyOffer[]) {
  const offer = offers.find(({ id }) => id === offerId) ?? offers.find(({ masterId }) => masterId === offerMasterId);
  return offer?.images?.find(({ url }) => url)?.url;
}

/** Takes off the best of what the bag earns. */
export function takeDiscounts(
  bag: Bag,
  qualified: readonly QualifiedDiscount[],
  context: DiscountContext = buildQualificationContext(bag),
  offers: readonly PolicyOffer[] = [],
): void {
  if (qualified.length === 0) return;
  const applied: AppliedDiscounts = applyDiscounts(bestDiscounts(qualified), context, bag.discountsApplied.length);
  bag.items = applied.updatedItems;
  bag.injectedItems = [
    ...bag.injectedItems,
    ...applied.injectedItems.map(({ id, variantId = id, quantity }) => ({ variantId, quantity })),
  ];
  bag.fulfillment = applied.fulfillment;
  bag.discountsApplied = [
    ...bag.discountsApplied,
    ...applied.discounts.map((discount) => toDiscountApplied(discount, pictureOf(discount, offers))),
  ];
  // What a table costs depends on what is left to pay, and the discount on the delivery on that.
  bag.calculateTotals();
}

/** Lines that the shop itself has made cheaper stay so as long as there is no offer. */
export function applyOffers(bag: Bag, offers: readonly PolicyOffer[]): void {
  bag.removeInjectedItems();
  bag.injectedItems = [];
  if (bag.fulfillment) {
    const { discount: _discount, ...fulfillment } = bag.fulfillment;
    bag.fulfillment = fulfillment;
  }
  if (offers.length === 0 && bag.discountsApplied.length === 0) {
    bag.calculateTotals();
    return;
  }
  removeDiscounts(bag);
  // Nobody gets a gift for an empty bag.
  const candidates = bag.items.length > 0 ? offers.flatMap(candidateOf) : [];
  if (candidates.length === 0) return;

  const { subtotalPrice, fulfillment, addon } = bag;
  const totalPrice = subtotalPrice + (fulfillment?.price ?? 0) + (addon?.price ?? 0);
  const context = { ...buildQualificationContext(bag), totalPrice };
  const qualified = qualifyDiscounts(null, context, candidates);
  const ofGoods = qualified.filter(({ targetType }) => targetType !== DiscountTargetType.SHIPPING);
  takeDiscounts(bag, ofGoods, context, offers);
  const afterwards = { ...buildQualificationContext(bag), subtotalPrice: context.subtotalPrice, totalPrice };
  const ofDelivery = qualifyDiscounts(DiscountTargetType.SHIPPING, afterwards, candidates);
  takeDiscounts(bag, ofDelivery, afterwards, offers);
}
