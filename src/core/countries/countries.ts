/**
 * What the app knows about countries: names, codes, flags, the order of a country picker and a
 * scored search. Every caller passes the language, almost always the app's.
 */
import { withoutAccents } from '@/core/util/text';
import { COUNTRY_ALPHA3, COUNTRY_DIAL_CODES, type CountryNames, SUPPORTED_COUNTRIES } from './codes';

export const GREATER_CHINA: readonly string[] = ['CN', 'HK', 'MO', 'TW'];
export const SOUTHEAST_ASIA: readonly string[] = ['SG', 'MY', 'ID', 'PH', 'TH', 'VN'];
export const EAST_ASIA: readonly string[] = ['JP', 'KR'];
export const COMMON_INTERNATIONAL: readonly string[] = ['US', 'CA', 'GB', 'AU', 'NZ'];

/** A country's nearest neighbours, in the order in which people there look for them. */
export const REGIONAL_GROUPS: Readonly<Partial<Record<string, readonly string[]>>> = {
  TW: ['HK', 'MO', 'CN'],
  CN: ['HK', 'MO', 'TW'],
  HK: ['MO', 'CN', 'TW'],
  MO: ['HK', 'CN', 'TW'],
  SG: ['MY', 'ID', 'TH', 'VN', 'PH'],
  MY: ['SG', 'ID', 'TH', 'VN', 'PH'],
  ID: ['SG', 'MY', 'TH', 'VN', 'PH'],
  TH: ['SG', 'MY', 'ID', 'VN', 'PH'],
  VN: ['SG', 'MY', 'TH', 'ID', 'PH'],
  PH: ['SG', 'MY', 'TH', 'ID', 'VN'],
  JP: ['KR'],
  KR: ['JP'],
  AU: ['NZ'],
  NZ: ['AU'],
};

/** A language's names are evaluated when they are first asked for, not when the app starts. */
const NAME_TABLES = {
  en: (): CountryNames => require('./names/en').COUNTRY_NAMES_EN,
  zhHans: (): CountryNames => require('./names/zhHans').COUNTRY_NAMES_ZH_HANS,
  zhHant: (): CountryNames => require('./names/zhHant').COUNTRY_NAMES_ZH_HANT,
  ja: (): CountryNames => require('./names/ja').COUNTRY_NAMES_JA,
  ko: (): CountryNames => require('./names/ko').COUNTRY_NAMES_KO,
  id: (): CountryNames => require('./names/id').COUNTRY_NAMES_ID,
  ms: (): CountryNames => require('./names/ms').COUNTRY_NAMES_MS,
} as const;

function tableOf(language: string): keyof typeof NAME_TABLES {
  const tag = language.toLowerCase();
  if (tag.startsWith('zh')) return /hant|tw|hk/.test(tag) ? 'zhHant' : 'zhHans';
  return (['ja', 'ko', 'id', 'ms'] as const).find((prefix) => tag.startsWith(prefix)) ?? 'en';
}

export const getCountryNames = (language: string): CountryNames => NAME_TABLES[tableOf(language)]();

/** Of several countries with one value the first stays: in a map the last entry of a key wins. */
const flipped = (table: Readonly<Partial<Record<string, string>>>): ReadonlyMap<string | undefined, string> =>
  new Map([...SUPPORTED_COUNTRIES].reverse().map((code) => [table[code], code]));

const countryByDialCode = flipped(COUNTRY_DIAL_CODES);
const countryByAlpha3 = flipped(COUNTRY_ALPHA3);

const nameIn = (names: CountryNames, code: string): string | undefined =>
  names[code.toUpperCase()] || getCountryNames('en')[code.toUpperCase()];

export const getCountryName = (code: string | null | undefined, language: string): string | undefined =>
  code ? nameIn(getCountryNames(language), code) || code : undefined;

export function getAllCountries(language: string): Array<{ code: string; name: string }> {
  const names = getCountryNames(language);
  const { compare } = new Intl.Collator(language);
  return SUPPORTED_COUNTRIES.map((code) => ({ code, name: nameIn(names, code) ?? code })).sort((a, b) =>
    compare(a.name, b.name),
  );
}

export const getCountrySelectData = (language: string): Array<{ iso2: string; name: string; flag: string }> =>
  getAllCountries(language).map(({ code, name }) => ({ iso2: code, name, flag: getFlagEmoji(code) }));

interface PhoneCountry {
  iso2: string;
  name: string;
  flag: string;
  dialCode: string;
  displayValue: string;
}

export const getPhoneCountrySelectData = (language: string): PhoneCountry[] =>
  getCountrySelectData(language).flatMap((country) => {
    const dialCode = COUNTRY_DIAL_CODES[country.iso2];
    return dialCode ? [{ ...country, dialCode, displayValue: `+${dialCode}` }] : [];
  });

/** The code of a country that is given by code or name; a text that is neither comes back as it is. */
export function getCountryCode(text: string | null | undefined, language: string): string | undefined {
  if (!text) return undefined;
  const wanted = text.trim().toUpperCase();
  if (/^[A-Z]{2}$/.test(wanted)) return wanted;
  for (const names of [getCountryNames(language), getCountryNames('en')]) {
    const match = Object.entries(names).find(([, name]) => name?.toUpperCase() === wanted);
    if (match) return match[0];
  }
  return text.trim();
}

export function getCountryISO2(code: string): string {
  const wanted = code.toUpperCase();
  return wanted.length === 2 ? wanted : (countryByAlpha3.get(wanted) ?? wanted);
}

export function getCountryISO3(code: string): string {
  const wanted = code.toUpperCase();
  return wanted.length === 3 ? wanted : (COUNTRY_ALPHA3[wanted] ?? wanted);
}

export const getDialCode = (code: string | null | undefined): string | undefined =>
  COUNTRY_DIAL_CODES[code?.trim().toUpperCase() ?? ''];

/**
 * Of the countries that share a dial code the first by its letters, for tables that have nothing else. Whoever has a
 * number asks `countryOfDigits`, as the screens do: +1 is not Antigua.
 */
export const getCountryByDialCode = (dialCode: string | null | undefined): string | undefined =>
  countryByDialCode.get(dialCode?.replace(/^\+/, '').trim() ?? '');

/** The two regional indicator signs that platforms draw as a flag. */
export const getFlagEmoji = (code: string): string =>
  Array.from(code.toUpperCase(), (letter) => String.fromCodePoint(127_397 + letter.charCodeAt(0))).join('');

/** The country itself, its neighbours, then the regions that matter there. */
export function getPreferredCountries(country: string): string[] {
  const regions = [
    [GREATER_CHINA, SOUTHEAST_ASIA, EAST_ASIA, COMMON_INTERNATIONAL],
    [SOUTHEAST_ASIA, GREATER_CHINA, EAST_ASIA, COMMON_INTERNATIONAL],
    [EAST_ASIA, GREATER_CHINA, SOUTHEAST_ASIA, COMMON_INTERNATIONAL],
  ].find(([own]) => own?.includes(country)) ?? [COMMON_INTERNATIONAL, SOUTHEAST_ASIA, GREATER_CHINA, EAST_ASIA];
  return [...new Set([country, ...(REGIONAL_GROUPS[country] ?? []), ...regions.flat()])];
}

const plain = (text = ''): string => withoutAccents(text).toLowerCase();

/** "uk" of United Kingdom. */
const initialsOf = (name: string): string => name.replace(/(\p{L})\p{L}*[^\p{L}]*/gu, '$1');

/** Codes of the countries that a person may mean, best match first. */
export function searchCountries(query: string, language: string): string[] {
  const text = plain(query).trim();
  if (!text) return [];
  const digits = text.replace(/^\+/, '');
  const names = getCountryNames(language);
  const englishNames = getCountryNames('en');

  const scoreOf = (supported: string): number => {
    const code = supported.toLowerCase();
    const dialCode = COUNTRY_DIAL_CODES[supported] ?? '';
    const name = plain(names[supported]);
    const englishName = plain(englishNames[supported]);
    if (code === text) return 100;
    if (code.startsWith(text)) return 80;
    if (dialCode === digits) return 90;
    if (dialCode.startsWith(digits)) return 75;
    if (text.length > 1 && [name, englishName].some((known) => initialsOf(known) === text)) return 72;
    if (name.startsWith(text)) return 70;
    if (name.includes(text)) return 50;
    if (englishName.startsWith(text)) return 60;
    return englishName.includes(text) ? 40 : 0;
  };

  return SUPPORTED_COUNTRIES.map((code) => ({ code, score: scoreOf(code) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .map(({ code }) => code);
}
