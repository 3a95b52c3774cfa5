import type { Reward } from '@/data/records/rewards/reward';
import { type ComingRepository, nothing, refuse } from './refusals';

export const rewardService = { notifyStamps: refuse, cleanupRewards: nothing };

declare module '@/core/services' {
  interface PartyServices {
    rewardRepository: ComingRepository<Reward>;
    rewardService: typeof rewardService;
  }
}
