/** Ways to get an order, as brands write them in their widgets. */
import { FulfillmentType, isFulfillmentType } from '@/commerce/vocabulary';
import { logger } from '@/core/log/logger';
import type { Place } from '@/data/records/places/place';
import type { PlaceListService } from '../placeListService';

const log = logger('filterPlacesByFulfillmentTypes');

export function toFulfillmentType(name: string): FulfillmentType | undefined {
  const plain = name.toLowerCase().replace(/[-_\s]/g, '');
  if (plain === 'delivery') return FulfillmentType.DELIVER;
  return isFulfillmentType(plain) ? plain : undefined;
}

/** The places that offer one of the ways; all of them for ways that nobody knows. */
export async function filterPlacesByFulfillmentTypes(
  service: Pick<PlaceListService, 'filterPlacesForFulfillment'>,
  places: readonly Place[],
  cardMasterId: string,
  names: readonly string[] = [],
): Promise<readonly Place[]> {
  const types = new Set(names.flatMap((name) => toFulfillmentType(name) ?? []));
  if (types.size === 0) {
    if (names.length > 0) log.warn('No known way to get an order; all places are shown', { types: names });
    return places;
  }
  const found = new Set<Place>();
  for (const type of types) {
    for (const place of await service.filterPlacesForFulfillment(places, cardMasterId, type)) found.add(place);
  }
  return [...found];
}
