import { LOCATION } from '@/core/errors/codes';
import { setLogOutput } from '@/core/log/logger';
import * as timing from '@/core/util/timing';
import type { Handlers } from '../../../../tools/backend/call';
import { mapSettings, SPENT_MAP_KEY } from '../../../../tools/backend/geocoding/services';
import { type Backend, startBackend } from '../../../../tools/backend/server';
import { GaodeMapsProvider } from './gaode';
import { GoogleMapsProvider } from './google';
import { HereMapsProvider } from './here';

const TIONG_BAHRU = { lat: 1.2853, lng: 103.8321 };
const JOO_CHIAT = { lat: 1.3116, lng: 103.9012 };
const SHEUNG_WAN = { lat: 22.2866, lng: 114.1502 };
const MONG_KOK = { lat: 22.3193, lng: 114.1694 };
const AT_SEA = { lat: 0, lng: 0 };

/** What the services answer in place of their usual replies. */
const replies: Record<string, unknown> = {};
const handlers: Handlers = Object.fromEntries(
  ['google.geocodeAPI', 'google.placeDetailsAPI', 'here.reverseGeocodeAPI', 'here.routingAPI']
    .concat(['gaode.autocompleteAPI', 'gaode.placeDetailsAPI', 'gaode.reverseGeocodingAPI', 'gaode.geocodingAPI'])
    .map((name) => [name, () => replies[name]]),
);

let backend: Backend;
let special: Backend;
let waits: number[];

beforeAll(async () => {
  [backend, special] = await Promise.all([startBackend(), startBackend({ handlers })]);
});
afterAll(() => Promise.all([backend.close(), special.close()]));

beforeEach(() => {
  waits = [];
  jest.spyOn(timing, 'delay').mockImplementation(async (ms) => void waits.push(ms));
});
afterEach(() => {
  backend.faults.clear();
  setLogOutput(null);
  jest.restoreAllMocks();
});

function geocoders(origin = backend.url, key?: string) {
  const { google = {}, here = {}, gaode = {} } = mapSettings(origin, key);
  const { appKey = '', geocodeAPI: geocodingAPI, autoCompleteAPI: autocompleteAPI, ...rest } = google;
  return {
    google: new GoogleMapsProvider(appKey, { ...rest, geocodingAPI, autocompleteAPI }),
    here: new HereMapsProvider(appKey, here),
    gaode: new GaodeMapsProvider(appKey, gaode),
  };
}

const lastQuery = (call: string) => backend.received(call).at(-1)?.fields;

it.each([GoogleMapsProvider, HereMapsProvider, GaodeMapsProvider])('cannot build a %p without a key', (Geocoder) => {
  expect(() => new Geocoder(' ')).toThrow('API key is required');
});

describe.each([
  { name: 'google' as const, near: TIONG_BAHRU, far: JOO_CHIAT, query: 'Tiong Bahru', country: 'SG' },
  { name: 'here' as const, near: TIONG_BAHRU, far: JOO_CHIAT, query: 'Tiong Bahru', country: 'SG' },
  { name: 'gaode' as const, near: SHEUNG_WAN, far: MONG_KOK, query: 'Sheung Wan', country: 'HK' },
])('$name', ({ name, near, far, query, country }) => {
  it('leads from a typed text to a place, from there to its address, and back to the position', async () => {
    const geocoder = geocoders()[name];
    const [suggestion] = await geocoder.autocomplete(query, { origin: near, sessionToken: 's1' });
    if (!suggestion) throw new Error('No suggestion');
    expect(suggestion).toMatchObject({ provider: name, distance: expect.any(Number) });

    const place = await geocoder.getPlaceDetails(suggestion.id, 's1', suggestion.metadata);
    if (!place.position) throw new Error('No position');
    const { provider, address } = await geocoder.geocodePosition(place.position);
    expect(provider).toBe(name);
    expect(address).toMatchObject({ country, district: place.district, house: expect.stringMatching(/^\d+$/) });

    const positions = await geocoder.reverseGeocode(`${address.house} ${address.street}`);
    expect(positions[0]).toMatchObject({ lat: place.position.lat, lng: place.position.lng });
  });

  it('measures the way on the road', async () => {
    const route = await geocoders()[name].calculateETABetweenPositions(near, far, { mode: 'walking' });
    expect(route).toMatchObject({ destination: far, mode: 'walking' });
    // Three to eight kilometres apart in a straight line.
    expect(route.distance).toBeGreaterThan(4000);
    expect(route.duration).toBeGreaterThan(300);
  });

  it('tries three times while the service is down', async () => {
    backend.faults.add({ call: name, times: 2, fault: { kind: 'status', status: 503 } });
    await expect(geocoders()[name].geocodePosition(near)).resolves.toMatchObject({ provider: name });
    expect(waits).toEqual([1000, 2000]);

    backend.faults.add({ call: name, fault: { kind: 'drop', when: 'before' } });
    await expect(geocoders()[name].geocodePosition(near)).rejects.toMatchObject({
      code: LOCATION.LOCATION_NETWORK_ERROR,
      message: expect.stringContaining('Geocoding request failed after 3 attempts: '),
    });
  });

  it.each([
    { why: 'a refusal', fault: { kind: 'status', status: 404 } as const, code: LOCATION.LOCATION_NETWORK_ERROR },
    { why: 'a damaged reply', fault: { kind: 'brokenJson' } as const, code: LOCATION.LOCATION_GEOCODING_FAILED },
  ])('does not ask again after $why', async ({ fault, code }) => {
    backend.faults.add({ call: name, fault });
    await expect(geocoders()[name].reverseGeocode(query)).rejects.toMatchObject({ code, source: 'device' });
    expect(waits).toEqual([]);
  });

  it('reports a quota that is used up, without the key', async () => {
    const lines: string[] = [];
    setLogOutput((level, _, message, context) => lines.push(`${level} ${message} ${JSON.stringify(context)}`));
    await expect(geocoders(backend.url, SPENT_MAP_KEY)[name].autocomplete(query)).rejects.toMatchObject({
      code: LOCATION.LOCATION_QUOTA_EXCEEDED,
    });
    expect(lines).toEqual([expect.stringContaining(`error Geocoding provider quota exceeded: ${name}`)]);
    expect(lines[0]).not.toContain(SPENT_MAP_KEY);
  });

  it('is available while its service answers', async () => {
    expect(await geocoders()[name].isAvailable()).toBe(true);
    backend.faults.add({ call: name, fault: { kind: 'status', status: 500 } });
    expect(await geocoders()[name].isAvailable()).toBe(false);
    expect(waits).toEqual([]);
  });
});

describe('google', () => {
  it('narrows suggestions down to countries and a circle', async () => {
    const { google } = geocoders();
    await google.autocomplete(' tea ', { countries: ['SG', 'MY'], origin: TIONG_BAHRU, radius: 0, language: 'ms' });
    expect(lastQuery('google.autoCompleteAPI')).toMatchObject({
      input: 'tea',
      components: 'country:sg|country:my',
      radius: '0',
      location: '1.2853,103.8321',
      strictbounds: 'true',
      language: 'ms',
    });
    await google.autocomplete('tea', { radius: 500 });
    expect(lastQuery('google.autoCompleteAPI')).toEqual({ input: 'tea', key: 'local' });
  });

  it('keeps away from tolls and highways', async () => {
    const options = { mode: 'cycling', avoidTolls: true, avoidHighways: true } as const;
    await geocoders().google.calculateETABetweenPositions(TIONG_BAHRU, JOO_CHIAT, options);
    expect(lastQuery('google.directionsAPI')).toMatchObject({ mode: 'bicycling', avoid: ['tolls', 'highways'] });
  });

  it('says so when there is no way, no place or no such key', async () => {
    const { google } = geocoders();
    const way = google.calculateETABetweenPositions(TIONG_BAHRU, SHEUNG_WAN);
    await expect(way).rejects.toThrow('Google Directions failed: ZERO_RESULTS - No routes found');
    await expect(google.geocodePosition(AT_SEA)).rejects.toThrow(
      'Google geocoding failed: ZERO_RESULTS - Unknown error',
    );
    await expect(geocoders(backend.url, 'stolen').google.geocodePosition(TIONG_BAHRU)).rejects.toMatchObject({
      code: LOCATION.LOCATION_QUOTA_EXCEEDED,
      message: 'Google quota exceeded: REQUEST_DENIED - The provided API key is invalid.',
    });
  });

  const part = (name: string, type: string) => ({ long_name: name, short_name: name.slice(0, 2), types: [type] });

  it.each([
    {
      why: 'a city state has no state',
      parts: [part('Singapore', 'locality'), part('Singapore', 'administrative_area_level_1')],
      address: { city: 'Singapore', state: undefined },
    },
    {
      why: 'a state stands in for the missing city',
      parts: [part('Tokyo', 'administrative_area_level_1'), part('Shibuya', 'administrative_area_level_2')],
      address: { city: 'Tokyo', state: undefined, district: 'Shibuya' },
    },
    {
      why: 'a county is no district of a city',
      parts: [part('Kent', 'locality'), part('King County', 'administrative_area_level_2')],
      address: { city: 'Kent', district: undefined },
    },
    {
      why: 'a place called like its street has no name of its own',
      parts: [part('Main St', 'route')],
      address: { street: 'Main St', placeName: undefined },
    },
  ])('reads addresses: $why', async ({ parts, address }) => {
    replies['google.placeDetailsAPI'] = {
      status: 'OK',
      result: {
        name: 'Main St',
        formatted_address: 'x',
        address_components: parts,
        geometry: { location: { lat: 1, lng: 2 } },
      },
    };
    const details = await geocoders(special.url).google.getPlaceDetails('p1');
    expect(details).toMatchObject({ ...address, position: { lat: 1, lng: 2 } });
  });
});

describe('here', () => {
  it('spells out a position without a known address', async () => {
    const { here } = geocoders();
    expect(await here.geocodePosition(AT_SEA)).toMatchObject({
      address: { formatted: '0.0000, 0.0000' },
      confidence: 0.1,
      provider: 'here',
    });
    await expect(here.geocodePosition({ lat: 91, lng: 0 })).rejects.toMatchObject({
      code: LOCATION.LOCATION_INVALID_COORDINATES,
    });
  });

  it('reads typed coordinates by itself', async () => {
    const before = backend.received().length;
    expect(await geocoders().here.reverseGeocode('1.30, 103.85')).toMatchObject([{ lat: 1.3, accuracy: 100 }]);
    expect(backend.received()).toHaveLength(before);
  });

  it('asks for countries by three letters, and in the typed language', async () => {
    await geocoders().here.autocomplete('tea', { countries: ['SG', 'MY'], language: 'ms', maxResults: 3 });
    expect(lastQuery('here.autoCompleteAPI')).toMatchObject({ in: 'countryCode:SGP,MYS', lang: 'ms', limit: '3' });
  });

  it('estimates the way from a known position along the straight line, and guesses it from nowhere', async () => {
    replies['here.routingAPI'] = { routes: [{}] };
    const { here } = geocoders(special.url);
    const destination = { lat: 0.0125, lng: 0 };
    const nearby = await here.calculateETA(destination, { currentPosition: AT_SEA, mode: 'walking' });
    expect(Math.round(nearby.distance)).toBe(1390);
    expect(nearby).toMatchObject({ duration: 993, isEstimate: true });
    expect(await here.calculateETA(destination)).toMatchObject({ distance: 10_000, duration: 1800 });
  });

  it.each([
    {
      why: 'a city state lies in its county',
      title: 'Kopi Corner',
      address: { state: 'Singapore', countryName: 'Singapore', county: 'Central', city: 'Singapore' },
      expected: { state: 'Central', placeName: 'Kopi Corner' },
    },
    {
      why: 'a county of the same name says nothing new',
      title: '12 Orchard Road',
      address: { county: 'Singapore', city: 'Singapore', street: 'Orchard Road' },
      expected: { state: undefined, placeName: undefined, formatted: '12 Orchard Road' },
    },
  ])('reads addresses: $why', async ({ title, address, expected }) => {
    replies['here.reverseGeocodeAPI'] = { items: [{ title, address }] };
    const result = await geocoders(special.url).here.geocodePosition(TIONG_BAHRU);
    expect(result).toMatchObject({ address: expected, position: TIONG_BAHRU, confidence: 0.8 });
  });
});

describe('gaode', () => {
  const DONE = { status: '1', info: 'OK', infocode: '10000' };
  const TIP = { id: [], name: 'A', adcode: '310101', location: '121.47,31.23', district: '上海市', address: [] };

  it('serves China only, without asking', async () => {
    const { gaode } = geocoders();
    const before = backend.received().length;
    expect(await gaode.autocomplete('Sheung Wan', { countries: ['SG'] })).toEqual([]);
    expect(backend.received()).toHaveLength(before);
    expect(await gaode.autocomplete('Sheung Wan', { countries: ['sg', 'cn'], maxResults: 2 })).toHaveLength(2);
  });

  it('finds a place without an id again by its position', async () => {
    const region = { country: '中国', province: '上海市', city: [], district: '黄浦区', adcode: '310101' };
    const unusable = [
      { ...TIP, typecode: '190301' },
      { ...TIP, name: [] },
      { ...TIP, location: [] },
    ];
    replies['gaode.autocompleteAPI'] = { ...DONE, tips: [...unusable, TIP] };
    replies['gaode.reverseGeocodingAPI'] = {
      ...DONE,
      regeocode: { formatted_address: '上海市黄浦区', addressComponent: { ...region, streetNumber: {} } },
    };
    const { gaode } = geocoders(special.url);
    const [tip, ...others] = await gaode.autocomplete('a', { maxResults: 1 });
    expect(others).toEqual([]);
    expect(tip).toMatchObject({ id: 'gaode-tip:A:310101:121.47,31.23', description: 'A, 上海市' });
    const details = await gaode.getPlaceDetails(tip?.id ?? '', undefined, tip?.metadata);
    expect(details).toMatchObject({
      placeName: 'A',
      city: '',
      state: '上海市',
      country: 'CN',
      position: { lat: 31.23, lng: 121.47 },
    });
    expect(special.received('gaode.reverseGeocodingAPI').at(-1)?.fields.location).toBe('121.47,31.23');
    expect(special.received('gaode.placeDetailsAPI')).toEqual([]);
  });

  it('falls back to a search by name for an id that leads nowhere', async () => {
    replies['gaode.placeDetailsAPI'] = { ...DONE, pois: [] };
    const { gaode } = geocoders(special.url);
    const metadata = { name: 'Mong Kok', district: 'Kowloon' };
    expect(await gaode.getPlaceDetails('gone', undefined, metadata)).toMatchObject({ country: 'HK' });
    expect(special.received('gaode.placeSearchAPI').at(-1)?.fields).toMatchObject({
      city: 'Kowloon',
      citylimit: 'true',
    });
    await expect(gaode.getPlaceDetails('gone')).rejects.toThrow('requires either a POI id or fallback metadata');
  });

  it('leaves out results without a position', async () => {
    replies['gaode.geocodingAPI'] = {
      ...DONE,
      geocodes: [{ location: [] }, { location: '121.5,31.2', level: '道路' }],
    };
    const positions = await geocoders(special.url).gaode.reverseGeocode('x');
    expect(positions).toMatchObject([{ lat: 31.2, lng: 121.5, accuracy: 50 }]);
  });
});
