/** The stamps that a bag brings, and the levels that they fill. */
import { logger } from '@/core/log/logger';
import { type Currency, precisionOf } from '@/core/money/money';
import { matchesCondition } from '@/core/util/conditions';
import type { PlainObject } from '@/core/util/objects';
import type { StampRules } from '../rules/stampRules';

const log = logger('BagFilter');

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

/** Whether an item of a bag counts. One that a broken filter can't judge does. */
export function evaluateFilter(item: PlainObject, filter: unknown): boolean {
  try {
    return matchesCondition(filter, item);
  } catch (cause) {
    log.warn('Filter evaluation failed', {}, cause);
    return true;
  }
}

/** What of the bag counts. */
export function countingSpend(items: readonly PlainObject[], total: number, filter: unknown): number {
  if (!filter) return total;
  return items.filter((item) => evaluateFilter(item, filter)).reduce((sum, { price }) => sum + (Number(price) || 0), 0);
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
