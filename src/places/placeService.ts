/** What the other areas ask about places: single ones, and those that people keep themselves. */
import type { Place } from '@/data/records/places/place';
import type { Coordinates } from '@/location/types';
import { getOpeningStatus, isPlaceOpen, type OpeningStatus, type StatusOptions } from './openingHours';
import { type CustomPlaceSources, CustomPlaces } from './records/customPlaces';

class PlaceService extends CustomPlaces {
  getPlaceById(placeId: string): Promise<Place | null> {
    return this.sources.placeRepository.findById(placeId);
  }

  findNearbyPlaces(position: Coordinates, radius?: number): Promise<Place[]> {
    return this.sources.placeRepository.findNearbyPlaces(position, radius);
  }

  /** On the place's own clock, like all that is told of opening hours. */
  isPlaceOpen(place: Place | null | undefined, options?: StatusOptions): boolean {
    return isPlaceOpen(place, options);
  }

  /** At a time in milliseconds, else now; false when nobody knows the place. */
  async isPlaceOpenById(placeId: string, time?: number): Promise<boolean> {
    const place = await this.getPlaceById(placeId);
    return isPlaceOpen(place, time ? { checkDate: new Date(time) } : {});
  }

  /** People read it in the words of `getOpeningStatusText`. */
  getPlaceOpeningStatus(place: Place | null | undefined, options?: StatusOptions): OpeningStatus {
    return getOpeningStatus(place, options);
  }
}

export const createPlaceService = (sources: CustomPlaceSources): PlaceService => new PlaceService(sources);

declare module '@/core/services' {
  interface PartyServices {
    placeService: PlaceService;
  }
}
