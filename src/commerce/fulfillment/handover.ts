/** Which of a brand's places hand out a bag in a certain way. */
import { getCurrencyForCountry } from '@/core/countries/currencies';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { getPlaceCountry } from '@/places/placeFacts';
import type { Bag } from '../bag';
import type { FulfillmentMethod } from '../bag/methods';

/** Nobody gets abroad what they have paid for at home. */
export function takesMoneyOf(place: Place, currencyCode: string): boolean {
  const country = getPlaceCountry(place);
  const own = country && getCurrencyForCountry(country);
  return !own || own === currencyCode;
}

export async function findHandoverPlaces(
  { cardId, masterId, currency }: Pick<Bag, 'cardId' | 'masterId' | 'currency'>,
  { type, pickupType }: FulfillmentMethod,
): Promise<readonly Place[]> {
  const { placeListService } = getPartyServices();
  const all = cardId ? await placeListService.getPlacesForCard(cardId) : [];
  const places = all.filter((place) => takesMoneyOf(place, currency.code));
  return masterId ? placeListService.filterPlacesForFulfillment(places, masterId, type, pickupType) : places;
}
