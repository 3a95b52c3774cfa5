import { useEffect, useRef, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { getText, isError } from '@/core/util/objects';
import { debounce, oneAtATime } from '@/core/util/timing';
import { useBuilt } from '@/core/util/useBuilt';
import type { CardMaster } from '@/data/records/cards/cardMaster';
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

export interface NearestStoreOptions {
  readonly cardId: string;
  readonly cardMaster: Pick<CardMaster, 'widgets'>;
  /** False leaves it with what was found until then. */
  readonly enabled?: boolean;
  readonly onFetchStart?: () => void;
  readonly onFetchComplete?: () => void;
}

interface FollowedStore {
  /** Null until a first search has succeeded. Later ones replace it as they end. */
  readonly search: StoreSearch | null;
  readonly isRefreshing: boolean;
  readonly refresh: () => Promise<void>;
  /** What the brand calls its places. */
  readonly category: string;
  /** Why the last search has failed. */
  readonly error: string | null;
}

function categoryOf({ widgets }: Pick<CardMaster, 'widgets'>): string {
  const places = widgets.find(({ kind }) => kind === 'place');
  return getText(places?.param, 'category') || 'place';
}

export function useNearestStoreETA({
  cardId,
  cardMaster,
  enabled = true,
  onFetchStart,
  onFetchComplete,
}: NearestStoreOptions): FollowedStore {
  const [search, setSearch] = useState<StoreSearch | null>(null);
  const [error, setError] = useState<string | null>(null);
  const tell = useRef({ onFetchStart, onFetchComplete });
  useEffect(() => {
    tell.current = { onFetchStart, onFetchComplete };
  });
  const [isRefreshing, setRefreshing] = useState(false);
  const isShown = useRef(true);
  const from = useRef<Position>(undefined);

  const refresh = useBuilt([cardId], () =>
    oneAtATime(async () => {
      if (!isShown.current) return;
      setRefreshing(true);
      tell.current.onFetchStart?.();
      try {
        const found = await findNearestStore(cardId);
        from.current = found.position;
        if (!isShown.current) return;
        setSearch(found);
        setError(null);
      } catch (cause) {
        log.warn('The nearest store was not found', { cardId }, cause);
        if (isShown.current) setError(isError(cause) ? cause.message : 'Failed to load nearest store');
      } finally {
        if (isShown.current) setRefreshing(false);
        tell.current.onFetchComplete?.();
      }
    }),
  );
  const refreshSoon = useBuilt([refresh], () => debounce(() => void refresh(), SETTLE_MS));
  useEffect(() => {
    if (!enabled) return undefined;
    isShown.current = true;
    void refresh();
    return () => {
      isShown.current = false;
      refreshSoon.cancel();
    };
  }, [enabled, refresh, refreshSoon]);

  const followMove = ({ position }: { readonly position?: Position }) => {
    if (!enabled) return;
    if (position && from.current && calculateDistance(position, from.current) < STEP_METRES) return;
    refreshSoon();
  };
  useEventSubscriptions(
    [
      ...NEWS.map((event) => ({ event, handler: () => enabled && void refresh() })),
      { event: Events.LOCATION_POSITION_CHANGED, handler: followMove },
    ],
    [enabled, refresh, refreshSoon],
  );
  return { search, isRefreshing, refresh, category: categoryOf(cardMaster), error };
}
