/** What people find of their stamp cards. $0 is the time. */
import { matches } from '@/platform/database/matches';
import { type Reward, RewardState } from './reward';
import { RewardTransactionType } from './rewardParts';

/** One without levels has nothing to show, and before it begins one shows what was earned with it already. */
const shown =
  `deletedAt == null && visible != false && state != "${RewardState.CANCELLED}" && when.withdrawn == null && ` +
  '(purgeTime == null || purgeTime > $0) && levels.@count > 0 && ' +
  '(startTime == null || startTime <= $0 || levels.completedAt != null)';

const open =
  `${shown} && (state == "${RewardState.ACTIVE}" || state == "${RewardState.COMPLETED}" || ` +
  `state == "${RewardState.PENDING}" && (startTime <= $0 || activeTime <= $0)) && (endTime == null || endTime >= $0)`;

export const RewardQuery = {
  /** On its card. */
  shown,
  /** Stamps are collected, or their reward waits. */
  open,
  /** Stamps are collected at this moment. */
  earning:
    `${open} && state != "${RewardState.COMPLETED}" && (startTime == null || startTime <= $0) && ` +
    'ANY levels.completedAt == null',
  /** Never looked at, or stamped since. */
  unseen:
    `${open} && (when.viewed == null || ` +
    `ANY transactions (type == "${RewardTransactionType.ISSUE}" && createdAt > $.when.viewed))`,
} as const;

// The same for a stamp card in hand.
type Time = Date | number;
export const isRewardShown = (reward: Reward, now: Time): boolean => matches(reward, RewardQuery.shown, now);
export const isRewardOpen = (reward: Reward, now: Time): boolean => matches(reward, RewardQuery.open, now);
export const isRewardEarning = (reward: Reward, now: Time): boolean => matches(reward, RewardQuery.earning, now);
export const isRewardUnreadForBadge = (reward: Reward, now: Time = Date.now()): boolean =>
  matches(reward, RewardQuery.unseen, now);
