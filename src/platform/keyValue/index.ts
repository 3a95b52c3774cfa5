import AsyncStorage from '@react-native-async-storage/async-storage';
import { createMMKV } from 'react-native-mmkv';
import { decodeValue, encodeValue } from './kinds';
import type { KeyValueStore, LegacyStorage, OpenKeyValueStore } from './types';

/** The library's cipher uses this many bytes of a key and refuses longer ones. */
const KEY_BYTES = 16;

export const openKeyValueStore: OpenKeyValueStore = (id, encryptionKey): KeyValueStore => {
  const store = createMMKV({ id, encryptionKey: encryptionKey?.slice(0, KEY_BYTES) });

  // The library does not know a value's kind. Numbers and booleans that earlier versions of
  // the app wrote without our mark read as no text or an empty one: those it decodes itself.
  const read = <T>(key: string, isWanted: (value: unknown) => value is T, readUnmarked: () => T | undefined) => {
    const text = store.getString(key);
    if (!text) return readUnmarked();
    const value = decodeValue(text);
    return isWanted(value) ? value : undefined;
  };

  return {
    id,
    get size() {
      return store.byteSize;
    },
    set: (key, value) => store.set(key, encodeValue(value)),
    getString: (key) =>
      read(
        key,
        (value) => typeof value === 'string',
        () => store.getString(key),
      ),
    getNumber: (key) =>
      read(
        key,
        (value) => typeof value === 'number',
        () => store.getNumber(key),
      ),
    getBoolean: (key) =>
      read(
        key,
        (value) => typeof value === 'boolean',
        () => store.getBoolean(key),
      ),
    contains: (key) => store.contains(key),
    delete: (key) => {
      store.remove(key);
    },
    getAllKeys: () => store.getAllKeys(),
    clearAll: () => store.clearAll(),
  };
};

export const legacyStorage: LegacyStorage = {
  getItem: (key) => AsyncStorage.getItem(key),
  removeItem: (key) => AsyncStorage.removeItem(key),
};
