/** What stamps that come, go or move do to a stamp card, and how far it is with them. */

import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { isAhead, isOver } from '@/core/time/period';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Reward, RewardLevelState } from '@/data/records/rewards/reward';
import { type RewardLevel, RewardTransactionType, type Stamp } from '@/data/records/rewards/rewardParts';
import { levelIndexOf } from './levels';
import { readStampRules } from './stampRules';

const DAY_MS = 86_400_000;
/** For each hundredth that is missing. */
const DAYS_PER_PERCENT = 7;

export interface StampTransaction {
  readonly type: RewardTransactionType;
  readonly quantity: number;
  /** The level's number. */
  readonly level: number;
}

const countStamped = (stamps: readonly Stamp[]): number => stamps.filter(({ stamped }) => stamped).length;

/** By its stamps alone. */
export const isLevelCompleted = ({ stamps }: Pick<RewardLevel, 'stamps'>): boolean =>
  stamps.length > 0 && stamps.every(({ stamped }) => stamped);

/** All levels, one of them with other stamps. The last one fills it, and it counts as filled when one is taken back. */
export function withStamps(
  { levels }: Pick<Reward, 'levels'>,
  index: number,
  change: (stamps: readonly Stamp[]) => Stamp[],
  now: Date,
): RewardLevel[] {
  return levels.map((level, at) => {
    const plain = toPlainObject(level);
    if (at !== index) return plain;
    const changed = { ...plain, stamps: change(plain.stamps) };
    return { ...changed, completedAt: plain.completedAt ?? (isLevelCompleted(changed) ? now : null) };
  });
}

/** On the next free places. */
export function issueStamps(stamps: readonly Stamp[], quantity: number, now: Date): Stamp[] {
  const places = stamps.flatMap(({ stamped }, place) => (stamped ? [] : place));
  const filled = new Set(places.slice(0, Math.max(0, quantity)));
  return stamps.map((stamp, place) => (filled.has(place) ? { ...stamp, stamped: true, issuedAt: now } : stamp));
}

/** The last ones first. */
function takeBack(stamps: readonly Stamp[], quantity: number): Stamp[] {
  const places = stamps.flatMap(({ stamped }, place) => (stamped ? place : []));
  const taken = new Set(quantity > 0 ? places.slice(-quantity) : []);
  return stamps.map((stamp, place) => (taken.has(place) ? { ...stamp, stamped: false, issuedAt: null } : stamp));
}

export function levelsAfter(
  reward: Pick<Reward, 'levels'>,
  { type, quantity, level }: StampTransaction,
  now: Date,
): RewardLevel[] {
  const index = levelIndexOf(reward, { level });
  if (index < 0) {
    const message = `Level ${level} not found in reward`;
    throw new AppError({ code: Service.REWARD.REWARD_LEVEL_NOT_FOUND, message });
  }
  const change = (stamps: readonly Stamp[]): Stamp[] => {
    if (type === RewardTransactionType.ISSUE) return issueStamps(stamps, quantity, now);
    return type === RewardTransactionType.DEDUCT ? takeBack(stamps, quantity) : [...stamps];
  };
  return withStamps(reward, index, change, now);
}

/** Stamps that are collected, in hundredths of all there are. */
function percentageOf(levels: readonly Pick<RewardLevel, 'stamps'>[]): number {
  const stamps = levels.flatMap((level) => [...level.stamps]);
  return stamps.length > 0 ? (countStamped(stamps) / stamps.length) * 100 : 0;
}

interface RewardProgress {
  /** Counted from 1; 0 for a card without levels. */
  readonly currentLevel: number;
  readonly totalLevels: number;
  readonly stampsInCurrentLevel: number;
  readonly totalStampsInCurrentLevel: number;
  readonly overallProgress: number;
  /** So many stamps are missing. */
  readonly nextLevelRequirement: number;
  readonly estimatedCompletion?: Date;
}

export function calculateRewardProgress({ levels }: Pick<Reward, 'levels'>, now = new Date()): RewardProgress {
  const begun = levels.map(({ completedAt, stamps }) => Boolean(completedAt || stamps[0]?.stamped));
  const current = Math.max(0, begun.lastIndexOf(true));
  const stamps = levels[current]?.stamps ?? [];
  const stamped = countStamped(stamps);
  const percentage = percentageOf(levels);
  const days = Math.max(0, Math.ceil((100 - percentage) * DAYS_PER_PERCENT));
  return {
    currentLevel: levels.length > 0 ? current + 1 : 0,
    totalLevels: levels.length,
    stampsInCurrentLevel: stamped,
    totalStampsInCurrentLevel: stamps.length,
    overallProgress: Math.round(percentage * 100) / 100,
    nextLevelRequirement: stamps.length - stamped,
    ...(levels.length > 0 && { estimatedCompletion: new Date(now.getTime() + days * DAY_MS) }),
  };
}

/** A level without times of its own has those of its card. */
export function getLevelState(
  reward: Pick<Reward, 'startTime' | 'endTime'>,
  level: RewardLevel,
  now = new Date(),
): RewardLevelState {
  const endTime = level.endTime ?? reward.endTime;
  const startTime = level.startTime ?? reward.startTime;
  if (level.fullyRedeemedAt && level.offerIds.length === 0) return RewardLevelState.FULLY_REDEEMED;
  if (isLevelCompleted(level)) return RewardLevelState.COMPLETED;
  if (isOver(endTime, now)) return RewardLevelState.EXPIRED;
  return isAhead(startTime, now) ? RewardLevelState.NOT_STARTED : RewardLevelState.ACTIVE;
}

interface RewardQualifiers {
  readonly minAmount: number;
  readonly minVisits: number;
  readonly requiredActions: readonly string[];
}

/** What a purchase must be like to bring a stamp. */
export function extractRewardQualifiers({ qualifiers }: Pick<Reward, 'qualifiers'>): RewardQualifiers {
  const rules = readStampRules(qualifiers);
  return rules
    ? { minAmount: rules.perStamp, minVisits: 1, requiredActions: ['purchase'] }
    : { minAmount: 0, minVisits: 0, requiredActions: [] };
}
