/** What somebody who searches for cards has typed: words, and the countries that some of them name. */
import { detectExactCountry, suggestCountryByPrefix } from './countryWords';

const MAX_DETECTED_COUNTRIES = 2;

export interface ParsedSearchQuery {
  /** As typed, those that name countries included. */
  readonly searchWords: readonly string[];
  readonly exactCountryCodes: readonly string[];
  readonly prefixCountryCodes: readonly string[];
  /** The words in lower case that name a country, with its code. */
  readonly wordCountryCodes: ReadonlyMap<string, string>;
  /** The caller's regions, and the countries that were found. */
  readonly effectiveRegions: readonly string[];
  /** Something is searched for at all. */
  readonly hasKeywords: boolean;
}

function collect(codes: string[], found: readonly string[]): void {
  for (const code of found) {
    if (codes.length < MAX_DETECTED_COUNTRIES && !codes.includes(code)) codes.push(code);
  }
}

/** `regions` are those in which the person searches anyway. */
export function parseSearchQuery(query: string, regions: readonly string[]): ParsedSearchQuery {
  const searchWords = query.split(/\s+/u).filter(Boolean);
  const [only, ...others] = searchWords;
  // Two letters alone are a word ("us", "my") unless they name a region of the person's own.
  const allowCodes = others.length > 0 || regions.some((region) => region.toUpperCase() === only?.toUpperCase());
  const exactCountryCodes: string[] = [];
  const prefixCountryCodes: string[] = [];
  const wordCountryCodes = new Map<string, string>();
  for (const word of searchWords) {
    const code = detectExactCountry(word, allowCodes);
    if (code) {
      collect(exactCountryCodes, [code]);
      wordCountryCodes.set(word.toLowerCase(), code);
    } else collect(prefixCountryCodes, suggestCountryByPrefix(word));
  }
  return {
    searchWords,
    exactCountryCodes,
    prefixCountryCodes,
    wordCountryCodes,
    effectiveRegions: [...new Set([...regions, ...exactCountryCodes, ...prefixCountryCodes])],
    hasKeywords: searchWords.length > 0,
  };
}

/** The words that name no country, which a card's texts have to hold. */
export const getTextQuery = ({ searchWords, wordCountryCodes }: ParsedSearchQuery): string =>
  searchWords.filter((word) => !wordCountryCodes.has(word.toLowerCase())).join(' ');
