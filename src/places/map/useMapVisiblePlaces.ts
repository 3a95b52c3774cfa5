/** No screen uses this yet: the map finds what to draw in `clusters.ts`. */
import { useMemo } from 'react';
import type { Place } from '@/data/records/places/place';
import type { MapRegion } from '@/platform/map/types';
import { getPlaceCoords } from '../placeFacts';
import { calculateBBox } from './clusters';

/** Edges belong to the region, also where it lies over the date line. */
function isIn(region: MapRegion, place: Place): boolean {
  const point = getPlaceCoords(place);
  if (!point) return false;
  const [west, south, east, north] = calculateBBox(region);
  const isBetween = (lng: number) => west <= lng && lng <= east;
  return south <= point.lat && point.lat <= north && [-360, 0, 360].some((turn) => isBetween(point.lng + turn));
}

interface ShownPlaces {
  readonly visiblePlaces: readonly Place[];
  readonly totalCount: number;
  readonly visibleCount: number;
}

/** The places that a map shows; all of them as long as nobody knows what it shows. */
export function useMapVisiblePlaces({
  places,
  region,
  enabled = true,
}: {
  readonly places: readonly Place[];
  readonly region?: MapRegion;
  readonly enabled?: boolean;
}): ShownPlaces {
  return useMemo(() => {
    const visiblePlaces = enabled && region ? places.filter((place) => isIn(region, place)) : places;
    return { visiblePlaces, totalCount: places.length, visibleCount: visiblePlaces.length };
  }, [places, region, enabled]);
}
