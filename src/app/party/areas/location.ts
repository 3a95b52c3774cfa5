import { LocationActionCommand } from '@/actions/commands/location/locationCommand';
import { getPartyServices } from '@/core/services';
import { cacheStorage } from '@/core/storage/stores';
import { SpotSessionManager } from '@/location/spots/sessions';
import type { Area } from './area';

export const location = {
  services: {
    spotSessionManager: (services) =>
      new SpotSessionManager(
        services.placeService,
        services.placeRepository,
        cacheStorage,
        services.cardRepository,
        services.cardMasterRepository,
        services.placeListRepository,
      ),
  },
  commands: { location: () => new LocationActionCommand(getPartyServices) },
} satisfies Area;
