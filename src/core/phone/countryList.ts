/** The countries that a phone field offers, as its settings want them. */
import { type CountryData, getPhoneCountries } from './phoneCountries';

type Codes = readonly string[] | null;

export interface CountryOptions {
  readonly onlyCountries?: Codes;
  /** Counts where `onlyCountries` names none. */
  readonly excludeCountries?: Codes;
  /** They come first, in this order. */
  readonly countryOrder?: Codes;
  /** Names by lower-case code, in place of the usual ones. */
  readonly i18n?: Readonly<Partial<Record<string, string>>>;
}

const upper = (codes?: Codes): readonly string[] => (codes ?? []).map((code) => code.toUpperCase());

export function processCountries(options: CountryOptions, language: string): readonly CountryData[] {
  const { i18n } = options;
  const [only, excluded, order] = [options.onlyCountries, options.excludeCountries, options.countryOrder].map(upper);
  const place = (iso2: string) => (order?.includes(iso2) ? order.indexOf(iso2) : Number.MAX_SAFE_INTEGER);
  const { compare } = new Intl.Collator(language);
  return getPhoneCountries(language)
    .filter(({ iso2 }) => (only?.length ? only.includes(iso2) : !excluded?.includes(iso2)))
    .map((country) => ({ ...country, name: i18n?.[country.iso2.toLowerCase()] ?? country.name }))
    .sort((a, b) => place(a.iso2) - place(b.iso2) || compare(a.name, b.name));
}

export const getCountryByIso2 = (countries: readonly CountryData[], code: string): CountryData | null =>
  countries.find(({ iso2 }) => iso2 === code.toUpperCase()) ?? null;
