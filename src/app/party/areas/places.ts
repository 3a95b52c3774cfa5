import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { OpeningHoursWidget } from '@/places/openingHoursWidget';
import { PlaceWidget } from '@/places/placeWidget';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';
import { showComing } from './coming/modal';
import { createPlaceListService } from './coming/placeLists';
import { PlaceRepository, placeService } from './coming/places';
import { ComingCommand } from './coming/refusals';

export const places = {
  services: {
    placeRepository: ({ eventEmitter }) => new PlaceRepository(eventEmitter),
    placeService: () => placeService,
    placeListRepository: ({ eventEmitter }) => createPlaceListRepositoryService(eventEmitter),
    placeListService: (services) =>
      createPlaceListService(
        services.placeListRepository,
        services.placeRepository,
        services.cardRepository,
        services.cardMasterRepository,
      ),
  },
  commands: { place: (object) => new ComingCommand(object) },
  widgets: { openinghours: () => OpeningHoursWidget, place: () => PlaceWidget },
  modals: { storeSelector: (request) => showComing(request) },
  routes: {
    PlaceMap: { options: () => page('slide_from_right') },
    PlaceEdit: { options: () => page('slide_from_right') },
    OpeningHours: { options: () => ({ ...page('slide_from_right'), headerShown: true }) },
  },
} satisfies Area;
