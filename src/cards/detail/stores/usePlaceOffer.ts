/** Offers to keep the place where somebody opens a card without stores: once answered, not again while it is open. */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import { COARSE_FIX } from '@/location/config';
import type { Position } from '@/location/types';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import type { StoreSearch } from './findNearestStore';

const log = logger('usePlaceOffer');

/** Where a place may be offered now; nobody is asked for the permission. */
async function findSpot(cardId: string): Promise<Position | null> {
  if (!(await checkLocationPermission())) return null;
  const { locationService, placeService } = getPartyServices();
  const position = await locationService.getCurrentPosition(COARSE_FIX);
  return (await placeService.canCreateCustomPlace(position, cardId)) ? position : null;
}

/** Keeps where the phone is now: the card may have been open on the way. */
async function keepPlace(cardId: string): Promise<void> {
  const { locationService, personRepository, placeService } = getPartyServices();
  const owner = personRepository.getPerson()?.id;
  const position = await locationService.getCurrentPosition(COARSE_FIX);
  // The person may have signed out meanwhile.
  if (personRepository.getPerson()?.id !== owner) return;
  const { address } = locationService.getLocationContext() ?? {};
  await placeService.createCustomPlace({ cardId, position, address });
}

interface PlaceOffer {
  readonly accept: () => Promise<void>;
  readonly refuse: () => void;
}

/** Looked at anew whenever the card's stores have been, which follows the person. */
export function usePlaceOffer(
  cardId: string,
  cardMaster: Pick<CardMaster, 'features' | 'options'>,
  search: StoreSearch | null,
): PlaceOffer | null {
  const { t } = useTranslation();
  const [spot, setSpot] = useState<Position | null>(null);
  const isAnswered = useRef(false);
  const isPossible = search !== null && !isManagedCard(cardMaster) && cardMaster.options?.noCustomPlace !== true;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each search is news of where the person is.
  useEffect(() => {
    if (!isPossible) return;
    let isLatest = true;
    findSpot(cardId).then(
      (found) => isLatest && !isAnswered.current && setSpot(found),
      (cause: unknown) => {
        log.debug('Nobody knows where the phone is', { cardId }, cause);
        if (isLatest) setSpot(null);
      },
    );
    return () => {
      isLatest = false;
    };
  }, [cardId, isPossible, search]);

  if (!spot) return null;
  return {
    accept: async () => {
      isAnswered.current = true;
      try {
        await keepPlace(cardId);
        setSpot(null);
      } catch (cause) {
        isAnswered.current = false;
        log.warn('A place was not kept', { cardId }, cause);
        void showErrorToast(t('places.failed.save'));
      }
    },
    refuse: () => {
      if (isAnswered.current) return;
      isAnswered.current = true;
      getPartyServices().placeService.refuseCustomPlaceCreation(spot);
      setSpot(null);
    },
  };
}
