/**
 * The app's one way to the phone's position and to the addresses of positions.
 *
 * A position costs battery and time: a recent one is answered from the cache, and callers who ask
 * while a fix is under way share it. Requests to the backend take what the caches hold and never
 * start a fix.
 */
import { LOCATION } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { Provider } from '@/core/providers/vocabulary';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Place } from '@/data/records/places/place';
import { clock } from '@/platform/clock';
import { geolocation } from '@/platform/geolocation';
import type { PositionReading } from '@/platform/geolocation/types';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';
import {
  type CountryCacheManager,
  type GeocodingCacheManager,
  isFresh,
  LocationCacheFactory,
  type PositionCacheManager,
} from './caches';
import { DEFAULT_LOCATION_CONFIG, LOCATION_ERRORS, PERFORMANCE_TARGETS } from './config';
import { locationError } from './errors';
import { GeocodingManager, type GeocodingManagerOptions, type SuggestionOptions } from './geocoding/manager';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  GeocodedAddress,
  GeocodingOptions,
  PlaceDetails,
  PlaceDetailsMetadata,
} from './geocoding/types';
import type { ProviderRegistryManager } from './providers/registry/registryManager';
import { fromGeolocation, readPosition, requireAccuracy, toLocationError } from './readings';
import { type Coordinates, calculateDistance, type Position } from './types';

const EMITTER = 'LocationService';
const NEARBY_RADIUS_METRES = 50;
const MAX_NEARBY_PLACES = 5;

const log = logger(EMITTER);

export interface PositionOptions {
  /** Milliseconds to wait for a new reading. */
  timeout?: number;
  /** Milliseconds; how old a known reading may be. */
  maximumAge?: number;
  enableHighAccuracy?: boolean;
}

interface TrackingOptions {
  enableHighAccuracy?: boolean;
  /** Metres between two readings. */
  distanceFilter?: number;
}

/** A stored place as the backend hears of it. */
interface NearbyPlace extends Pick<Place, 'id' | 'name' | 'brand' | 'geo'> {
  /** Metres. */
  distance?: number;
  address?: string;
}

export interface LocationContext {
  position: Position;
  address?: GeocodedAddress;
  country?: string;
  timestamp: number;
  places?: readonly NearbyPlace[];
}

/** What this floor asks of the places, which a later one keeps. */
export interface PlaceFinder {
  findNearbyPlaces(position: Coordinates, radius: number): Promise<readonly Place[]>;
}

type Geocoder = Pick<
  GeocodingManager,
  | 'geocodePosition'
  | 'reverseGeocode'
  | 'autocomplete'
  | 'getPlaceDetails'
  | 'generateSessionToken'
  | 'preprocessSuggestions'
>;

/** The process has one of each; a test may bring its own. */
interface LocationCaches {
  positionCache?: PositionCacheManager;
  geocodingCache?: GeocodingCacheManager;
  countryCache?: CountryCacheManager;
}

interface LocationServiceParts extends LocationCaches {
  geocodingManager?: Geocoder;
  getPlaceRepository?: () => PlaceFinder | null | undefined;
}

export interface LocationServiceOptions extends Pick<LocationServiceParts, 'getPlaceRepository'> {
  geocoding?: Pick<GeocodingManagerOptions, 'providerConfigs'>;
  caches?: LocationCaches;
}

const millisecondsSince = (startedAt: number): number => Math.round(clock.monotonic() - startedAt);

function warnIfSlow(work: string, duration: number, limit: number, target: number): void {
  if (duration > limit) log.warn(`Slow ${work}: ${duration}ms`, { target });
}

const lastChange = ({ modifiedAt, createdAt }: Place): number => (modifiedAt ?? createdAt)?.getTime() ?? 0;

function describePlace(place: Place, position: Coordinates): NearbyPlace {
  const { id, name, brand, geo, lat, lng, addressList } = place;
  const isPlaced = typeof lat === 'number' && typeof lng === 'number';
  return {
    id,
    name,
    brand: toPlainObject(brand),
    geo: toPlainObject(geo),
    distance: isPlaced ? calculateDistance(position, { lat, lng }) : undefined,
    address: addressList[0]?.formatted ?? undefined,
  };
}

export class LocationService {
  private readonly positionCache: PositionCacheManager;
  private readonly geocodingCache: GeocodingCacheManager;
  private readonly countryCache: CountryCacheManager;
  private readonly inFlightPosition = new Map<'coarse' | 'fine', Promise<Position>>();
  private placesCache: readonly NearbyPlace[] = [];
  private endTracking: (() => void) | null = null;

  constructor(private readonly parts: LocationServiceParts = {}) {
    this.positionCache = parts.positionCache ?? LocationCacheFactory.getPositionCache();
    this.geocodingCache = parts.geocodingCache ?? LocationCacheFactory.getGeocodingCache();
    this.countryCache = parts.countryCache ?? LocationCacheFactory.getCountryCache();
  }

  // --- the position

  async getCurrentPosition(options: PositionOptions = {}): Promise<Position> {
    const known = this.positionCache.getPosition();
    if (known && this.isPositionFresh(known, options.maximumAge)) return known;

    const accuracyClass = options.enableHighAccuracy ? 'fine' : 'coarse';
    const pending = this.inFlightPosition.get(accuracyClass);
    if (pending) return pending;
    const request = this.acquirePosition(options).finally(() => this.inFlightPosition.delete(accuracyClass));
    this.inFlightPosition.set(accuracyClass, request);
    return request;
  }

  isPositionFresh(position: Position, maxAge?: number): boolean {
    return isFresh(position, maxAge);
  }

  private async acquirePosition({
    timeout = DEFAULT_LOCATION_CONFIG.positionTimeout,
    enableHighAccuracy = false,
  }: PositionOptions): Promise<Position> {
    const startedAt = clock.monotonic();
    if (!(await checkLocationPermission())) {
      throw locationError(LOCATION.LOCATION_PERMISSION_DENIED, LOCATION_ERRORS.PERMISSION_DENIED);
    }
    const position = await readPosition(enableHighAccuracy, timeout);
    requireAccuracy(position);
    this.positionCache.setPosition(position);
    await this.refreshPlacesCache(position);

    const duration = millisecondsSince(startedAt);
    this.publish(Events.LOCATION_POSITION_CHANGED, {
      position,
      metadata: { duration, accuracy: position.accuracy },
    });
    const { GPS_ACQUISITION_MAX, GPS_ACQUISITION_TARGET } = PERFORMANCE_TARGETS;
    warnIfSlow('GPS acquisition', duration, GPS_ACQUISITION_MAX, GPS_ACQUISITION_TARGET);
    return position;
  }

  /** Places are an addition to a position: without them it is still one. */
  private async refreshPlacesCache(position: Position): Promise<void> {
    try {
      const places = await this.parts.getPlaceRepository?.()?.findNearbyPlaces(position, NEARBY_RADIUS_METRES);
      if (!places) return;
      this.placesCache = places
        .filter(({ custom }) => !custom)
        .sort((one, other) => lastChange(other) - lastChange(one))
        .slice(0, MAX_NEARBY_PLACES)
        .map((place) => describePlace(place, position));
    } catch (cause) {
      log.debug('Nearby places are unknown', {}, cause);
    }
  }

  // --- tracking

  isTracking(): boolean {
    return this.endTracking !== null;
  }

  async startTracking({
    enableHighAccuracy = true,
    distanceFilter = DEFAULT_LOCATION_CONFIG.trackingDistance,
  }: TrackingOptions = {}): Promise<void> {
    if (this.endTracking) throw locationError(LOCATION.LOCATION_UNAVAILABLE, 'Location tracking is already active');
    try {
      this.endTracking = geolocation.watch(
        { enableHighAccuracy, distanceFilter },
        this.handlePositionUpdate,
        this.handleTrackingError,
      );
    } catch (cause) {
      throw toLocationError(cause);
    }
    this.publish(Events.LOCATION_TRACKING_STARTED);
  }

  async stopTracking(): Promise<void> {
    this.endTracking?.();
    this.endTracking = null;
    this.publish(Events.LOCATION_TRACKING_STOPPED);
  }

  /** Nobody is left to stop the tracking once the signed-in mode has ended. */
  async dispose(): Promise<void> {
    if (this.isTracking()) await this.stopTracking();
  }

  private readonly handlePositionUpdate = (reading: PositionReading): void => {
    try {
      const position = fromGeolocation(reading);
      requireAccuracy(position);
      this.positionCache.setPosition(position);
      void this.refreshPlacesCache(position);
      this.publish(Events.LOCATION_POSITION_CHANGED, { position });
    } catch (cause) {
      this.handleTrackingError(cause);
    }
  };

  private readonly handleTrackingError = (cause: unknown): void => emitError(toLocationError(cause), 'location');

  // --- addresses

  /** The address of a position. One that is known is answered unless `useCache` is false. */
  async geocodePosition(
    position: Position,
    { useCache = true, ...options }: GeocodingOptions & { useCache?: boolean } = {},
  ): Promise<GeocodedAddress> {
    // The cache is for all who name no language: an address in a certain one neither comes from it nor goes there.
    const isForAll = !options.language;
    const known = useCache && isForAll ? this.geocodingCache.getGeocodingResult(position) : null;
    if (known) return known.address;

    const startedAt = clock.monotonic();
    try {
      const result = await this.geocoder.geocodePosition(position, options);
      const { address, provider } = result;
      // The last resort only spells out the coordinates: kept, it would hide the address after a short outage.
      if (isForAll && provider !== Provider.FALLBACK) this.geocodingCache.setGeocodingResult(position, result);
      this.publish(Events.LOCATION_GEOCODING_COMPLETED, {
        position,
        address,
        metadata: { duration: millisecondsSince(startedAt), provider },
      });
      return address;
    } catch (cause) {
      const error = toLocationError(cause);
      this.publish(Events.LOCATION_GEOCODING_FAILED, { position, error });
      throw error;
    } finally {
      warnIfSlowGeocoding(startedAt);
    }
  }

  /** The positions of an address. */
  async reverseGeocode(address: string, options?: GeocodingOptions): Promise<Position[]> {
    const startedAt = clock.monotonic();
    try {
      return await this.geocoder.reverseGeocode(address, options);
    } catch (cause) {
      throw toLocationError(cause);
    } finally {
      warnIfSlowGeocoding(startedAt);
    }
  }

  async autocomplete(query: string, sessionToken: string, options?: AutocompleteOptions): Promise<AddressSuggestion[]> {
    return this.geocoder.autocomplete(query, sessionToken, options);
  }

  async getPlaceDetails(placeId: string, sessionToken: string, metadata?: PlaceDetailsMetadata): Promise<PlaceDetails> {
    return this.geocoder.getPlaceDetails(placeId, sessionToken, metadata);
  }

  generateSessionToken(): string {
    return this.geocoder.generateSessionToken();
  }

  preprocessSuggestions(suggestions: readonly AddressSuggestion[], options?: SuggestionOptions): AddressSuggestion[] {
    return this.geocoder.preprocessSuggestions(suggestions, options);
  }

  private get geocoder(): Geocoder {
    if (this.parts.geocodingManager) return this.parts.geocodingManager;
    throw locationError(LOCATION.LOCATION_UNAVAILABLE, LOCATION_ERRORS.SERVICE_UNAVAILABLE);
  }

  // --- what is known

  /** The last known country when the present one cannot be told. Whoever has just read the position brings it along. */
  async getCurrentCountry(position?: Position): Promise<string | null> {
    try {
      const { country } = await this.geocodePosition(position ?? (await this.getCurrentPosition()));
      if (country) {
        this.countryCache.setCountry(country);
        return country;
      }
    } catch (cause) {
      log.debug('The country is unknown', {}, cause);
    }
    return this.countryCache.getCountry();
  }

  /** Read for every request to the backend: caches only. */
  getLocationContext(): LocationContext | null {
    const position = this.positionCache.getPosition();
    if (!position) return null;
    const address = this.geocodingCache.getGeocodingResult(position)?.address;
    return {
      position,
      address,
      country: address?.country || this.countryCache.getCountry() || undefined,
      timestamp: Date.now(),
      places: this.placesCache.length > 0 ? this.placesCache : undefined,
    };
  }

  clearCache(): void {
    LocationCacheFactory.clearAllCaches();
    this.placesCache = [];
  }

  private publish(event: string, data: Record<string, unknown> = {}): void {
    globalEventEmitter.emit(event, { ...data, source: EventSource.SYSTEM }, EMITTER);
  }
}

function warnIfSlowGeocoding(startedAt: number): void {
  const { GEOCODING_MAX, GEOCODING_TARGET } = PERFORMANCE_TARGETS;
  warnIfSlow('geocoding', millisecondsSince(startedAt), GEOCODING_MAX, GEOCODING_TARGET);
}

/** Without a registry of geocoders it knows positions only. */
export function createLocationService(
  { geocoding, getPlaceRepository, caches }: LocationServiceOptions = {},
  registryManager?: ProviderRegistryManager,
): LocationService {
  return new LocationService({
    ...caches,
    getPlaceRepository,
    geocodingManager:
      registryManager && new GeocodingManager({ registryManager, providerConfigs: geocoding?.providerConfigs }),
  });
}

declare module '@/core/services' {
  interface PartyServices {
    locationService: LocationService;
  }
}
