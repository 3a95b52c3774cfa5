/** What the other areas ask about a single place. */
import type { Place } from '@/data/records/places/place';
import type { Coordinates } from '@/location/types';
import { getOpeningStatus, isPlaceOpen, type OpeningStatus, type StatusOptions } from './openingHours';
import type { PlaceRepositoryService } from './placeRepository';

class PlaceService {
  constructor(private readonly places: Pick<PlaceRepositoryService, 'findById' | 'findNearbyPlaces'>) {}

  getPlaceById(placeId: string): Promise<Place | null> {
    return this.places.findById(placeId);
  }

  findNearbyPlaces(position: Coordinates, radius?: number): Promise<Place[]> {
    return this.places.findNearbyPlaces(position, radius);
  }

  /** On the place's own clock, like all that is told of opening hours. */
  isPlaceOpen(place: Place | null | undefined, options?: StatusOptions): boolean {
    return isPlaceOpen(place, options);
  }

  /** At a time in milliseconds, else now; false when nobody knows the place. */
  async isPlaceOpenById(placeId: string, time?: number): Promise<boolean> {
    const place = await this.places.findById(placeId);
    return isPlaceOpen(place, time ? { checkDate: new Date(time) } : {});
  }

  /** People read it in the words of `getOpeningStatusText`. */
  getPlaceOpeningStatus(place: Place | null | undefined, options?: StatusOptions): OpeningStatus {
    return getOpeningStatus(place, options);
  }
}

export const createPlaceService = (places: PlaceRepositoryService): PlaceService => new PlaceService(places);

declare module '@/core/services' {
  interface PartyServices {
    placeService: PlaceService;
  }
}
