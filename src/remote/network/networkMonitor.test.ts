import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from './networkMonitor';

const FOLLOWED = [
  Events.NETWORK_ONLINE,
  Events.NETWORK_OFFLINE,
  Events.NETWORK_CHANGED,
  Events.APP_PAUSE,
  Events.APP_BACKGROUNDED,
  Events.APP_RESUME,
  Events.APP_FOREGROUND,
  Events.APP_FOREGROUNDED,
];

let heard: Array<[event: string, data: unknown]>;
let stops: Array<() => void>;
const names = () => heard.splice(0).map(([event]) => event);

beforeEach(() => {
  heard = [];
  stops = FOLLOWED.map((event) => globalEventEmitter.on(event, (data) => heard.push([event, data])));
});
afterEach(() => {
  NetworkMonitor.cleanup();
  for (const stop of stops) stop();
  standIns.reset();
});

it('tells of every change, once', async () => {
  expect(NetworkMonitor.isNetworkAvailable()).toBe(true);
  await NetworkMonitor.initialize();
  await NetworkMonitor.initialize();
  expect(NetworkMonitor.getNetworkStatistics()).toEqual({ isInitialized: true, status: 'online' });
  expect(names()).toEqual([]);
  standIns.goOffline();
  expect(NetworkMonitor.isNetworkAvailable()).toBe(false);
  expect(heard.at(-1)?.[1]).toMatchObject({ isConnected: false, type: 'none' });
  expect(names()).toEqual([Events.NETWORK_OFFLINE, Events.NETWORK_CHANGED]);
  expect(await NetworkMonitor.refreshNetworkState()).toMatchObject({ isConnected: false });
  expect(names()).toEqual([]);
  standIns.goOnline();
  expect(names()).toEqual([Events.NETWORK_ONLINE, Events.NETWORK_CHANGED]);
  NetworkMonitor.cleanup();
  standIns.goOffline();
  expect(names()).toEqual([]);
  expect(NetworkMonitor.getCurrentState()).toBeNull();
});

it('tells of a start without network', async () => {
  standIns.goOffline();
  await NetworkMonitor.initialize();
  expect(names()).toEqual([Events.NETWORK_OFFLINE, Events.NETWORK_CHANGED]);
});

it('tells when the app leaves, and how long it was away', async () => {
  await NetworkMonitor.initialize();
  standIns.setDeviceTime(1000);
  standIns.sendToBackground();
  expect(names()).toEqual([Events.APP_PAUSE, Events.APP_BACKGROUNDED]);
  standIns.setDeviceTime(5000);
  standIns.goOffline();
  heard = [];
  standIns.bringToForeground();
  expect(heard).toEqual([
    [Events.APP_RESUME, { away: 4000 }],
    [Events.APP_FOREGROUND, { away: 4000 }],
    [Events.APP_FOREGROUNDED, { networkAvailable: false }],
  ]);
});
