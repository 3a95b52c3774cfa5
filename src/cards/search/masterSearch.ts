/** Finds cards that a person can add, by words of their names, by keywords and by countries. */
import { matchesSearchQuery } from '@/cards/face/search';
import { forEachInSlices } from '@/core/util/slices';
import { containsCJK, withoutAccents } from '@/core/util/text';
import { type CardMasterThumbnail, type CatalogueEntry, isOfferedIn } from './catalogue';
import { compareScoredCards, isInDetectedCountry, type ScoredCard, scoreCardForSearch } from './scoring';
import { getTextQuery, type ParsedSearchQuery, parseSearchQuery } from './searchQuery';

/** One Latin letter says nothing, one Chinese or Japanese character is a word. */
export const isQueryLongEnough = (query: string): boolean => {
  const { length } = query.trim();
  return length >= 2 || (length === 1 && containsCJK(query));
};

const textsOf = ({ thumbnail, keywords }: CatalogueEntry): string[] =>
  [...keywords, thumbnail.name, thumbnail.brandLong, thumbnail.brandShort].flatMap((text) => text || []);

interface Search {
  readonly query: ParsedSearchQuery;
  /** The words that name no country. */
  readonly text: string;
  readonly categoryTags: readonly string[];
}

/** Every word has to stand somewhere in a text, a country's name may also be where the card is offered. */
function holdsWords(texts: readonly string[], countries: readonly string[], query: ParsedSearchQuery): boolean {
  const plain = texts.map((text) => withoutAccents(text).toLowerCase());
  return query.searchWords.every((word) => {
    const wanted = word.toLowerCase();
    const country = query.wordCountryCodes.get(wanted);
    return (country && countries.includes(country)) || plain.some((text) => text.includes(withoutAccents(wanted)));
  });
}

function isFound(entry: CatalogueEntry, { query, text, categoryTags }: Search): boolean {
  if (!isOfferedIn(entry, query.effectiveRegions)) return false;
  if (categoryTags.length > 0 && !entry.categories.some((category) => categoryTags.includes(category))) return false;
  const texts = textsOf(entry);
  return holdsWords(texts, entry.countries, query) && matchesSearchQuery(texts.join(','), text);
}

function score(entry: CatalogueEntry, { searchWords, wordCountryCodes, exactCountryCodes }: ParsedSearchQuery) {
  const { thumbnail, keywords, countries, popularity } = entry;
  const master = {
    name: thumbnail.name,
    brand: { short: thumbnail.brandShort, long: thumbnail.brandLong },
    tags: { keyword: keywords },
    discover: { regions: countries.map((country) => ({ country })) },
  };
  return {
    thumbnail,
    name: thumbnail.name,
    popularity: popularity ?? 0,
    score: scoreCardForSearch(master, searchWords, wordCountryCodes),
    inDetectedCountry: isInDetectedCountry(master, exactCountryCodes),
  };
}

interface MasterSearch {
  readonly query: string;
  /** Those in which the person searches anyway. */
  readonly regions: readonly string[];
  readonly categoryTags?: readonly string[];
}

/** The best match first; null when the signal ended the search. */
export async function searchCatalogue(
  catalogue: readonly CatalogueEntry[],
  { query: typed, regions, categoryTags = [] }: MasterSearch,
  signal?: AbortSignal,
): Promise<readonly CardMasterThumbnail[] | null> {
  const query = parseSearchQuery(typed.trim(), regions);
  const search: Search = { query, text: getTextQuery(query), categoryTags };
  const found: Array<ScoredCard & { readonly thumbnail: CardMasterThumbnail }> = [];
  const look = (entry: CatalogueEntry) => {
    if (isFound(entry, search)) found.push(score(entry, query));
  };
  if (!(await forEachInSlices(catalogue, look, signal))) return null;
  return found.sort(compareScoredCards).map(({ thumbnail }) => thumbnail);
}
