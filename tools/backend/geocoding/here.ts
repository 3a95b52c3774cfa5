import { getCountryISO3 } from '@/core/countries/countries';
import { calculateDistance } from '@/location/types';
import { ApiFailure } from '../http/failure';
import { ATLAS, describe, nearest, readPosition, route, type Spot, search } from './atlas';
import type { MapService } from './services';

const toItem = (spot: Spot) => {
  const { id, name, city, country, countryName, address, lat, lng } = spot;
  return {
    id,
    title: name,
    resultType: address ? 'place' : 'locality',
    address: {
      label: describe(spot),
      countryCode: getCountryISO3(country),
      countryName,
      city,
      district: address?.district,
      street: address?.street,
      houseNumber: address?.house,
      postalCode: address?.postCode || undefined,
    },
    position: { lat, lng },
    scoring: { queryScore: address ? 1 : 0.9 },
  };
};

const limited = <Entry>(entries: readonly Entry[], query: URLSearchParams) => ({
  items: entries.slice(0, Number(query.get('limit') ?? 20)),
});

const MODES: Partial<Record<string, string>> = { pedestrian: 'walking', bicycle: 'cycling', bus: 'transit' };

export const here: MapService = {
  keyName: 'apiKey',
  refuse: (reason) => {
    if (reason === 'quota') throw new ApiFailure(403, 'request_forbidden', 'These credentials have no quota left');
    throw new ApiFailure(401, 'request_unauthorized', 'apiKey invalid. apiKey not found.');
  },
  endpoints: {
    geocodeAPI: (query) => limited(search(query.get('q') ?? '').map(toItem), query),
    reverseGeocodeAPI: (query) => {
      const spot = nearest(readPosition(query.get('at')));
      return limited(spot ? [toItem(spot)] : [], query);
    },
    routingAPI: (query) => {
      const [from, to] = [query.get('origin'), query.get('destination')].map(readPosition);
      const way = from && to && route(from, to, MODES[query.get('transportMode') ?? ''] ?? 'driving');
      const summary = way && { duration: way.duration, length: way.distance };
      return { routes: summary ? [{ sections: [{ summary }] }] : [] };
    },
    autoCompleteAPI: (query) => {
      const countries = query.get('in') ?? '';
      const at = query.get('at');
      const text = query.get('q') ?? '';
      const found = search(text).filter(({ country }) => !countries || countries.includes(getCountryISO3(country)));
      const start = (title: string): number => title.toLowerCase().indexOf(text.toLowerCase());
      return limited(
        found.map((spot) => ({
          ...toItem(spot),
          distance: at ? Math.round(calculateDistance(readPosition(at), spot)) : undefined,
          highlights: {
            title: start(spot.name) < 0 ? [] : [{ start: start(spot.name), end: start(spot.name) + text.length }],
          },
        })),
        query,
      );
    },
    placeDetailsAPI: (query) => {
      const spot = ATLAS.find(({ id }) => id === query.get('id'));
      if (!spot) throw new ApiFailure(404, 'request_not_found', 'No such place');
      return toItem(spot);
    },
  },
};
