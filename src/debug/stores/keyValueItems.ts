/** What the key-value stores hold, as the dashboard shows, shares and deletes it. */
import { storageRegistry } from '@/core/storage/stores';
import { parseJson } from '@/core/util/objects';
import type { KeyValueStore } from '@/platform/keyValue/types';

type StoreName = keyof typeof storageRegistry;
type Values = Readonly<Record<string, unknown>>;

interface Look {
  readonly title: string;
  /** Shown as a whole; else each key by itself. */
  readonly isWhole?: boolean;
  /** Stores of one title are shown together, each as a member. */
  readonly member?: string;
}

const installation = (member: string): Look => ({ title: 'Installation Storage', member });

/** In the order of the list. A store that isn't named here is refused by the compiler. */
const LOOKS: Readonly<Record<StoreName, Look>> = {
  CACHE: { title: 'Cache Storage', isWhole: true },
  CLOCK_CACHE: { title: 'Clock Cache', isWhole: true },
  INSTALLATION_CONTEXT: installation('context'),
  INSTALLATION_TOKENS: installation('tokens'),
  INSTALLATION_AUTH: installation('auth'),
  INSTALLATION_LOCALE: installation('locale'),
  INSTALLATION_APPLIST: installation('applist'),
  VERSION: { title: 'Version Tracker' },
  MIGRATION: { title: 'Migration' },
  REDUX: { title: 'Redux Storage' },
  EVENT: { title: 'Event Storage', isWhole: true },
  RECEPTION: { title: 'Reception Storage' },
  DEFERRED_OPERATIONS: { title: 'Deferred Operations' },
  PASSKEY_MAPPINGS: { title: 'Passkey Mappings' },
  PASSKEY_PROMPTS: { title: 'Passkey Prompts' },
  MOBILE_CHANGE: { title: 'Mobile Change' },
  OFFER_INTEGRATION: { title: 'Offer Integration' },
  OFFER_RESERVATIONS: { title: 'Offer Reservations' },
  DISCOVER: { title: 'Discover' },
  APPLET_RESOURCES: { title: 'Applet Resources' },
  SETTINGS: { title: 'Settings' },
  TEMP_IMAGE_CACHE: { title: 'Temp Image Cache' },
  ENGAGEMENT: { title: 'Engagement' },
  BAG: { title: 'Bag Storage', isWhole: true },
  SSO_COOKIE: { title: 'SSO' },
  CALENDAR: { title: 'Calendar' },
  PUSH: { title: 'Push' },
  NOTIFICATION_GUARD: { title: 'Shown Pushes', isWhole: true },
};

interface StorageItem {
  readonly title: string;
  readonly value: unknown;
  readonly isGroup: boolean;
  /** Deletes what is shown, and nothing that was written since. */
  readonly remove: () => void;
}

/** Stores don't tell of which kind a value is. Texts are shown as the JSON that they mostly are. */
function readValue(store: KeyValueStore, key: string): unknown {
  const text = store.getString(key);
  return text ? (parseJson(text) ?? text) : (store.getNumber(key) ?? store.getBoolean(key) ?? text);
}

function readStore(store: KeyValueStore): Values {
  const values = store.getAllKeys().map((key) => [key, readValue(store, key)] as const);
  return Object.fromEntries(values.filter(([, value]) => value !== undefined));
}

const stores = () => Object.entries(storageRegistry) as Array<[StoreName, KeyValueStore]>;

const removeKeys = (store: KeyValueStore, keys: readonly string[]) => (): void => {
  for (const key of keys) store.delete(key);
};

function itemsOf(store: KeyValueStore, { title, isWhole = false }: Look): StorageItem[] {
  const values = readStore(store);
  const keys = Object.keys(values);
  if (isWhole) return keys.length ? [{ title, value: values, isGroup: true, remove: removeKeys(store, keys) }] : [];
  return keys.map((key) => ({
    title: `${title} · ${key}`,
    value: values[key],
    isGroup: false,
    remove: removeKeys(store, [key]),
  }));
}

function jointItem(title: string, looks: ReadonlyArray<readonly [StoreName, Look]>): StorageItem[] {
  const members = looks.flatMap(([name, { member = name }]) => {
    const store = storageRegistry[name];
    const values = readStore(store);
    const keys = Object.keys(values);
    return keys.length > 0 ? [{ member, values, remove: removeKeys(store, keys) }] : [];
  });
  if (members.length === 0) return [];
  const value = Object.fromEntries(members.map(({ member, values }) => [member, values]));
  const remove = (): void => {
    for (const member of members) member.remove();
  };
  return [{ title, value, isGroup: true, remove }];
}

function readItems(): StorageItem[] {
  const looks = Object.entries(LOOKS) as Array<[StoreName, Look]>;
  const titles = new Set(looks.map(([, { title }]) => title));
  return [...titles].flatMap((title) => {
    const ofTitle = looks.filter(([, look]) => look.title === title);
    const isJoint = ofTitle.some(([, { member }]) => member);
    return isJoint
      ? jointItem(title, ofTitle)
      : ofTitle.flatMap(([name, look]) => itemsOf(storageRegistry[name], look));
  });
}

const textBytes = (store: KeyValueStore): number =>
  store.getAllKeys().reduce((sum, key) => sum + new TextEncoder().encode(store.getString(key)).length, 0);

export const readKeyValueStores = () => ({
  instances: stores().length,
  keys: stores().reduce((sum, [, store]) => sum + store.getAllKeys().length, 0),
  bytes: stores().reduce((sum, [, store]) => sum + textBytes(store), 0),
  items: readItems(),
});

/** All stores with all they hold, under their names. */
export const exportKeyValueStores = (): Readonly<Record<string, Values>> =>
  Object.fromEntries(stores().map(([name, store]) => [name.toLowerCase().replaceAll('_', '-'), readStore(store)]));

export function clearKeyValueStores(): void {
  for (const [, store] of stores()) store.clearAll();
}
