/** Which lines a discount makes cheaper, and how many pieces "buy two, get one" gives. */
import { matcherOf } from '@/core/util/conditions';
import { DiscountUse } from '@/data/records/offers/offerVocabulary';
import type { BagItem } from '../bagRecord';
import type { CatalogueItem, QualifiedDiscount } from '../discountRules';
import { type Basket, type Line, lineOf, unitPriceOf } from './basket';

/** A discount with its conditions made ready. */
export interface Contender {
  readonly discount: QualifiedDiscount;
  readonly isEntitled: (item: BagItem | CatalogueItem) => boolean;
  readonly isPrerequisite: (item: BagItem) => boolean;
}

/** A basket is looked at again after each discount, and its items stay what they are. */
function remembering<T extends object>(matches: (item: T) => boolean): (item: T) => boolean {
  const known = new Map<T, boolean>();
  return (item) => {
    const answer = known.get(item) ?? matches(item);
    known.set(item, answer);
    return answer;
  };
}

export function contenderOf(discount: QualifiedDiscount): Contender {
  const { prerequisite, entitled } = discount.qualifiers;
  return {
    discount,
    isEntitled: remembering(matcherOf(entitled)),
    isPrerequisite: remembering(matcherOf(prerequisite)),
  };
}

const isAvailable = ({ item }: Line): boolean => item.status?.soldout !== true;
const freeUnits = ({ item, given }: Line): number => Math.max(0, item.quantity - given);
const sumOf = (lines: readonly Line[]): number => lines.reduce((sum, line) => sum + freeUnits(line), 0);

const byUnitPrice = (one: Line, other: Line): number => unitPriceOf(one) - unitPriceOf(other);

/** Some discounts share a line with no other, some not with certain others. */
function mayShare(discount: QualifiedDiscount, line: Line, { applied }: Basket): boolean {
  const shares = line.discount.allocations;
  if (shares.length === 0) return true;
  if (discount.use === DiscountUse.SINGLE) return false;
  return shares.every(({ discountId }) => {
    const other = applied.find(({ id }) => id === discountId);
    if (!other || other.use === DiscountUse.SINGLE) return false;
    const isExcluded = discount.excludeOffers.includes(other.offerMasterId);
    return !isExcluded && !other.excludeOffers.includes(discount.offerMasterId);
  });
}

/** What is free is the cheapest; what gets cheaper begins with the dearest. */
export function entitledLines({ discount, isEntitled }: Contender, basket: Basket): Line[] {
  const lines = basket.lines.filter(
    (line) => line.price >= 0 && isAvailable(line) && mayShare(discount, line, basket) && isEntitled(line.item),
  );
  return lines.sort(discount.isBuyXgetY ? byUnitPrice : (one, other) => byUnitPrice(other, one));
}

/** The cheapest product that the discount may give, as a line that isn't in the basket yet. */
export function giftLine({ discount, isEntitled }: Contender): Line | undefined {
  const { isGift, offerMasterId, entitledItems, entitledQuantity } = discount;
  if (!isGift || !offerMasterId) return undefined;
  const [cheapest] = entitledItems
    .filter(isEntitled)
    .sort((one, other) => (one.unitPrice ?? 0) - (other.unitPrice ?? 0));
  if (!cheapest) return undefined;
  const { sku, productId, title = '', unitPrice = 0, images = [], tags = [] } = cheapest;
  const variantId = cheapest.variantId ?? sku;
  const quantity = entitledQuantity || 1;
  return lineOf({
    id: `gift-${offerMasterId}-${variantId}`,
    variantId,
    sku,
    productId,
    title,
    quantity,
    unitPrice,
    price: unitPrice * quantity,
    images,
    tags: typeof tags === 'string' ? [tags] : tags,
    injected: true,
    offerMasterId,
  });
}

interface Entitlement {
  /** Pieces to give. */
  readonly units: number;
  readonly times: number;
  /** Pieces of a line that are not among those that have to be bought. */
  readonly openUnits: (line: Line) => number;
}

/** "Buy two, get one": whoever has two has bought them; only the third is free. */
export function entitlementOf(
  { discount, isPrerequisite }: Contender,
  entitled: readonly Line[],
  basket: Basket,
): Entitlement {
  const { prerequisiteQuantity: buy, entitledQuantity: get, allocation } = discount;
  const isGiven = new Set(entitled);
  const bought = basket.lines
    .filter((line) => line.price > 0 && isAvailable(line) && !line.item.injected && isPrerequisite(line.item))
    .filter((line) => freeUnits(line) > 0)
    .sort((one, other) => Number(isGiven.has(one)) - Number(isGiven.has(other)) || byUnitPrice(other, one));
  const isBought = new Set(bought);
  const boughtUnits = sumOf(bought);
  const otherUnits = sumOf(entitled.filter((line) => !isBought.has(line)));
  const inRatio = Math.floor(((boughtUnits + otherUnits) * buy) / (buy + get));
  const usable = entitled.every((line) => line.item.injected)
    ? boughtUnits
    : Math.min(boughtUnits, inRatio || boughtUnits);
  const limit = allocation.remain ?? (buy > 0 ? Number.POSITIVE_INFINITY : 1);
  const times = buy > 0 ? Math.min(Math.floor(usable / buy), limit) : limit;

  const kept = new Map<Line, number>();
  let open = times * buy;
  for (const line of bought) {
    const units = Math.min(open, freeUnits(line));
    kept.set(line, units);
    open -= units;
  }
  return { times, units: times * get, openUnits: (line) => freeUnits(line) - (kept.get(line) ?? 0) };
}
