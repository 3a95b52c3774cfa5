import { calculateDistance } from '@/location/types';
import { ATLAS, describe, nearest, readPosition, route, type Spot, search } from './atlas';
import type { MapService } from './services';

const component = (name: string | undefined, short: string | undefined, ...types: string[]) =>
  name ? [{ long_name: name, short_name: short ?? name, types }] : [];

const toPlace = (spot: Spot) => {
  const { id, name, city, country, countryName, address, lat, lng } = spot;
  return {
    place_id: id,
    name,
    formatted_address: describe(spot),
    address_components: [
      ...component(address?.house, undefined, 'street_number'),
      ...component(address?.street, undefined, 'route'),
      ...component(address?.district, undefined, 'political', 'sublocality', 'sublocality_level_1'),
      ...component(city, undefined, 'locality', 'political'),
      ...component(countryName, country, 'country', 'political'),
      ...component(address?.postCode, undefined, 'postal_code'),
    ],
    geometry: { location: { lat, lng }, location_type: address ? 'ROOFTOP' : 'APPROXIMATE' },
  };
};

const listed = <Entry>(name: string, entries: readonly Entry[]) => ({
  [name]: entries,
  status: entries.length > 0 ? 'OK' : 'ZERO_RESULTS',
});

const MODES: Partial<Record<string, string>> = { bicycling: 'cycling' };

/** Says even no with a successful status. */
export const google: MapService = {
  keyName: 'key',
  refuse: (reason) =>
    reason === 'quota'
      ? { status: 'OVER_QUERY_LIMIT', error_message: 'You have exceeded your daily request quota for this API.' }
      : { status: 'REQUEST_DENIED', error_message: 'The provided API key is invalid.' },
  endpoints: {
    geocodeAPI: (query) => {
      const address = query.get('address');
      const spot = nearest(readPosition(query.get('latlng')));
      return listed('results', (address ? search(address) : spot ? [spot] : []).map(toPlace));
    },
    directionsAPI: (query) => {
      const mode = query.get('mode') ?? 'driving';
      const [from, to] = [query.get('origin'), query.get('destination')].map(readPosition);
      const way = from && to && route(from, to, MODES[mode] ?? mode);
      const leg = way && { duration: { value: way.duration }, distance: { value: way.distance } };
      return listed('routes', leg ? [{ legs: [leg] }] : []);
    },
    autoCompleteAPI: (query) => {
      const countries = query.get('components')?.toUpperCase() ?? '';
      const origin = query.get('origin');
      const input = query.get('input') ?? '';
      const found = search(input).filter(({ country }) => !countries || countries.includes(`COUNTRY:${country}`));
      return listed(
        'predictions',
        found.map((spot) => ({
          place_id: spot.id,
          reference: spot.id,
          description: `${spot.name}, ${describe(spot)}`,
          terms: [spot.name, spot.city, spot.countryName].map((value) => ({ value })),
          structured_formatting: { main_text: spot.name, secondary_text: describe(spot) },
          distance_meters: origin ? Math.round(calculateDistance(readPosition(origin), spot)) : undefined,
        })),
      );
    },
    placeDetailsAPI: (query) => {
      const spot = ATLAS.find(({ id }) => id === query.get('place_id'));
      return spot ? { result: toPlace(spot), status: 'OK' } : { status: 'NOT_FOUND' };
    },
  },
};
