/** Services charge for a session: any number of searches, and the one choice that ends them. */
import { getLanguage } from '@/core/locale/locale';
import { containsCJK } from '@/core/util/text';
import type { AddressConfig } from '@/forms/inputs/kit/inputConfigs';
import type { AddressSuggestion, PlaceDetails } from '@/location/geocoding/types';
import { isValidPosition } from '@/location/types';
import type { AddressSearch } from './addressSearch';
import { type ShownSuggestion, withTexts } from './suggestionTexts';

const DEFAULT_MAX_RESULTS = 5;

const languageOf = (text: string, config?: AddressConfig): string =>
  config?.language ?? (containsCJK(text) ? 'zh-Hant' : getLanguage());

const originOf = (config?: AddressConfig) => (isValidPosition(config?.origin) ? config.origin : undefined);

export class AddressSession {
  private token: string | null = null;

  constructor(private readonly search: AddressSearch) {}

  async suggest(text: string, config?: AddressConfig): Promise<readonly ShownSuggestion[]> {
    const origin = originOf(config);
    const options = config && {
      countries: config.countries,
      maxResults: config.maxResults ?? DEFAULT_MAX_RESULTS,
      radius: config.radius,
      origin,
      language: languageOf(text, config),
    };
    const found = await this.search.autocomplete(text, this.currentToken(), options);
    return withTexts(
      this.search.preprocessSuggestions(found, { filterDuplicates: true, sortByDistance: origin !== undefined }),
    );
  }

  /** The whole address. A failed request leaves the session open. */
  async resolve(
    { id, provider, metadata, description }: AddressSuggestion,
    config?: AddressConfig,
  ): Promise<PlaceDetails> {
    const token = this.currentToken();
    const details = await this.search.getPlaceDetails(id, token, {
      ...metadata,
      originProvider: provider,
      origin: originOf(config),
      language: languageOf(description, config),
    });
    if (this.token === token) this.token = null;
    return details;
  }

  private currentToken(): string {
    this.token ??= this.search.generateSessionToken();
    return this.token;
  }
}
