/** Lets the person choose one of a card's stores, the nearest first. The sheets follow one another. */
import type { FunctionComponent } from 'react';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import type { Position } from '@/location/types';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { type ModalRequests, NOT_SHOWN } from '@/shared/ui/modals/modalTypes';
import type { SheetOptions } from '@/shared/ui/modals/types';
import { measurePlaces, nearestFirst, type PlaceWithDistance } from './placeFacts';
import { filterPlacesByFulfillmentTypes } from './selector/fulfillmentTypes';
import { AtPlaceStep, NearestStep, type StepProps, StoreListStep } from './selector/steps';

const log = logger('StoreSelectorModal');
/** Nearer than so many metres people are there, or as good as. */
const AT_PLACE = 400;

interface Selection {
  readonly cardId?: string;
  readonly cardMasterId?: string;
  readonly types?: readonly string[];
  readonly category?: string;
  readonly plural?: string;
}

interface Stores {
  readonly stores: readonly PlaceWithDistance[];
  readonly position: Position | null;
  readonly country?: string;
}

/** Stores of every country: an order may be for a journey. */
async function loadStores(cardId: string, { cardMasterId, types }: Selection): Promise<Stores> {
  const { placeListService, locationService, cardRepository } = getPartyServices();
  const { position = null, country } = locationService.getLocationContext() ?? {};
  const all = await placeListService.getPlacesForCard(cardId);
  const masterId = cardMasterId ?? (await cardRepository.findById(cardId))?.masterId;
  const places = masterId ? await filterPlacesByFulfillmentTypes(placeListService, all, masterId, types) : all;
  return { stores: nearestFirst(measurePlaces(places, position, country)), position, country };
}

const SEE_ALL = Symbol('all');
type Answer = Place | typeof SEE_ALL | null;
const FITTING: SheetOptions = { contentScroll: false };
const LIST: SheetOptions = {
  snapPoints: ['40%', '100%'],
  enableContentPanningGesture: true,
  enableDynamicSizing: false,
  contentScroll: false,
};

/** The answer counts when the sheet has gone, whatever closed it: then the next one may come. */
function showStep<Props extends StepProps>(
  component: FunctionComponent<Props>,
  options: SheetOptions,
  props: Omit<Props, 'onClose' | 'safeAreaBottomInset' | 'onSubmit' | 'onSeeAll'>,
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    let answer: Answer = null;
    const answers = {
      onSubmit: (place: Place) => {
        answer = place;
      },
      onSeeAll: () => {
        answer = SEE_ALL;
      },
    };
    ModalManager.showBottomSheet({
      ...options,
      backdropPressBehavior: 'none',
      enableOverDrag: false,
      component: component as FunctionComponent<object>,
      props: { ...props, ...answers },
      onClose: () => resolve(answer),
    }).catch(reject);
  });
}

export const StoreSelectorModal = {
  /** Null when nothing was chosen, and when the stores can't be read. */
  async show(selection: Selection): Promise<Place | null> {
    const { cardId, category: placeCategory = 'store', plural: placePlural } = selection;
    if (!cardId) return null;
    try {
      const { stores, position, country } = await loadStores(cardId, selection);
      const words = { placeCategory, placePlural };
      const [first] = stores;
      if (first?.distance !== undefined) {
        const { place, distance } = first;
        const answer =
          distance < AT_PLACE
            ? await showStep(AtPlaceStep, FITTING, { ...words, place })
            : await showStep(NearestStep, FITTING, { ...words, place, position, country });
        if (answer !== SEE_ALL) return answer;
      }
      const places = stores.map(({ place }) => place);
      const chosen = await showStep(StoreListStep, LIST, { ...words, places });
      return chosen === SEE_ALL ? null : chosen;
    } catch (cause) {
      log.warn('Failed to load places', { cardId }, cause);
      return null;
    }
  },
};

/** For requests over the event bus. */
export async function showStoreSelector({ onResult, ...selection }: ModalRequests['storeSelector']): Promise<void> {
  const place = await StoreSelectorModal.show(selection);
  onResult?.(place ? { place } : NOT_SHOWN);
}
