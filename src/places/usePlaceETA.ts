import { useCallback, useEffect, useMemo, useState } from 'react';
import { logger } from '@/core/log/logger';
import type { Place } from '@/data/records/places/place';
import type { TravelTime } from '@/location/caches';
import { getNavigationService } from '@/location/navigation';
import { calculateDistance, type Position } from '@/location/types';
import { getPlaceCoords, isAbroad } from './placeFacts';
import { useSteps } from './usePlaces';

const log = logger('usePlaceETA');
/** Within so many metres the way stays the same. */
const STEP_METRES = 50;

/** A store, or wherever else somebody wants to go. */
type Destination = Pick<Place, 'id' | 'lat' | 'lng' | 'geo' | 'addressList'>;

interface Way {
  readonly selectedPlace: Destination | null;
  readonly currentPosition: Position | null;
  readonly currentCountry: string | undefined;
}

interface FollowedWay {
  /** Null as long as nobody knows, and over a border. What was known of a place is shown until there is news. */
  readonly eta: TravelTime | null;
  readonly isCalculating: boolean;
  readonly getCachedETA: (placeId: string) => TravelTime | undefined;
}

/** How long it takes to a place. */
export function usePlaceETA({ selectedPlace: place, currentPosition, currentCountry }: Way): FollowedWay {
  const from = useSteps(currentPosition, STEP_METRES);
  const [known, setKnown] = useState<ReadonlyMap<string, TravelTime>>(new Map());
  const { lat, lng } = (place && !isAbroad(place, currentCountry) && getPlaceCoords(place)) || {};
  const id = place?.id;
  const way = useMemo(
    () => (id && from && lat !== undefined && lng !== undefined ? { id, from, destination: { lat, lng } } : null),
    [id, from, lat, lng],
  );
  const [measured, setMeasured] = useState<typeof way>(null);

  useEffect(() => {
    if (!way) return;
    let isGone = false;
    const measure = async () => {
      const navigation = await getNavigationService();
      const mode = navigation.getOptimalTransportMode(calculateDistance(way.from, way.destination));
      const eta = await navigation.getETA(way.destination, mode, way.from);
      if (!isGone) setKnown((before) => new Map(before).set(way.id, eta));
    };
    measure()
      .catch((cause: unknown) => log.debug('The way to a place is unknown', { id: way.id }, cause))
      .finally(() => !isGone && setMeasured(way));
    return () => {
      isGone = true;
    };
  }, [way]);
  const getCachedETA = useCallback((placeId: string) => known.get(placeId), [known]);
  return { eta: (way && known.get(way.id)) ?? null, isCalculating: way !== measured && way !== null, getCachedETA };
}
