/** What the map services know: the invented stores and their cities. */
import { getCountryName } from '@/core/countries/countries';
import { type Coordinates, calculateDistance, estimateDuration } from '@/location/types';
import type { Row } from '../records';
import { worldId } from '../world/ids';
import { CITIES, places } from '../world/places';

export interface Spot extends Coordinates {
  id: string;
  name: string;
  city: string;
  /** Two letters. */
  country: string;
  countryName: string;
  /** A city has no address. */
  address?: { house: string; street: string; district: string; postCode: string };
}

/** Metres from the nearest store at which the known world ends. */
const HORIZON = 30_000;
/** Nobody travels as the crow flies. */
const DETOUR = 1.3;

interface Store extends Row {
  name: string;
  geo: { coordinates: [lng: number, lat: number] };
  addressList: [{ street: string; district: string; city: string; postCode: string; country: string }];
}

const nameOf = (country: string): string => getCountryName(country, 'en') ?? country;

const mean = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;

const cities = CITIES.map(
  ({ name, country, quarters }): Spot => ({
    id: worldId('city', name),
    name,
    city: name,
    country,
    countryName: nameOf(country),
    lat: mean(quarters.map(([, lat]) => lat)),
    lng: mean(quarters.map(([, , lng]) => lng)),
  }),
);

function toSpot({ id, name, geo, addressList: [address] }: Store): Spot {
  const [lng, lat] = geo.coordinates;
  const { city, country, district, postCode } = address;
  const [house = '', ...street] = address.street.split(' ');
  return {
    id,
    name,
    city,
    country,
    countryName: nameOf(country),
    address: { house, street: street.join(' '), district, postCode },
    lat,
    lng,
  };
}

const stores = places()
  .filter(({ row }) => row._model === 'place')
  .map(({ row }) => toSpot(row as Store));

export const ATLAS: readonly Spot[] = [...cities, ...stores];

export const streetOf = ({ address }: Spot): string => (address ? `${address.house} ${address.street}` : '');

export const describe = (spot: Spot): string =>
  [streetOf(spot), spot.address?.district, spot.city, spot.countryName].filter(Boolean).join(', ');

/** Everything whose name or address holds all the words. */
export function search(query: string): Spot[] {
  const words = query
    .toLowerCase()
    .split(/[\s,]+/)
    .filter(Boolean);
  return ATLAS.filter((spot) => {
    const text = `${spot.name} ${describe(spot)}`.toLowerCase();
    return words.length > 0 && words.every((word) => text.includes(word));
  });
}

/** The store next to a position. */
export function nearest(position: Coordinates): Spot | null {
  const [closest] = stores
    .map((spot) => ({ spot, distance: calculateDistance(position, spot) }))
    .sort((one, other) => one.distance - other.distance);
  return closest && closest.distance < HORIZON ? closest.spot : null;
}

/** Metres and seconds; nothing between two cities. */
export function route(from: Coordinates, to: Coordinates, mode: string): { distance: number; duration: number } | null {
  const distance = Math.round(calculateDistance(from, to) * DETOUR);
  return distance < HORIZON * DETOUR ? { distance, duration: estimateDuration(distance, mode) } : null;
}

/** Reads "latitude,longitude". */
export function readPosition(text: string | null): Coordinates {
  const [lat = Number.NaN, lng = Number.NaN] = (text ?? '').split(',').map(Number);
  return { lat, lng };
}
