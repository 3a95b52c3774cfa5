import { useEffect, useRef, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { debounce, oneAtATime } from '@/core/util/timing';
import { useBuilt } from '@/core/util/useBuilt';
import { calculateDistance, type Position } from '@/location/types';
import { findNearestStore, type StoreSearch } from './findNearestStore';

const log = logger('useNearestStoreETA');
const STEP_METRES = 25;
const SETTLE_MS = 500;

/** Places, check-ins and shifts, whatever card they name: an answer from the database costs little. */
const NEWS = [
  Events.PLACELIST_UPDATED,
  Events.PROXIMITY_DATA_CHANGED,
  Events.PLACE_CREATED,
  Events.PLACE_DELETED,
  Events.LOCATION_SPOT_CHECK_IN,
  Events.LOCATION_SPOT_CHECK_OUT,
  Events.LOCATION_SPOT_EXPIRED,
  Events.CARD_CLOCK_IN,
  Events.CARD_CLOCK_OUT,
] as const;

/** Null until a first search has succeeded. Later ones replace it as they end. */
export function useNearestStoreETA(cardId: string): { search: StoreSearch | null; isRefreshing: boolean } {
  const [search, setSearch] = useState<StoreSearch | null>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const isShown = useRef(true);
  const from = useRef<Position>(undefined);

  const refresh = useBuilt([cardId], () =>
    oneAtATime(async () => {
      if (!isShown.current) return;
      setRefreshing(true);
      try {
        const found = await findNearestStore(cardId);
        from.current = found.position;
        if (isShown.current) setSearch(found);
      } catch (cause) {
        log.warn('The nearest store was not found', { cardId }, cause);
      }
      if (isShown.current) setRefreshing(false);
    }),
  );
  const refreshSoon = useBuilt([refresh], () => debounce(() => void refresh(), SETTLE_MS));
  useEffect(() => {
    isShown.current = true;
    void refresh();
    return () => {
      isShown.current = false;
      refreshSoon.cancel();
    };
  }, [refresh, refreshSoon]);

  const followMove = ({ position }: { readonly position?: Position }) => {
    if (position && from.current && calculateDistance(position, from.current) < STEP_METRES) return;
    refreshSoon();
  };
  useEventSubscriptions(
    [
      ...NEWS.map((event) => ({ event, handler: () => void refresh() })),
      { event: Events.LOCATION_POSITION_CHANGED, handler: followMove },
    ],
    [refresh, refreshSoon],
  );
  return { search, isRefreshing };
}
