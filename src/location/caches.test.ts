import { cacheStorage } from '@/core/storage/stores';
import { ETACacheManager, GeocodingCacheManager, LocationCacheFactory, type TravelTime } from './caches';
import { calculateDistance, estimateDuration, isValidPosition } from './types';

const HERE = { lat: 1.29, lng: 103.85 };
/** So many metres north of here. */
const north = (metres: number) => ({ ...HERE, lat: HERE.lat + metres / 111_195 });
const result = (formatted: string) => ({
  address: { formatted },
  position: HERE,
  provider: 'google' as const,
  confidence: 1,
  timestamp: 0,
});
const eta = (duration: number): TravelTime => ({
  destination: HERE,
  mode: 'driving',
  duration,
  distance: 1,
  timestamp: 0,
  atPlace: false,
});

const positions = LocationCacheFactory.getPositionCache();
const countries = LocationCacheFactory.getCountryCache();

beforeEach(() => {
  cacheStorage.clearAll();
  jest.useFakeTimers({ now: 1_000_000 });
});
afterEach(() => jest.useRealTimers());

it('measures along the great circle, also to the other side of the earth', () => {
  const singaporeToTokyo = calculateDistance({ lat: 1.3521, lng: 103.8198 }, { lat: 35.6762, lng: 139.6503 });
  expect(singaporeToTokyo / 1000).toBeCloseTo(5312, -1);
  expect(calculateDistance({ lat: 0.1, lng: 0 }, { lat: -0.1, lng: 180 })).toBeCloseTo(Math.PI * 6_371_000, 0);
});

it('takes an unknown way to travel for driving', () => {
  expect([estimateDuration(1390, 'walking'), estimateDuration(1390, 'by boat')]).toEqual([993, 100]);
});

it.each([
  [{ lat: 90, lng: -180 }, true],
  [{ lat: 90.1, lng: 0 }, false],
  [{ lat: Number.NaN, lng: 0 }, false],
  [{ lat: '1', lng: 0 }, false],
  [null, false],
])('tells whether %j is a position', (value, expected) => expect(isValidPosition(value)).toBe(expected));

describe('the last position', () => {
  it('is fresh for its time, unless somebody wants a newer one', () => {
    expect(positions.isPositionFresh()).toBe(false);
    positions.setPosition({ ...HERE, timestamp: Date.now() });
    jest.advanceTimersByTime(1000);
    expect([positions.isPositionFresh(), positions.isPositionFresh(999)]).toEqual([true, false]);
  });

  it.each([
    { accuracy: 65, isKept: true },
    { accuracy: 65.1, isKept: false },
    { accuracy: undefined, isKept: true },
  ])('is kept with an accuracy of $accuracy: $isKept', ({ accuracy, isKept }) => {
    positions.setPosition({ ...HERE, accuracy });
    expect(positions.getPosition()).toEqual(isKept ? { ...HERE, accuracy } : null);
  });

  it('lives for five minutes', () => {
    positions.setPosition(HERE);
    jest.advanceTimersByTime(300_000);
    expect(positions.getPosition()).toEqual(HERE);
    jest.advanceTimersByTime(1);
    expect(positions.getPosition()).toBeNull();
  });
});

describe('addresses', () => {
  const cache = new GeocodingCacheManager(2);

  it('are shared by positions within a metre', () => {
    cache.setGeocodingResult({ lat: 1.234561, lng: -0.0000049 }, result('A'));
    expect(cache.getGeocodingResult({ lat: 1.234564, lng: 0 })?.address.formatted).toBe('A');
    expect(cache.getGeocodingResult({ lat: 1.234566, lng: 0 })).toBeNull();
    expect(cacheStorage.getAllKeys()).toEqual(['location-geocoding-1.23456,0']);
  });

  it('push out the oldest, and damaged ones first', () => {
    cacheStorage.set('location-geocoding-0,0', 'damaged');
    for (const lat of [1, 2]) {
      cache.setGeocodingResult({ lat, lng: 0 }, result(''));
      jest.advanceTimersByTime(1);
    }
    expect(cacheStorage.getAllKeys()).toEqual(['location-geocoding-1,0', 'location-geocoding-2,0']);
    cache.setGeocodingResult({ lat: 3, lng: 0 }, result(''));
    expect(cacheStorage.getAllKeys()).toEqual(['location-geocoding-2,0', 'location-geocoding-3,0']);
  });
});

describe('travel times', () => {
  const FAR = { lat: 1.35, lng: 103.9 };

  it('count for ten metres around the place where they were asked for', () => {
    const cache = new ETACacheManager();
    cache.setETA(HERE, FAR, 'driving', eta(60));
    expect(cache.getETA(north(9), FAR, 'driving')?.duration).toBe(60);
    expect(cache.getETA(north(9), FAR, 'walking')).toBeNull();
    expect(cache.getETA(north(20), FAR, 'driving')).toBeNull();
    expect(cacheStorage.getAllKeys()).toEqual([]);
  });

  it('of before a restart may have begun anywhere', () => {
    new ETACacheManager().setETA(HERE, FAR, 'driving', eta(60));
    expect(new ETACacheManager().getETA(north(50_000), FAR, 'driving')).toBeNull();
  });
});

describe('the country', () => {
  it('lives for a day', () => {
    countries.setCountry('SG');
    jest.advanceTimersByTime(86_400_000);
    expect(countries.getCountry()).toBe('SG');
    jest.advanceTimersByTime(1);
    expect(countries.getCountry()).toBeNull();
  });

  it('is unknown when its entry is damaged', () => {
    cacheStorage.set('location-country', '{"country":');
    expect(countries.getCountry()).toBeNull();
    expect(cacheStorage.contains('location-country')).toBe(false);
  });
});

it('clears its own entries only', () => {
  positions.setPosition(HERE);
  countries.setCountry('SG');
  LocationCacheFactory.getGeocodingCache().setGeocodingResult(HERE, result('A'));
  LocationCacheFactory.getETACache().setETA(HERE, HERE, 'walking', eta(1));
  cacheStorage.set('location-other', 'x');
  LocationCacheFactory.clearAllCaches();
  expect(cacheStorage.getAllKeys()).toEqual(['location-other']);
});
