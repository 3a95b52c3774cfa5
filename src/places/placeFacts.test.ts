import type { Place } from '@/data/records/places/place';
import {
  extractTag,
  findNearestPlace,
  getPlaceCoords,
  isAbroad,
  measurePlaces,
  nearestFirst,
  regionCodeFromPlace,
} from './placeFacts';
import { formatDistance, formatDuration, formatETA } from './travelTexts';

const place = (fields: object): Place => ({ addressList: [], ...fields }) as unknown as Place;

it.each([
  { seconds: 0, words: 'places.eta.duration 1' },
  { seconds: 30, words: 'places.eta.duration 1' },
  { seconds: 3600, words: 'places.eta.duration 60' },
  { seconds: 3601, words: 'duration.hour 1' },
  { seconds: 90 * 60, words: 'duration.hour 1.5' },
  { seconds: 110 * 60, words: 'duration.hour 2' },
])('rounds $seconds s to $words', ({ seconds, words }) => {
  expect(formatDuration(seconds, (key, options) => `${key} ${options?.count}`)).toBe(words);
});

it.each([
  { metres: 999.4, words: 'places.eta.meters 999' },
  { metres: 1000, words: 'places.eta.kilometers 1.0' },
  { metres: 1250, words: 'places.eta.kilometers 1.3' },
])('writes $metres m as $words', ({ metres, words }) => {
  expect(formatDistance(metres, (key, options) => `${key} ${options?.value}`)).toBe(words);
});

it.each([
  [399, undefined],
  [400, 'places.eta.duration 8'],
  [1000, 'places.eta.duration 20'],
  [1001, 'places.eta.kilometers 1.0'],
  [Number.NaN, undefined],
])('tells of %p m without a route: %p', (metres, words) => {
  expect(formatETA(metres, (key, options) => `${key} ${options?.count ?? options?.value}`)).toBe(words);
});

it('knows the nearest place, none without a position, and the country of its store', () => {
  const shops = [place({ lat: 1.4, lng: 103.8 }), place({ lat: 1.31, lng: 103.8 }), place({ lat: 0, lng: 0 })];
  const here = { lat: 1.3, lng: 103.8 };
  expect(findNearestPlace(shops, here)).toBe(shops[1]);
  expect(findNearestPlace(shops.slice(2), here)).toBeNull();
  const addressList = [
    { type: 'work', country: 'MY' },
    { type: 'store', country: 'sg' },
  ];
  expect([regionCodeFromPlace({ addressList } as never), regionCodeFromPlace(place({}))]).toEqual(['SG', undefined]);
});

it.each([
  ['Harbour View (Level 2)', { title: 'Harbour View', tag: 'Level 2' }],
  ['A (B) C', { title: 'A', tag: 'B' }],
  ['Lantern(Mall)', { title: 'Lantern(Mall)' }],
  ['Lantern ()', { title: 'Lantern ()' }],
  ['Lantern (Mall', { title: 'Lantern (Mall' }],
  [null, { title: '' }],
])('splits the name %p', (name, parts) => {
  expect(extractTag(name)).toEqual(parts);
});

it.each([
  { fields: { lat: 0, lng: 0 }, point: undefined },
  { fields: { lat: 0, lng: 5 }, point: { lat: 0, lng: 5 } },
  { fields: { geo: { coordinates: [103.8, 1.3] } }, point: { lat: 1.3, lng: 103.8 } },
  { fields: { lat: 2, lng: 3, geo: { coordinates: [103.8, 1.3] } }, point: { lat: 2, lng: 3 } },
  { fields: { geo: null }, point: undefined },
])('finds $fields at $point', ({ fields, point }) => {
  expect(getPlaceCoords(place(fields))).toEqual(point);
});

it('knows another country however it is written, and measures nothing beyond a border', () => {
  const shop = (country: string | null, lat: number) => place({ lat, lng: 103.8, addressList: [{ country }] });
  const places = [shop('MY', 1.31), shop('Singapore', 1.4), shop(null, 1.35), place({ addressList: [] })];
  expect(places.map((one) => isAbroad(one, 'sg'))).toEqual([true, false, false, false]);
  expect(places.map((one) => isAbroad(one, undefined))).toEqual([false, false, false, false]);
  const measured = nearestFirst(measurePlaces(places, { lat: 1.3, lng: 103.8 }, 'SG'));
  expect(measured.map((one) => places.indexOf(one.place))).toEqual([2, 1, 0, 3]);
});
