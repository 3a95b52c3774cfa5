/**
 * How well a card fits a search. Each word gives points by the place where it stands, and the
 * fewest points win: a name that holds the whole word before one that only begins with it.
 */
import { escapeRegExp } from '@/core/util/text';
import type { ParsedSearchQuery } from './searchQuery';

type Field = string | null | undefined;
type CountryWords = ParsedSearchQuery['wordCountryCodes'];

interface SearchedMaster {
  readonly name?: Field;
  readonly brand?: { readonly short?: Field; readonly long?: Field } | null;
  readonly tags?: { readonly keyword: readonly Field[] } | null;
  readonly discover?: { readonly regions: ReadonlyArray<{ readonly country?: Field }> } | null;
}

const NO_MATCH = 4;
/** Found by its country alone. */
const COUNTRY_ONLY = 5;

/** "HTMLParser" and "BestPrice" hold two words each. */
export const expandCamelCase = (text: string): string =>
  text.replace(/(?<=[A-Z])(?=[A-Z][a-z])/g, ' ').replace(/([a-z])([A-Z])/g, '$1 $2');

function holds(text: Field, pattern: RegExp): boolean {
  if (!text) return false;
  if (pattern.test(text)) return true;
  const expanded = expandCamelCase(text);
  return expanded !== text && pattern.test(expanded);
}

/** Only Latin letters hold words together; a plural counts as the word. */
const getPatterns = (word: string) => {
  const beginning = `(?:^|[^a-z])${escapeRegExp(word)}`;
  return { whole: new RegExp(`${beginning}s?(?:$|[^a-z])`, 'i'), begun: new RegExp(beginning, 'i') };
};

export const containsWholeWord = (text: Field, word: Field): boolean => !!word && holds(text, getPatterns(word).whole);

export const startsAtBoundary = (text: Field, word: Field): boolean => !!word && holds(text, getPatterns(word).begun);

export function scoreWordByFields(primary: readonly Field[], secondary: readonly Field[], word: string): number {
  if (!word) return NO_MATCH;
  const { whole, begun } = getPatterns(word);
  const places = [
    [primary, whole],
    [secondary, whole],
    [primary, begun],
    [secondary, begun],
  ] as const;
  const tier = places.findIndex(([fields, pattern]) => fields.some((field) => holds(field, pattern)));
  return tier < 0 ? NO_MATCH : tier;
}

export function scoreFieldsForSearch(
  primary: readonly Field[],
  secondary: readonly Field[],
  words: readonly string[],
  regions: readonly string[] = [],
  wordCountryCodes?: CountryWords,
): number {
  return words.reduce((sum, word) => {
    const score = scoreWordByFields(primary, secondary, word);
    const code = wordCountryCodes?.get(word.toLowerCase());
    return sum + (score === NO_MATCH && code && regions.includes(code) ? COUNTRY_ONLY : score);
  }, 0);
}

const countriesOf = ({ discover }: SearchedMaster): string[] =>
  (discover?.regions ?? []).flatMap(({ country }) => country || []);

export const scoreCardForSearch = (
  master: SearchedMaster,
  words: readonly string[],
  wordCountryCodes?: CountryWords,
): number =>
  scoreFieldsForSearch(
    [master.brand?.short, master.name, master.brand?.long],
    master.tags?.keyword ?? [],
    words,
    countriesOf(master),
    wordCountryCodes,
  );

export const cardHasCountry = (master: SearchedMaster, code: string): boolean => countriesOf(master).includes(code);

/** One word, with the code of the country that it names. */
export const scoreWord = (master: SearchedMaster, word: string, countryCode?: string | null): number =>
  scoreCardForSearch(master, [word], countryCode ? new Map([[word.toLowerCase(), countryCode]]) : undefined);

/** Without countries to look for, everything is where it should be. */
export const isInDetectedCountry = (master: SearchedMaster, codes: readonly string[]): boolean =>
  codes.length === 0 || codes.some((code) => cardHasCountry(master, code));

export interface ScoredCard {
  readonly inDetectedCountry: boolean;
  readonly score: number;
  readonly popularity: number;
  readonly name: string;
}

/** Kept: making one for each of thousands of comparisons takes longer than the search. */
const names = new Intl.Collator();

export const compareScoredCards = (a: ScoredCard, b: ScoredCard): number =>
  Number(b.inDetectedCountry) - Number(a.inDetectedCountry) ||
  a.score - b.score ||
  b.popularity - a.popularity ||
  names.compare(a.name, b.name);
