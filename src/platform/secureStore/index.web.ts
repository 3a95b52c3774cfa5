/**
 * Secrets in the browser: each one enciphered with a key that the browser keeps and never
 * shows to a script, so that a copy of the stored data is worth nothing elsewhere. Node keeps
 * them with its other values.
 */
import { inBrowser } from '../host';
import { type BrowserShelf, openBrowserShelf } from '../indexedDb';
import { openKeyValueStore } from '../keyValue/index.web';
import type { SecureStore, StoredCredentials } from './types';

interface Vault {
  get(name: string): Promise<string | null>;
  set(name: string, secret: string): Promise<void>;
  delete(name: string): Promise<void>;
  names(): Promise<string[]>;
}

interface Enciphered {
  iv: Uint8Array<ArrayBuffer>;
  bytes: ArrayBuffer;
}

function browserVault(): Vault {
  const secrets = openBrowserShelf<Enciphered>('secrets');
  const keys: BrowserShelf<CryptoKey> = openBrowserShelf('keys');

  async function key(): Promise<CryptoKey> {
    const stored = await keys.get('secrets');
    if (stored) return stored;
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
    return keys.putIfAbsent('secrets', made);
  }

  return {
    get: async (name) => {
      // Asked for side by side: a start waits for the first secret.
      const [secret, stored] = await Promise.all([secrets.get(name), keys.get('secrets')]);
      if (!secret) return null;
      const plain = await crypto.subtle.decrypt(
        { name: 'AES-GCM', iv: secret.iv },
        stored ?? (await key()),
        secret.bytes,
      );
      return new TextDecoder().decode(plain);
    },
    set: async (name, secret) => {
      const iv = crypto.getRandomValues(new Uint8Array(12));
      const plain = new TextEncoder().encode(secret);
      const bytes = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await key(), plain);
      await secrets.put([[name, { iv, bytes }]]);
    },
    delete: (name) => secrets.put([[name, undefined]]),
    names: async () => (await secrets.entries()).map(([name]) => name),
  };
}

function nodeVault(): Vault {
  const store = openKeyValueStore('secrets');
  return {
    get: async (name) => store.getString(name) ?? null,
    set: async (name, secret) => store.set(name, secret),
    delete: async (name) => store.delete(name),
    names: async () => store.getAllKeys(),
  };
}

const vault = inBrowser ? browserVault() : nodeVault();

/** The two kinds of entries may carry one name and are still two entries. */
const SERVER = 'server:';
const SERVICE = 'service:';

async function read(name: string): Promise<StoredCredentials | null> {
  const secret = await vault.get(name);
  return secret === null ? null : JSON.parse(secret);
}

const write = (name: string, credentials: StoredCredentials) => vault.set(name, JSON.stringify(credentials));

export const secureStore: SecureStore = {
  set: (server, username, password) => write(SERVER + server, { username, password }),
  get: (server) => read(SERVER + server),
  delete: (server) => vault.delete(SERVER + server),
  legacy: {
    services: async () =>
      (await vault.names()).filter((name) => name.startsWith(SERVICE)).map((name) => name.slice(SERVICE.length)),
    get: (service) => read(SERVICE + service),
    delete: (service) => vault.delete(SERVICE + service),
  },
};

export const secureStoreControls = {
  /** Leaves an entry as the previous app generation did. */
  leaveLegacyEntry: (service: string, password: string) => write(SERVICE + service, { username: service, password }),
};
