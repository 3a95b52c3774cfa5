/** Sorts a card's stamp cards by what the person can do with them. */
import { RewardState } from '@/data/records/rewards/reward';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { RewardLevel } from '@/data/records/rewards/rewardParts';
import { moneyOf } from './values';
import { type LevelVoucher, type Vouchers, voucherOfLevel } from './vouchers';

/** Still being filled. */
export interface KeepEarningItem {
  readonly reward: RewardInstance;
  readonly levelIndex: number;
}

/** Full levels whose vouchers can be used. */
export interface ReadyItem {
  readonly reward: RewardInstance;
  /** Of all full levels, in money. */
  readonly earnedValue: number;
  readonly completedCount: number;
  readonly ready: ReadonlyArray<{ readonly levelIndex: number; readonly endTime?: Date }>;
}

export interface HistoryItem {
  readonly reward: RewardInstance;
  readonly variant: 'redeemed' | 'expired';
  readonly value: number;
  readonly completedCount: number;
}

export interface RewardSections {
  readonly keepEarning: readonly KeepEarningItem[];
  readonly ready: readonly ReadyItem[];
  readonly history: readonly HistoryItem[];
}

interface FullLevel {
  readonly level: RewardLevel;
  readonly levelIndex: number;
  readonly voucher: LevelVoucher;
}

const worthOf = (levels: readonly FullLevel[]): number => levels.reduce((sum, { level }) => sum + moneyOf(level), 0);

function openLevel(reward: RewardInstance): number {
  if (reward.state !== RewardState.ACTIVE) return -1;
  return reward.instance.levels.findIndex((_, index) => reward.getLevelStatus(index) === 'current');
}

function progressOf({ reward, levelIndex }: KeepEarningItem): number {
  const required = reward.getRequiredStamps(levelIndex);
  return required > 0 ? reward.getCollectedStamps(levelIndex) / required : 0;
}

/** The nearest to its next reward comes first, all others as they came. */
export function sortRewards(rewards: readonly RewardInstance[], vouchers: Vouchers, now: Date): RewardSections {
  const keepEarning: KeepEarningItem[] = [];
  const ready: ReadyItem[] = [];
  const history: HistoryItem[] = [];
  for (const reward of rewards) {
    const { instance } = reward;
    const levelIndex = openLevel(reward);
    if (levelIndex >= 0) {
      keepEarning.push({ reward, levelIndex });
      continue;
    }
    const full: FullLevel[] = instance.levels.flatMap((level, index) => {
      if (!reward.isLevelCompleted(level)) return [];
      return { level, levelIndex: index, voucher: voucherOfLevel(reward, level, vouchers, now) };
    });
    const completedCount = full.length;
    // Nobody has anything of a card before it begins.
    if (completedCount === 0 && reward.state === RewardState.PENDING) continue;
    const usable = full.filter(({ voucher }) => voucher.status === 'active');
    if (usable.length > 0) {
      const levels = usable.map(({ levelIndex: index, voucher }) => ({ levelIndex: index, endTime: voucher.endTime }));
      ready.push({ reward, earnedValue: worthOf(full), completedCount, ready: levels });
      continue;
    }
    const redeemed = full.filter(({ voucher }) => voucher.status === 'redeemed');
    const variant = redeemed.length > 0 ? 'redeemed' : 'expired';
    history.push({ reward, variant, value: worthOf(redeemed.length > 0 ? redeemed : full), completedCount });
  }
  return { keepEarning: keepEarning.sort((a, b) => progressOf(b) - progressOf(a)), ready, history };
}

/** A list of one stamp card that nothing was earned with yet says nothing that the card itself doesn't. */
export function onlyFreshReward(rewards: readonly RewardInstance[], sections: RewardSections) {
  const [only] = sections.keepEarning;
  const isFresh = only?.reward.instance.levels.every((level) => !only.reward.isLevelCompleted(level));
  return rewards.length === 1 && isFresh ? only : undefined;
}
