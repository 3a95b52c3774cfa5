/** The stamps that a bag brings, and the levels that they fill. */
import { type Currency, precisionOf } from '@/core/money/money';
import { matcherOf } from '@/core/util/conditions';
import type { PlainObject } from '@/core/util/objects';
import type { StampRules } from '../rules/stampRules';

export interface StampLevel {
  readonly number: number;
  readonly name: string;
  readonly image?: string;
  readonly offerIds: readonly string[];
  readonly stamps: number;
  readonly stamped: number;
}

interface NextLevel {
  readonly level: StampLevel;
  /** Stamps that it has with this bag, and those that it still lacks. */
  readonly earned: number;
  readonly remain: number;
  /** To fill it. */
  readonly spend: number;
}

export interface BagStamps {
  /** To the next stamp. */
  readonly spend: number;
  readonly filled: readonly StampLevel[];
  readonly next?: NextLevel;
}

/** What of the bag counts. An item that a broken filter can't judge does. */
export function countingSpend(items: readonly PlainObject[], total: number, filter: unknown): number {
  if (!filter) return total;
  const counts = (item: PlainObject): boolean => {
    try {
      return matcherOf(filter)(item);
    } catch {
      return true;
    }
  };
  return items.filter(counts).reduce((sum, { price }) => sum + (Number(price) || 0), 0);
}

/** Counts in the currency's smallest coin: three times 4.90 is less than 14.70 in binary numbers. */
export function fillLevels(
  levels: readonly StampLevel[],
  amount: number,
  { perStamp }: StampRules,
  currency: Currency,
): BagStamps {
  const coins = 10 ** precisionOf(currency);
  const each = Math.round(perStamp * coins);
  const whole = Math.round(amount * coins);
  if (each <= 0) return { spend: 0, filled: [] };
  const spend = (each - (whole % each)) / coins;
  const filled: StampLevel[] = [];
  let left = whole;
  for (const level of levels) {
    const cost = (level.stamps - level.stamped) * each;
    if (cost === 0) continue;
    if (left < cost) {
      if (left === 0) break;
      const earned = level.stamped + Math.floor(left / each);
      return { spend, filled, next: { level, earned, remain: level.stamps - earned, spend: (cost - left) / coins } };
    }
    filled.push(level);
    left -= cost;
  }
  return { spend, filled };
}
