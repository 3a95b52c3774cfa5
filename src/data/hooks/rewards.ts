import type { Reward } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { RewardQuery } from '@/data/records/rewards/rewardQuery';
import type { Results } from '@/platform/database/types';
import { useInstances, useRecords, useRecordsOfCards } from './recordHooks';

export function useRewards(query?: string): Results<Reward> {
  return useRecords<Reward>('Reward', query);
}

export function useRewardInstances(query?: string): RewardInstance[] {
  return useInstances(useRewards(query), RewardInstance);
}

export function useRewardsForCards(cardIds: readonly string[], keyPaths?: readonly string[]): Results<Reward> {
  return useRecordsOfCards<Reward>('Reward', cardIds, { condition: RewardQuery.shown, keyPaths });
}

export function useRewardsByCard(cardId: string): Results<Reward> {
  return useRewardsForCards([cardId]);
}
