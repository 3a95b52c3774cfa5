/**
 * What was last known of the phone's place, kept across restarts: its position, the addresses of
 * positions, travel times and the country. The store belongs to others as well: each cache touches
 * its own keys only.
 */
import { cacheUtilities } from '@/core/storage/cache';
import { cacheStorage } from '@/core/storage/stores';
import { isObject, parseJson } from '@/core/util/objects';
import { DEFAULT_LOCATION_CONFIG } from './config';
import type { ETAResult, GeocodingResult } from './geocoding/types';
import { type Coordinates, calculateDistance, type Position, type TransportMode } from './types';

const { positionCacheTTL, goodAccuracyThreshold, geocodingCacheSize, etaCacheSize } = DEFAULT_LOCATION_CONFIG;

/** A travel time with whether the traveller is there already. */
export interface TravelTime extends ETAResult {
  atPlace: boolean;
}

function parse(text: string): Record<string, unknown> {
  const entry = parseJson(text);
  return isObject(entry) ? entry : {};
}

const timeOf = ({ timestamp }: Record<string, unknown>): number => (typeof timestamp === 'number' ? timestamp : 0);

const keysOf = (prefix: string): string[] => cacheStorage.getAllKeys().filter((key) => key.startsWith(prefix));

function clearEntries(prefix: string): void {
  for (const key of keysOf(prefix)) cacheStorage.delete(key);
}

function evictOldestEntries(prefix: string, maxSize: number): void {
  const keys = keysOf(prefix);
  if (keys.length <= maxSize) return;
  const oldestFirst = keys
    .map((key) => ({ key, time: timeOf(parse(cacheStorage.getString(key) ?? '')) }))
    .sort((one, other) => one.time - other.time);
  for (const { key } of oldestFirst.slice(0, keys.length - maxSize)) cacheStorage.delete(key);
}

const rounded = ({ lat, lng }: Coordinates, decimals: number): string =>
  [lat, lng].map((degrees) => Math.round(degrees * 10 ** decimals) / 10 ** decimals).join();

/**
 * By the time of the reading; one without a time is never fresh. Nor is one from the future: it was
 * read before the server had set a clock right that was ahead.
 */
export const isFresh = ({ timestamp = 0 }: Position, maxAge: number = positionCacheTTL): boolean =>
  Math.abs(Date.now() - timestamp) <= maxAge;

const POSITION_KEY = 'location-position';

export class PositionCacheManager {
  constructor(
    private readonly ttl: number = positionCacheTTL,
    private readonly accuracyThreshold: number = goodAccuracyThreshold,
  ) {}

  /** An inaccurate position is not kept, and replaces no better one. */
  setPosition(position: Position): void {
    if (this.isAccurate(position)) cacheUtilities.setCache(POSITION_KEY, position, this.ttl / 1000);
  }

  getPosition(): Position | null {
    const position = cacheUtilities.getCache<Position>(POSITION_KEY);
    if (!position || this.isAccurate(position)) return position;
    this.clearPosition();
    return null;
  }

  isPositionFresh(maxAge = this.ttl): boolean {
    const position = this.getPosition();
    return position !== null && isFresh(position, maxAge);
  }

  clearPosition(): void {
    cacheStorage.delete(POSITION_KEY);
  }

  private isAccurate({ accuracy = 0 }: Position): boolean {
    return accuracy <= this.accuracyThreshold;
  }
}

const GEOCODING_PREFIX = 'location-geocoding-';

export class GeocodingCacheManager {
  constructor(
    private readonly maxSize: number = geocodingCacheSize,
    /** Seconds. */
    private readonly ttl = 3600,
  ) {}

  /** Five decimals: about a metre. */
  generateKey(position: Coordinates): string {
    return rounded(position, 5);
  }

  setGeocodingResult(position: Coordinates, result: GeocodingResult): void {
    cacheUtilities.setCache(GEOCODING_PREFIX + this.generateKey(position), result, this.ttl);
    evictOldestEntries(GEOCODING_PREFIX, this.maxSize);
  }

  getGeocodingResult(position: Coordinates): GeocodingResult | null {
    return cacheUtilities.getCache(GEOCODING_PREFIX + this.generateKey(position));
  }

  clearCache(): void {
    clearEntries(GEOCODING_PREFIX);
  }
}

const ETA_PREFIX = 'location-eta-';

/** Travel times from where the traveller is now: an entry names the destination only, so a move empties the cache. */
export class ETACacheManager {
  /** Metres. */
  private readonly movementThreshold = 10;
  private lastOrigin: Coordinates | null = null;

  constructor(
    private readonly maxSize: number = etaCacheSize,
    /** Seconds. */
    private readonly ttl = 1800,
  ) {}

  /** Three decimals: about a hundred metres. */
  generateKey(destination: Coordinates, mode: TransportMode): string {
    return `${rounded(destination, 3)}-${mode}`;
  }

  /** After a restart nobody knows where the stored times began: that counts as a move. */
  hasOriginMoved(origin: Coordinates): boolean {
    return !this.lastOrigin || calculateDistance(this.lastOrigin, origin) > this.movementThreshold;
  }

  updateOrigin(origin: Coordinates): void {
    if (this.hasOriginMoved(origin)) this.clearCache();
    this.lastOrigin = origin;
  }

  setETA(origin: Coordinates, destination: Coordinates, mode: TransportMode, eta: TravelTime): void {
    this.updateOrigin(origin);
    cacheUtilities.setCache(ETA_PREFIX + this.generateKey(destination, mode), eta, this.ttl);
    evictOldestEntries(ETA_PREFIX, this.maxSize);
  }

  getETA(origin: Coordinates, destination: Coordinates, mode: TransportMode): TravelTime | null {
    this.updateOrigin(origin);
    return cacheUtilities.getCache(ETA_PREFIX + this.generateKey(destination, mode));
  }

  clearCache(): void {
    clearEntries(ETA_PREFIX);
  }

  clear(): void {
    this.clearCache();
  }
}

const COUNTRY_KEY = 'location-country';

export class CountryCacheManager {
  private readonly ttl = 86_400_000;

  /** Without a lifetime in the entry, so that the sweep at sign-out leaves it. */
  setCountry(country: string): void {
    cacheStorage.set(COUNTRY_KEY, JSON.stringify({ country, timestamp: Date.now() }));
  }

  getCountry(): string | null {
    const text = cacheStorage.getString(COUNTRY_KEY);
    if (!text) return null;
    const entry = parse(text);
    if (typeof entry.country === 'string' && Date.now() - timeOf(entry) <= this.ttl) return entry.country;
    this.clearCountry();
    return null;
  }

  clearCountry(): void {
    cacheStorage.delete(COUNTRY_KEY);
  }
}

/** The one instance of each cache. */
export class LocationCacheFactory {
  private static readonly position = new PositionCacheManager();
  private static readonly geocoding = new GeocodingCacheManager();
  private static readonly eta = new ETACacheManager();
  private static readonly country = new CountryCacheManager();

  static getPositionCache(): PositionCacheManager {
    return LocationCacheFactory.position;
  }

  static getGeocodingCache(): GeocodingCacheManager {
    return LocationCacheFactory.geocoding;
  }

  static getETACache(): ETACacheManager {
    return LocationCacheFactory.eta;
  }

  static getCountryCache(): CountryCacheManager {
    return LocationCacheFactory.country;
  }

  static clearAllCaches(): void {
    LocationCacheFactory.position.clearPosition();
    LocationCacheFactory.geocoding.clearCache();
    LocationCacheFactory.eta.clearCache();
    LocationCacheFactory.country.clearCountry();
  }
}
