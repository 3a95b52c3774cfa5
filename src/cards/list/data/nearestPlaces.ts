import { type Distances, PROXIMITY_SORTING } from '@/cards/categories/usage';
import { findStores } from '@/cards/stores';
import { type Coordinates, calculateDistance } from '@/location/types';
import { getPlaceCoords } from '@/places/placeFacts';

const { NEARBY_THRESHOLD_M } = PROXIMITY_SORTING;

async function measure(cardId: string, position: Coordinates): Promise<readonly [string, number] | undefined> {
  const distances = (await findStores(cardId)).flatMap((place) => {
    const point = getPlaceCoords(place);
    return point ? calculateDistance(position, point) : [];
  });
  const nearest = Math.min(...distances);
  return nearest < NEARBY_THRESHOLD_M ? [cardId, nearest] : undefined;
}

/** Metres to the nearest store of each card that has one close by. A card whose stores can't be read has none. */
export async function measureNearestPlaces(cardIds: readonly string[], position: Coordinates): Promise<Distances> {
  const results = await Promise.allSettled(cardIds.map((cardId) => measure(cardId, position)));
  return new Map(results.flatMap((result) => (result.status === 'fulfilled' && result.value ? [result.value] : [])));
}
