import { RewardModel } from '@/data/records/rewards/reward';
import { RewardsWidget } from '@/rewards/rewardsWidget';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';
import { ComingCommand, ComingRepository } from './coming/refusals';
import { rewardService } from './coming/rewards';

export const rewards = {
  services: {
    rewardRepository: ({ eventEmitter }) => new ComingRepository(RewardModel, eventEmitter),
    rewardService: () => rewardService,
  },
  commands: { reward: (object) => new ComingCommand(object) },
  widgets: { reward: () => RewardsWidget },
  routes: {
    RewardsList: { options: () => page('slide_from_bottom') },
    RewardDetail: { options: () => page('slide_from_bottom') },
  },
} satisfies Area;
