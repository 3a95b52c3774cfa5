import { cacheStorage } from '@/core/storage/stores';
import { geolocation } from '@/platform/geolocation';
import { standIns } from '@/platform/standIns';
import { LocationCacheFactory } from './caches';
import { getLocationInfo } from './locationInfo';

beforeEach(() => cacheStorage.clearAll());
afterEach(() => {
  jest.restoreAllMocks();
  standIns.reset();
});

it('tells the position and the last known country, and remembers no address without one', async () => {
  standIns.setPermission('locationWhenInUse', 'granted');
  standIns.setPosition({ latitude: 1.29, longitude: 103.85, accuracy: 40 });
  LocationCacheFactory.getCountryCache().setCountry('SG');
  expect(await getLocationInfo()).toMatchObject({
    country: 'SG',
    position: { lat: 1.29, lng: 103.85, accuracy: 40 },
    accuracy: 40,
  });
  expect(cacheStorage.getAllKeys().sort()).toEqual(['location-country', 'location-position']);
});

it('reads a position once, also one that is too vague to be remembered', async () => {
  const watches = jest.spyOn(geolocation, 'watch');
  standIns.setPermission('locationWhenInUse', 'granted');
  standIns.setPosition({ latitude: 1.29, longitude: 103.85, accuracy: 100 });
  LocationCacheFactory.getCountryCache().setCountry('SG');
  expect(await getLocationInfo()).toMatchObject({ country: 'SG', accuracy: 100 });
  expect(watches).toHaveBeenCalledTimes(1);
});

it('knows nothing without permission', async () => {
  LocationCacheFactory.getCountryCache().setCountry('SG');
  expect(await getLocationInfo()).toEqual({
    country: null,
    position: null,
    accuracy: null,
    timestamp: expect.any(Number),
  });
});
