import type { CardMasterRepositoryService } from '@/cards/records/cardMasterRepository';
import type { CardRepositoryService } from '@/cards/records/cardRepository';
import type { Place } from '@/data/records/places/place';
import type { PlaceListRepositoryService } from '@/data/repositories/placeList';

interface Places {
  findByIds(ids: readonly string[]): Promise<Place[]> | Place[];
}

const isOpenToAll = ({ visible, deletedAt, startTime, endTime }: Place, now: Date): boolean =>
  visible !== false && !deletedAt && !(startTime && startTime > now) && !(endTime && endTime < now);

/** A brand's stores as its lists name them, as far as they have arrived on the phone. */
export const createPlaceListService = (
  lists: PlaceListRepositoryService,
  places: Places,
  cards: CardRepositoryService,
  masters: CardMasterRepositoryService,
) => ({
  async getPlacesForCard(cardId: string, country: string): Promise<Place[]> {
    const card = await cards.findById(cardId);
    const master = card && (await masters.findById(card.masterId));
    const found = await lists.getFilteredByRegion(master?.placeListIds ?? [], country);
    const now = new Date();
    return [...(await places.findByIds(lists.listsToPlaceIds(found)))].filter((place) => isOpenToAll(place, now));
  },
});

declare module '@/core/services' {
  interface PartyServices {
    placeListService: ReturnType<typeof createPlaceListService>;
  }
}
