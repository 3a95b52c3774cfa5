import { LOCATION } from '@/core/errors/codes';
import { geolocationControls } from '@/platform/geolocation/index.web';
import type { NativePlaces } from '@/platform/geolocation/types';
import { standIns } from '@/platform/standIns';
import { AppleLocationProvider } from './device';

const ORCHARD = { lat: 1.3048, lng: 103.8318 };
const HOME = { lat: 1.3, lng: 103.8 };

/** A phone that knows one place. */
function phone(changes: Partial<NativePlaces> = {}): NativePlaces {
  const address = { country: 'SG', locality: 'singapore', administrativeArea: 'Singapore', name: 'Mall' };
  return {
    isAvailable: async () => true,
    reverseGeocode: async () => ({ address, position: ORCHARD, confidence: 0.9, timestamp: 1 }),
    forwardGeocode: async () => [],
    calculateETA: async () => ({ destination: ORCHARD, mode: 'walking', duration: 60, distance: 80, timestamp: 1 }),
    autocomplete: async (query) => [{ id: '1', description: query, title: 'Mall', subtitle: 'Orchard' }],
    getPlaceDetails: async (title, subtitle) => ({ address: { name: `${title}/${subtitle}` }, position: ORCHARD }),
    cancelAllRequests: async () => undefined,
    ...changes,
  };
}

afterEach(() => standIns.reset());

it('answers with what the phone knows', async () => {
  geolocationControls.setPlaces(phone());
  const geocoder = new AppleLocationProvider();
  expect(geocoder.supportsETA()).toBe(true);
  expect(await geocoder.geocodePosition(HOME)).toMatchObject({
    // Street and place are one where the phone knows only a name; a city state has no state.
    address: { street: 'Mall', placeName: 'Mall', city: 'singapore', state: undefined },
    position: ORCHARD,
    confidence: 0.9,
    provider: 'apple',
  });
  expect(await geocoder.reverseGeocode('1.30, 103.85')).toMatchObject([{ lat: 1.3, lng: 103.85 }]);
  await expect(geocoder.reverseGeocode('nowhere')).rejects.toMatchObject({ code: LOCATION.LOCATION_NO_RESULTS });
  const options = { mode: 'walking', currentPosition: HOME } as const;
  expect(await geocoder.calculateETA(ORCHARD, options)).toMatchObject({ duration: 60, mode: 'walking' });
  await expect(geocoder.calculateETA(ORCHARD)).rejects.toThrow('requires currentPosition');
});

it('names the only country that is wanted, and finds a suggestion again by its two lines', async () => {
  geolocationControls.setPlaces(phone());
  const geocoder = new AppleLocationProvider();
  const [suggestion] = await geocoder.autocomplete('orchard', { countries: ['SG'] });
  expect(suggestion?.description).toBe('orchard, Singapore');
  const [named] = await geocoder.autocomplete('orchard singapore', { countries: ['SG'] });
  expect(named?.description).toBe('orchard singapore');
  expect(await geocoder.getPlaceDetails('1', 's1', suggestion?.metadata)).toMatchObject({ street: 'Mall/Orchard' });
  expect(await geocoder.getPlaceDetails('1')).toMatchObject({ street: '1/' });
});

it.each([
  ['PARTIAL_RESULTS', LOCATION.LOCATION_NO_RESULTS, 'busy'],
  ['NETWORK_ERROR', LOCATION.LOCATION_NETWORK_ERROR, 'busy'],
  ['OTHER', LOCATION.LOCATION_GEOCODING_FAILED, 'Apple place details failed: busy'],
])('turns the failure %s of the phone into %s', async (nativeCode, code, message) => {
  const getPlaceDetails = () => Promise.reject(Object.assign(new Error('busy'), { code: nativeCode }));
  geolocationControls.setPlaces(phone({ getPlaceDetails }));
  await expect(new AppleLocationProvider().getPlaceDetails('1')).rejects.toMatchObject({ code, message });
});

it.each([
  ['has no geocoder', null],
  ['says that its geocoder cannot serve', phone({ isAvailable: async () => false })],
  ['fails to say whether it can serve', phone({ isAvailable: () => Promise.reject(new Error('busy')) })],
])('refuses on a phone that %s', async (_, places) => {
  geolocationControls.setPlaces(places);
  const geocoder = new AppleLocationProvider();
  expect(await geocoder.isAvailable()).toBe(false);
  expect(geocoder.supportsETA()).toBe(false);
  await expect(geocoder.geocodePosition(HOME)).rejects.toThrow('not supported on this platform');
  await expect(geocoder.autocomplete('orchard')).rejects.toThrow('not available on this device');
  await expect(geocoder.geocodePosition({ lat: 91, lng: 0 })).rejects.toThrow('Invalid latitude');
});
