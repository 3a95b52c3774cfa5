import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { geolocation } from '@/platform/geolocation';
import { standIns } from '@/platform/standIns';
import { installServerClock, resetOffset, updateTimeFromHeader } from '@/remote/api/clock';
import { createLocationService, LocationService } from './locationService';

const NOW = Date.UTC(2030, 0, 1);
const HERE = { latitude: 1.29, longitude: 103.85 };
const POSITION = { lat: 1.29, lng: 103.85 };

let events: Array<[event: string, data: unknown]>;
let watches: jest.SpyInstance;
const ends: Array<() => void> = [];

const eventNames = () => events.map(([event]) => event);
const pass = (milliseconds: number) => standIns.setDeviceTime(Date.now() + milliseconds);

beforeEach(() => {
  cacheStorage.clearAll();
  standIns.setDeviceTime(NOW);
  standIns.setPermission('locationWhenInUse', 'granted');
  standIns.setPosition(HERE);
  watches = jest.spyOn(geolocation, 'watch');
  events = [];
  ends.push(installServerClock(), resetOffset, () => standIns.reset());
  for (const [name, event] of Object.entries(Events)) {
    if (!name.startsWith('LOCATION_') && event !== Events.SYSTEM_ERROR) continue;
    ends.push(globalEventEmitter.on(event, (data: unknown) => void events.push([event, data])));
  }
});
afterEach(() => {
  jest.useRealTimers();
  for (const end of ends.splice(0)) end();
  jest.restoreAllMocks();
});

describe('the current position', () => {
  const service = createLocationService();

  it('is read once for all who ask at once, and apart for those who want it exactly', async () => {
    const answers = await Promise.all([
      service.getCurrentPosition(),
      service.getCurrentPosition({ timeout: 9000 }),
      service.getCurrentPosition({ enableHighAccuracy: true }),
    ]);
    expect(answers[0]).toEqual({ ...POSITION, accuracy: 10, timestamp: NOW });
    expect(watches.mock.calls.map(([options]) => options)).toEqual([
      { enableHighAccuracy: false, distanceFilter: 0 },
      { enableHighAccuracy: true, distanceFilter: 0 },
    ]);
    expect(eventNames()).toEqual([Events.LOCATION_POSITION_CHANGED, Events.LOCATION_POSITION_CHANGED]);
  });

  it('is answered from memory while it is young enough, even without permission', async () => {
    await service.getCurrentPosition();
    standIns.setPermission('locationWhenInUse', 'blocked');
    pass(200_000);
    expect(await service.getCurrentPosition()).toMatchObject(POSITION);
    await expect(service.getCurrentPosition({ maximumAge: 30_000 })).rejects.toMatchObject({
      code: 'location_permission_denied',
    });
    expect(watches).toHaveBeenCalledTimes(1);
  });

  it('is fresh on a phone whose clock is wrong', async () => {
    updateTimeFromHeader(new Date(NOW + 3_600_000).toUTCString());
    await service.getCurrentPosition();
    await service.getCurrentPosition({ maximumAge: 1000 });
    expect(watches).toHaveBeenCalledTimes(1);
  });

  it('is read again after the server has set back a clock that was an hour ahead', async () => {
    await service.getCurrentPosition();
    updateTimeFromHeader(new Date(NOW - 3_600_000).toUTCString());
    await service.getCurrentPosition();
    expect(watches).toHaveBeenCalledTimes(2);
  });

  it.each([
    { accuracy: 120, isRemembered: false },
    { accuracy: 65, isRemembered: true },
  ])('with an accuracy of $accuracy m is remembered: $isRemembered', async ({ accuracy, isRemembered }) => {
    standIns.setPosition({ ...HERE, accuracy });
    expect(await service.getCurrentPosition()).toMatchObject({ accuracy });
    expect(service.getLocationContext() !== null).toBe(isRemembered);
  });

  it('is refused when it says too little', async () => {
    standIns.setPosition({ ...HERE, accuracy: 501 });
    await expect(service.getCurrentPosition()).rejects.toMatchObject({ code: 'location_low_accuracy' });
    expect(events).toEqual([]);
  });

  it("fails with the phone's own reason, and is tried again the next time", async () => {
    standIns.failPosition(2);
    await expect(service.getCurrentPosition()).rejects.toThrow('No position');
    standIns.setPosition(HERE);
    expect(await service.getCurrentPosition()).toMatchObject(POSITION);
  });

  it('is given up after two seconds of silence', async () => {
    jest.useFakeTimers();
    const endWatch = jest.fn();
    watches.mockReturnValue(endWatch);
    const failure = expect(service.getCurrentPosition()).rejects.toThrow('GPS acquisition timeout');
    await jest.advanceTimersByTimeAsync(1999);
    expect(endWatch).not.toHaveBeenCalled();
    await jest.advanceTimersByTimeAsync(1);
    await failure;
    expect(endWatch).toHaveBeenCalledTimes(1);
  });
});

it('knows the five latest stores around, but no places of the person', async () => {
  const database = await openTestDatabase();
  const brand = { short: 'Cups' };
  const place = {
    brand,
    geo: { coordinates: [103.85, 1.29] },
    locale: {},
    tags: {},
    addressList: [{ formatted: 'Pier 1' }],
  };
  database.write(() => {
    for (let day = 1; day <= 7; day += 1) {
      PlaceModel.create(database, { ...place, name: `Store ${day}`, modifiedAt: new Date(day), custom: day === 7 });
    }
  });
  const findNearbyPlaces = async () => database.objects<Place>('Place');
  const service = createLocationService({ getPlaceRepository: () => ({ findNearbyPlaces }) });
  await service.getCurrentPosition();
  const places = service.getLocationContext()?.places;
  expect(places?.map(({ name }) => name)).toEqual(['Store 6', 'Store 5', 'Store 4', 'Store 3', 'Store 2']);
  expect(places?.[0]).toMatchObject({ brand, distance: 0, address: 'Pier 1' });
  service.clearCache();
  expect(service.getLocationContext()).toBeNull();
});

describe('addresses', () => {
  let provider: 'google' | 'fallback';
  let asked: number;
  const geocodingManager = {
    geocodePosition: async () => {
      asked += 1;
      const address =
        provider === 'google' ? { formatted: 'Pier 1', country: 'SG' } : { formatted: '1.2900, 103.8500' };
      return { address, position: POSITION, provider, confidence: 1, timestamp: NOW };
    },
    reverseGeocode: async () => {
      throw new Error('Nobody answers');
    },
    autocomplete: async () => [],
    getPlaceDetails: async () => ({}),
    generateSessionToken: () => 'token',
    preprocessSuggestions: () => [],
  };
  const service = new LocationService({ geocodingManager });

  beforeEach(() => {
    asked = 0;
    provider = 'google';
  });

  it('are asked for once an hour, unless the caller wants a new one', async () => {
    for (const useCache of [true, true, false]) await service.geocodePosition(POSITION, { useCache });
    expect(asked).toBe(2);
    pass(3_600_001);
    await service.geocodePosition(POSITION);
    expect(asked).toBe(3);
    expect(eventNames()).toEqual(Array(3).fill(Events.LOCATION_GEOCODING_COMPLETED));
  });

  it('in a language of their own are for the caller alone', async () => {
    await service.geocodePosition(POSITION, { language: 'ja', useCache: false });
    await service.geocodePosition(POSITION);
    await service.geocodePosition(POSITION, { language: 'ja' });
    expect(asked).toBe(3);
    await service.geocodePosition(POSITION);
    expect(asked).toBe(3);
  });

  it('that only spell out the coordinates are not kept', async () => {
    provider = 'fallback';
    expect(await service.geocodePosition(POSITION)).toEqual({ formatted: '1.2900, 103.8500' });
    provider = 'google';
    expect(await service.geocodePosition(POSITION)).toMatchObject({ formatted: 'Pier 1' });
    provider = 'fallback';
    await service.geocodePosition(POSITION, { useCache: false });
    expect(await service.geocodePosition(POSITION)).toMatchObject({ formatted: 'Pier 1' });
  });

  it('make the context of requests, with the last known country beside a position without one', async () => {
    expect(await service.getCurrentCountry()).toBe('SG');
    expect(service.getLocationContext()).toMatchObject({
      position: POSITION,
      address: { formatted: 'Pier 1' },
      country: 'SG',
    });
    standIns.setPosition({ latitude: 2, longitude: 103 });
    pass(300_001);
    provider = 'fallback';
    expect(await service.getCurrentCountry()).toBe('SG');
    expect(service.getLocationContext()).toMatchObject({ position: { lat: 2 }, country: 'SG', address: undefined });
  });

  it('fail with an error of their own kind', async () => {
    await expect(service.reverseGeocode('Pier 1')).rejects.toMatchObject({
      code: 'location_unavailable',
      message: 'Nobody answers',
    });
    await expect(createLocationService().geocodePosition(POSITION)).rejects.toMatchObject({
      code: 'location_unavailable',
    });
    expect(eventNames()).toEqual([Events.LOCATION_GEOCODING_FAILED]);
  });
});

it('follows the phone until told to stop, and reports what goes wrong', async () => {
  const service = createLocationService();
  await service.startTracking();
  await expect(service.startTracking()).rejects.toThrow('Location tracking is already active');
  standIns.setPosition({ latitude: 3, longitude: 4 });
  standIns.setPosition({ latitude: 5, longitude: 6, accuracy: 600 });
  standIns.failPosition(3);
  expect(service.getLocationContext()?.position).toMatchObject({ lat: 3, lng: 4 });
  await service.stopTracking();
  standIns.setPosition(HERE);
  expect(events.map(([event, data]) => [event, (data as { reason?: string }).reason])).toEqual([
    [Events.LOCATION_TRACKING_STARTED, undefined],
    [Events.LOCATION_POSITION_CHANGED, undefined],
    [Events.SYSTEM_ERROR, 'location_low_accuracy: GPS accuracy too low: 600m'],
    [Events.SYSTEM_ERROR, 'location_timeout: GPS acquisition timeout'],
    [Events.LOCATION_TRACKING_STOPPED, undefined],
  ]);
});

it('stops following the phone when the signed-in mode ends', async () => {
  const service = createLocationService();
  await service.startTracking();
  await service.dispose();
  standIns.setPosition({ latitude: 3, longitude: 4 });
  await service.dispose();
  expect(eventNames()).toEqual([Events.LOCATION_TRACKING_STARTED, Events.LOCATION_TRACKING_STOPPED]);
});
