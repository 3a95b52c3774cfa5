/** What place screens load: a card's places as they come and go, and where the person is. */
import { useEffect, useRef, useState } from 'react';
import { findStores } from '@/cards/stores';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription, useEventSubscriptions } from '@/core/events/hooks';
import { translate } from '@/core/i18n/translate';
import { PermissionFeature, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { isError } from '@/core/util/objects';
import { oneAtATime } from '@/core/util/timing';
import { useBuilt } from '@/core/util/useBuilt';
import type { Place } from '@/data/records/places/place';
import { COARSE_FIX } from '@/location/config';
import { calculateDistance, type Position } from '@/location/types';
import { showErrorToast } from '@/shared/ui/overlays/toasts';

const CHANGES = [
  Events.PLACE_CREATED,
  Events.PLACE_UPDATED,
  Events.PLACE_DELETED,
  // Also told when the person has come to another country.
  Events.PLACELIST_UPDATED,
] as const;

/** A screen slides in before the system's question covers it. */
const BEFORE_QUESTION_MS = 600;

const signatureOf = (places: readonly Place[]): string =>
  places.map(({ id, visible, modifiedAt }) => `${id} ${visible} ${modifiedAt?.getTime()}`).join();

interface LoadedPlaces {
  /** The same list as before when nothing about it has changed; null until the first load has ended. */
  readonly places: readonly Place[] | null;
  /** Without those that are hidden. */
  readonly visiblePlaces: readonly Place[] | null;
  readonly error: string | null;
  readonly refresh: () => Promise<void>;
}

export function usePlaces(cardId: string | undefined): LoadedPlaces {
  const [loaded, setLoaded] = useState<Omit<LoadedPlaces, 'refresh'>>({
    places: null,
    visiblePlaces: null,
    error: null,
  });
  const refresh = useBuilt([cardId], () => {
    let last: string | undefined;
    return oneAtATime(async () => {
      try {
        const places = cardId ? await findStores(cardId) : [];
        const visiblePlaces = places.filter(({ visible }) => visible !== false);
        const signature = signatureOf(places);
        const isSame = signature === last;
        last = signature;
        setLoaded((before) => {
          if (!isSame) return { places, visiblePlaces, error: null };
          return before.error === null ? before : { ...before, error: null };
        });
      } catch (cause) {
        // A list that stays as it was doesn't say so itself.
        if (last) void showErrorToast(translate('places.failed.load'));
        const error = messageOr(cause, 'Failed to load places');
        setLoaded(({ places, visiblePlaces }) => ({ places: places ?? [], visiblePlaces: visiblePlaces ?? [], error }));
      }
    });
  });
  useEffect(() => void refresh(), [refresh]);
  useEventSubscriptions(
    CHANGES.map((event) => ({ event, handler: () => void refresh() })),
    [refresh],
  );
  return { ...loaded, refresh };
}

function usePosition() {
  const state = useState<Position | null>(
    () => getPartyServices().locationService.getLocationContext()?.position ?? null,
  );
  const [, setPosition] = state;
  useEventSubscription(Events.LOCATION_POSITION_CHANGED, ({ position }: { position?: Position }) => {
    if (position) setPosition(position);
  });
  return state;
}

/** Where the phone was last found. Nobody is asked for it. */
export const useKnownPosition = (): Position | null => usePosition()[0];

interface FollowedPosition {
  /** Null as long as nobody knows. */
  readonly position: Position | null;
  readonly isLoading: boolean;
  /** Why nobody knows. */
  readonly error: Error | null;
  readonly refresh: () => Promise<void>;
}

async function locate(isGone: () => boolean): Promise<Position | null> {
  const { permissionRepository, locationService } = getPartyServices();
  const { status } = await permissionRepository.checkPermission(PermissionFeature.LOCATION);
  if (!PermissionStatusUtils.isGranted(status)) {
    if (!PermissionStatusUtils.canRequest(status)) throw new Error('Location permission blocked');
    if (isGone()) return null;
    const isGranted = await permissionRepository.requestPermission(PermissionFeature.LOCATION);
    if (!isGranted) throw new Error('Location permission denied');
  }
  return isGone() ? null : locationService.getCurrentPosition(COARSE_FIX);
}

/** Asks for the permission once, if the system lets it. */
export function useCurrentPosition({ enabled = true }: { readonly enabled?: boolean } = {}): FollowedPosition {
  const [position, setPosition] = usePosition();
  const [state, setState] = useState<Pick<FollowedPosition, 'isLoading' | 'error'>>({ isLoading: false, error: null });
  const isShown = useRef(true);
  const refresh = useBuilt([setPosition], () =>
    oneAtATime(async () => {
      const isGone = () => !isShown.current;
      setState({ isLoading: true, error: null });
      try {
        const found = await locate(isGone);
        if (isGone()) return;
        if (found) setPosition(found);
        setState({ isLoading: false, error: null });
      } catch (cause) {
        // Without a position the list and the map work as well.
        const error = isError(cause) ? cause : new Error('Failed to get position');
        if (!isGone()) setState({ isLoading: false, error });
      }
    }),
  );
  useEffect(() => {
    if (!enabled) return;
    isShown.current = true;
    const timer = setTimeout(() => void refresh(), BEFORE_QUESTION_MS);
    return () => {
      isShown.current = false;
      clearTimeout(timer);
    };
  }, [enabled, refresh]);
  return { ...state, position, refresh };
}

/** Follows a position in steps of so many metres, so that what depends on it is not worked out at every reading. */
export function useSteps(position: Position | null, metres: number): Position | null {
  const [from, setFrom] = useState(position);
  const isNews = position && (!from || calculateDistance(from, position) >= metres);
  if (isNews) setFrom(position);
  return isNews ? position : from;
}
