/**
 * The one entry to geocoding: asks the geocoders that serve a country, one after the other, until one
 * of them answers.
 */

import { detectAddressScript } from '@/core/addresses/addresses';
import { causeOf, isNetworkError } from '@/core/errors/actionErrors';
import type { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { LOCATION } from '@/core/errors/codes';
import { COUNTRY_PRIMARY_LANGUAGE } from '@/core/i18n/languages';
import { logger } from '@/core/log/logger';
import { ProviderCategory, RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { locationError } from '../errors';
import { type GeocodingAnswer, GeocodingRemoteAdapter, type GeocodingRequest } from '../providers/geocodingAdapter';
import { createProviderRegistryManager, type ProviderRegistryManager } from '../providers/registry/registryManager';
import type { Position } from '../types';
import { getProviderPriority } from './priorities';
import type {
  AddressSuggestion,
  AutocompleteOptions,
  GeocodingOptions,
  GeocodingResult,
  PlaceDetails,
  PlaceDetailsMetadata,
} from './types';

export interface GeocodingManagerOptions {
  registryManager?: ProviderRegistryManager;
  /** Keys and addresses of the services, by the geocoder's id. */
  providerConfigs?: Readonly<Partial<Record<string, PlainObject>>>;
}

export interface SuggestionOptions {
  filter?: (suggestion: AddressSuggestion) => boolean;
  filterDuplicates?: boolean;
  sortByDistance?: boolean;
  sort?: (one: AddressSuggestion, other: AddressSuggestion) => number;
}

const log = logger('GeocodingManager');

const failure = (message: string): AppError => locationError(LOCATION.LOCATION_GEOCODING_FAILED, message);

const distanceOf = ({ distance = Number.MAX_SAFE_INTEGER }: AddressSuggestion): number => distance;

/** What someone types in Latin letters is still meant in the language of the country. */
function inferGeocodingLanguage(query: string, country = ''): string {
  const script = detectAddressScript(query, country);
  return script === 'en' ? (COUNTRY_PRIMARY_LANGUAGE[country.toUpperCase()] ?? 'en') : script;
}

export class GeocodingManager {
  private readonly registryManager: ProviderRegistryManager;
  private readonly providerConfigs: NonNullable<GeocodingManagerOptions['providerConfigs']>;

  constructor({
    registryManager = createProviderRegistryManager(),
    providerConfigs = {},
  }: GeocodingManagerOptions = {}) {
    this.registryManager = registryManager;
    this.providerConfigs = providerConfigs;
  }

  initialize(): Promise<void> {
    return this.registryManager.initialize();
  }

  /** The address of a position. */
  geocodePosition(position: Position, options?: GeocodingOptions): Promise<GeocodingResult> {
    const request: GeocodingRequest = { type: 'geocode', position, options };
    return this.executeWithFallback(
      (name) => this.ask(name, request, 'result'),
      this.getRegionalPrioritizedProviders(),
    );
  }

  /** The positions of an address. */
  reverseGeocode(address: string, options?: GeocodingOptions): Promise<Position[]> {
    const request: GeocodingRequest = { type: 'reverse', address, options };
    return this.executeWithFallback(
      (name) => this.ask(name, request, 'positions'),
      this.getRegionalPrioritizedProviders(),
    );
  }

  async autocomplete(
    query: string,
    sessionToken: string,
    options: AutocompleteOptions = {},
  ): Promise<AddressSuggestion[]> {
    const country = options.countries?.[0];
    const language = options.language ?? inferGeocodingLanguage(query, country);
    const autocompleteOptions = { ...options, language };
    const request: GeocodingRequest = { type: 'autocomplete', query, sessionToken, autocompleteOptions };
    const suggestions = await this.executeWithFallback(
      (name) => this.ask(name, request, 'suggestions'),
      this.getAutocompletePrioritizedProviders(country),
      (found) => found.length === 0,
    );
    return suggestions.map((suggestion) => ({ ...suggestion, metadata: { ...suggestion.metadata, language } }));
  }

  /** Asks the geocoder of the suggestion first: ids of places mean nothing to the others, names may. */
  getPlaceDetails(placeId: string, sessionToken?: string, metadata?: PlaceDetailsMetadata): Promise<PlaceDetails> {
    const origin = metadata?.originProvider;
    const names = new Set([...(origin ? [origin] : []), ...this.getAutocompletePrioritizedProviders()]);
    const request: GeocodingRequest = { type: 'placeDetails', placeId, sessionToken, metadata };
    return this.executeWithFallback((name) => this.ask(name, request, 'address'), [...names]);
  }

  /** One for all that is typed into a field until a suggestion's details are fetched: services bill by it. */
  generateSessionToken(): string {
    return generateId();
  }

  preprocessSuggestions(
    suggestions: readonly AddressSuggestion[],
    { filter = () => true, filterDuplicates, sortByDistance, sort }: SuggestionOptions = {},
  ): AddressSuggestion[] {
    const wanted = suggestions.filter(filter);
    const ids = wanted.map(({ id }) => id);
    const list = filterDuplicates ? wanted.filter(({ id }, index) => ids.indexOf(id) === index) : wanted;
    if (sortByDistance) list.sort((one, other) => distanceOf(one) - distanceOf(other));
    return sort ? list.sort(sort) : list;
  }

  getManagerType(): string {
    return RemoteProviderSubcategory.GEOCODING;
  }

  getRegionalPrioritizedProviders(): string[] {
    return this.registered(getProviderPriority('geocoding'));
  }

  getAutocompletePrioritizedProviders(country?: string): string[] {
    return this.registered(getProviderPriority('autocomplete', country));
  }

  /** An empty result is passed on so many times; the last one is the answer when nobody knows more. */
  async executeWithFallback<Result>(
    operation: (name: string) => Promise<Result>,
    names: readonly string[],
    isEmpty: (result: Result) => boolean = () => false,
    maxEmptyFallbacks = 1,
  ): Promise<Result> {
    if (names.length === 0) throw failure('No geocoding providers available');
    const empty: Result[] = [];
    let lastFailure: unknown;
    for (const name of names) {
      try {
        const result = await operation(name);
        if (!isEmpty(result) || empty.length >= maxEmptyFallbacks) return result;
        empty.push(result);
      } catch (cause) {
        lastFailure = cause;
        log.warn(`Geocoding failed with ${name} provider: ${messageOr(cause)}`);
      }
    }
    const [known] = empty.slice(-1);
    if (known !== undefined) return known;
    log.error(`All geocoding providers failed (${names.join(', ')}): ${messageOr(lastFailure)}`);
    const { LOCATION_NETWORK_ERROR, LOCATION_GEOCODING_FAILED } = LOCATION;
    // Who is offline reads nothing of a wrong address.
    const code = isNetworkError(causeOf(lastFailure)) ? LOCATION_NETWORK_ERROR : LOCATION_GEOCODING_FAILED;
    throw locationError(code, 'Unable to retrieve address details. Please try again.', lastFailure);
  }

  private registered(names: readonly string[]): string[] {
    const known = this.registry?.getProvidersBySubcategory(RemoteProviderSubcategory.GEOCODING) ?? [];
    return names.filter((name) => known.includes(name));
  }

  private async ask<Field extends keyof GeocodingAnswer>(
    name: string,
    request: GeocodingRequest,
    field: Field,
  ): Promise<NonNullable<GeocodingAnswer[Field]>> {
    const geocoder = this.registry?.getProvider(name, this.providerConfigs[name]);
    if (!(geocoder instanceof GeocodingRemoteAdapter)) throw new Error(`${name} cannot be asked`);
    const { error = 'No answer', cause, ...response } = await geocoder.processGeocodingRequest(request);
    const answer = response[field];
    if (!answer) throw new Error(error, { cause });
    return answer;
  }

  private get registry() {
    return this.registryManager.getRegistry(ProviderCategory.REMOTE);
  }
}
