/**
 * The base of every geocoder, and the one of last resort.
 *
 * The names run against intuition: `geocodePosition` finds the address of a position,
 * `reverseGeocode` the positions of an address.
 */

import { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { LOCATION } from '@/core/errors/codes';
import { errorOf } from '@/core/errors/thrownValue';
import { logger } from '@/core/log/logger';
import { DEFAULT_RETRIES, DEFAULT_TIMEOUTS, Provider, RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import { locationError } from '@/location/errors';
import { HttpStatusError, request, tryRepeatedly } from '@/location/providers/requests';
import { type Position, TransportMode } from '@/location/types';
import { addressOf } from '@/platform/address';
import type { HttpReply } from '@/platform/http/types';
import {
  createCoordinateAddress,
  parseCoordinateString,
  parseEnhancedCoordinates,
  validateAddress,
  validatePosition,
} from '../input';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  ETAOptions,
  ETAResult,
  GeocodedAddress,
  GeocoderConfig,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  PlaceDetailsMetadata,
} from '../types';

const MAX_QUOTED_LENGTH = 200;
/** As many answers as a person looks through. */
export const MAX_RESULTS = 5;
/** One short try, to see whether a service is there. */
export const PROBE = { timeout: 2000, maxRetries: 1 } as const;

const log = logger('GeocodingProvider');

interface GeocodingRequestInit {
  headers?: Record<string, string>;
  /** Milliseconds for each try. */
  timeout?: number;
  /** How often it is tried, the first time counted. */
  maxRetries?: number;
}

/** Too many requests and the service's own trouble may pass; any other refusal would only come back. */
const isRefusal = (failure: unknown): failure is HttpStatusError =>
  failure instanceof HttpStatusError && failure.reply.status < 500 && failure.reply.status !== 429;

function describeReply({ statusText, text }: HttpReply): string {
  return text ? `${statusText} — ${text.slice(0, MAX_QUOTED_LENGTH)}` : statusText;
}

export abstract class BaseGeocodingProvider {
  readonly apiKey: string;
  readonly baseUrl: string;
  readonly timeout: number;
  readonly maxRetries: number;

  constructor(
    readonly name: Provider,
    {
      apiKey = '',
      baseUrl = '',
      timeout = DEFAULT_TIMEOUTS.GEOCODING,
      maxRetries = DEFAULT_RETRIES.GEOCODING,
    }: GeocoderConfig,
  ) {
    this.apiKey = apiKey;
    this.baseUrl = baseUrl;
    this.timeout = timeout;
    this.maxRetries = maxRetries;
  }

  abstract isAvailable(): Promise<boolean>;
  /** The address of a position. */
  abstract geocodePosition(position: Position, options?: GeocodingOptions): Promise<GeocodingResult>;
  /** The positions of an address. */
  abstract reverseGeocode(address: string, options?: GeocodingOptions): Promise<Position[]>;
  abstract autocomplete(query: string, options?: AutocompleteOptions): Promise<AddressSuggestion[]>;
  abstract getPlaceDetails(
    placeId: string,
    sessionToken?: string,
    metadata?: PlaceDetailsMetadata,
  ): Promise<PlaceDetails>;

  /** Null from a geocoder that knows no routes from here. */
  async calculateETA(_destination: Position, _options?: ETAOptions): Promise<ETAResult | null> {
    return null;
  }

  async calculateETABetweenPositions(
    _origin: Position,
    destination: Position,
    options: ETAOptions = {},
  ): Promise<ETAResult> {
    const known = await this.calculateETA(destination, options);
    const { mode = TransportMode.DRIVING } = options;
    return known ?? { destination, mode, duration: 0, distance: 0, timestamp: Date.now() };
  }

  supportsETA(): boolean {
    return false;
  }

  getProviderType(): string {
    return RemoteProviderSubcategory.GEOCODING;
  }

  getSupportedRegions(): string[] {
    return [];
  }

  getCapabilities() {
    const supportsETA = this.supportsETA();
    const features = ['geocoding', 'reverse-geocoding', 'autocomplete', 'place-details'];
    return {
      features: supportsETA ? [...features, 'eta-calculation'] : features,
      regions: this.getSupportedRegions(),
      metadata: { version: '1.0.0', supportsETA, supportsAutocomplete: true, provider: this.name },
    };
  }

  protected reportQuotaExceeded(detail: string): void {
    log.error(`Geocoding provider quota exceeded: ${this.name}`, { provider: this.name, detail });
  }

  /** Answers successful replies only. */
  protected async makeRequest(
    url: string,
    { headers, timeout = this.timeout, maxRetries = this.maxRetries }: GeocodingRequestInit = {},
  ): Promise<HttpReply> {
    try {
      return await tryRepeatedly(
        maxRetries,
        () => request({ method: 'GET', url: addressOf(url), headers, timeout }),
        isRefusal,
      );
    } catch (cause) {
      if (isRefusal(cause)) throw this.refusalOf(cause.reply);
      const message = `Geocoding request failed after ${maxRetries} attempts: ${messageOr(cause)}`;
      throw locationError(LOCATION.LOCATION_NETWORK_ERROR, message, cause);
    }
  }

  /** The body is taken for what the service's documents promise; one that lacks a part fails where it is read. */
  protected async makeJsonRequest<Body>(url: string, init: GeocodingRequestInit = {}): Promise<Body> {
    const headers = { Accept: 'application/json', 'User-Agent': 'Orvik/1.0', ...init.headers };
    const { text } = await this.makeRequest(url, { ...init, headers });
    return JSON.parse(text);
  }

  /** Runs an operation; what is no error of the app yet becomes one, after the words of `failure`. */
  protected async convertFailures<Result>(failure: string, operation: () => Promise<Result>): Promise<Result> {
    try {
      return await operation();
    } catch (cause) {
      if (cause instanceof AppError) throw cause;
      throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, `${failure}: ${errorOf(cause).message}`, cause);
    }
  }

  protected createGeocodingResult(address: GeocodedAddress, position: Position, confidence = 1): GeocodingResult {
    return {
      address,
      position,
      provider: this.name,
      confidence: Math.min(1, Math.max(0, confidence)),
      timestamp: Date.now(),
    };
  }

  protected createSuggestion(
    id: string,
    description: string,
    extra: Omit<AddressSuggestion, 'id' | 'description' | 'provider'> = {},
  ): AddressSuggestion {
    return { id, description, provider: this.name, ...extra };
  }

  /** A refused key or a used-up quota both come as 403. */
  private refusalOf(reply: HttpReply): AppError {
    const detail = describeReply(reply);
    if (reply.status !== 403) {
      return locationError(LOCATION.LOCATION_NETWORK_ERROR, `HTTP ${reply.status}: ${detail}`);
    }
    this.reportQuotaExceeded(`HTTP 403: ${detail}`);
    return locationError(LOCATION.LOCATION_QUOTA_EXCEEDED, `HTTP 403 (quota/billing): ${detail}`);
  }
}

const OTHERS = 'Use Google Maps or HERE Maps.';

/** Needs neither key nor network: it spells out coordinates, and reads them. */
export class FallbackProvider extends BaseGeocodingProvider {
  constructor() {
    super(Provider.FALLBACK, { timeout: 100, maxRetries: 1 });
  }

  async isAvailable(): Promise<boolean> {
    return true;
  }

  async geocodePosition(position: Position): Promise<GeocodingResult> {
    validatePosition(position);
    return this.createGeocodingResult(createCoordinateAddress(position), position, 0.1);
  }

  async reverseGeocode(address: string): Promise<Position[]> {
    validateAddress(address);
    const position = parseCoordinateString(address) ?? parseEnhancedCoordinates(address);
    if (position) return [position];
    throw locationError(
      LOCATION.LOCATION_INVALID_COORDINATES,
      'Fallback provider only supports coordinate format. Use: "latitude, longitude" (e.g., "37.7749, -122.4194")',
    );
  }

  async autocomplete(): Promise<AddressSuggestion[]> {
    const message = `Address autocomplete is not supported by Fallback Provider. ${OTHERS}`;
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);
  }

  async getPlaceDetails(): Promise<PlaceDetails> {
    const message = `Place details is not supported by Fallback Provider. ${OTHERS}`;
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);
  }
}
