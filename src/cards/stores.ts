/** The stores in which a card is of use: its brand's, and the places that the person added to it. */
import { getCountry } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import type { Coordinates } from '@/location/types';

/** `geo` names the longitude first. */
export function pointOf({ lat, lng, geo }: Pick<Place, 'lat' | 'lng' | 'geo'>): Coordinates | undefined {
  const [geoLng, geoLat] = geo?.coordinates ?? [];
  const point = { lat: lat ?? geoLat, lng: lng ?? geoLng };
  return point.lat === undefined || point.lng === undefined ? undefined : { lat: point.lat, lng: point.lng };
}

export async function findStores(cardId: string): Promise<Place[]> {
  const { placeListService, placeRepository } = getPartyServices();
  const [ofBrand, own] = await Promise.all([
    placeListService.getPlacesForCard(cardId, getCountry()),
    placeRepository.findByCardId(cardId),
  ]);
  const known = new Set(ofBrand.map(({ id }) => id));
  return [...ofBrand, ...own.filter(({ id, deletedAt }) => !known.has(id) && !deletedAt)];
}
