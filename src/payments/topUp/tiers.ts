/** What a brand sells its balance for. */

import { namesIn, numberIn, recordIn, recordsIn } from '@/actions/command/data';
import { roundToCurrency } from '@/core/money/money';
import { readTime } from '@/core/time/readTime';
import { getText, type PlainObject } from '@/core/util/objects';

export interface Tier {
  readonly sku: string;
  readonly title?: string;
  readonly price: number;
  /** Whole percent that a sale takes off; 0 without one. */
  readonly savings: number;
  readonly images?: readonly string[];
}

const timeOf = (value: unknown, otherwise: number): number => {
  const time = readTime(value);
  return Number.isNaN(time) ? otherwise : time;
};

function priceOf(pricing: PlainObject): number {
  const usual = numberIn(pricing, 'unitPrice') ?? 0;
  const salePrice = recordIn(pricing, 'salePrice');
  if (!salePrice) return usual;
  const now = Date.now();
  const isOn = timeOf(salePrice.startAt, 0) <= now && now <= timeOf(salePrice.endAt, Infinity);
  return (isOn && numberIn(salePrice, 'value')) || usual;
}

export const readTiers = (data: PlainObject, currency: string): Tier[] =>
  recordsIn(data, 'pricings').map((pricing) => {
    const usual = roundToCurrency(numberIn(pricing, 'unitPrice') ?? 0, currency);
    const price = roundToCurrency(priceOf(pricing), currency);
    // Of 29% the binary fraction is a little less, and would read 28%.
    const savings = price < usual ? Math.floor(Number((((usual - price) / usual) * 100).toFixed(6))) : 0;
    const images = namesIn(pricing, 'images');
    return { sku: getText(pricing, 'sku') ?? '', title: getText(pricing, 'title'), price, savings, images };
  });
