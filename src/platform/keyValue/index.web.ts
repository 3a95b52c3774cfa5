import { dataFolder, inBrowser } from '../host';
import { decodeValue, encodeValue } from './kinds';
import type { KeyValueStore, LegacyStorage, OpenKeyValueStore } from './types';

/** Where the texts of one store are. */
interface Shelf {
  get(key: string): string | undefined;
  set(key: string, text: string): void;
  delete(key: string): void;
  keys(): string[];
}

/** Reads and writes go straight to the page's storage, so that instances and tabs never disagree. */
function browserShelf(id: string): Shelf {
  const prefix = `orvik/${encodeURIComponent(id)}/`;
  return {
    get: (key) => localStorage.getItem(prefix + key) ?? undefined,
    set: (key, text) => localStorage.setItem(prefix + key, text),
    delete: (key) => localStorage.removeItem(prefix + key),
    keys: () =>
      Object.keys(localStorage)
        .filter((name) => name.startsWith(prefix))
        .map((name) => name.slice(prefix.length)),
  };
}

function nodeShelf(id: string): Shelf {
  const folder = dataFolder();
  const fileName = `${encodeURIComponent(id)}.values.json`;
  const texts = new Map<string, string>(Object.entries(JSON.parse(folder?.read(fileName) ?? '{}')));
  const save = () => folder?.write(fileName, JSON.stringify(Object.fromEntries(texts)));
  return {
    get: (key) => texts.get(key),
    set: (key, text) => {
      texts.set(key, text);
      save();
    },
    delete: (key) => {
      if (texts.delete(key)) save();
    },
    keys: () => [...texts.keys()],
  };
}

const shelves = new Map<string, Shelf>();

function shelfOf(id: string): Shelf {
  const shelf = shelves.get(id) ?? (inBrowser ? browserShelf(id) : nodeShelf(id));
  shelves.set(id, shelf);
  return shelf;
}

const byteLength = (text: string): number => new TextEncoder().encode(text).length;

/** Encryption keys are ignored here: a page carries its own key, so a cipher would hide nothing. */
export const openKeyValueStore: OpenKeyValueStore = (id): KeyValueStore => {
  const shelf = shelfOf(id);
  const read = (key: string) => {
    const text = shelf.get(key);
    return text === undefined ? undefined : decodeValue(text);
  };
  return {
    id,
    get size() {
      return shelf.keys().reduce((sum, key) => sum + byteLength(key + shelf.get(key)), 0);
    },
    set: (key, value) => shelf.set(key, encodeValue(value)),
    getString: (key) => {
      const value = read(key);
      return typeof value === 'string' ? value : undefined;
    },
    getNumber: (key) => {
      const value = read(key);
      return typeof value === 'number' ? value : undefined;
    },
    getBoolean: (key) => {
      const value = read(key);
      return typeof value === 'boolean' ? value : undefined;
    },
    contains: (key) => shelf.get(key) !== undefined,
    delete: (key) => shelf.delete(key),
    getAllKeys: () => shelf.keys(),
    clearAll: () => {
      for (const key of shelf.keys()) shelf.delete(key);
    },
  };
};

/** No earlier generation ever ran here; a test puts its remains into the store of this name. */
const remains = openKeyValueStore('legacy-storage');

export const legacyStorage: LegacyStorage = {
  getItem: async (key) => remains.getString(key) ?? null,
  removeItem: async (key) => remains.delete(key),
};
