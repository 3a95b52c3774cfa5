/** How much a discount takes, and of what. The same rule chooses among discounts and takes them off. */

import { roundToCurrency } from '@/core/money/money';
import { sumOf } from '@/core/util/numbers';
import { DiscountAllocationMethod, DiscountKind, DiscountTargetType } from '@/data/records/offers/offerVocabulary';
import { type Basket, type Charge, type Line, NOTHING, netPriceOf, type Take, unitPriceOf } from './basket';
import type { QualifiedDiscount } from './discountRules';
import { type Contender, entitledLines, entitlementOf, giftLine } from './targets';

/** A share of the price, or money as far as there is something to take it from. */
const off = ({ kind, value }: QualifiedDiscount, price: number): number =>
  kind === DiscountKind.PERCENTAGE ? price * value : Math.min(value, price);

type Parts = Map<Line, { amount: number; units: number }>;

/** The pieces that "buy two, get one" gives, the cheapest first. */
function fromPieces(contender: Contender, lines: readonly Line[], basket: Basket): Parts {
  const { discount } = contender;
  const { units, openUnits } = entitlementOf(contender, lines, basket);
  const parts: Parts = new Map();
  if (!discount.isGift && sumOf(lines.map(openUnits)) < discount.entitledQuantity) return parts;
  let open = units;
  for (const line of lines) {
    const taken = Math.min(open, openUnits(line));
    if (taken <= 0) continue;
    open -= taken;
    const price = (netPriceOf(line) / line.item.quantity) * taken;
    const { kind, value } = discount;
    const amount =
      kind === DiscountKind.PERCENTAGE ? price * value : Math.min(value * taken, unitPriceOf(line) * taken);
    parts.set(line, {
      amount: Math.min(roundToCurrency(amount, basket.currency), netPriceOf(line)),
      units: taken,
    });
  }
  return parts;
}

/** From each line anew. */
const fromEach = (discount: QualifiedDiscount, lines: readonly Line[], { currency }: Basket): Parts =>
  new Map(
    lines.map((line) => {
      const price = netPriceOf(line);
      return [line, { amount: Math.min(roundToCurrency(off(discount, price), currency), price), units: 0 }];
    }),
  );

/** One amount, spread over the lines by their prices; the last one takes what rounding has left. */
function fromAll(pool: number, lines: readonly Line[], { currency }: Basket): Parts {
  const priced = lines.filter((line) => netPriceOf(line) > 0);
  const total = sumOf(priced.map(netPriceOf));
  const parts: Parts = new Map();
  let rest = roundToCurrency(Math.min(pool, total), currency);
  for (const [at, line] of priced.entries()) {
    const price = netPriceOf(line);
    const share = at === priced.length - 1 ? rest : roundToCurrency((pool * price) / total, currency);
    const amount = Math.min(share, price, rest);
    parts.set(line, { amount, units: 0 });
    rest = roundToCurrency(rest - amount, currency);
  }
  return parts;
}

function partsOf(contender: Contender, lines: readonly Line[], basket: Basket): Parts {
  const { discount } = contender;
  const isSpread = discount.allocation.method === DiscountAllocationMethod.ACROSS;
  if (discount.isBuyXgetY) {
    if (!isSpread || discount.kind === DiscountKind.PERCENTAGE) return fromPieces(contender, lines, basket);
    return fromAll(discount.value * entitlementOf(contender, lines, basket).times, lines, basket);
  }
  return isSpread
    ? fromAll(off(discount, sumOf(lines.map(netPriceOf))), lines, basket)
    : fromEach(discount, lines, basket);
}

function takeFromLines(contender: Contender, basket: Basket): Take {
  const found = entitledLines(contender, basket);
  const gift = found.length === 0 ? giftLine(contender) : undefined;
  const lines = gift ? [gift] : found;
  if (lines.length === 0) return NOTHING;
  const ofLines = partsOf(contender, lines, basket);
  const amount = roundToCurrency(sumOf([...ofLines.values()].map((part) => part.amount)), basket.currency);
  return { amount, base: sumOf(lines.map(netPriceOf)), ofLines, gifts: gift && ofLines.has(gift) ? [gift] : [] };
}

function takeFromCharge({ discount }: Contender, charge: Charge, { currency }: Basket): Take {
  const base = netPriceOf(charge);
  return { ...NOTHING, base, amount: Math.min(roundToCurrency(off(discount, base), currency), base) };
}

export function allocate(contender: Contender, basket: Basket): Take {
  const { targetType } = contender.discount;
  if (targetType === DiscountTargetType.ADDON) return takeFromCharge(contender, basket.addon, basket);
  if (targetType === DiscountTargetType.SHIPPING) return takeFromCharge(contender, basket.shipping, basket);
  return targetType === DiscountTargetType.ITEM ? takeFromLines(contender, basket) : NOTHING;
}

/** A gift counts also when it costs nothing anyway, but not when another discount has paid for it. */
export const isWorthIt = ({ isGift }: QualifiedDiscount, { amount, ofLines }: Take): boolean =>
  amount > 0 || (isGift && [...ofLines.keys()].some(({ price }) => price === 0));
