import type { Coordinates } from '@/location/types';
import { ATLAS, describe, nearest, readPosition, route, type Spot, search, streetOf } from './atlas';
import type { MapService } from './services';

const SUCCESS = { status: '1', info: 'OK', infocode: '10000' };
const PROVINCE = { name: '香港特别行政区', adcode: '810000' };

/** Longitude first, as everywhere in this service. */
const readLocation = (text: string | null): Coordinates => {
  const { lat, lng } = readPosition(text);
  return { lat: lng, lng: lat };
};

const toLocation = ({ lat, lng }: Coordinates): string => `${lng},${lat}`;

/** It knows China only. A text without a value is an empty list. */
const isKnown = ({ country }: Spot): boolean => country === 'HK';

const toPoi = (spot: Spot) => ({
  id: spot.id,
  name: spot.name,
  address: streetOf(spot) || [],
  location: toLocation(spot),
  pname: PROVINCE.name,
  cityname: PROVINCE.name,
  adname: spot.address?.district ?? [],
  adcode: PROVINCE.adcode,
});

export const gaode: MapService = {
  keyName: 'key',
  refuse: (reason) =>
    reason === 'quota'
      ? { status: '0', info: 'DAILY_QUERY_OVER_LIMIT', infocode: '10003' }
      : { status: '0', info: 'INVALID_USER_KEY', infocode: '10001' },
  endpoints: {
    geocodingAPI: (query) => {
      const geocodes = search(query.get('address') ?? '')
        .filter(isKnown)
        .map((spot) => ({ location: toLocation(spot), level: spot.address ? '门牌号' : '市' }));
      return { ...SUCCESS, geocodes };
    },
    reverseGeocodingAPI: (query) => {
      const spot = nearest(readLocation(query.get('location')));
      if (!spot || !isKnown(spot)) return SUCCESS;
      return {
        ...SUCCESS,
        regeocode: {
          formatted_address: describe(spot),
          addressComponent: {
            country: '中国',
            province: PROVINCE.name,
            city: [],
            district: spot.address?.district ?? [],
            adcode: PROVINCE.adcode,
            streetNumber: { street: spot.address?.street ?? [], number: spot.address?.house ?? [] },
          },
        },
      };
    },
    directionsAPI: (query) => {
      const [from, to] = [query.get('origin'), query.get('destination')].map(readLocation);
      const way = from && to && route(from, to, 'driving');
      const paths = way ? [{ duration: String(way.duration), distance: String(way.distance) }] : [];
      return { ...SUCCESS, route: { paths } };
    },
    autocompleteAPI: (query) => {
      const tips = search(query.get('keywords') ?? '')
        .filter(isKnown)
        .map((spot) => ({
          ...toPoi(spot),
          // A city is no place of its own.
          id: spot.address ? spot.id : [],
          district: PROVINCE.name + (spot.address?.district ?? ''),
          typecode: spot.address ? '050500' : '190104',
        }));
      return { ...SUCCESS, tips };
    },
    placeDetailsAPI: (query) => ({
      ...SUCCESS,
      pois: ATLAS.filter((spot) => isKnown(spot) && spot.id === query.get('id')).map(toPoi),
    }),
    placeSearchAPI: (query) => ({
      ...SUCCESS,
      pois: search(query.get('keywords') ?? '')
        .filter(isKnown)
        .map(toPoi),
    }),
  },
};
