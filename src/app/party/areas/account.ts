import { createDiscoverService } from '@/settings/discover/discoverService';
import { TopicAffinityTracker } from '@/settings/discover/topicAffinity';
import { ComingTab } from '../../interim/ComingTab';
import { MeTab } from '../../interim/MeTab';
import { modal } from '../../navigation/routeOptions';
import type { Area } from './area';

export const account = {
  services: {
    discoverService: (services) =>
      createDiscoverService(services.messageRepository, new TopicAffinityTracker(), services.eventEmitter),
  },
  tabs: { Discover: () => ComingTab, Me: () => MeTab },
  routes: {
    MeProfile: { options: () => ({ presentation: 'card', animation: 'slide_from_right' }) },
    Account: { options: (look) => modal(look, 'account.title', { fogGradient: true }) },
    DiscoverRegions: { options: (look) => modal(look, 'discover.title', { fogGradient: true }) },
    SearchRegion: { options: (look) => modal(look, 'regions.add') },
    ChangeMobile: { options: (look) => modal(look, 'auth.updateMobile') },
    DeleteAccount: { options: (look) => modal(look, 'account.delete') },
  },
} satisfies Area;
