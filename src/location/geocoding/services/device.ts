/** The phone's own geocoder, place search and directions: no key, and no service of ours to ask. */
import { getCountryName } from '@/core/countries/countries';
import { LOCATION } from '@/core/errors/codes';
import { errorOf } from '@/core/errors/thrownValue';
import { Provider } from '@/core/providers/vocabulary';
import { locationError } from '@/location/errors';
import { type Position, TransportMode } from '@/location/types';
import { geolocation } from '@/platform/geolocation';
import type { NativeAddress, NativePlaces } from '@/platform/geolocation/types';
import { parseCoordinateString, validateAddress, validatePosition } from '../input';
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
} from '../types';
import { BaseGeocodingProvider } from './base';

/** By the codes of the phone's module; these failures keep their own words. */
const ERROR_CODES: Readonly<Partial<Record<string, string>>> = {
  INVALID_COORDINATES: LOCATION.LOCATION_INVALID_COORDINATES,
  NETWORK_ERROR: LOCATION.LOCATION_NETWORK_ERROR,
  PERMISSION_DENIED: LOCATION.LOCATION_PERMISSION_DENIED,
  NO_RESULTS: LOCATION.LOCATION_NO_RESULTS,
  PARTIAL_RESULTS: LOCATION.LOCATION_NO_RESULTS,
};

/** Runs one call of the phone's module; its failures leave as errors of the app. */
async function ask<Answer>(operation: string, call: () => Promise<Answer>): Promise<Answer> {
  try {
    return await call();
  } catch (cause) {
    const { message } = errorOf(cause);
    const code = ERROR_CODES[String(Object(cause).code)];
    if (code) throw locationError(code, message, cause);
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, `Apple ${operation} failed: ${message}`, cause);
  }
}

function parseAddress(native: NativeAddress): GeocodedAddress {
  const { country, locality, administrativeArea: state = '', thoroughfare, name } = native;
  const repeats = state === country || state.toLowerCase() === locality?.toLowerCase();
  return {
    country,
    postCode: native.postCode,
    city: locality,
    state: repeats ? undefined : state || undefined,
    district: native.subLocality,
    subRegion: native.subAdministrativeArea,
    street: thoroughfare || name,
    house: native.subThoroughfare,
    placeName: thoroughfare ? undefined : name || undefined,
  };
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

const NOWHERE: Position = { lat: 0, lng: 0 };
const NOT_ON_PLATFORM = 'Apple Location services are not supported on this platform';
const NOT_ON_DEVICE = 'Apple Location Provider is not available on this device';

export class AppleLocationProvider extends BaseGeocodingProvider {
  private isSupported = geolocation.places !== null;
  private readonly initialized: Promise<void>;

  constructor() {
    super(Provider.APPLE, { timeout: 10_000, maxRetries: 1 });
    this.initialized = this.initialize();
  }

  async isAvailable(): Promise<boolean> {
    await this.initialized;
    return this.isSupported && this.canServe();
  }

  /** Known at once; turns false when the phone's module then says that it cannot serve. */
  override supportsETA(): boolean {
    return this.isSupported;
  }

  async cancelAllRequests(): Promise<void> {
    await geolocation.places?.cancelAllRequests().catch(() => undefined);
  }

  async geocodePosition(position: Position, { language }: GeocodingOptions = {}): Promise<GeocodingResult> {
    await this.initialized;
    validatePosition(position);
    const module = this.requireModule(NOT_ON_PLATFORM);
    const { lat, lng } = position;
    const answer = await ask('reverse geocoding', () => module.reverseGeocode(lat, lng, language ?? null));
    return { ...answer, address: parseAddress(answer.address), provider: this.name };
  }

  async reverseGeocode(address: string, { language }: GeocodingOptions = {}): Promise<Position[]> {
    await this.initialized;
    validateAddress(address);
    const module = this.requireModule(NOT_ON_PLATFORM);
    const typed = parseCoordinateString(address);
    if (typed) return [typed];
    const positions = await ask('forward geocoding', () => module.forwardGeocode(address, language ?? null));
    if (positions.length > 0) return positions;
    throw locationError(LOCATION.LOCATION_NO_RESULTS, 'No results found for address');
  }

  override async calculateETA(destination: Position, { currentPosition, mode }: ETAOptions = {}): Promise<ETAResult> {
    await this.initialized;
    validatePosition(destination);
    this.requireModule(NOT_ON_PLATFORM);
    if (currentPosition) return this.calculateETABetweenPositions(currentPosition, destination, { mode });
    const message = 'Apple ETA calculation requires currentPosition in options';
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);
  }

  override async calculateETABetweenPositions(
    origin: Position,
    destination: Position,
    { mode = TransportMode.DRIVING }: ETAOptions = {},
  ): Promise<ETAResult> {
    await this.initialized;
    validatePosition(origin);
    validatePosition(destination);
    const module = this.requireModule(NOT_ON_PLATFORM);
    const route = [origin.lat, origin.lng, destination.lat, destination.lng] as const;
    return { ...(await ask('ETA calculation', () => module.calculateETA(...route, mode))), mode };
  }

  async autocomplete(
    query: string,
    { origin = NOWHERE, countries = [], language = 'en' }: AutocompleteOptions = {},
  ): Promise<AddressSuggestion[]> {
    await this.initialized;
    const module = this.requireModule(NOT_ON_DEVICE);
    // The module cannot be told the country other than in the query.
    const country = countries.length === 1 ? getCountryName(countries[0], language) : undefined;
    const isNamed = !country || query.toLowerCase().includes(country.toLowerCase());
    const question = isNamed ? query : `${query}, ${country}`;
    const answers = await ask('autocomplete', () => module.autocomplete(question, origin.lat, origin.lng));
    return answers.map(({ id, description, title, subtitle }) =>
      this.createSuggestion(id, description, {
        structuredFormatting: { mainText: title, secondaryText: subtitle },
        metadata: { appleTitle: title, appleSubtitle: subtitle },
      }),
    );
  }

  /** The module finds a place by the two lines of its suggestion. */
  async getPlaceDetails(
    placeId: string,
    _sessionToken?: string,
    { appleTitle, appleSubtitle, origin = NOWHERE, language = '' }: PlaceDetailsMetadata = {},
  ): Promise<PlaceDetails> {
    await this.initialized;
    const module = this.requireModule(NOT_ON_DEVICE);
    const { address, position } = await ask('place details', () =>
      module.getPlaceDetails(textOf(appleTitle) || placeId, textOf(appleSubtitle), origin.lat, origin.lng, language),
    );
    return { ...parseAddress(address), position };
  }

  private async initialize(): Promise<void> {
    if (this.isSupported) this.isSupported = await this.canServe();
  }

  private async canServe(): Promise<boolean> {
    return (await geolocation.places?.isAvailable().catch(() => false)) ?? false;
  }

  private requireModule(message: string): NativePlaces {
    if (this.isSupported && geolocation.places) return geolocation.places;
    throw locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);
  }
}
