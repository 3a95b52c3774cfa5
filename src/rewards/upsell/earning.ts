/** What a bag earns on single stamp cards, for whoever asks about one of them. */
import { isOver } from '@/core/time/period';
import { matcherOf } from '@/core/util/conditions';
import { getField, getValue, objectsIn } from '@/core/util/objects';
import type { Reward } from '@/data/records/rewards/reward';
import { readStampRules } from '../rules/stampRules';
import { fillLevels } from './bagStamps';
import { currencyOf, stampsOf } from './projection';
import { stampCardIn, stampCardOf } from './stampCards';

export interface StampEarning {
  readonly currentStamps: number;
  readonly earnedStamps: number;
  readonly remainingStamps: number;
  /** To the next stamp. */
  readonly spendToNext: number;
  readonly perStamp: number;
  readonly totalSpend: number;
  readonly level?: number;
}

/** One entry for each card that gives stamps for money. */
export interface RewardQualification {
  readonly reward: Reward;
  readonly qualified: boolean;
  readonly reason: string;
  readonly projectedEarning?: StampEarning;
  readonly timeValid: boolean;
  readonly channelValid: boolean;
}

/** What of a bag counts, where a brand counts only some things. */
interface FilteredSpend {
  readonly filteredSpend: number;
  readonly qualifyingItemCount: number;
  readonly totalItemCount: number;
}

const totalOf = (bag: unknown): number => getField(bag, 'totalPrice', 'number') ?? 0;

/** Fails for a filter that can't be read. */
export function filterSpend({ qualifiers }: Reward, bag: unknown): FilteredSpend | undefined {
  const filter = readStampRules(qualifiers)?.filter;
  if (!filter) return undefined;
  const items = objectsIn(getValue(bag, 'items'));
  const counting = items.filter(matcherOf(filter));
  const filteredSpend = counting.reduce((sum, item) => sum + (getField(item, 'price', 'number') ?? 0), 0);
  return { filteredSpend, qualifyingItemCount: counting.length, totalItemCount: items.length };
}

export function earningOf(reward: Reward, bag: unknown, totalSpend = totalOf(bag)): StampEarning {
  const { rules, levels } = stampCardOf(reward);
  const nothing = { currentStamps: 0, earnedStamps: 0, remainingStamps: 0, spendToNext: 0, perStamp: 0 };
  if (!rules?.perStamp) return { ...nothing, totalSpend: totalOf(bag) };
  const { perStamp } = rules;
  const { spend: spendToNext } = fillLevels([], totalSpend, rules, currencyOf(bag));
  const { stamped: currentStamps = 0, stamps = 0 } = levels.find((level) => level.stamped < level.stamps) ?? {};
  const earnedStamps = Math.round((totalSpend + spendToNext) / perStamp) - 1;
  return {
    currentStamps,
    earnedStamps,
    remainingStamps: Math.max(0, stamps - currentStamps - earnedStamps),
    spendToNext,
    perStamp,
    totalSpend,
    level: levels[0]?.number,
  };
}

const CHANNELS: ReadonlySet<string> = new Set(['orvik', 'instore']);

export function qualificationOf(reward: Reward, earn: () => StampEarning): RewardQualification | undefined {
  if (!readStampRules(reward.qualifiers)) return undefined;
  const refused = { reward, qualified: false };
  if (isOver(reward.endTime)) return { ...refused, reason: 'Reward has expired', timeValid: false, channelValid: true };
  if (reward.channels.length > 0 && !reward.channels.some((channel) => CHANNELS.has(channel)))
    return { ...refused, reason: 'Channel not supported', timeValid: true, channelValid: false };
  const projectedEarning = earn();
  const qualified = projectedEarning.earnedStamps > 0 || projectedEarning.spendToNext > 0;
  const reason = qualified ? 'Qualified for stamp earning' : 'No earning potential';
  return { reward, qualified, reason, projectedEarning, timeValid: true, channelValid: true };
}

/** Levels of the stamp card in the rules of a bag that it fills. */
export function calculateQualifiedReward(bag: unknown) {
  const card = stampCardIn(bag);
  const filled = stampsOf(bag, card)?.filled ?? [];
  return filled.map(({ name, number: level, image, offerIds }) => ({
    rewardId: card?.id,
    name,
    level,
    image,
    offerIds,
  }));
}

/** What is missing there to the next stamp, and to the next level. */
export function calculateToQualifyReward(bag: unknown) {
  const card = stampCardIn(bag);
  if (!card || card.rules?.isLimited || getField(bag, 'policy.limit.noRewards', 'flag'))
    return { stamp: { spend: 0 }, reward: { qualified: false } };
  const stamps = stampsOf(bag, card);
  if (!stamps) return { stamp: {}, reward: {} };
  const { spend, next } = stamps;
  const totalRemain = card.levels.reduce((sum, level) => sum + level.stamps - level.stamped, 0);
  if (!next) return { stamp: { spend, totalRemain }, reward: {} };
  const { name, image, number: level } = next.level;
  return {
    stamp: { spend, totalRemain, earned: next.earned, remain: next.remain, level },
    reward: { spend: next.spend, offer: { name, image }, level },
  };
}

export interface RewardProgress {
  readonly rewardId: string;
  /** Counted from 1. */
  readonly currentLevel: number;
  readonly totalLevels: number;
  readonly stampsInCurrentLevel: number;
  readonly stampsCompletedInCurrentLevel: number;
  readonly progressPercentage: number;
  readonly nextStampSpend: number;
}

/** Of the last level when all are full. */
export function progressOf(reward: Reward): RewardProgress {
  const { levels, rules } = stampCardOf(reward);
  const open = levels.findIndex(({ stamped, stamps }) => stamped < stamps);
  const at = open < 0 ? levels.length - 1 : open;
  const { stamps = 0, stamped = 0 } = levels[at] ?? {};
  return {
    rewardId: reward.id,
    currentLevel: at + 1,
    totalLevels: levels.length,
    stampsInCurrentLevel: stamps,
    stampsCompletedInCurrentLevel: stamped,
    progressPercentage: stamps > 0 ? (stamped / stamps) * 100 : 0,
    nextStampSpend: rules?.perStamp ?? 0,
  };
}
