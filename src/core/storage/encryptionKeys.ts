import { MMKV_INSTANCE_IDS } from './catalogue';

/**
 * Keys of the encrypted stores. A build sets its own through the environment; the defaults are
 * the keys that installed apps encrypted their stores with, so changing one locks them out.
 * Expo writes the variables into the bundle only when they are spelled out like this.
 */
const KEYS: Readonly<Record<string, string>> = {
  [MMKV_INSTANCE_IDS.EVENT]: process.env.EXPO_PUBLIC_EVENT_STORE_KEY || 'mubla-tosk-flarnigo-yeppa-quiz',
  [MMKV_INSTANCE_IDS.SETTINGS]: process.env.EXPO_PUBLIC_SETTINGS_STORE_KEY || 'vorto-plimsy-gandulo-rexa-bimtoqz',
  [MMKV_INSTANCE_IDS.OFFER_RESERVATIONS]:
    process.env.EXPO_PUBLIC_OFFER_RESERVATION_STORE_KEY || 'hulbo-quastimoner-flizzart-woq-pandyx',
};

/** The one key of an encrypted store; undefined for a store that is kept in the clear. */
export function encryptionKeyFor(storeId: string): string | undefined {
  return KEYS[storeId];
}
