/**
 * The outside services that the app can use, by ids that are stored and sent and so never change,
 * and the words that providers describe themselves with.
 */

/** Remote providers are reached over the network, native ones are services of the phone. */
export const ProviderCategory = { REMOTE: 'remote', NATIVE: 'native' } as const;
export type ProviderCategory = (typeof ProviderCategory)[keyof typeof ProviderCategory];

export const RemoteProviderSubcategory = {
  GEOCODING: 'geocoding',
  ANALYTICS: 'analytics',
  PAYMENT: 'payment',
} as const;
export type RemoteProviderSubcategory = (typeof RemoteProviderSubcategory)[keyof typeof RemoteProviderSubcategory];

export const NativeProviderSubcategory = { NOTIFICATION: 'notification', MAP: 'map' } as const;
export type NativeProviderSubcategory = (typeof NativeProviderSubcategory)[keyof typeof NativeProviderSubcategory];

export const Provider = {
  HERE: 'here',
  GOOGLE: 'google',
  GAODE: 'gaode',
  /** The phone's own geocoder. */
  APPLE: 'apple',
  FALLBACK: 'fallback',
  STRIPE: 'stripe',
  /** The product's own stored value and vouchers. */
  RADERURO: 'raderuro',
  RAZER: 'razer',
  MYPAY: 'mypay',
  AIRWALLEX: 'airwallex',
  FIREBASE: 'firebase',
} as const;
export type Provider = (typeof Provider)[keyof typeof Provider];

export const NativeProvider = {
  FCM: 'fcm',
  APNS: 'apns',
  JPUSH: 'jpush',
  LOCAL: 'local',
  APPLE_MAPS: 'apple-maps',
  GOOGLE_MAPS: 'google-maps',
  GAODE_MAPS: 'gaode-maps',
  WAZE: 'waze',
  CITYMAPPER: 'citymapper',
  HERE_MAPS: 'here-maps',
  UBER: 'uber',
  LYFT: 'lyft',
  TRANSIT: 'transit',
} as const;
export type NativeProvider = (typeof NativeProvider)[keyof typeof NativeProvider];

type Subcategory = RemoteProviderSubcategory | NativeProviderSubcategory;

const { GEOCODING, ANALYTICS, PAYMENT } = RemoteProviderSubcategory;
const { NOTIFICATION, MAP } = NativeProviderSubcategory;

export const PROVIDER_SUBCATEGORY_MAP: Readonly<Record<Provider | NativeProvider, Subcategory>> = {
  here: GEOCODING,
  google: GEOCODING,
  gaode: GEOCODING,
  apple: GEOCODING,
  fallback: GEOCODING,
  stripe: PAYMENT,
  raderuro: PAYMENT,
  razer: PAYMENT,
  mypay: PAYMENT,
  airwallex: PAYMENT,
  firebase: ANALYTICS,
  fcm: NOTIFICATION,
  apns: NOTIFICATION,
  jpush: NOTIFICATION,
  local: NOTIFICATION,
  'apple-maps': MAP,
  'google-maps': MAP,
  'gaode-maps': MAP,
  waze: MAP,
  citymapper: MAP,
  'here-maps': MAP,
  uber: MAP,
  lyft: MAP,
  transit: MAP,
};

const holds = (ids: Readonly<Record<string, string>>, id: string): boolean => Object.values(ids).includes(id);

export const isNativeProvider = (id: string): id is NativeProvider => holds(NativeProvider, id);
export const isRemoteProvider = (id: string): id is Provider => holds(Provider, id);

/** Nothing for an id that the app does not know. */
export function getProviderCategory(id: string): ProviderCategory | undefined {
  if (isNativeProvider(id)) return ProviderCategory.NATIVE;
  return isRemoteProvider(id) ? ProviderCategory.REMOTE : undefined;
}

export const getProviderSubcategory = (id: string): Subcategory | undefined =>
  isNativeProvider(id) || isRemoteProvider(id) ? PROVIDER_SUBCATEGORY_MAP[id] : undefined;

export const PROVIDER_CATEGORY_MAP: Readonly<Partial<Record<string, ProviderCategory>>> = Object.fromEntries(
  Object.keys(PROVIDER_SUBCATEGORY_MAP).map((id) => [id, getProviderCategory(id)]),
);

/** What a provider may say that it can do. */
export const ProviderFeature = {
  HTTP_API: 'http_api',
  RATE_LIMITING: 'rate_limiting',
  CACHING: 'caching',
  RETRY_LOGIC: 'retry_logic',
  DEEP_LINKING: 'deep_linking',
  WEB_FALLBACK: 'web_fallback',
  PLATFORM_SPECIFIC: 'platform_specific',
  FORWARD_GEOCODING: 'forward_geocoding',
  REVERSE_GEOCODING: 'reverse_geocoding',
  BATCH_GEOCODING: 'batch_geocoding',
  ETA_CALCULATION: 'eta_calculation',
  NAVIGATION: 'navigation',
  TURN_BY_TURN: 'turn_by_turn',
  REAL_TIME_TRAFFIC: 'real_time_traffic',
  CHINA_MARKET: 'china_market',
  CHINESE_LOCALIZATION: 'chinese_localization',
  PUSH_NOTIFICATIONS: 'push_notifications',
  LOCAL_NOTIFICATIONS: 'local_notifications',
  RICH_NOTIFICATIONS: 'rich_notifications',
  CARD_PAYMENTS: 'card_payments',
  DIGITAL_WALLETS: 'digital_wallets',
  STORED_VALUE: 'stored_value',
  PAYMENT_PROCESSING: 'payment',
  CREDENTIAL_VALIDATION: 'credential-validation',
  CARD_PAYMENT: 'card-payment',
  APPLE_PAY: 'apple-pay',
  GOOGLE_PAY: 'google-pay',
  EVENT_TRACKING: 'event_tracking',
  USER_ANALYTICS: 'user_analytics',
  CUSTOM_EVENTS: 'custom_events',
} as const;
export type ProviderFeature = (typeof ProviderFeature)[keyof typeof ProviderFeature];

export const PlatformSupport = {
  IOS_ONLY: 'ios_only',
  ANDROID_ONLY: 'android_only',
  CROSS_PLATFORM: 'cross_platform',
  WEB_ONLY: 'web_only',
} as const;
export type PlatformSupport = (typeof PlatformSupport)[keyof typeof PlatformSupport];

/** Both ways: a priority by its name, a name by its priority. */
export const ProviderPriority = {
  PRIMARY: 1,
  SECONDARY: 2,
  TERTIARY: 3,
  FALLBACK: 4,
  1: 'PRIMARY',
  2: 'SECONDARY',
  3: 'TERTIARY',
  4: 'FALLBACK',
} as const;

export const ProviderEnvironment = {
  DEVELOPMENT: 'development',
  STAGING: 'staging',
  PRODUCTION: 'production',
} as const;
export type ProviderEnvironment = (typeof ProviderEnvironment)[keyof typeof ProviderEnvironment];

/** Milliseconds. */
export const DEFAULT_TIMEOUTS = {
  GEOCODING: 5000,
  PAYMENT: 30_000,
  ANALYTICS: 10_000,
  NOTIFICATION: 15_000,
  NAVIGATION: 10_000,
} as const;

export const DEFAULT_RETRIES = { GEOCODING: 3, PAYMENT: 2, ANALYTICS: 1, NOTIFICATION: 2, NAVIGATION: 1 } as const;
