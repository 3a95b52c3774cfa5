/** Where an entry lies on the map, from the best that is known of it, and the address of a spot on the map. */

import { getPreferredAddressLanguage } from '@/core/addresses/addresses';
import { getCountryName } from '@/core/countries/countries';
import { getHomeCountry, getLanguage } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import type { PlaceFormData } from '@/location/addresses/savedAddresses';
import type { GeocodedAddress } from '@/location/geocoding/types';
import type { Coordinates, Position } from '@/location/types';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';

/** Somebody waits for it with a finger on "Save". */
const LOOKUP_MS = 5000;

async function findByText(text: string | null | undefined): Promise<Position | null> {
  if (!text?.trim()) return null;
  const found = await getPartyServices()
    .locationService.reverseGeocode(text, { timeout: LOOKUP_MS })
    .catch(() => []);
  return found[0] ?? null;
}

/** Where an address is by its text alone. Many streets have namesakes abroad. */
export async function findAddress({ address, country }: PlaceFormData): Promise<Position | null> {
  const name = getCountryName(country, getLanguage());
  return findByText(address && name && !address.includes(name) ? `${address}, ${name}` : address);
}

export async function findOwnPosition(): Promise<Position | null> {
  if (!(await checkLocationPermission())) return null;
  return getPartyServices()
    .locationService.getCurrentPosition({ enableHighAccuracy: true })
    .catch(() => null);
}

/** Where the map opens for an address that nobody can find. It says nothing of where the address is. */
export const findSurroundings = async (country: string | null | undefined): Promise<Coordinates | null> =>
  (await findByText(getCountryName(country || getHomeCountry(), getLanguage()))) ?? findOwnPosition();

/** In the script that addresses there are written in, whatever language the app speaks. */
export async function describePosition(position: Coordinates): Promise<GeocodedAddress> {
  const { locationService } = getPartyServices();
  const address = await locationService.geocodePosition(position);
  const language = getPreferredAddressLanguage(address.country, getLanguage());
  if (!address.country || language === getLanguage()) return address;
  return locationService.geocodePosition(position, { language, useCache: false }).catch(() => address);
}
