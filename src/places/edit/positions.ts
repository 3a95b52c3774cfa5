/** Where an entry lies on the map, from the best that is known of it, and the address of a spot on the map. */
import { getCountryName } from '@/core/countries/countries';
import { getCountry, getLanguage } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import { getPreferredAddressLanguage } from '@/location/addresses/addresses';
import type { GeocodedAddress } from '@/location/geocoding/types';
import type { Coordinates, Position } from '@/location/types';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';

async function findByText(text: string | null | undefined): Promise<Position | null> {
  if (!text) return null;
  const found = await getPartyServices()
    .locationService.reverseGeocode(text)
    .catch(() => []);
  return found[0] ?? null;
}

const findCountry = (country: string | null | undefined): Promise<Position | null> =>
  findByText(getCountryName(country, getLanguage()));

export async function findOwnPosition(): Promise<Position | null> {
  if (!(await checkLocationPermission())) return null;
  return getPartyServices()
    .locationService.getCurrentPosition({ enableHighAccuracy: true })
    .catch(() => null);
}

/** For an address that was written down without a position: its text, its country, here, this country. */
export async function findPosition(
  address: string | null | undefined,
  country: string | null | undefined,
): Promise<Coordinates | null> {
  const home = getCountry();
  return (
    (await findByText(address)) ??
    (await findCountry(country)) ??
    (await findOwnPosition()) ??
    (home === country ? null : await findCountry(home))
  );
}

/** In the script that addresses there are written in, whatever language the app speaks. */
export async function describePosition(position: Coordinates): Promise<GeocodedAddress> {
  const { locationService } = getPartyServices();
  const address = await locationService.geocodePosition(position);
  const language = getPreferredAddressLanguage(address.country, getLanguage());
  if (!address.country || language === getLanguage()) return address;
  return locationService.geocodePosition(position, { language, useCache: false }).catch(() => address);
}
