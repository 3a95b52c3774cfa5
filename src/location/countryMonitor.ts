/**
 * Tells the rest of the app when the phone has really moved, and when it has come to another
 * country. Positions arrive often and addresses cost a request: only a move of ten kilometres
 * counts, and at most one in five minutes.
 *
 * It runs for the life of the process; each signed-in mode brings its own location service.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { COARSE_FIX } from './config';
import type { LocationService } from './locationService';
import { calculateDistance, type Position } from './types';

const EMITTER = 'LocationMonitor';
const MIN_INTERVAL_MS = 300_000;
const MIN_DISTANCE_METRES = 10_000;
const FIRST_PAUSE_MS = 5000;

const log = logger(EMITTER);

interface LocationMonitoringStatus {
  isMonitoring: boolean;
  lastKnownCountry: string | null;
  lastKnownPosition: Position | null;
  lastUpdateTime: number;
}

type Locator = Pick<LocationService, 'getCurrentPosition' | 'geocodePosition'>;

const state: LocationMonitoringStatus = {
  isMonitoring: false,
  lastKnownCountry: null,
  lastKnownPosition: null,
  lastUpdateTime: 0,
};
let locationService: Locator | null = null;
let subscriptions: ReadonlyArray<() => void> = [];
let retry: ReturnType<typeof setTimeout> | undefined;

/** A new fix is published as well, and arrives as an event first; one that was known already is not. */
function warmPositionCache(): void {
  locationService
    ?.getCurrentPosition(COARSE_FIX)
    .then((position) => followPosition({ position }))
    .catch((cause) => log.debug('No position yet', {}, cause));
}

async function findCountry(position: Position): Promise<string | undefined> {
  try {
    return (await locationService?.geocodePosition(position))?.country || undefined;
  } catch (cause) {
    log.debug('The country is unknown', {}, cause);
    return undefined;
  }
}

function isSignificant(position: Position): boolean {
  const { lastKnownPosition, lastUpdateTime } = state;
  // Either way: the server may have set back a clock that was hours ahead.
  if (Math.abs(Date.now() - lastUpdateTime) < MIN_INTERVAL_MS) return false;
  return !lastKnownPosition || calculateDistance(lastKnownPosition, position) >= MIN_DISTANCE_METRES;
}

async function followPosition({ position }: { position: Position }): Promise<void> {
  if (!isSignificant(position)) return;
  // Before the wait, so that the next position does not ask as well.
  state.lastUpdateTime = Date.now();
  clearTimeout(retry);
  const previousCountry = state.lastKnownCountry;
  await learnCountry(position);
  globalEventEmitter.emit(
    Events.LOCATION_SIGNIFICANT_CHANGE,
    { position, country: state.lastKnownCountry, previousCountry },
    EMITTER,
  );
}

/**
 * Nobody knows it after a landing without data, nor before the first settings have brought the keys of the geocoders.
 * A phone that lies still tells no other position, so this one is asked about again, until the next one would count.
 */
async function learnCountry(position: Position, pause = FIRST_PAUSE_MS): Promise<void> {
  const country = await findCountry(position);
  if (!country) {
    if (pause < MIN_INTERVAL_MS) retry = setTimeout(() => void learnCountry(position, 2 * pause), pause);
    return;
  }
  // Only now: as long as the country is unknown, the next position has to ask for it, however near it is.
  const { lat, lng, accuracy, timestamp } = position;
  state.lastKnownPosition = { lat, lng, accuracy, timestamp };
  const previousCountry = state.lastKnownCountry;
  if (country === previousCountry) return;
  state.lastKnownCountry = country;
  globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country, previousCountry, position }, EMITTER);
}

/** Another part of the app has announced the country first: it isn't announced again from here. */
function followCountry({ country }: { country: string }): void {
  state.lastKnownCountry = country;
}

/** Positions may be read from now on: the next one counts, however near and soon. */
function followPermission(): void {
  state.lastUpdateTime = 0;
  state.lastKnownPosition = null;
  warmPositionCache();
}

export async function startLocationChangeMonitoring(initialCountry: string | null): Promise<void> {
  if (state.isMonitoring) return;
  state.lastKnownCountry = initialCountry;
  state.isMonitoring = true;
  subscriptions = [
    globalEventEmitter.on(Events.LOCATION_POSITION_CHANGED, followPosition),
    globalEventEmitter.on(Events.LOCATION_COUNTRY_CHANGED, followCountry),
    globalEventEmitter.on(Events.APP_FOREGROUNDED, warmPositionCache),
    globalEventEmitter.on(Events.LOCATION_PERMISSION_GRANTED, followPermission),
  ];
  warmPositionCache();
}

/** Starts it, or gives the running one the location service of the new signed-in mode. */
export async function initializeLocationMonitoring(
  initialCountry: string | null,
  service: Locator | null | undefined,
): Promise<void> {
  if (!service) throw new Error('initializeLocationMonitoring: missing required dependencies');
  locationService = service;
  await startLocationChangeMonitoring(initialCountry);
}

export function stopLocationChangeMonitoring(): void {
  for (const end of subscriptions) end();
  subscriptions = [];
  clearTimeout(retry);
  state.isMonitoring = false;
}

export const getLocationMonitoringStatus = (): LocationMonitoringStatus => ({ ...state });

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.LOCATION_POSITION_CHANGED]: { position: Position; metadata?: object };
    [Events.LOCATION_SIGNIFICANT_CHANGE]: {
      position: Position;
      country?: string | null;
      previousCountry?: string | null;
    };
  }
}
