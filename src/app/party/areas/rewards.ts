import { Bag } from '@/commerce/bag';
import { getPartyServices } from '@/core/services';
import { isObject } from '@/core/util/objects';
import { RewardDetailScreen } from '@/rewards/RewardDetailScreen';
import { RewardsListScreen } from '@/rewards/RewardsListScreen';
import { RewardActionCommand } from '@/rewards/rewardCommand';
import { createRewardRepositoryService } from '@/rewards/rewardRepository';
import { createRewardService } from '@/rewards/rewardService';
import { RewardsWidget } from '@/rewards/rewardsWidget';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const rewards = {
  services: {
    rewardRepository: ({ eventEmitter }) => createRewardRepositoryService(eventEmitter),
    rewardService: (services) =>
      createRewardService(
        services.rewardRepository,
        services.cardRepository,
        services.cardMasterRepository,
        services.eventEmitter,
        services.remoteService,
        (bag) => isObject(bag) && new Bag(bag).canShip,
      ),
  },
  begin: { drawn: (services) => services.rewardService.initialize() },
  commands: { reward: () => new RewardActionCommand(getPartyServices) },
  widgets: { reward: () => RewardsWidget },
  routes: {
    RewardsList: {
      screen: () => RewardsListScreen,
      options: () => page('slide_from_bottom'),
      takes: ['cardId', 'widgetKey'],
    },
    RewardDetail: {
      screen: () => RewardDetailScreen,
      options: () => page('slide_from_bottom'),
      overCard: true,
      entity: { kinds: ['reward'], param: 'rewardSetId' },
      takes: ['rewardSetId', 'cardId', 'widgetKey'],
    },
  },
} satisfies Area;
