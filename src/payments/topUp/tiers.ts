/** What a brand sells its balance for. */

import { type CommandData, memberIn, namesIn, numberIn, recordIn, recordsIn, textIn } from '@/actions/command/data';
import { roundToCurrency } from '@/core/money/money';
import { isOn } from '@/core/time/period';
import { readTime } from '@/core/time/readTime';

export interface Tier {
  readonly sku: string;
  readonly title?: string;
  readonly price: number;
  /** Whole percent that a sale takes off; 0 without one. */
  readonly savings: number;
  readonly images?: readonly string[];
}

export const withoutWords = ({ sku, price, savings }: Tier): Tier => ({ sku, price, savings });

function priceOf(pricing: CommandData): number {
  const usual = numberIn(pricing, 'unitPrice') ?? 0;
  const salePrice = recordIn(pricing, 'salePrice');
  const value = numberIn(salePrice, 'value') ?? 0;
  const [startTime, endTime] = ['startAt', 'endAt'].map((name) => readTime(memberIn(salePrice, name)));
  return value > 0 && isOn({ startTime, endTime }) ? value : usual;
}

export const readTiers = (data: CommandData, currency: string): Tier[] =>
  recordsIn(data, 'pricings').map((pricing) => {
    const usual = roundToCurrency(numberIn(pricing, 'unitPrice') ?? 0, currency);
    const price = roundToCurrency(priceOf(pricing), currency);
    // Of 29% the binary fraction is a little less, and would read 28%.
    const savings = price < usual ? Math.floor(Number((((usual - price) / usual) * 100).toFixed(6))) : 0;
    const images = namesIn(pricing, 'images');
    return { sku: textIn(pricing, 'sku') ?? '', title: textIn(pricing, 'title'), price, savings, images };
  });
