import { openKeyValueStore } from '@/platform/keyValue';
import type { KeyValueStore } from '@/platform/keyValue/types';
import { MMKV_INSTANCE_IDS } from './catalogue';
import { encryptionKeyFor } from './encryptionKeys';

const opened = new Map<string, KeyValueStore>();

/** Opens a store by its id with the id's own encryption key; one instance an id for the life of the process. */
export function openStore(id: string): KeyValueStore {
  const known = opened.get(id);
  if (known) return known;
  const store = openKeyValueStore(id, encryptionKeyFor(id));
  opened.set(id, store);
  return store;
}

export const reduxStorage = openStore(MMKV_INSTANCE_IDS.REDUX);
export const eventStorage = openStore(MMKV_INSTANCE_IDS.EVENT);
export const cacheStorage = openStore(MMKV_INSTANCE_IDS.CACHE);
export const themeStorage = openStore('theme');

type StoreName = Exclude<keyof typeof MMKV_INSTANCE_IDS, 'USER_MEDIA_PREFIX'>;

/** Every catalogued store by its member name; a store opens when it is first read, so that start-up pays for none. */
export const storageRegistry = Object.defineProperties(
  {},
  Object.fromEntries(
    Object.entries(MMKV_INSTANCE_IDS)
      .filter(([, id]) => !id.endsWith('-'))
      .map(([name, id]) => [name, { enumerable: true, get: () => openStore(id) }]),
  ),
) as Readonly<Record<StoreName, KeyValueStore>>;

export function getStorage(name: string): KeyValueStore | undefined {
  return Object.hasOwn(storageRegistry, name) ? storageRegistry[name as StoreName] : undefined;
}
