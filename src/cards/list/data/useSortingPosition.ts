import { useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { LocationCacheFactory } from '@/location/caches';
import { calculateDistance, type Position } from '@/location/types';

/** A smaller move is the reading's own jitter, and not worth another order of the cards. */
const LEAST_MOVE_METRES = 50;

/** Where the person is, as exactly as the order of the cards needs it. */
export function useSortingPosition(): Position | null {
  const [held, hold] = useState(() => LocationCacheFactory.getPositionCache().getPosition());
  useEventSubscription(Events.LOCATION_POSITION_CHANGED, ({ position }) => {
    hold((before) => (before && calculateDistance(before, position) < LEAST_MOVE_METRES ? before : position));
  });
  return held;
}
