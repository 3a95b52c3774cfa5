/** Which geocoders are asked in which country, in this order: each service knows some regions better. */
import { app } from '@/core/device/deviceFacts';
import { getCountry } from '@/core/locale/locale';
import { Provider } from '@/core/providers/vocabulary';

const { GOOGLE, HERE, GAODE, APPLE, FALLBACK } = Provider;

type Region = 'CN' | 'US' | 'EU' | 'APAC' | 'DEFAULT';
type Priorities = Readonly<Record<Region, readonly Provider[]>>;

export const REGIONAL_PRIORITIES: Priorities = {
  CN: [GAODE, HERE, APPLE, GOOGLE, FALLBACK],
  US: [APPLE, GOOGLE, HERE, FALLBACK],
  EU: [HERE, GOOGLE, APPLE, FALLBACK],
  APAC: [GOOGLE, HERE, APPLE, FALLBACK],
  DEFAULT: [APPLE, HERE, GOOGLE, FALLBACK],
};

/** Without the fallback: it has nothing to suggest. */
export const AUTOCOMPLETE_PRIORITIES: Priorities = {
  CN: [GAODE, APPLE, GOOGLE, HERE],
  US: [APPLE, GOOGLE, HERE],
  EU: [APPLE, HERE, GOOGLE],
  APAC: [GOOGLE, HERE, APPLE],
  DEFAULT: [GOOGLE, HERE, APPLE],
};

/** Builds for China never ask by country. */
const CHINA_BUILD = { geocoding: [GAODE, HERE, GOOGLE, FALLBACK], autocomplete: [GAODE, GOOGLE, HERE] } as const;

const COUNTRIES: Readonly<Record<Exclude<Region, 'DEFAULT'>, readonly string[]>> = {
  CN: ['CN'],
  APAC: 'SG HK TW MY AU JP KR NZ PH ID TH VN'.split(' '),
  EU: 'GB DE FR IT ES NL BE CH AT SE NO DK FI PL PT CZ HU RO GR IE SK HR LU SI'.split(' '),
  US: ['US', 'CA'],
};

const regionOf = (country: string): Region =>
  (['CN', 'APAC', 'EU', 'US'] as const).find((region) => COUNTRIES[region].includes(country.toUpperCase())) ??
  'DEFAULT';

type GeocodingKind = 'geocoding' | 'autocomplete';

export function getProviderPriority(kind: GeocodingKind, country: string = getCountry()): Provider[] {
  if (app.isCN) return [...CHINA_BUILD[kind]];
  const priorities = kind === 'autocomplete' ? AUTOCOMPLETE_PRIORITIES : REGIONAL_PRIORITIES;
  // The phone's own geocoder is asked by name only.
  return priorities[regionOf(country)].filter((name) => name !== APPLE);
}
