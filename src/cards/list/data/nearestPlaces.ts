import { type Distances, PROXIMITY_SORTING } from '@/cards/categories/usage';
import { getCountry } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { type Coordinates, calculateDistance } from '@/location/types';

const { NEARBY_THRESHOLD_M } = PROXIMITY_SORTING;

/** `geo` names the longitude first. */
function pointOf({ lat, lng, geo }: Place): Coordinates | undefined {
  const [geoLng, geoLat] = geo?.coordinates ?? [];
  const point = { lat: lat ?? geoLat, lng: lng ?? geoLng };
  return point.lat === undefined || point.lng === undefined ? undefined : { lat: point.lat, lng: point.lng };
}

async function measure(cardId: string, position: Coordinates): Promise<readonly [string, number] | undefined> {
  const { placeListService, placeRepository } = getPartyServices();
  const [ofBrand, own] = await Promise.all([
    placeListService.getPlacesForCard(cardId, getCountry()),
    placeRepository.findByCardId(cardId),
  ]);
  const distances = [...ofBrand, ...own].flatMap((place) => {
    const point = pointOf(place);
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
