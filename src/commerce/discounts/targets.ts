/** Which lines a discount makes cheaper, and how many pieces "buy two, get one" gives. */
import { matcherOf } from '@/core/util/conditions';
import { DiscountUse } from '@/data/records/offers/offerVocabulary';
import type { BagItem } from '../bagRecord';
import { type Basket, type Line, lineOf, unitPriceOf } from './basket';
import type { CatalogueItem, QualifiedDiscount } from './discountRules';

/** A discount with its conditions made ready. */
export interface Contender {
  readonly discount: QualifiedDiscount;
  readonly isEntitled: (item: BagItem | CatalogueItem) => boolean;
  readonly isPrerequisite: (item: BagItem) => boolean;
  /** Places of the lines that it could make cheaper, in the order in which it does. */
  readonly placesIn: (lines: readonly Line[]) => readonly number[];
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

/** Lines only ever join at the end, and neither their prices nor their places change. */
function rememberingPlaces(find: (lines: readonly Line[]) => readonly number[]): Contender['placesIn'] {
  let known: { count: number; places: readonly number[] } | undefined;
  return (lines) => {
    if (known?.count !== lines.length) known = { count: lines.length, places: find(lines) };
    return known.places;
  };
}

export function contenderOf(discount: QualifiedDiscount): Contender {
  const { prerequisite, entitled } = discount.qualifiers;
  const isEntitled = remembering(matcherOf(entitled));
  // What is free is the cheapest; what gets cheaper begins with the dearest.
  const direction = discount.isBuyXgetY ? 1 : -1;
  const find = (lines: readonly Line[]): number[] =>
    lines
      .map((line, place) => ({ line, place }))
      .filter(({ line }) => line.price >= 0 && isAvailable(line) && !isSettled(line) && isEntitled(line.item))
      .sort((one, other) => direction * byUnitPrice(one.line, other.line))
      .map(({ place }) => place);
  return {
    discount,
    isEntitled,
    isPrerequisite: remembering(matcherOf(prerequisite)),
    placesIn: rememberingPlaces(find),
  };
}

/** Somebody else has made it cheaper already. */
const isSettled = ({ item }: Line): boolean => (item.discount?.allocations.length ?? 0) > 0;
const isAvailable = ({ item }: Line): boolean => item.status?.soldout !== true;
const freeUnits = ({ item, given }: Line): number => Math.max(0, item.quantity - given);
const sumOf = (lines: readonly Line[]): number => lines.reduce((sum, line) => sum + freeUnits(line), 0);

const byUnitPrice = (one: Line, other: Line): number => unitPriceOf(one) - unitPriceOf(other);

/** Some discounts share a line with no other, some not with certain others. */
const excludes = (one: QualifiedDiscount, other: QualifiedDiscount): boolean =>
  one.use === DiscountUse.SINGLE || one.excludeOffers.includes(other.offerMasterId);

export function entitledLines({ discount, placesIn }: Contender, { lines, applied }: Basket): Line[] {
  const rivals = applied.filter((other) => excludes(discount, other) || excludes(other, discount));
  const found = placesIn(lines).map((place) => lines[place] as Line);
  if (rivals.length === 0) return found;
  const taboo = new Set(rivals.map(({ id }) => id));
  return found.filter(({ discount: { allocations } }) => !allocations.some(({ discountId }) => taboo.has(discountId)));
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
