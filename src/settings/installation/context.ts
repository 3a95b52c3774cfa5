/**
 * What every request says about this installation: the device, the build, the locale and the
 * countries that the person looks at. It lies on the way of each remote call, so it never fails
 * and never asks the database.
 *
 * Beside it, a small store keeps what screens want to show before the person's records are read.
 */

import { OS, type Platform } from '@/core/device/deviceFacts';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getCountry, initializeLocale, type Locale } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isObject, parseJson } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import type { UserSettings } from '@/data/records/person/userSettings';
import { deviceFacts } from '@/platform/device';
import { type PositionFix, readPosition } from '../positions';

interface StaticContext {
  /** The device's unique id. */
  id: string;
  app: { id: string; version: string; env: 'production' };
  device: { uuid: string; name: string; brand: string; manufacturer: string; model: string; simulator: boolean };
  os: { name: Platform; version: string };
}

export interface InstallationContext extends StaticContext {
  locale: Locale;
  /** Country codes, the current country first. */
  regions: string[];
}

export type Affinities = Readonly<Record<string, number>>;

const KEYS = { regions: 'regions', category: 'affinities.category', brand: 'affinities.brand' } as const;

const UNKNOWN: StaticContext = {
  id: 'unknown',
  app: { id: 'unknown', version: 'unknown', env: 'production' },
  device: {
    uuid: 'unknown',
    name: 'Unknown Device',
    brand: 'Unknown',
    manufacturer: 'Unknown',
    model: 'Unknown',
    simulator: false,
  },
  os: { name: OS, version: 'unknown' },
};

const FALLBACK: InstallationContext = {
  ...UNKNOWN,
  app: { ...UNKNOWN.app, version: '0.0.0' },
  locale: {
    languages: ['en-US'],
    currency: 'USD',
    country: 'US',
    timeZone: 'UTC',
    numberFormat: { decimalSeparator: '.', groupingSeparator: ',' },
    useMetric: false,
    calendar: 'gregorian',
  },
  regions: ['US'],
};

const log = logger('ContextService');
const store = openStore(MMKV_INSTANCE_IDS.INSTALLATION_CONTEXT);

let staticContext: StaticContext | null = null;
let isFollowingRegions = false;

async function readStaticContext(): Promise<StaticContext> {
  try {
    const [id, name] = await Promise.all([deviceFacts.uniqueId(), deviceFacts.deviceName()]);
    const { packageId, appVersion, brand, manufacturer, model, isEmulator, osVersion } = deviceFacts;
    return {
      id,
      app: { id: packageId, version: appVersion, env: 'production' },
      device: { uuid: id, name, brand, manufacturer, model, simulator: isEmulator },
      os: { name: OS, version: osVersion },
    };
  } catch (cause) {
    log.error('Failed to initialize static context', cause);
    return UNKNOWN;
  }
}

export async function getInstallationContext(): Promise<InstallationContext> {
  try {
    staticContext ??= await readStaticContext();
    const locale = await initializeLocale();
    const country = getCountry();
    return { ...staticContext, locale, regions: [country, ...getRegions().filter((region) => region !== country)] };
  } catch (cause) {
    log.error('Failed to get installation context', cause);
    return { ...FALLBACK };
  }
}

/** The device is asked again at the next call. */
export function clearStaticContextCache(): void {
  staticContext = null;
}

/** The countries that the person chose to discover. */
export function getRegions(): string[] {
  const regions = parseJson(store.getString(KEYS.regions));
  return Array.isArray(regions) && regions.every((region) => typeof region === 'string') ? regions : [];
}

export function setRegions(regions: readonly unknown[]): void {
  store.set(KEYS.regions, JSON.stringify(regions));
}

/** Takes the countries from the person's stored preferences. */
export function initializeInstallationRegions(): void {
  setRegions(readPreferredRegions());
}

function readPreferredRegions(): string[] {
  try {
    const [preferences] = getRealmInstance().objects<UserSettings>('UserSettings');
    return (preferences?.discover?.regions ?? []).map(({ country }) => country).filter(Boolean);
  } catch {
    return [];
  }
}

/** Follows the person's choice for the life of the process, through every sign-in. */
export function setupInstallationContextSync(): void {
  if (isFollowingRegions) return;
  isFollowingRegions = true;
  globalEventEmitter.on(Events.SETTINGS_REGIONS_UPDATED, ({ regions }) => {
    try {
      if (Array.isArray(regions)) setRegions(regions);
    } catch (cause) {
      log.error('Failed to sync installation regions', cause);
    }
  });
}

export function clearInstallationRegions(): void {
  for (const key of Object.values(KEYS)) store.delete(key);
}

function readAffinities(key: string): Affinities {
  const affinities = parseJson(store.getString(key));
  return isObject(affinities) ? (affinities as Affinities) : {};
}

export const getCategoryAffinities = (): Affinities => readAffinities(KEYS.category);
export const getBrandAffinities = (): Affinities => readAffinities(KEYS.brand);
export const setCategoryAffinities = (map: Affinities): void => store.set(KEYS.category, JSON.stringify(map));
export const setBrandAffinities = (map: Affinities): void => store.set(KEYS.brand, JSON.stringify(map));

export async function getCurrentLocation(): Promise<(Required<PositionFix> & { timestamp: number }) | null> {
  try {
    const fix = await readPosition({ enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 });
    const { lat, lng, accuracy = 0, speed = 0, heading = 0, altitude = 0 } = fix;
    return { lat, lng, accuracy, speed, heading, altitude, timestamp: Date.now() };
  } catch {
    return null;
  }
}
