/**
 * Addresses, suggestions and travel times by the HERE web services.
 *
 * Two answers are always given: a position without a known address is spelled out, and a route that
 * cannot be had is estimated.
 */
import { getCountryISO2, getCountryISO3 } from '@/core/countries/countries';
import { logger } from '@/core/log/logger';
import { Provider } from '@/core/providers/vocabulary';
import { noResults } from '@/location/errors';
import { type Query, withQuery } from '@/location/providers/requests';
import { calculateDistance, type Position, TransportMode } from '@/location/types';
import {
  createCoordinateAddress,
  parseCoordinateString,
  toCoordinateString,
  validateAddress,
  validateAutocompleteQuery,
  validatePlaceId,
  validatePosition,
} from '../input';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  ETAOptions,
  ETAResult,
  GeocodedAddress,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  StructuredFormatting,
} from '../types';
import { BaseGeocodingProvider, PROBE } from './base';
import { estimateRoute } from './estimate';

/** The routing service's words; it drives wherever it does not know the mode. */
const MODES: Readonly<Partial<Record<string, string>>> = { walking: 'pedestrian', cycling: 'bicycle', transit: 'bus' };

/** Travel time and distance for someone who could be anywhere. */
const ASSUMED_ROUTE = { duration: 1800, distance: 10_000, isEstimate: true };

interface Address {
  label?: string;
  /** Three letters. */
  countryCode?: string;
  countryName?: string;
  state?: string;
  county?: string;
  city?: string;
  district?: string;
  street?: string;
  houseNumber?: string;
  postalCode?: string;
}

interface Place {
  title?: string;
  address: Address;
  position: { lat: number; lng: number };
  scoring?: { queryScore?: number };
}

interface Suggestion {
  id: string;
  title: string;
  resultType?: string;
  distance?: number;
  address?: Address;
  highlights?: { title?: ReadonlyArray<{ start: number; end: number }> };
}

interface RoutesReply {
  routes?: ReadonlyArray<{ sections?: ReadonlyArray<{ summary?: { duration: number; length: number } }> }>;
}

export interface HereMapsOptions {
  baseUrl?: string;
  timeout?: number;
  geocodeAPI?: string;
  reverseGeocodeAPI?: string;
  routingAPI?: string;
  autoCompleteAPI?: string;
  placeDetailsAPI?: string;
}

const log = logger('HereMapsProvider');

const toCountry = ({ countryCode }: Address = {}): string | undefined => countryCode && getCountryISO2(countryCode);

/** A title that repeats a part of the address names no place of its own. */
function extractPlaceName(title: string | undefined, address: Address): string | undefined {
  const { houseNumber, street, city, district, state, county } = address;
  const text = title?.toLowerCase() ?? '';
  const repeats = [houseNumber, street, city, district, state, county].some(
    (part) => part && text.includes(part.toLowerCase()),
  );
  return repeats ? undefined : title || undefined;
}

function parseAddress({ title, address }: Place): GeocodedAddress {
  const { label, countryName, state, county, city, district, street, houseNumber, postalCode } = address;
  const otherCounty = county === city ? undefined : county;
  return {
    formatted: title || label,
    placeName: extractPlaceName(title, address),
    country: toCountry(address),
    postCode: postalCode,
    city,
    district,
    // A city state is its own country.
    state: state && state !== countryName ? state : otherCounty,
    house: houseNumber,
    street,
  };
}

function estimateAccuracy({ houseNumber, street, city }: Address): number {
  if (street) return houseNumber ? 10 : 50;
  return city ? 1000 : 5000;
}

function formatSuggestion({ title, address, highlights }: Suggestion): StructuredFormatting {
  if (!address) return { mainText: title };
  return {
    mainText: title,
    secondaryText: address.label === title ? undefined : address.label,
    mainTextMatchedSubstrings: highlights?.title?.map(({ start, end }) => ({ offset: start, length: end - start })),
  };
}

export class HereMapsProvider extends BaseGeocodingProvider {
  private readonly geocodeBaseUrl: string;
  private readonly reverseGeocodeBaseUrl: string;
  private readonly routingBaseUrl: string;
  private readonly autosuggestBaseUrl: string;
  private readonly lookupBaseUrl: string;

  constructor(apiKey: string, options: HereMapsOptions = {}) {
    if (!apiKey.trim()) throw new Error('HERE Maps API key is required');
    const { baseUrl = 'https://geocode.search.hereapi.com/v1', timeout } = options;
    super(Provider.HERE, { apiKey, baseUrl, timeout });
    this.geocodeBaseUrl = options.geocodeAPI ?? 'https://geocode.search.hereapi.com/v1/geocode';
    this.reverseGeocodeBaseUrl = options.reverseGeocodeAPI ?? 'https://revgeocode.search.hereapi.com/v1/revgeocode';
    this.routingBaseUrl = options.routingAPI ?? 'https://router.hereapi.com/v8/routes';
    this.autosuggestBaseUrl = options.autoCompleteAPI ?? 'https://autosuggest.search.hereapi.com/v1/autosuggest';
    this.lookupBaseUrl = options.placeDetailsAPI ?? 'https://lookup.search.hereapi.com/v1/lookup';
  }

  async isAvailable(): Promise<boolean> {
    try {
      await this.makeRequest(`${this.reverseGeocodeBaseUrl}?at=0,0&limit=1&apiKey=${this.apiKey}`, PROBE);
      return true;
    } catch (cause) {
      log.warn('Availability check failed', {}, cause);
      return false;
    }
  }

  geocodePosition(position: Position, options: GeocodingOptions = {}): Promise<GeocodingResult> {
    return this.convertFailures('HERE geocoding request failed', async () => {
      validatePosition(position);
      const [place] = await this.findPlaces(this.reverseGeocodeBaseUrl, ['at', toCoordinateString(position)], options);
      if (!place) return this.createGeocodingResult(createCoordinateAddress(position), position, 0.1);
      return this.createGeocodingResult(parseAddress(place), position, place.scoring?.queryScore ?? 0.8);
    });
  }

  reverseGeocode(address: string, options: GeocodingOptions = {}): Promise<Position[]> {
    return this.convertFailures('Geocoding failed', async () => {
      validateAddress(address);
      const typed = parseCoordinateString(address);
      if (typed) return [typed];
      const places = await this.findPlaces(this.geocodeBaseUrl, ['q', address], options);
      if (places.length === 0) throw noResults('No results found for address');
      return places.map(({ position: { lat, lng }, address: found }) => ({
        lat,
        lng,
        accuracy: estimateAccuracy(found),
        timestamp: Date.now(),
      }));
    });
  }

  autocomplete(
    query: string,
    { language, origin, countries = [], maxResults, timeout }: AutocompleteOptions = {},
  ): Promise<AddressSuggestion[]> {
    return this.convertFailures('HERE autocomplete request failed', async () => {
      validateAutocompleteQuery(query);
      const url = withQuery(this.autosuggestBaseUrl, [
        ['q', query.trim()],
        ['apiKey', this.apiKey],
        ['lang', language],
        ['at', origin && toCoordinateString(origin)],
        ['in', countries.length > 0 ? `countryCode:${countries.map(getCountryISO3).join()}` : undefined],
        ['limit', maxResults],
      ]);
      const { items } = await this.makeJsonRequest<{ items: readonly Suggestion[] }>(url, { timeout });
      return items.map((item) =>
        this.createSuggestion(item.id, item.title, {
          structuredFormatting: formatSuggestion(item),
          countryCode: toCountry(item.address),
          distance: item.distance,
          metadata: { resultType: item.resultType },
        }),
      );
    });
  }

  getPlaceDetails(placeId: string): Promise<PlaceDetails> {
    return this.convertFailures('HERE place details request failed', async () => {
      validatePlaceId(placeId);
      const query: Query = [
        ['id', placeId.trim()],
        ['apiKey', this.apiKey],
      ];
      const place = await this.makeJsonRequest<Place>(withQuery(this.lookupBaseUrl, query));
      const { lat, lng } = place.position;
      return { ...parseAddress(place), formatted: place.address.label, position: { lat, lng } };
    });
  }

  override supportsETA(): boolean {
    return true;
  }

  override async calculateETA(
    destination: Position,
    { currentPosition, mode = TransportMode.DRIVING }: ETAOptions = {},
  ): Promise<ETAResult> {
    if (currentPosition) return this.calculateETABetweenPositions(currentPosition, destination, { mode });
    log.warn('ETA calculation: No current position provided, using fallback');
    return { destination, mode, ...ASSUMED_ROUTE, timestamp: Date.now() };
  }

  override async calculateETABetweenPositions(
    origin: Position,
    destination: Position,
    { mode = TransportMode.DRIVING }: ETAOptions = {},
  ): Promise<ETAResult> {
    try {
      return await this.findRoute(origin, destination, mode);
    } catch (cause) {
      log.warn('ETA calculation failed, using fallback', {}, cause);
      return { ...estimateRoute(destination, mode, calculateDistance(origin, destination)), isEstimate: true };
    }
  }

  private async findRoute(origin: Position, destination: Position, mode: TransportMode): Promise<ETAResult> {
    const url = withQuery(this.routingBaseUrl, [
      ['transportMode', MODES[mode] ?? 'car'],
      ['origin', toCoordinateString(origin)],
      ['destination', toCoordinateString(destination)],
      ['return', 'summary'],
      // This service alone spells the name in small letters.
      ['apikey', this.apiKey],
    ]);
    const [route] = (await this.makeJsonRequest<RoutesReply>(url)).routes ?? [];
    if (!route) throw noResults('No routes found in HERE API response');
    const [section] = route.sections ?? [];
    if (!section) throw noResults('No route sections found in HERE API response');
    if (!section.summary) throw noResults('No route summary found in HERE API response');
    const { duration, length } = section.summary;
    return { destination, mode, duration, distance: length, timestamp: Date.now() };
  }

  private async findPlaces(
    endpoint: string,
    subject: Query[number],
    { language, maxResults, countryCode }: GeocodingOptions,
  ): Promise<readonly Place[]> {
    const url = withQuery(endpoint, [
      subject,
      ['apiKey', this.apiKey],
      ['lang', language],
      ['limit', maxResults],
      ['in', countryCode ? `countryCode:${getCountryISO3(countryCode)}` : undefined],
    ]);
    const { items } = await this.makeJsonRequest<{ items: readonly Place[] }>(url);
    return items;
  }
}
