/**
 * The languages, countries and currency that the app goes by.
 *
 * There are two countries. Places, maps and what is offered go by the one where the phone is: that of the last
 * position, else that of the person's number, else the device's region. Money, numbers and their notation go by the
 * person's home: that of their number, wherever they travel.
 *
 * The answers are kept in a store, so that the next start knows them at once. Every change reaches memory and store
 * before it is published: this module follows its own event and must find the country already in place.
 */

import { getCurrencyForCountry } from '@/core/countries/currencies';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getBestLanguageMatch, type Language } from '@/core/i18n/languages';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { noticeDeviceZone } from '@/core/time/zones';
import { appState } from '@/platform/appState';
import { localeFacts } from '@/platform/localeFacts';

export interface Locale {
  /** The device's preferred language tags, most wanted first; never empty. */
  languages: string[];
  /** Two capital letters. */
  country: string;
  currency: string;
  timeZone: string;
  useMetric: boolean;
  calendar: string;
  numberFormat: { decimalSeparator: string; groupingSeparator: string };
}

/** What the locale asks of the location services; they register at their start. */
export interface LocationSource {
  getLocationInfo(): Promise<{ country: string | null; accuracy: number | null }>;
  getLocationMonitoringStatus(): { isMonitoring: boolean; lastKnownCountry: string | null };
}

interface LocaleEntry {
  locale: Locale;
  timestamp: number;
}

const SOURCE = 'locale';
const DEFAULT_COUNTRY = 'US';
const DEFAULT_CURRENCY = 'USD';
const REFRESH_INTERVAL_MS = 1_800_000;
/** A position less accurate than this, in metres, may lie across a border. */
const ACCURACY_BOUND = 1000;
/** Positions fail indoors and at night. Who gives none for longer may have gone home. */
const POSITION_LASTS_MS = 86_400_000;

const KEYS = {
  country: 'current-country',
  residence: 'residence-country',
  located: 'located-country',
  locatedAt: 'located-at',
  language: 'current-language',
  currency: 'current-currency',
  entry: 'locale-info',
} as const;

const FALLBACK: Locale = {
  languages: ['en'],
  country: DEFAULT_COUNTRY,
  currency: DEFAULT_CURRENCY,
  timeZone: 'UTC',
  useMetric: true,
  calendar: 'gregorian',
  numberFormat: { decimalSeparator: '.', groupingSeparator: ',' },
};

const log = logger('Locale');
const store = openStore(MMKV_INSTANCE_IDS.INSTALLATION_LOCALE);

let remembered: LocaleEntry | null = null;
let lastRefreshEnded = 0;
let isRefreshing = false;
let isListening = false;
let locationSource: LocationSource | null = null;

export function setLocationSource(source: LocationSource | null): void {
  locationSource = source;
}

const isCountryCode = (value: unknown): value is string => typeof value === 'string' && /^[A-Z]{2}$/.test(value);

/** Nobody who asks for the locale can do anything about a failure here. */
function guarded<T>(message: string, work: () => T, fallback: T): T {
  try {
    return work();
  } catch (cause) {
    log.debug(message, undefined, cause);
    return fallback;
  }
}

// --- the device

function getPreferredLanguages(): string[] {
  const tags = guarded('Failed to read the languages', () => localeFacts.languageTags().filter(Boolean), []);
  return tags.length > 0 ? tags : FALLBACK.languages;
}

function getDeviceCountry(): string {
  const country = localeFacts.country();
  if (isCountryCode(country)) return country;
  log.warn(`Invalid device country '${country}', using ${DEFAULT_COUNTRY}`);
  return DEFAULT_COUNTRY;
}

function getDeviceLocale(): Locale {
  const read = (): Locale => {
    const { decimalSeparator, groupingSeparator } = localeFacts.numberFormat();
    return {
      languages: getPreferredLanguages(),
      country: getDeviceCountry(),
      currency: localeFacts.currencies()[0] ?? DEFAULT_CURRENCY,
      timeZone: localeFacts.timeZone(),
      useMetric: localeFacts.usesMetricSystem(),
      calendar: localeFacts.calendar(),
      numberFormat: { decimalSeparator: decimalSeparator || '.', groupingSeparator: groupingSeparator || ',' },
    };
  };
  return guarded('Failed to read the device locale', read, FALLBACK);
}

// --- the store

function setCountry(code: string): void {
  const country = isCountryCode(code) ? code : DEFAULT_COUNTRY;
  if (country !== code) log.warn(`Invalid country '${code}', using ${DEFAULT_COUNTRY}`);
  guarded('Failed to cache country', () => store.set(KEYS.country, country), undefined);
}

function setCurrency(currency: string): void {
  guarded('Failed to cache currency', () => store.set(KEYS.currency, currency), undefined);
}

function setLanguage(tags: readonly string[]): Language {
  const update = (): Language => {
    const language = getBestLanguageMatch(tags);
    if (store.getString(KEYS.language) !== language) {
      store.set(KEYS.language, language);
      globalEventEmitter.emit(Events.INSTALLATION_LANGUAGE_UPDATED, { language }, SOURCE);
    }
    return language;
  };
  return guarded('Failed to cache language', update, 'en');
}

function readEntry(): LocaleEntry | null {
  const read = (): LocaleEntry | null => {
    const entry: LocaleEntry | null = JSON.parse(store.getString(KEYS.entry) ?? 'null');
    return entry?.locale?.languages?.length ? entry : null;
  };
  return guarded('Failed to read locale info', read, null);
}

function remember(locale: Locale, timestamp = Date.now()): void {
  remembered = { locale, timestamp };
}

function setLocaleInfo(locale: Locale): void {
  const entry: LocaleEntry = { locale, timestamp: Date.now() };
  guarded('Failed to cache locale info', () => store.set(KEYS.entry, JSON.stringify(entry)), undefined);
}

/** A locale as a whole: in memory first, then in the store. */
function adopt(locale: Locale): void {
  remember(locale);
  setCountry(locale.country);
  setLanguage(locale.languages);
  setCurrency(locale.currency);
  setLocaleInfo(locale);
}

/** Another country under the same device settings. */
function adoptCountry(country: string, timestamp?: number): void {
  const currency = resolveCurrency(country, remembered?.locale.currency);
  setCountry(country);
  setCurrency(currency);
  if (!remembered) return;
  remember({ ...remembered.locale, country, currency }, timestamp);
  setLocaleInfo(remembered.locale);
}

// --- the rules

function noteLocated(country: string): void {
  const note = (): void => {
    store.set(KEYS.located, country);
    store.set(KEYS.locatedAt, Date.now());
  };
  guarded('Failed to note where the phone is', note, undefined);
}

function getLocatedCountry(): string | undefined {
  // Either way: the server may have set back a clock that was ahead.
  const age = Math.abs(Date.now() - (store.getNumber(KEYS.locatedAt) ?? 0));
  return age < POSITION_LASTS_MS ? store.getString(KEYS.located) : undefined;
}

const resolveCountry = (deviceCountry?: string): string =>
  getLocatedCountry() || store.getString(KEYS.residence) || (deviceCountry ?? getDeviceCountry());

const resolveCurrency = (country: string, fallback = getDeviceLocale().currency): string =>
  getCurrencyForCountry(store.getString(KEYS.residence) || country) ?? fallback;

async function locate(): Promise<void> {
  const { country = null, accuracy } = (await locationSource?.getLocationInfo()) ?? {};
  if (!isCountryCode(country) || typeof accuracy !== 'number') return;
  // A position that may lie across a border can only confirm what is known.
  if (accuracy < ACCURACY_BOUND || country === getLocatedCountry()) noteLocated(country);
}

function publishCountry(country: string, previousCountry: string): void {
  globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country, previousCountry }, SOURCE);
}

async function refresh(): Promise<void> {
  try {
    const device = getDeviceLocale();
    await locate().catch((cause) => log.debug('Nobody knows where the phone is', undefined, cause));
    const country = resolveCountry(device.country);
    // Read after the wait: a locale that was put in memory meanwhile counts.
    const previousCountry = remembered?.locale.country;
    adopt({ ...device, country, currency: resolveCurrency(country, device.currency) });
    if (!previousCountry || previousCountry === country) return;
    const monitor = locationSource?.getLocationMonitoringStatus();
    const isAnnounced = monitor?.isMonitoring && monitor.lastKnownCountry === country;
    if (!isAnnounced) publishCountry(country, previousCountry);
  } finally {
    lastRefreshEnded = Date.now();
    isRefreshing = false;
  }
}

function refreshInBackground(): void {
  if (isRefreshing) return;
  isRefreshing = true;
  refresh().catch((cause) => log.debug('Locale refresh failed', undefined, cause));
}

function followDevice(): void {
  const check = (): void => {
    const languages = getPreferredLanguages();
    remembered ??= readEntry();
    const known = remembered?.locale.languages ?? [];
    if (known.length === languages.length && known.every((tag, index) => tag === languages[index])) return;
    // A browser takes long to tell the rest, and this runs while the app starts.
    const device = getDeviceLocale();
    const country = resolveCountry(device.country);
    adopt({ ...device, country, currency: resolveCurrency(country, device.currency) });
  };
  guarded('Error detecting locale change', check, undefined);
}

// --- what the app uses

/** Knows the locale at once from the last time, and refreshes it now and then without being waited for. */
export async function initializeLocale(): Promise<Locale> {
  try {
    remembered ??= readEntry();
    if (Date.now() - lastRefreshEnded > REFRESH_INTERVAL_MS) refreshInBackground();
    if (remembered) {
      syncAppLanguage();
      return remembered.locale;
    }
  } catch (cause) {
    log.debug('Locale detection failed', undefined, cause);
  }
  const device = getDeviceLocale();
  remember(device);
  setLanguage(device.languages);
  return device;
}

/** The app language always follows the device's languages. */
export const syncAppLanguage = (): Language => setLanguage(getPreferredLanguages());

/** The country of the person's phone number; null or an invalid code forgets it. */
export function setResidenceCountry(code: string | null): void {
  const update = (): void => {
    const residence = code?.toUpperCase();
    if (isCountryCode(residence)) store.set(KEYS.residence, residence);
    else store.delete(KEYS.residence);

    const previousCountry = getCountry();
    const country = resolveCountry();
    adoptCountry(country, remembered?.timestamp);
    // The next look at the locale asks for the position again, which goes before the residence.
    lastRefreshEnded = 0;
    if (country !== previousCountry) publishCountry(country, previousCountry);
  };
  guarded('Failed to set residence country', update, undefined);
}

/** Follows the device's settings, the position and its permission for the life of the process. */
export function setupLocaleChangeListener(): void {
  if (isListening) return;
  isListening = true;
  const setUp = (): void => {
    appState.watch((phase) => {
      if (phase !== 'active') return;
      noticeDeviceZone();
      followDevice();
    });
    followDevice();
    globalEventEmitter.on(Events.PERMISSION_STATUS_CHANGED, ({ feature, status }) => {
      if (feature !== PermissionFeature.LOCATION || status !== PermissionStatus.ALLOWED) return;
      lastRefreshEnded = 0;
      refreshInBackground();
    });
    globalEventEmitter.on(Events.LOCATION_COUNTRY_CHANGED, ({ country }) => {
      // Its own news is in place already; what others tell comes from a position.
      if (!isCountryCode(country) || country === remembered?.locale.country) return;
      noteLocated(country);
      adoptCountry(country);
    });
  };
  guarded('Setup failed', setUp, undefined);
}

/** Where the phone is. */
export function getCountry(): string {
  const country = guarded('getCountry() failed', () => store.getString(KEYS.country), undefined);
  return isCountryCode(country) ? country : DEFAULT_COUNTRY;
}

/** Where the person is at home. As long as nobody knows their number, that is where the phone is. */
export const getHomeCountry = (): string =>
  guarded('getHomeCountry() failed', () => store.getString(KEYS.residence), undefined) || getCountry();

export const getLanguage = (): Language =>
  guarded('getLanguage() failed', () => getBestLanguageMatch([store.getString(KEYS.language) ?? 'en']), 'en');

export const getLocaleInfo = (): Locale | null => readEntry()?.locale ?? null;

/** The tag by which dates and money are written: the first device language, with the region of home if it has none. */
export function getRegionalLocale(): string {
  // At the first start of all nothing is stored yet.
  const [language = 'en'] = (remembered?.locale ?? getLocaleInfo())?.languages ?? [];
  const tag = language.includes('-') ? language : `${language}-${getHomeCountry()}`;
  // Android's formatters take Taiwan's own dollar for a foreign one unless the script is named.
  return tag === 'zh-TW' ? 'zh-Hant-TW' : tag;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.INSTALLATION_LANGUAGE_UPDATED]: { language: string };
    [Events.LOCATION_COUNTRY_CHANGED]: { country: string; previousCountry?: string | null; position?: object };
  }
}
