import { useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';
import type { Place } from '@/data/records/places/place';
import type { TravelTime } from '@/location/caches';
import { getNavigationService } from '@/location/navigation';
import { calculateDistance, type Position } from '@/location/types';
import { getPlaceCoords, isAbroad } from './placeFacts';
import { useSteps } from './usePlaces';

const log = logger('useTravelTime');
/** Within so many metres the way stays the same. */
const STEP_METRES = 50;

/** A store, or wherever else somebody wants to go. */
type Destination = Pick<Place, 'id' | 'lat' | 'lng' | 'geo' | 'addressList'>;

/** How long it takes to a place; null as long as nobody knows, and over a border. */
export function useTravelTime(
  place: Destination | null,
  position: Position | null,
  country: string | undefined,
): TravelTime | null {
  const from = useSteps(position, STEP_METRES);
  const [known, setKnown] = useState<{ readonly id: string; readonly eta: TravelTime } | null>(null);
  const point = place && !isAbroad(place, country) ? getPlaceCoords(place) : undefined;
  const { lat, lng } = point ?? {};
  const id = place?.id;

  useEffect(() => {
    if (!id || !from || lat === undefined || lng === undefined) return;
    let isGone = false;
    const destination = { lat, lng };
    const measure = async () => {
      const navigation = await getNavigationService();
      const mode = navigation.getOptimalTransportMode(calculateDistance(from, destination));
      const eta = await navigation.getETA(destination, mode, from);
      if (!isGone) setKnown({ id, eta });
    };
    measure().catch((cause: unknown) => log.debug('The way to a place is unknown', { id }, cause));
    return () => {
      isGone = true;
    };
  }, [id, from, lat, lng]);
  return point && from && known?.id === id ? (known?.eta ?? null) : null;
}
