import { AccountScreen } from '@/account/AccountScreen';
import { ChangeMobileScreen } from '@/account/ChangeMobileScreen';
import { DeleteAccountScreen } from '@/account/DeleteAccountScreen';
import { DiscoverRegionsScreen } from '@/account/DiscoverRegionsScreen';
import { DiscoverScreen } from '@/account/DiscoverScreen';
import { EditNameScreen } from '@/account/EditNameScreen';
import { MeScreen } from '@/account/MeScreen';
import { followUnheardChange } from '@/account/mobile/unheardChange';
import { resumePictureUpload } from '@/account/profile/pictureUpload';
import { SearchRegionScreen } from '@/account/SearchRegionScreen';
import { createDiscoverService } from '@/settings/discover/discoverService';
import { TopicAffinityTracker } from '@/settings/discover/topicAffinity';
import { modal, page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const account = {
  services: {
    discoverService: (services) =>
      createDiscoverService(services.messageRepository, new TopicAffinityTracker(), services.eventEmitter),
  },
  begin: { settled: () => resumePictureUpload(), synced: () => followUnheardChange() },
  tabs: { Discover: () => DiscoverScreen, Me: () => MeScreen },
  routes: {
    MeProfile: { screen: () => MeScreen, options: () => page('slide_from_right'), takes: [] },
    // Cards' forms ask for names there, too.
    EditName: {
      screen: () => EditNameScreen,
      options: (look) => modal(look, 'me.editName'),
    },
    Account: {
      screen: () => AccountScreen,
      options: (look) => modal(look, 'account.title'),
      takes: [],
    },
    DiscoverRegions: {
      screen: () => DiscoverRegionsScreen,
      options: (look) => modal(look, 'me.regions'),
    },
    SearchRegion: { screen: () => SearchRegionScreen, options: (look) => modal(look, 'regions.add') },
    ChangeMobile: { screen: () => ChangeMobileScreen, options: (look) => modal(look, 'auth.updateMobile'), takes: [] },
    DeleteAccount: { screen: () => DeleteAccountScreen, options: (look) => modal(look, 'account.delete'), takes: [] },
  },
} satisfies Area;
