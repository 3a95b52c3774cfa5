/** Addresses, suggestions and travel times by the Google Maps web services. */
import { getCountryCode } from '@/core/countries/countries';
import type { AppError } from '@/core/errors/appError';
import { LOCATION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { Provider } from '@/core/providers/vocabulary';
import { locationError } from '@/location/errors';
import { type Query, withQuery } from '@/location/providers/requests';
import { type Position, TransportMode } from '@/location/types';
import { toCoordinateString, validateAutocompleteQuery, validatePlaceId } from '../input';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  ETAOptions,
  ETAResult,
  GeocodedAddress,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  PlaceDetailsMetadata,
  StructuredFormatting,
} from '../types';
import { BaseGeocodingProvider, MAX_RESULTS, PROBE } from './base';

const SERVICE = 'https://maps.googleapis.com/maps/api';
const QUOTA_STATUSES = ['OVER_QUERY_LIMIT', 'OVER_DAILY_LIMIT', 'REQUEST_DENIED'];
const WANTED_RESULTS = 'street_address|route|neighborhood|locality|administrative_area_level_1|country';
const WANTED_DETAILS = 'address_components,formatted_address,geometry,name,place_id';

type Table<Value> = Readonly<Partial<Record<string, Value>>>;

/** How sure and how exact (in metres) a result is, by the kind of its point. */
const EXACTNESS: Table<{ confidence: number; accuracy: number }> = {
  ROOFTOP: { confidence: 0.95, accuracy: 5 },
  RANGE_INTERPOLATED: { confidence: 0.85, accuracy: 20 },
  GEOMETRIC_CENTER: { confidence: 0.75, accuracy: 50 },
  APPROXIMATE: { confidence: 0.65, accuracy: 100 },
};
const UNKNOWN_EXACTNESS = { confidence: 0.5, accuracy: 200 };

const MODES: Table<string> = { walking: 'walking', cycling: 'bicycling', transit: 'transit' };

interface Reply {
  status: string;
  error_message?: string;
}

interface Place {
  address_components: ReadonlyArray<{ long_name: string; short_name: string; types: readonly string[] }>;
  formatted_address: string;
  geometry: { location: { lat: number; lng: number }; location_type?: string };
  name?: string;
}

interface PlacesReply extends Reply {
  results: readonly Place[];
}

interface DirectionsReply extends Reply {
  routes?: ReadonlyArray<{ legs: ReadonlyArray<{ duration: { value: number }; distance: { value: number } }> }>;
}

interface Prediction {
  place_id: string;
  description: string;
  terms?: ReadonlyArray<{ value: string }>;
  structured_formatting: {
    main_text: string;
    secondary_text?: string;
    main_text_matched_substrings?: StructuredFormatting['mainTextMatchedSubstrings'];
  };
  distance_meters?: number;
  reference?: string;
}

interface PredictionsReply extends Reply {
  predictions: readonly Prediction[];
}

interface DetailsReply extends Reply {
  result: Place;
}

export interface GoogleMapsOptions {
  baseUrl?: string;
  timeout?: number;
  geocodingAPI?: string;
  directionsAPI?: string;
  autocompleteAPI?: string;
  placeDetailsAPI?: string;
}

const log = logger('GoogleMapsProvider');

const exactnessOf = ({ geometry }: Place) => EXACTNESS[geometry.location_type ?? ''] ?? UNKNOWN_EXACTNESS;

const refusal = (what: string, { status, error_message = 'Unknown error' }: Reply): AppError =>
  locationError(LOCATION.LOCATION_GEOCODING_FAILED, `Google ${what} failed: ${status} - ${error_message}`);

function requireOk(what: string, reply: Reply): void {
  if (reply.status !== 'OK') throw refusal(what, reply);
}

const noResults = (what: string): AppError =>
  locationError(LOCATION.LOCATION_NO_RESULTS, `No results found for the given ${what}`);

function parseAddress({ address_components: components, formatted_address: formatted }: Place): GeocodedAddress {
  const component = (type: string) => components.find(({ types }) => types.includes(type));
  const nameOf = (...types: string[]): string | undefined =>
    types.map((type) => component(type)?.long_name).find(Boolean);
  const locality = nameOf('locality');
  const state = nameOf('administrative_area_level_1');
  return {
    formatted,
    house: nameOf('street_number'),
    street: nameOf('route'),
    city: locality ?? state ?? nameOf('neighborhood'),
    district:
      nameOf('sublocality_level_1', 'sublocality') ?? (locality ? undefined : nameOf('administrative_area_level_2')),
    // Without a locality the state stands in for the city, and a city state has one name for both.
    state: locality && state !== locality ? state : undefined,
    country: component('country')?.short_name,
    postCode: nameOf('postal_code'),
  };
}

function toDetails(place: Place): PlaceDetails {
  const address = parseAddress(place);
  const isOwnName = place.name && place.name !== address.street && place.name !== address.formatted;
  const { lat, lng } = place.geometry.location;
  return { ...address, placeName: isOwnName ? place.name : undefined, position: { lat, lng } };
}

export class GoogleMapsProvider extends BaseGeocodingProvider {
  private readonly geocodingBaseUrl: string;
  private readonly directionsBaseUrl: string;
  private readonly autocompleteBaseUrl: string;
  private readonly placeDetailsBaseUrl: string;

  constructor(apiKey: string, { baseUrl = SERVICE, timeout, ...endpoints }: GoogleMapsOptions = {}) {
    if (!apiKey.trim()) throw new Error('Google Maps API key is required');
    super(Provider.GOOGLE, { apiKey, baseUrl, timeout });
    this.geocodingBaseUrl = endpoints.geocodingAPI ?? `${SERVICE}/geocode/json`;
    this.directionsBaseUrl = endpoints.directionsAPI ?? `${SERVICE}/directions/json`;
    this.autocompleteBaseUrl = endpoints.autocompleteAPI ?? `${SERVICE}/place/autocomplete/json`;
    this.placeDetailsBaseUrl = endpoints.placeDetailsAPI ?? `${SERVICE}/place/details/json`;
  }

  /** Whether the service can be reached; it answers a refused key with a success, too. */
  async isAvailable(): Promise<boolean> {
    try {
      await this.makeRequest(`${this.geocodingBaseUrl}?latlng=0,0&key=${this.apiKey}`, PROBE);
      return true;
    } catch (cause) {
      log.warn('Availability check failed', {}, cause);
      return false;
    }
  }

  geocodePosition(
    position: Position,
    { language, countryCode, timeout }: GeocodingOptions = {},
  ): Promise<GeocodingResult> {
    return this.convertFailures('Google geocoding request failed', async () => {
      const query: Query = [
        ['latlng', toCoordinateString(position)],
        ['key', this.apiKey],
        ['result_type', WANTED_RESULTS],
        ['language', language],
        ['region', countryCode?.toLowerCase()],
      ];
      const reply = await this.ask<PlacesReply>('geocodePosition', this.geocodingBaseUrl, query, timeout);
      requireOk('geocoding', reply);
      const [place] = reply.results;
      if (!place) throw noResults('coordinates');
      const point = { ...place.geometry.location, accuracy: position.accuracy, timestamp: Date.now() };
      return this.createGeocodingResult(parseAddress(place), point, exactnessOf(place).confidence);
    });
  }

  reverseGeocode(
    address: string,
    { language, countryCode, timeout, maxResults = MAX_RESULTS }: GeocodingOptions = {},
  ): Promise<Position[]> {
    return this.convertFailures('Google reverse geocoding request failed', async () => {
      const query: Query = [
        ['address', address.trim()],
        ['key', this.apiKey],
        ['language', language],
        ['region', countryCode?.toLowerCase()],
      ];
      const reply = await this.ask<PlacesReply>('reverseGeocode', this.geocodingBaseUrl, query, timeout);
      requireOk('geocoding', reply);
      if (reply.results.length === 0) throw noResults('address');
      return reply.results.slice(0, maxResults).map((place) => {
        const { lat, lng } = place.geometry.location;
        return { lat, lng, accuracy: exactnessOf(place).accuracy, timestamp: Date.now() };
      });
    });
  }

  override supportsETA(): boolean {
    return true;
  }

  override calculateETABetweenPositions(
    origin: Position,
    destination: Position,
    { mode = TransportMode.DRIVING, language, avoidTolls, avoidHighways, timeout }: ETAOptions = {},
  ): Promise<ETAResult> {
    return this.convertFailures('Google Directions request failed', async () => {
      const query: Query = [
        ['origin', toCoordinateString(origin)],
        ['destination', toCoordinateString(destination)],
        ['mode', MODES[mode] ?? 'driving'],
        ['key', this.apiKey],
        ['units', 'metric'],
        ['language', language],
        ['avoid', avoidTolls ? 'tolls' : undefined],
        ['avoid', avoidHighways ? 'highways' : undefined],
      ];
      const operation = 'calculateETABetweenPositions';
      const reply = await this.ask<DirectionsReply>(operation, this.directionsBaseUrl, query, timeout);
      const leg = reply.status === 'OK' ? reply.routes?.[0]?.legs[0] : undefined;
      if (!leg) throw refusal('Directions', { error_message: 'No routes found', ...reply });
      const { duration, distance } = leg;
      return { destination, mode, duration: duration.value, distance: distance.value, timestamp: Date.now() };
    });
  }

  autocomplete(query: string, options: AutocompleteOptions = {}): Promise<AddressSuggestion[]> {
    const { language, sessionToken, countries = [], origin, radius, timeout, maxResults = MAX_RESULTS } = options;
    return this.convertFailures('Google autocomplete request failed', async () => {
      validateAutocompleteQuery(query);
      const around =
        origin && radius !== undefined ? { radius, location: toCoordinateString(origin), strictbounds: true } : {};
      const restriction = countries.map((country) => `country:${country.toLowerCase()}`).join('|');
      const question: Query = [
        ['input', query.trim()],
        ['key', this.apiKey],
        ['language', language],
        ['sessiontoken', sessionToken],
        ['components', restriction || undefined],
        ['origin', origin && toCoordinateString(origin)],
        ...Object.entries(around),
      ];
      const reply = await this.ask<PredictionsReply>('autocomplete', this.autocompleteBaseUrl, question, timeout);
      if (reply.status === 'ZERO_RESULTS') return [];
      requireOk('autocomplete', reply);
      return reply.predictions.slice(0, maxResults).map((prediction) => this.toSuggestion(prediction));
    });
  }

  getPlaceDetails(
    placeId: string,
    sessionToken?: string,
    { language }: PlaceDetailsMetadata = {},
  ): Promise<PlaceDetails> {
    return this.convertFailures('Google place details request failed', async () => {
      validatePlaceId(placeId);
      const query: Query = [
        ['place_id', placeId.trim()],
        ['key', this.apiKey],
        ['fields', WANTED_DETAILS],
        ['sessiontoken', sessionToken],
        ['language', language],
      ];
      const reply = await this.ask<DetailsReply>('getPlaceDetails', this.placeDetailsBaseUrl, query);
      requireOk('place details', reply);
      return toDetails(reply.result);
    });
  }

  private toSuggestion({ structured_formatting: texts, ...prediction }: Prediction): AddressSuggestion {
    return this.createSuggestion(prediction.place_id, prediction.description, {
      structuredFormatting: {
        mainText: texts.main_text,
        secondaryText: texts.secondary_text,
        mainTextMatchedSubstrings: texts.main_text_matched_substrings,
      },
      // Descriptions end with the country.
      countryCode: getCountryCode(prediction.terms?.at(-1)?.value, 'en'),
      distance: prediction.distance_meters,
      metadata: { reference: prediction.reference },
    });
  }

  /** The service reports its own refusals with a successful HTTP status. */
  private async ask<Body extends Reply>(operation: string, url: string, query: Query, timeout?: number): Promise<Body> {
    const reply = await this.makeJsonRequest<Body>(withQuery(url, query), { timeout });
    if (!QUOTA_STATUSES.includes(reply.status)) return reply;
    const reason = `${reply.status} - ${reply.error_message ?? 'Unknown error'}`;
    this.reportQuotaExceeded(`${operation}: ${reason}`);
    throw locationError(LOCATION.LOCATION_QUOTA_EXCEEDED, `Google quota exceeded: ${reason}`);
  }
}
