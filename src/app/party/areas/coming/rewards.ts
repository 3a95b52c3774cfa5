import type { Reward } from '@/data/records/rewards/reward';
import { type Anything, type ComingRepository, nothing, refuse } from './refusals';

export const rewardService = {
  notifyStamps: refuse,
  cleanupRewards: nothing,
  /** No reward is in reach. */
  projectUpsellOpportunity: async (..._given: Anything): Promise<unknown> => null,
};

declare module '@/core/services' {
  interface PartyServices {
    rewardRepository: ComingRepository<Reward>;
    rewardService: typeof rewardService;
  }
}
