/**
 * Address records as the lines that the app shows and sends, and as the values of the address form.
 *
 * Order and punctuation follow the country and the script: East Asian addresses run from the largest
 * part to the smallest without blanks, and the same country's addresses in Latin letters do not.
 */
import { getCountryName } from '@/core/countries/countries';
import type { Language } from '@/core/i18n/languages';
import { getAppConfig } from '@/core/settings/baseSettings';
import { substituteUri } from '@/core/util/templates';
import { detectLanguage, isNumberOnly } from '@/core/util/text';
import { ADDRESS_FORMATS, ADMIN_SUFFIXES, type AddressFormat, COUNTRY_NAME_PREFIXES } from './addressFormats';

const PARTS = ['state', 'city', 'district', 'street', 'house', 'unit', 'level', 'postCode'] as const;
type Part = (typeof PARTS)[number];

/** A stored address or a geocoded one. */
type InputAddress = { readonly [Field in Part | 'country']?: string | null };

/** `country` is the name, `unitNo` unit and floor in one text; a part that the address lacks is absent. */
export type AddressComponents = { [Field in Part | 'country' | 'unitNo']?: string };

export interface ResolvedAddress extends AddressFormat {
  components: AddressComponents;
}

const isLocal = (script: Language): boolean => script !== 'en';

/** "en" stands for Latin letters, whatever the language. */
export function detectAddressScript(text: string, country: string): Language {
  const language = detectLanguage(text);
  return language === 'zh-Hant' && country === 'CN' ? 'zh-Hans' : language;
}

function getFormatConfig(country: string, isLocalScript: boolean): AddressFormat {
  if (country === 'HK' || country === 'MO') return isLocalScript ? ADDRESS_FORMATS.HK : ADDRESS_FORMATS.HK_EN;
  const formats: Readonly<Partial<Record<string, AddressFormat>>> = ADDRESS_FORMATS;
  return formats[country] ?? (isLocalScript ? ADDRESS_FORMATS.CN : ADDRESS_FORMATS.US);
}

/** Parts that a template puts side by side. Two numbers would read as one: 12之3 and 5樓 are no 35th floor. */
function joinParts(parts: readonly string[], script: Language): string {
  if (script === 'en') return parts.join(', ');
  if (script === 'ko') return parts.join(' ');
  return parts.reduce((text, part) => (/\d$/.test(text) && /^\d/.test(part) ? `${text} ${part}` : text + part), '');
}

/** Leaves no marks of missing parts. */
function applyTemplate(template: string, components: AddressComponents, script: Language): string {
  const values: Readonly<Partial<Record<string, string>>> = components;
  const valuesOf = (placeholders: string): string[] =>
    placeholders
      .slice(1, -1)
      .split('}{')
      .flatMap((name) => values[name] ?? []);
  return (
    template
      .replace(/(?:\{[^}]+\})+/g, (placeholders) => joinParts(valuesOf(placeholders), script))
      .replace(/,(?:\s*,)+/g, ',')
      // Each from the beginning of its blanks: from every single one, thousands of them would take minutes.
      .replace(/(?<!\s)\s+,/g, ',')
      .replace(/^[\s,]+|(?<![\s,])[\s,]+$/g, '')
      .replace(/\s{2,}/g, ' ')
  );
}

/** Digits alone get the sign for "number" in the way of the place. */
function normaliseCJKHouseNumber(house: string, country: string, street = ''): string {
  const language = detectLanguage(street);
  if (!isNumberOnly(house) || (language !== 'ja' && language !== 'zh-Hant')) return house;
  return house + (language === 'ja' || country === 'CN' || country === 'JP' ? '号' : '號');
}

/** The longest of the names goes that the text begins with. */
function withoutStart(text: string, names: readonly string[]): string {
  const [start = ''] = names.filter((name) => text.startsWith(name)).sort((one, other) => other.length - one.length);
  return text.slice(start.length);
}

/** What is left of a street that is called after a region: 台灣大道, 香港仔大道, 上海東路. */
const REST_OF_NAME = /^(?:[東西南北中东]?(?:大道|路|街|道)|大街|仔)/;
/** A road is called after 上海, never after 上海市: there, 东路 is a name of its own. */
const SIDE_OF_CITY = /[省市区區县縣][東西南北中东](?:大道|路|街|道)/;

function withoutRegion(street: string, names: readonly string[]): string {
  const rest = withoutStart(street, names).trimStart();
  const isCalledAfterRegion = REST_OF_NAME.test(rest) && !SIDE_OF_CITY.test(street);
  return isCalledAfterRegion ? street : rest;
}

const withSuffixes = (name = '', suffixes: readonly string[]): string[] =>
  name ? [name, ...suffixes.filter((suffix) => !name.endsWith(suffix)).map((suffix) => name + suffix)] : [];

/**
 * East Asian streets often come as the whole address. Latin ones don't, and may well be called
 * after their city: "Washington Avenue" in Washington keeps its name.
 */
function withoutRegions(street: string, { state, city, district }: AddressComponents, country: string): string {
  if (!isLocal(detectLanguage(street))) return street;
  return [
    COUNTRY_NAME_PREFIXES[country] ?? [],
    withSuffixes(state, ADMIN_SUFFIXES.province),
    withSuffixes(city, ADMIN_SUFFIXES.city),
    withSuffixes(district, ADMIN_SUFFIXES.district),
  ].reduce(withoutRegion, street);
}

/** The country's order tells whether the number stands before the street or after it. */
function withoutHouse(street: string, house: string, country: string): string {
  const { streetCity } = getFormatConfig(country, isLocal(detectLanguage(street)));
  const [, separator] = /\{house\}([^{]*)\{street\}/.exec(streetCity) ?? [];
  if (separator !== undefined) return withoutStart(street, [house + separator]);
  return street.endsWith(house) ? street.slice(0, -house.length) : street;
}

/** The street alone, where the text repeats what stands in the other parts. */
function cleanStreet(
  street: string,
  components: AddressComponents,
  country: string,
  postCode = '',
): string | undefined {
  const own = withoutStart(withoutRegions(street, components, country), [postCode]);
  const { house } = components;
  return (house ? withoutHouse(own, house, country) : own).trim() || undefined;
}

interface UnitFormat {
  full: string;
  floor: string;
  unit: string;
}

function getUnitFormat(country: string, isLocalScript: boolean): UnitFormat {
  const formats: { Default: UnitFormat } & Partial<Record<string, UnitFormat>> = getAppConfig().place.unitFormat;
  const hasTwo = country === 'HK' || country === 'MO';
  return formats[hasTwo && !isLocalScript ? `${country}_EN` : country] ?? formats.Default;
}

/** Whether a text already holds signs of the template, such as "#" or "Flat". */
const isFormatted = (text: string, template: string): boolean =>
  [...template.replace(/\{(?:floor|unit)\}/g, '')].some((sign) => text.includes(sign));

/** Unit and floor in one text, the way the country writes them; nothing without either. */
export function formatUnitLevel(floor = '', unit = '', country = '', isLocalScript = false): string | undefined {
  if (!floor && !unit) return undefined;
  const format = getUnitFormat(country, isLocalScript);
  if (floor && unit) return substituteUri(format.full, { floor, unit });
  const [value, template] = unit ? [unit, format.unit] : [floor, format.floor];
  if (isFormatted(value, format.full) || isFormatted(value, template)) return value;
  return substituteUri(template, { floor, unit });
}

function describe(address: InputAddress, code: string, script: Language): AddressComponents {
  const { country, state, city, district, street, house, unit, level, postCode } = address;
  const regions = {
    country: getCountryName(country, script),
    state: state || undefined,
    city: city || undefined,
    district: district || undefined,
    house: house ? normaliseCJKHouseNumber(house, code, street ?? '') : undefined,
  };
  return {
    ...regions,
    street: street ? cleanStreet(street, regions, code, postCode ?? '') : undefined,
    unit: unit || undefined,
    level: level || undefined,
    unitNo: (unit ?? level) ? formatUnitLevel(level ?? '', unit ?? '', code, isLocal(script)) : undefined,
    postCode: postCode || undefined,
  };
}

export function resolveAddress(address: InputAddress): ResolvedAddress;
export function resolveAddress(address: InputAddress | null | undefined): Partial<ResolvedAddress>;
export function resolveAddress(address: InputAddress | null | undefined): Partial<ResolvedAddress> {
  if (!address) return { components: {} };
  const code = (address.country || 'US').toUpperCase();
  // Of the lines' own parts only: a label in another script must not turn the address around.
  const script = detectAddressScript(PARTS.map((part) => address[part] ?? '').join(''), code);
  const components = describe(address, code, script);
  const format = getFormatConfig(code, isLocal(script));
  const line = (name: keyof AddressFormat): string => applyTemplate(format[name], components, script);
  return {
    local: line('local'),
    short: line('short'),
    international: line('international'),
    streetCity: line('streetCity'),
    streetUnit: line('streetUnit'),
    components,
  };
}

/** Of the languages that a country's addresses are written in, the given one or the usual one. */
export function getPreferredAddressLanguage(country: string | null | undefined, language = 'en'): string {
  const languages: Readonly<Partial<Record<string, readonly string[]>>> = getAppConfig().address.language;
  const usual = languages[country?.toUpperCase() ?? ''] ?? languages.DEFAULT ?? [];
  return usual.includes(language) ? language : (usual[0] ?? language);
}
