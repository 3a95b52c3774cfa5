import { expo } from '../../../app.json';
import { inBrowser } from '../host';
import { openKeyValueStore } from '../keyValue/index.web';
import { onReset } from '../standIns/resets';
import type { DeviceFacts } from './types';

type Facts = { -readonly [Fact in keyof DeviceFacts]: DeviceFacts[Fact] };

const MEMORY_BYTES = 8 * 1024 ** 3;

/** Kept, so that the server meets the same installation after a reload. */
function keptId(): string {
  const store = openKeyValueStore('browser-device');
  const id = store.getString('id') ?? Math.random().toString(16).slice(2).padEnd(16, '0').slice(0, 16);
  store.set('id', id);
  return id;
}

/** The phone that a browser plays. */
function playedPhone(): Facts {
  const id = keptId();
  return {
    platform: 'android',
    id,
    name: 'Browser',
    osName: 'Android',
    osVersion: '15',
    brand: 'Browser',
    model: 'Browser',
    manufacturer: 'Browser',
    isEmulator: true,
    isTablet: false,
    hasNotch: false,
    hasDynamicIsland: false,
    hasGoogleServices: true,
    packageId: expo.android.package,
    appVersion: expo.version,
    buildNumber: '1',
    pixelRatio: inBrowser ? window.devicePixelRatio : 2,
    screen: inBrowser ? { width: window.innerWidth, height: window.innerHeight } : { width: 390, height: 844 },
    canCheckPackages: true,
    uniqueId: async () => id,
    deviceName: async () => 'Browser',
    ipAddress: async () => '127.0.0.1',
    batteryLevel: async () => 0.8,
    totalMemory: async () => MEMORY_BYTES,
    isPackageInstalled: async () => false,
  };
}

const facts = playedPhone();

export const deviceFacts: DeviceFacts = facts;

export const deviceControls = {
  setDevice(changes: Partial<DeviceFacts>): void {
    Object.assign(facts, changes);
  },
};

onReset(() => {
  Object.assign(facts, playedPhone());
});
