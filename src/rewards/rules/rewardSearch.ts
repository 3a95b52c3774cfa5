/** Searches a person's stamp cards by whose they are, how far they have come and when they count. */
import { isOver } from '@/core/time/period';
import type { Reward, RewardState } from '@/data/records/rewards/reward';
import { isRewardEarning } from '@/data/records/rewards/rewardQuery';
import type { Results, Stored } from '@/platform/database/types';

export const REWARD_CONSTANTS = {
  DEFAULTS: { LIMIT: 50, OFFSET: 0, SORT_BY: 'createdAt', SORT_ORDER: 'desc' },
} as const;
const { DEFAULTS } = REWARD_CONSTANTS;

export interface RewardSearch {
  readonly personId?: string;
  readonly cardId?: string;
  readonly masterId?: string;
  readonly merchantId?: string;
  readonly state?: RewardState;
  readonly visible?: boolean;
  /** Those that begin before it, or end after `endDate`, are left out. */
  readonly startDate?: Date;
  readonly endDate?: Date;
  readonly isActive?: boolean;
  readonly isCompleted?: boolean;
  readonly isExpired?: boolean;
  readonly sortBy?: string;
  readonly sortOrder?: string;
  readonly offset?: number;
  readonly limit?: number;
}

const isActive = (reward: Reward): boolean => isRewardEarning(reward, Date.now());
export const isCompleted = ({ levels }: Reward): boolean =>
  levels.length > 0 && levels.every(({ completedAt }) => completedAt);
export const isExpired = ({ endTime }: Reward): boolean => isOver(endTime);

const EQUAL = ['personId', 'cardId', 'masterId', 'merchantId', 'state'] as const;
const TESTS = { isActive, isCompleted, isExpired } as const;

const byTime =
  (timeOf: (reward: Reward) => Date | null) =>
  (one: Reward, other: Reward): number =>
    Number(timeOf(one) ?? 0) - Number(timeOf(other) ?? 0);

const ORDERS: Readonly<Partial<Record<string, (one: Reward, other: Reward) => number>>> = {
  name: (one, other) => (one.name ?? '').localeCompare(other.name ?? ''),
  startTime: byTime(({ startTime }) => startTime),
  endTime: byTime(({ endTime }) => endTime),
  createdAt: byTime(({ createdAt }) => createdAt),
  modifiedAt: byTime(({ modifiedAt, createdAt }) => modifiedAt ?? createdAt),
};

/** Another order than these is the database's own. */
export function searchRewards(all: Results<Reward>, search: RewardSearch): Stored<Reward>[] {
  const { visible, startDate, endDate, sortBy = DEFAULTS.SORT_BY, sortOrder = DEFAULTS.SORT_ORDER } = search;
  const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = search;
  const found = all.filter(
    (reward) =>
      EQUAL.every((field) => !search[field] || reward[field] === search[field]) &&
      (visible === undefined || reward.visible === visible) &&
      !(startDate && reward.startTime && reward.startTime < startDate) &&
      !(endDate && reward.endTime && reward.endTime > endDate) &&
      (['isActive', 'isCompleted', 'isExpired'] as const).every(
        (test) => search[test] === undefined || TESTS[test](reward) === search[test],
      ),
  );
  const compare = ORDERS[sortBy];
  if (compare) found.sort((one, other) => (sortOrder === 'desc' ? compare(other, one) : compare(one, other)));
  return found.slice(offset, offset + limit);
}
