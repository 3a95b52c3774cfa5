/** Addresses, suggestions and travel times by the Gaode web services, for China. */
import { LOCATION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { Provider } from '@/core/providers/vocabulary';
import { locationError, noResults } from '@/location/errors';
import { type Query, withQuery } from '@/location/providers/requests';
import { calculateDistance, type Position, TransportMode } from '@/location/types';
import { validateAutocompleteQuery, validatePlaceId } from '../input';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  ETAOptions,
  ETAResult,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  PlaceDetailsMetadata,
} from '../types';
import { BaseGeocodingProvider, MAX_RESULTS, PROBE } from './base';
import {
  accuracyOf,
  buildSyntheticTipId,
  type DrivingReply,
  type GeoReply,
  hasDetails,
  isUsableTip,
  joined,
  normalizeString,
  type PoisReply,
  parseAddress,
  parseLocation,
  parsePoi,
  type RegeoReply,
  type Reply,
  type Tip,
  type TipsReply,
} from './gaodeReplies';

const SERVICE = 'https://restapi.amap.com';
const QUOTA_CODES = ['10003', '20003'];
const SUCCESS_CODE = '10000';
/** In Beijing, where there is always an address. */
const PROBE_POINT = '116.397428,39.90923';

/** What a request was for, in the words of its failure. */
const WORK = {
  geocodePosition: 'geocoding',
  reverseGeocode: 'geocoding',
  calculateETABetweenPositions: 'Directions',
  autocomplete: 'autocomplete',
  fetchPlaceDetailsById: 'place details',
  fetchPlaceDetailsBySearch: 'place search',
} as const;

export interface GaodeMapsOptions {
  baseUrl?: string;
  timeout?: number;
  geocodingAPI?: string;
  reverseGeocodingAPI?: string;
  directionsAPI?: string;
  autocompleteAPI?: string;
  placeDetailsAPI?: string;
  placeSearchAPI?: string;
}

const log = logger('GaodeMapsProvider');

const toText = ({ lat, lng }: Position): string => `${lng},${lat}`;

export class GaodeMapsProvider extends BaseGeocodingProvider {
  private readonly geocodingBaseUrl: string;
  private readonly reverseGeocodingBaseUrl: string;
  private readonly directionsBaseUrl: string;
  private readonly autocompleteBaseUrl: string;
  private readonly placeDetailsBaseUrl: string;
  private readonly placeSearchBaseUrl: string;

  constructor(apiKey: string, { baseUrl = `${SERVICE}/v3`, timeout, ...endpoints }: GaodeMapsOptions = {}) {
    if (!apiKey.trim()) throw new Error('Gaode API key is required');
    super(Provider.GAODE, { apiKey, baseUrl, timeout });
    this.geocodingBaseUrl = endpoints.geocodingAPI ?? `${SERVICE}/v3/geocode/geo`;
    this.reverseGeocodingBaseUrl = endpoints.reverseGeocodingAPI ?? `${SERVICE}/v3/geocode/regeo`;
    this.directionsBaseUrl = endpoints.directionsAPI ?? `${SERVICE}/v3/direction/driving`;
    this.autocompleteBaseUrl = endpoints.autocompleteAPI ?? `${SERVICE}/v3/assistant/inputtips`;
    this.placeDetailsBaseUrl = endpoints.placeDetailsAPI ?? `${SERVICE}/v5/place/detail`;
    this.placeSearchBaseUrl = endpoints.placeSearchAPI ?? `${SERVICE}/v3/place/text`;
  }

  async isAvailable(): Promise<boolean> {
    try {
      const url = `${this.reverseGeocodingBaseUrl}?key=${this.apiKey}&location=${PROBE_POINT}`;
      const { status, infocode } = await this.makeJsonRequest<Reply>(url, PROBE);
      return status === '1' && infocode === SUCCESS_CODE;
    } catch (cause) {
      log.warn('isAvailable check failed', {}, cause);
      return false;
    }
  }

  geocodePosition(position: Position, { timeout }: GeocodingOptions = {}): Promise<GeocodingResult> {
    return this.convertFailures('Gaode geocoding request failed', async () => {
      const query: Query = [
        ['location', toText(position)],
        ['poitype', ''],
        ['radius', 1000],
        ['extensions', 'all'],
        ['batch', false],
        ['roadlevel', 0],
      ];
      const url = this.reverseGeocodingBaseUrl;
      const { regeocode } = await this.ask<RegeoReply>('geocodePosition', url, query, timeout);
      if (!regeocode) throw noResults('No results found for the given coordinates');
      const { lat, lng, accuracy } = position;
      return this.createGeocodingResult(parseAddress(regeocode), { lat, lng, accuracy, timestamp: Date.now() }, 0.85);
    });
  }

  reverseGeocode(address: string, { timeout, maxResults = MAX_RESULTS }: GeocodingOptions = {}): Promise<Position[]> {
    return this.convertFailures('Gaode reverse geocoding request failed', async () => {
      const query: Query = [
        ['address', address.trim()],
        ['batch', false],
      ];
      const url = this.geocodingBaseUrl;
      const { geocodes = [] } = await this.ask<GeoReply>('reverseGeocode', url, query, timeout);
      if (geocodes.length === 0) throw noResults('No results found for the given address');
      return geocodes.slice(0, maxResults).flatMap(({ location, level }) => {
        const position = parseLocation(location);
        return position ? [{ ...position, accuracy: accuracyOf(level) }] : [];
      });
    });
  }

  override supportsETA(): boolean {
    return true;
  }

  /** By car, whatever the mode. */
  override calculateETABetweenPositions(
    origin: Position,
    destination: Position,
    { mode = TransportMode.DRIVING, avoidTolls, timeout }: ETAOptions = {},
  ): Promise<ETAResult> {
    return this.convertFailures('Gaode Directions request failed', async () => {
      const query: Query = [
        ['origin', toText(origin)],
        ['destination', toText(destination)],
        ['strategy', avoidTolls ? 3 : 0],
        ['extensions', 'base'],
      ];
      const url = this.directionsBaseUrl;
      const { route } = await this.ask<DrivingReply>('calculateETABetweenPositions', url, query, timeout);
      const [path] = route?.paths ?? [];
      if (!path) throw noResults('No routes found');
      return {
        destination,
        mode,
        duration: Number.parseInt(path.duration, 10),
        distance: Number.parseInt(path.distance, 10),
        timestamp: Date.now(),
      };
    });
  }

  autocomplete(query: string, options: AutocompleteOptions = {}): Promise<AddressSuggestion[]> {
    const { countries = [], zones = [], origin, maxResults, timeout } = options;
    return this.convertFailures('Gaode autocomplete request failed', async () => {
      validateAutocompleteQuery(query);
      if (countries.length > 0 && !countries.some((country) => country.toUpperCase() === 'CN')) return [];
      const [city] = zones;
      const question: Query = [
        ['keywords', query.trim()],
        ['datatype', 'poi'],
        ['city', city],
        ['citylimit', city ? true : undefined],
        ['location', origin && toText(origin)],
        ['limit', maxResults],
      ];
      const url = this.autocompleteBaseUrl;
      const { tips = [] } = await this.ask<TipsReply>('autocomplete', url, question, timeout);
      return tips
        .filter(isUsableTip)
        .slice(0, maxResults ?? MAX_RESULTS)
        .map((tip) => this.toSuggestion(tip, origin));
    });
  }

  /** What has no id of its own is found again by its position or, without one, by its name. */
  async getPlaceDetails(
    placeId: string,
    _sessionToken?: string,
    metadata: PlaceDetailsMetadata = {},
  ): Promise<PlaceDetails> {
    validatePlaceId(placeId);
    const known = hasDetails(placeId, metadata.typecode) ? await this.fetchPlaceDetailsById(placeId) : null;
    if (known) return known;

    const name = normalizeString(metadata.name);
    const position = parseLocation(metadata.location);
    if (position) {
      const { address } = await this.geocodePosition(position);
      return { ...address, placeName: name || undefined, position };
    }
    if (name) {
      const area = normalizeString(metadata.adcode) || normalizeString(metadata.district);
      return this.fetchPlaceDetailsBySearch(name, area);
    }
    const message = 'Gaode place details requires either a POI id or fallback metadata';
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);
  }

  private async fetchPlaceDetailsById(placeId: string): Promise<PlaceDetails | null> {
    const query: Query = [
      ['id', placeId.trim()],
      ['extensions', 'all'],
    ];
    const { pois = [] } = await this.ask<PoisReply>('fetchPlaceDetailsById', this.placeDetailsBaseUrl, query);
    return pois[0] ? parsePoi(pois[0]) : null;
  }

  private async fetchPlaceDetailsBySearch(keywords: string, city: string): Promise<PlaceDetails> {
    const query: Query = [
      ['keywords', keywords],
      ['offset', 1],
      ['page', 1],
      ['city', city || undefined],
      ['citylimit', city ? true : undefined],
    ];
    const { pois = [] } = await this.ask<PoisReply>('fetchPlaceDetailsBySearch', this.placeSearchBaseUrl, query);
    if (!pois[0]) throw noResults('No Gaode POI details found for the given keyword');
    return parsePoi(pois[0]);
  }

  private toSuggestion(tip: Tip, origin?: Position): AddressSuggestion {
    const name = normalizeString(tip.name);
    const secondaryText = joined(' ', normalizeString(tip.district), normalizeString(tip.address));
    const position = parseLocation(tip.location);
    const { district, adcode, location, address, typecode } = tip;
    return this.createSuggestion(
      normalizeString(tip.id) || buildSyntheticTipId(tip),
      joined(', ', name, secondaryText),
      {
        structuredFormatting: { mainText: name, secondaryText: secondaryText || undefined },
        countryCode: 'CN',
        distance: origin && position ? calculateDistance(origin, position) : undefined,
        metadata: { name, district, adcode, location, address, typecode },
      },
    );
  }

  /** The service reports its own refusals with a successful HTTP status. */
  private async ask<Body extends Reply>(
    operation: keyof typeof WORK,
    url: string,
    query: Query,
    timeout?: number,
  ): Promise<Body> {
    const reply = await this.makeJsonRequest<Body>(withQuery(url, [['key', this.apiKey], ...query]), { timeout });
    const { status, info, infocode = '' } = reply;
    if (status === '1') return reply;
    const reason = `${info} (${infocode})`;
    if (!QUOTA_CODES.includes(infocode)) {
      throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, `Gaode ${WORK[operation]} failed: ${reason}`);
    }
    this.reportQuotaExceeded(`${operation}: ${reason}`);
    throw locationError(LOCATION.LOCATION_QUOTA_EXCEEDED, `Gaode quota exceeded: ${reason}`);
  }
}
