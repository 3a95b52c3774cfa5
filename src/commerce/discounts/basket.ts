/** What discounts are taken off, and what those before have taken already. */
import { roundToCurrency } from '@/core/money/money';
import type { BagCurrency, BagItem, DiscountShares } from '../bagRecord';
import type { QualifiedDiscount } from './discountRules';

/** Something that has a price: a line, a delivery, a wrapping. */
export interface Charge {
  readonly price: number;
  readonly discount: DiscountShares;
}

export interface Line extends Charge {
  readonly item: BagItem;
  /** How many of it "buy two, get one" discounts have given already. */
  readonly given: number;
}

export interface Basket {
  readonly lines: readonly Line[];
  readonly addon: Charge;
  readonly shipping: Charge;
  /** In the order in which they were taken off. */
  readonly applied: readonly QualifiedDiscount[];
  readonly currency: BagCurrency;
}

/** What one discount takes. */
export interface Take {
  readonly amount: number;
  /** What it could take at most. */
  readonly base: number;
  readonly ofLines: ReadonlyMap<Line, { readonly amount: number; readonly units: number }>;
  /** The lines that it puts into the basket. */
  readonly gifts: readonly Line[];
}

export const NOTHING: Take = { amount: 0, base: 0, ofLines: new Map(), gifts: [] };
export const NO_SHARES: DiscountShares = { amount: 0, allocations: [] };

export const netPriceOf = ({ price, discount }: Charge): number => Math.max(0, price - discount.amount);
export const unitPriceOf = ({ price, item }: Line): number => price / (item.quantity || 1);

export const lineOf = (item: BagItem): Line => ({
  item,
  price: item.price,
  discount: item.discount ?? NO_SHARES,
  given: 0,
});

function withShare<T extends Charge>(
  charge: T,
  discountId: string,
  amount: number,
  index: number,
  { currency }: Basket,
) {
  if (amount <= 0) return charge;
  const { discount } = charge;
  const allocations = [...discount.allocations, { discountId, amount, index }];
  return { ...charge, discount: { amount: roundToCurrency(discount.amount + amount, currency), allocations } };
}

/** The basket after the discount, which is the `index`th of the bag. */
export function take(basket: Basket, discount: QualifiedDiscount, taken: Take, index: number): Basket {
  const { id, targetType } = discount;
  const share = <T extends Charge>(charge: T, amount: number): T => withShare(charge, id, amount, index, basket);
  const applied = [...basket.applied, { ...discount, calculatedAmount: taken.amount }];
  const after = { ...basket, applied };
  if (targetType === 'shipping') return { ...after, shipping: share(basket.shipping, taken.amount) };
  if (targetType === 'addon') return { ...after, addon: share(basket.addon, taken.amount) };
  const lines = [...basket.lines, ...taken.gifts].map((line) => {
    const part = taken.ofLines.get(line);
    return part ? share({ ...line, given: line.given + part.units }, part.amount) : line;
  });
  return { ...after, lines };
}
