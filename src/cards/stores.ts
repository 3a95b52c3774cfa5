/** The stores in which a card is of use: its brand's, and the places that the person added to it. */
import { getCountry } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';

const madeAt = ({ createdAt }: Place): number => createdAt?.getTime() ?? 0;
const newestFirst = (one: Place, other: Place): number => madeAt(other) - madeAt(one) || one.id.localeCompare(other.id);

export async function findStores(cardId: string): Promise<Place[]> {
  const { placeListService, placeRepository } = getPartyServices();
  const [ofBrand, own] = await Promise.all([
    placeListService.getPlacesForCard(cardId, getCountry()),
    placeRepository.findByCardId(cardId),
  ]);
  const known = new Set(ofBrand.map(({ id }) => id));
  const added = own.filter(({ id, deletedAt }) => !known.has(id) && !deletedAt).sort(newestFirst);
  return [...ofBrand, ...added];
}
