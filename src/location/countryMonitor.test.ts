import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import {
  getLocationMonitoringStatus,
  initializeLocationMonitoring,
  stopLocationChangeMonitoring,
} from './countryMonitor';
import type { Position } from './types';

const MINUTE = 60_000;
/** So many metres north of the equator. */
const north = (metres: number) => ({ lat: metres / 111_194.93, lng: 0 });

let country: string | undefined;
let isOnline: boolean;
let asked: number;
let warmed: number;
let events: Array<[event: string, data: unknown]>;
const ends: Array<() => void> = [];

let known: Position | undefined;
const service = {
  getCurrentPosition: async () => {
    warmed += 1;
    if (!known) throw new Error('No position');
    return known;
  },
  geocodePosition: async () => {
    asked += 1;
    if (!isOnline) throw new Error('Offline');
    return { country };
  },
};

async function moveTo(position: { lat: number; lng: number }): Promise<void> {
  globalEventEmitter.emit(Events.LOCATION_POSITION_CHANGED, { position });
  await jest.advanceTimersByTimeAsync(0);
}

beforeEach(async () => {
  jest.useFakeTimers({ now: 1_000_000 });
  country = 'SG';
  isOnline = true;
  known = undefined;
  asked = 0;
  warmed = 0;
  events = [];
  for (const event of [Events.LOCATION_COUNTRY_CHANGED, Events.LOCATION_SIGNIFICANT_CHANGE]) {
    ends.push(globalEventEmitter.on(event, (data: unknown) => void events.push([event, data])));
  }
  await initializeLocationMonitoring('SG', service);
  globalEventEmitter.emit(Events.LOCATION_PERMISSION_GRANTED);
});
afterEach(() => {
  stopLocationChangeMonitoring();
  for (const end of ends.splice(0)) end();
  jest.useRealTimers();
});

it('tells of a new country before the move into it', async () => {
  country = 'MY';
  const position = north(0);
  await moveTo(position);
  expect(events).toEqual([
    [Events.LOCATION_COUNTRY_CHANGED, { country: 'MY', previousCountry: 'SG', position }],
    [Events.LOCATION_SIGNIFICANT_CHANGE, { position, country: 'MY', previousCountry: 'SG' }],
  ]);
});

it('counts a position that was known before it began, and tells nobody what the app knows', async () => {
  stopLocationChangeMonitoring();
  known = north(0);
  country = 'JP';
  await initializeLocationMonitoring('SG', service);
  await jest.advanceTimersByTimeAsync(0);
  expect(events[0]).toEqual([
    Events.LOCATION_COUNTRY_CHANGED,
    { country: 'JP', previousCountry: 'SG', position: known },
  ]);
  globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country: 'TH' });
  country = 'TH';
  events = [];
  jest.advanceTimersByTime(5 * MINUTE);
  await moveTo(north(50_000));
  expect(events.map(([event]) => event)).toEqual([Events.LOCATION_SIGNIFICANT_CHANGE]);
});

it('counts moves of ten kilometres, once in five minutes', async () => {
  await moveTo(north(0));
  jest.advanceTimersByTime(5 * MINUTE - 1);
  await moveTo(north(50_000));
  expect(events).toHaveLength(1);
  jest.advanceTimersByTime(1);
  await moveTo(north(9_999));
  expect(events).toHaveLength(1);
  await moveTo(north(10_001));
  expect(events.map(([event]) => event)).toEqual([
    Events.LOCATION_SIGNIFICANT_CHANGE,
    Events.LOCATION_SIGNIFICANT_CHANGE,
  ]);
  expect(asked).toBe(2);
});

it('asks for the country again after a landing without data, ever later, and of the next position at once', async () => {
  isOnline = false;
  country = 'JP';
  await moveTo(north(0));
  expect(getLocationMonitoringStatus()).toMatchObject({ lastKnownCountry: 'SG', lastKnownPosition: null });
  await jest.advanceTimersByTimeAsync(MINUTE);
  expect(asked).toBe(4);
  isOnline = true;
  await jest.advanceTimersByTimeAsync(MINUTE);
  expect([asked, getLocationMonitoringStatus().lastKnownCountry]).toEqual([5, 'JP']);
  await jest.advanceTimersByTimeAsync(10 * MINUTE);
  expect(asked).toBe(5);

  isOnline = false;
  await moveTo(north(50_000));
  isOnline = true;
  country = 'KR';
  jest.setSystemTime(Date.now() + 5 * MINUTE);
  await moveTo(north(50_100));
  expect([asked, getLocationMonitoringStatus().lastKnownCountry]).toEqual([7, 'KR']);
});

it('does not wait for hours after the server has set back a clock that was ahead', async () => {
  await moveTo(north(0));
  jest.setSystemTime(Date.now() - 120 * MINUTE);
  await moveTo(north(50_000));
  expect(events).toHaveLength(2);
});

it('goes on with the service of the next signed-in mode', async () => {
  await moveTo(north(0));
  await initializeLocationMonitoring('US', { ...service, geocodePosition: async () => ({ country: 'JP' }) });
  expect(getLocationMonitoringStatus()).toMatchObject({ isMonitoring: true, lastKnownCountry: 'SG' });
  jest.advanceTimersByTime(5 * MINUTE);
  await moveTo(north(20_000));
  expect(getLocationMonitoringStatus().lastKnownCountry).toBe('JP');
  await expect(initializeLocationMonitoring('US', null)).rejects.toThrow('missing required dependencies');
});

it('looks for a position when the app comes back', () => {
  const before = warmed;
  globalEventEmitter.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
  expect(warmed).toBe(before + 1);
  stopLocationChangeMonitoring();
  globalEventEmitter.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
  expect(warmed).toBe(before + 1);
});
