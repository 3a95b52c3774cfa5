import type { EventBus } from '@/core/events/bus';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { type Anything, ComingRepository, refuse } from './refusals';

const findNearbyPlaces = async (..._given: Anything): Promise<Place[]> => [];

export class PlaceRepository extends ComingRepository<Place> {
  constructor(eventEmitter: EventBus) {
    super(PlaceModel, eventEmitter);
  }

  readonly findNearbyPlaces = findNearbyPlaces;
  readonly findByMachineId = async (..._given: Anything): Promise<Place | null> => null;
  readonly findByCardId = async (cardId: string): Promise<Place[]> => [
    ...this.records().filtered('cardId == $0', cardId),
  ];
}

export const placeService = { findNearbyPlaces, isPlaceOpenById: refuse };

declare module '@/core/services' {
  interface PartyServices {
    placeRepository: PlaceRepository;
    placeService: typeof placeService;
  }
}
