/**
 * The applets that the person's cards use, each with the fingerprint of the files that are here; an
 * empty text says that none have been fetched yet. The record outlives a sign-out, as the files do.
 */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

const store = openStore(MMKV_INSTANCE_IDS.APPLET_RESOURCES);

export const appletStorage = {
  get: (key: string): string | null => store.getString(key) ?? null,
  set: (key: string, fingerprint: string): void => store.set(key, fingerprint),
  delete: (key: string): void => void store.delete(key),
  isActive: (key: string): boolean => store.getString(key) !== undefined,

  /** Returns those that are used no more. */
  replaceActive(keys: ReadonlySet<string>): string[] {
    const dropped = store.getAllKeys().filter((key) => !keys.has(key));
    for (const key of dropped) store.delete(key);
    for (const key of keys) if (!appletStorage.isActive(key)) store.set(key, '');
    return dropped;
  },
};
