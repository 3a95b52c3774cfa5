/** Words of a search that name a country, by its code or by its name in any language of the app. */
import { getCountryNames } from '@/core/countries/countries';

const LANGUAGES = ['en', 'zh-Hans', 'zh-Hant', 'ja', 'ko', 'id', 'ms'] as const;
/** Beginnings of more countries' names than this say nothing. */
const MOST_SUGGESTED = 3;
const SHORTEST_CODE = 2;
const SHORTEST_PREFIX = 3;

interface CountryWords {
  readonly codes: ReadonlySet<string>;
  /** In the order in which a word is looked up: English first, then by code. */
  readonly names: ReadonlyArray<readonly [name: string, code: string]>;
}

let words: CountryWords | undefined;

/** Made at the first search: seven tables of names are no work for the app's start. */
function getCountryWords(): CountryWords {
  words ??= {
    codes: new Set(Object.keys(getCountryNames('en')).map((code) => code.toLowerCase())),
    names: LANGUAGES.flatMap((language) =>
      Object.entries(getCountryNames(language)).flatMap(([code, name]) =>
        name ? [[name.toLowerCase(), code] as const] : [],
      ),
    ),
  };
  return words;
}

export function detectExactCountry(word: string, allowCodes = true): string | undefined {
  if (word.length < SHORTEST_CODE) return undefined;
  const wanted = word.toLowerCase();
  const { codes, names } = getCountryWords();
  if (allowCodes && codes.has(wanted)) return word.toUpperCase();
  return names.find(([name]) => name === wanted)?.[1];
}

/** Countries whose names begin with the word, those first that do so in most languages. */
export function suggestCountryByPrefix(word: string): string[] {
  if (word.length < SHORTEST_PREFIX) return [];
  const wanted = word.toLowerCase();
  const counts = new Map<string, number>();
  for (const [name, code] of getCountryWords().names) {
    if (name.startsWith(wanted)) counts.set(code, (counts.get(code) ?? 0) + 1);
  }
  if (counts.size > MOST_SUGGESTED) return [];
  return [...counts].sort(([, one], [, other]) => other - one).map(([code]) => code);
}
