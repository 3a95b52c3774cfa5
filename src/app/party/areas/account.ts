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
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { createDiscoverService } from '@/settings/discover/discoverService';
import { TopicAffinityTracker } from '@/settings/discover/topicAffinity';
import { modal, page } from '../../navigation/routeOptions';
import type { Area, Look } from './area';

/** They draw their headers themselves. */
const sheet = (look: Look, title: TranslationKey) => ({ ...modal(look, title), headerShown: false });

export const account = {
  services: {
    discoverService: (services) =>
      createDiscoverService(services.messageRepository, new TopicAffinityTracker(), services.eventEmitter),
  },
  begin: { settled: () => resumePictureUpload(), synced: () => followUnheardChange() },
  tabs: { Discover: () => DiscoverScreen, Me: () => MeScreen },
  routes: {
    MeProfile: { screen: () => MeScreen, options: () => page('slide_from_right') },
    // Cards' forms ask for names there, too.
    EditName: {
      screen: () => EditNameScreen,
      options: (look) => sheet(look, 'me.editName'),
    },
    Account: {
      screen: () => AccountScreen,
      options: (look) => sheet(look, 'account.title'),
    },
    DiscoverRegions: {
      screen: () => DiscoverRegionsScreen,
      options: (look) => sheet(look, 'me.regions'),
    },
    SearchRegion: { screen: () => SearchRegionScreen, options: (look) => sheet(look, 'regions.add') },
    ChangeMobile: { screen: () => ChangeMobileScreen, options: (look) => sheet(look, 'auth.updateMobile') },
    DeleteAccount: { screen: () => DeleteAccountScreen, options: (look) => sheet(look, 'account.delete') },
  },
} satisfies Area;
