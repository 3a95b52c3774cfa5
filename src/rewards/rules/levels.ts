/** What the levels of a stamp card say, in the person's language where the brand has it. */
import { resolveGlobalize, resolveNestedField, translateEntity } from '@/core/i18n/translateEntity';
import type { Reward } from '@/data/records/rewards/reward';
import type { RewardLevel, RewardTransaction } from '@/data/records/rewards/rewardParts';

export const rewardName = (reward: Pick<Reward, 'name' | 'globalize'> | undefined): string | undefined =>
  translateEntity(reward, 'name') || undefined;

/** Brands count their levels, but for those of one level. */
export const levelNumber = ({ level }: Pick<RewardLevel, 'level'>, index: number): number => level ?? index + 1;

type Words = 'name' | 'description' | 'terms';

const levelWords = (reward: Pick<Reward, 'levels' | 'globalize'>, index: number, field: Words): string | undefined =>
  resolveNestedField(resolveGlobalize(reward), 'levels', index, field) || reward.levels[index]?.[field] || undefined;

export const levelName = (reward: Pick<Reward, 'levels' | 'globalize'>, index: number): string | undefined =>
  levelWords(reward, index, 'name');
export const levelDescription = (reward: Reward, index: number): string | undefined =>
  levelWords(reward, index, 'description');
export const levelTerms = (reward: Reward, index: number): string | undefined => levelWords(reward, index, 'terms');

/** Where stamps went; below 0 when the card has no such level. */
export const levelIndexOf = (
  { levels }: Pick<Reward, 'levels'>,
  { level }: Pick<RewardTransaction, 'level'>,
): number =>
  level === null ? Math.min(0, levels.length - 1) : levels.findIndex((one, index) => levelNumber(one, index) === level);
