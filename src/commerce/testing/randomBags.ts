/** Bags, changes and offers as nobody would write them down, the same for the same seed. */
import type { NewBagItem } from '../bag';
import type { BagAddon, BagFulfillment, BagRecord, ChoiceGroup } from '../bagRecord';
import type { PolicyOffer } from '../policy/bagPolicy';

type Random = () => number;

/** Mulberry32: small, and the same everywhere. */
export function randomFrom(seed: number): Random {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const CURRENCIES = [
  { code: 'JPY', precision: 0 },
  { code: 'SGD', precision: 2 },
  { code: 'KWD', precision: 3 },
] as const;

export class RandomShop {
  readonly currency: BagRecord['currency'];
  readonly taxes: BagRecord['taxes'];
  readonly taxIncluded: boolean;

  constructor(
    private readonly random: Random,
    currency?: BagRecord['currency'],
  ) {
    this.currency = currency ?? this.oneOf(CURRENCIES);
    this.taxIncluded = this.chance(0.5);
    this.taxes = this.some(2, () => ({ rate: this.oneOf([0.05, 0.07, 0.09, 0.1]) }));
  }

  oneOf<T>(values: readonly T[]): T {
    return values[Math.floor(this.random() * values.length)] as T;
  }

  upTo(most: number): number {
    return 1 + Math.floor(this.random() * most);
  }

  chance(part: number): boolean {
    return this.random() < part;
  }

  some<T>(most: number, make: (at: number) => T): T[] {
    return Array.from({ length: Math.floor(this.random() * (most + 1)) }, (_, at) => make(at));
  }

  shuffled<T>(values: readonly T[]): T[] {
    return values
      .map((value) => ({ value, turn: this.random() }))
      .sort((one, other) => one.turn - other.turn)
      .map(({ value }) => value);
  }

  /** Something that can be paid in the currency. */
  amount(most: number): number {
    const unit = 10 ** this.currency.precision;
    const scale = this.currency.precision === 0 ? 100 : 1;
    return Math.round(this.random() * most * scale * unit) / unit;
  }

  item(at: number): NewBagItem {
    const groups = (most: number): ChoiceGroup[] =>
      this.some(2, () => ({
        values: this.some(3, () => ({
          price: this.amount(most),
          selected: this.chance(0.5),
          quantity: this.upTo(3),
          ...(this.chance(0.3) && { options: [{ values: [{ price: this.amount(1), selected: true }] }] }),
        })),
      }));
    return {
      id: `item-${at}`,
      sku: `sku-${at}`,
      title: `Item ${at}`,
      quantity: this.upTo(6),
      // Prices of their own keep the order of the lines out of what is cheapest.
      unitPrice: this.amount(40) + at * 10 ** -this.currency.precision,
      tags: this.some(2, () => this.oneOf(['hot', 'cold', 'sweet'])),
      options: groups(2),
      bundles: groups(5),
    };
  }

  fulfillment(): BagFulfillment | undefined {
    if (this.chance(0.3)) return undefined;
    const price = this.amount(10);
    if (this.chance(0.5)) return { type: 'deliver', price, destination: { type: 'private', name: 'Home' } };
    const fee = this.chance(0.5) ? { type: 'percentage', value: 0.1 } : { type: 'fixed', value: price };
    return { type: 'dinein', price: 0, fee, destination: { type: 'dinein', name: 'Table' } };
  }

  addon(): BagAddon | undefined {
    const price = this.amount(5);
    return this.chance(0.3)
      ? { price, items: [{ title: 'Wrapping', quantity: 1, unitPrice: price, price }] }
      : undefined;
  }

  offer(at: number): PolicyOffer {
    const isPercentage = this.chance(0.6);
    const buysAndGets = this.chance(0.3);
    const tag = this.oneOf(['hot', 'cold', 'sweet']);
    const gift = { variantId: `gift-${at}`, title: 'Gift', unitPrice: this.amount(5), tags: [tag] };
    const discount = {
      id: `discount-${at}`,
      kind: isPercentage ? 'percentage' : 'fixed',
      value: isPercentage ? this.oneOf([0.05, 0.1, 0.333, 0.5, 1]) : this.amount(15) + 1,
      use: this.oneOf(['combine', 'combine', 'alone', 'one', 'always', 'single']),
      priority: this.oneOf([0, 0, 1]),
      targetType: this.oneOf(['item', 'item', 'item', 'shipping', 'addon']),
      allocation: { method: this.oneOf(['each', 'across']), limit: this.oneOf([null, null, 1, 2]) },
      excludeOffers: this.some(1, () => `master-${this.upTo(5)}`),
      qualifiers: {
        redeem: this.chance(0.3) ? { subtotalPrice: { $gte: this.amount(60) } } : {},
        entitled: this.chance(0.5) ? { tags: tag } : {},
      },
      entitled: {
        ...(buysAndGets && { prerequisiteQuantity: this.upTo(3), entitledQuantity: this.upTo(2) }),
        items: this.chance(0.3) ? [gift] : [],
      },
    };
    return { id: `offer-${at}`, masterId: `master-${at}`, discount, redemption: { multiple: this.chance(0.2) } };
  }
}
