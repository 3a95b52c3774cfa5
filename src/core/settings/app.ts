import { SUPPORTED_LANGUAGES } from '@/core/i18n/languages';
import { buildSettings } from './buildSettings';

const { domain, legalOrigin } = buildSettings;

const pageByLanguage = (page: string): Readonly<Record<string, string>> =>
  Object.fromEntries(SUPPORTED_LANGUAGES.map((language) => [language, `${legalOrigin}/legal/${page}/${language}`]));

/** How much travels at once, and what a run without further instructions takes along. */
const sync = {
  timeout: 30_000,
  fetchModels: ['Person', 'Preference', 'Card', 'Offer', 'Reward', 'Place', 'WidgetData'],
  syncUpModels: ['Person', 'Preference', 'Card', 'Place', 'WidgetData'],
  /** `minInterval` is in minutes. */
  backgroundFetch: { enabled: true, minInterval: 2880, timeout: 10_000 },
  batchLimit: 100,
  place: { batchSize: 50, concurrency: 3 },
};

/** Forms that a card master picks by name; fields are those of the card form catalogue. */
const formTemplates = {
  cardNumber: { fields: ['cardNumber', 'displayName', 'startTime', 'endTime'], required: ['cardNumber'] },
  /** Cards that a person types in: only what is on the card, and nothing that must be. */
  ownCard: { fields: ['cardName', 'cardNumber', 'displayName', 'startTime', 'endTime', 'note'], required: [] },
  contact: {
    fields: ['familyName', 'givenName', 'mobile', 'email', 'policy'],
    required: ['familyName', 'givenName', 'mobile', 'policy'],
  },
  profile: {
    fields: ['familyName', 'givenName', 'gender', 'birth', 'mobile', 'email', 'emailOptIn', 'policy'],
    required: ['familyName', 'givenName', 'birth', 'mobile', 'email', 'policy'],
  },
};

/** Languages that a country's addresses are written in, the usual one first. */
const addressLanguages = {
  CN: ['zh-Hans'],
  HK: ['zh-Hant', 'en'],
  MO: ['zh-Hant', 'en'],
  TW: ['zh-Hant', 'en'],
  JP: ['ja', 'en'],
  KR: ['ko', 'en'],
  ID: ['id', 'en'],
  MY: ['ms', 'en'],
  DEFAULT: ['en'],
};

const CHINESE_UNIT = { full: '{floor}樓{unit}室', floor: '{floor}樓', unit: '{unit}室' };
const FLAT = { full: 'Flat {unit}, {floor}/F', floor: '{floor}/F', unit: 'Flat {unit}' };

/** How floor and unit are written, by country; "_EN" marks the English form where both are in use. */
const unitFormats = {
  Default: { full: 'No.{unit}, {floor}/F', floor: '{floor}/F', unit: 'No.{unit}' },
  SG: { full: '#{floor}-{unit}', floor: '#{floor}', unit: '#{unit}' },
  CN: { full: '{floor}层{unit}室', floor: '{floor}层', unit: '{unit}室' },
  TW: CHINESE_UNIT,
  HK: CHINESE_UNIT,
  HK_EN: FLAT,
  MO: CHINESE_UNIT,
  MO_EN: FLAT,
  JP: { full: '{floor}階 {unit}号室', floor: '{floor}階', unit: '{unit}号室' },
  KR: { full: '{floor}층 {unit}호', floor: '{floor}층', unit: '{unit}호' },
};

export const APP_SETTINGS = {
  app: { secret: buildSettings.appSecret, permissionCooldownHours: 168 },
  /** Other apps to look for, by country; "*" stands for all of them. */
  apps: { '*': [] as string[] },
  sync,
  restore: { fetchPlaceListThreshold: 50 },
  location: {
    /** Metres; farther away, travel times are for driving. */
    walkingDistance: 400,
    providers: {
      google: { appKey: buildSettings.googleMapsKey },
      here: { appKey: buildSettings.hereMapsKey },
      gaode: { appKey: buildSettings.gaodeMapsKey },
    },
  },
  card: { formTemplates },
  installLink: { baseUrl: `https://app.${domain}` },
  legal: { termsOfService: pageByLanguage('terms'), privacyPolicy: pageByLanguage('privacy') },
  region: { max: 5, common: ['SG', 'MY', 'ID', 'HK', 'TW', 'JP', 'KR'] },
  support: { email: `support@${domain}` },
  preference: { scan: true },
  /** Whatever lies on the code host, or on one below it, is a code of ours. On the others codes and links mix. */
  ownCodes: { host: `code.${domain}`, otherHosts: ['app', 'app-test', 'code-test'].map((name) => `${name}.${domain}`) },
  /** Codes without a strong check digit count only when several camera frames agree. */
  scan: { validation: { times: 3, types: ['CODE_39', 'CODABAR', 'ITF'] } },
  address: { language: addressLanguages },
  place: { unitFormat: unitFormats },
};
