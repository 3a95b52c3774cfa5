import { getPartyServices } from '@/core/services';
import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { PlaceEditScreen } from '@/places/edit/PlaceEditScreen';
import { OpeningHoursScreen } from '@/places/hoursEditor/OpeningHoursScreen';
import { PlaceMapScreen } from '@/places/map/PlaceMapScreen';
import { forgetOffers } from '@/places/offerMemory';
import { OpeningHoursWidget } from '@/places/openingHoursWidget';
import { PlaceActionCommand } from '@/places/placeCommand';
import { createPlaceListService } from '@/places/placeListService';
import { createPlaceRepositoryService } from '@/places/placeRepository';
import { createPlaceService } from '@/places/placeService';
import { PlaceWidget } from '@/places/placeWidget';
import { showStoreSelector } from '@/places/storeSelector';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const places = {
  services: {
    placeRepository: ({ eventEmitter }) => createPlaceRepositoryService(eventEmitter),
    placeService: (services) => createPlaceService(services),
    placeListRepository: ({ eventEmitter }) => createPlaceListRepositoryService(eventEmitter),
    placeListService: (services) => createPlaceListService(services, services.eventEmitter),
  },
  // Once it is built, it follows the person to other countries.
  begin: { drawn: (services) => void services.placeListService },
  commands: { place: () => new PlaceActionCommand(getPartyServices) },
  widgets: { openinghours: () => OpeningHoursWidget, place: () => PlaceWidget },
  forget: forgetOffers,
  modals: { storeSelector: (request) => showStoreSelector(request) },
  routes: {
    PlaceMap: {
      screen: () => PlaceMapScreen,
      options: () => page('slide_from_right'),
      takes: ['cardId', 'placeId', 'widgetKey'],
    },
    PlaceEdit: { screen: () => PlaceEditScreen, options: () => page('slide_from_right') },
    OpeningHours: { screen: () => OpeningHoursScreen, options: () => page('slide_from_right') },
  },
} satisfies Area;
