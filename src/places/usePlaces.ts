/** What place screens load: a card's places as they come and go, and where the person is. */
import { useCallback, useEffect, useState } from 'react';
import { findStores } from '@/cards/stores';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription, useEventSubscriptions } from '@/core/events/hooks';
import { translate } from '@/core/i18n/translate';
import { PermissionFeature, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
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
  places.map(({ id, modifiedAt }) => `${id} ${modifiedAt?.getTime()}`).join();

interface LoadedPlaces {
  /** The same list as before when nothing about it has changed; null until the first load has ended. */
  readonly places: readonly Place[] | null;
  readonly error: string | null;
  readonly refresh: () => Promise<void>;
}

export function usePlaces(cardId: string | undefined): LoadedPlaces {
  const [loaded, setLoaded] = useState<Omit<LoadedPlaces, 'refresh'>>({ places: null, error: null });
  const refresh = useBuilt([cardId], () => {
    let last: string | undefined;
    return oneAtATime(async () => {
      try {
        const places = cardId ? await findStores(cardId) : [];
        const shown = places.filter(({ visible }) => visible !== false);
        const signature = signatureOf(shown);
        const isSame = signature === last;
        last = signature;
        setLoaded((before) => {
          if (!isSame) return { places: shown, error: null };
          return before.error === null ? before : { ...before, error: null };
        });
      } catch (cause) {
        // A list that stays as it was doesn't say so itself.
        if (last) void showErrorToast(translate('places.failed.load'));
        setLoaded(({ places }) => ({ places: places ?? [], error: messageOr(cause, 'Failed to load places') }));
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

/** Null as long as nobody knows. Asks for the permission once, if the system lets it. */
export function useCurrentPosition(): Position | null {
  const [position, setPosition] = usePosition();
  const locate = useCallback(
    async (isGone: () => boolean) => {
      const { permissionRepository, locationService } = getPartyServices();
      const { status } = await permissionRepository.checkPermission(PermissionFeature.LOCATION);
      const isAllowed =
        PermissionStatusUtils.isGranted(status) ||
        (PermissionStatusUtils.canRequest(status) &&
          !isGone() &&
          (await permissionRepository.requestPermission(PermissionFeature.LOCATION)));
      if (!isAllowed || isGone()) return;
      const found = await locationService.getCurrentPosition(COARSE_FIX);
      if (!isGone()) setPosition(found);
    },
    [setPosition],
  );
  useEffect(() => {
    let isGone = false;
    const timer = setTimeout(() => {
      // Without a position the list and the map work as well.
      locate(() => isGone).catch(() => undefined);
    }, BEFORE_QUESTION_MS);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [locate]);
  return position;
}

/** Follows a position in steps of so many metres, so that what depends on it is not worked out at every reading. */
export function useSteps(position: Position | null, metres: number): Position | null {
  const [from, setFrom] = useState(position);
  const isNews = position && (!from || calculateDistance(from, position) >= metres);
  if (isNews) setFrom(position);
  return isNews ? position : from;
}
