/** Ids of the key-value stores. Each store's content belongs to the area that uses it. */
export const MMKV_INSTANCE_IDS = {
  REDUX: 'orvik-redux-storage',
  EVENT: 'orvik-event-storage',
  CACHE: 'orvik-cache-storage',
  VERSION: 'orvik-version-storage',
  MIGRATION: 'orvik-migration-storage',
  INSTALLATION_CONTEXT: 'installation-context',
  INSTALLATION_TOKENS: 'installation-tokens',
  INSTALLATION_APPLIST: 'installation-applist',
  PUSH: 'push',
  NOTIFICATION_GUARD: 'notification-background-duplicate-guard',
  INSTALLATION_AUTH: 'installation-auth',
  INSTALLATION_LOCALE: 'installation-locale',
  RECEPTION: 'reception',
  BAG: 'orvik-bag-storage',
  SSO_COOKIE: 'orvik-sso-cookie-storage',
  DEFERRED_OPERATIONS: 'deferred-operations',
  PASSKEY_MAPPINGS: 'passkey-mappings',
  PASSKEY_PROMPTS: 'passkey-prompts',
  MOBILE_CHANGE: 'mobile-change',
  OFFER_RESERVATIONS: 'orvik-offer-reservations',
  OFFER_INTEGRATION: 'orvik-offer-integration',
  DISCOVER: 'discover',
  APPLET_RESOURCES: 'applet-resources',
  CLOCK_CACHE: 'orvik-clock-cache',
  SETTINGS: 'orvik-settings-storage',
  ENGAGEMENT: 'orvik-engagement-storage',
  /** Not a store but the beginning of an id: one store a media type. */
  USER_MEDIA_PREFIX: 'user-media-storage-',
  TEMP_IMAGE_CACHE: 'temp-image-cache',
  CALENDAR: 'orvik-calendar-storage',
} as const;
type StoreName = keyof typeof MMKV_INSTANCE_IDS;

/**
 * Whose the content of each store is. A person's is deleted when they leave the phone, an account's only with
 * the account; the phone's stays. What is kept for a process, such as onboarding, is deleted by whoever ends it.
 */
const OWNERS: Readonly<Record<StoreName, 'person' | 'account' | 'phone' | 'process'>> = {
  REDUX: 'person',
  EVENT: 'phone',
  // Holds some things of a person, too, which those who keep them there delete.
  CACHE: 'phone',
  VERSION: 'phone',
  MIGRATION: 'phone',
  INSTALLATION_CONTEXT: 'person',
  INSTALLATION_TOKENS: 'person',
  INSTALLATION_APPLIST: 'phone',
  PUSH: 'phone',
  NOTIFICATION_GUARD: 'person',
  INSTALLATION_AUTH: 'phone',
  INSTALLATION_LOCALE: 'phone',
  RECEPTION: 'process',
  BAG: 'person',
  SSO_COOKIE: 'person',
  DEFERRED_OPERATIONS: 'person',
  PASSKEY_MAPPINGS: 'account',
  PASSKEY_PROMPTS: 'person',
  MOBILE_CHANGE: 'person',
  OFFER_RESERVATIONS: 'person',
  OFFER_INTEGRATION: 'person',
  DISCOVER: 'person',
  APPLET_RESOURCES: 'phone',
  CLOCK_CACHE: 'phone',
  SETTINGS: 'phone',
  ENGAGEMENT: 'person',
  USER_MEDIA_PREFIX: 'person',
  TEMP_IMAGE_CACHE: 'person',
  CALENDAR: 'person',
};
const MEDIA_TYPES = ['images', 'videos', 'audio', 'files'];

/** Ids of the stores to be emptied when a person leaves the phone. */
export const PERSONAL_STORE_IDS: readonly string[] = Object.entries(MMKV_INSTANCE_IDS)
  .filter(([name]) => OWNERS[name as StoreName] === 'person')
  .flatMap(([, id]) => (id === MMKV_INSTANCE_IDS.USER_MEDIA_PREFIX ? MEDIA_TYPES.map((type) => id + type) : id));

/** Where the state store persists itself in the store REDUX. */
export const REDUX_PERSIST_KEY = 'orvik-redux-key';

/** Names of the entries in the phone's credential store, by domain. */
export const APP_STORAGE_KEYS = { DEVELOPER_SETTINGS: 'developer-settings' } as const;
export const AUTH_STORAGE_KEYS = {
  AUTH_TOKEN: 'auth-token',
  REFRESH_TOKEN: 'refresh-token',
  PASSKEY_MAPPINGS: 'passkey-mappings',
  ONBOARDED: 'onboarded',
} as const;
export const ENCRYPTION_STORAGE_KEYS = { MASTER_KEY: 'master-key', DATA_KEY: 'data-key' } as const;
