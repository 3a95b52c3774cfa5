/**
 * A server may send one message twice: with a text, which the phone shows, and for the app, which shows it, too. Both
 * carry the same content under `d`. What the phone has shown lately is kept here, also for the next process.
 */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getField, getText, isObject, objectsIn, type PlainObject, parseJson } from '@/core/util/objects';
import type { PushMessage } from '@/platform/push/types';

interface Entry {
  readonly key: string;
  /** In milliseconds. */
  readonly at: number;
}

const ENTRIES = 'recent_mixed_payload_keys';
const REMEMBERED_MS = 120_000;
const MOST = 32;

const store = () => openStore(MMKV_INSTANCE_IDS.NOTIFICATION_GUARD);

/** The same for two objects whose members only stand in another order. */
function stableStringify(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(stableStringify).join(',')}]`;
  if (!isObject(value)) return JSON.stringify(value) ?? 'null';
  const members = Object.keys(value)
    .sort((one, other) => one.localeCompare(other))
    .map((name) => `${JSON.stringify(name)}:${stableStringify(value[name])}`);
  return `{${members.join(',')}}`;
}

function keyOf(content: unknown): string | undefined {
  if (typeof content === 'string') return content.trim() || undefined;
  return typeof content === 'object' && content !== null ? stableStringify(content) : undefined;
}

const readEntries = (): Entry[] =>
  objectsIn(parseJson(store().getString(ENTRIES))).flatMap((entry) => {
    const [key, at] = [getText(entry, 'key'), getField(entry, 'at', 'number')];
    return key !== undefined && at !== undefined ? [{ key, at }] : [];
  });

const writeEntries = (entries: readonly Entry[]): void => store().set(ENTRIES, JSON.stringify(entries));

const prune = (entries: readonly Entry[], now: number): Entry[] =>
  entries.filter(({ at }) => now - at <= REMEMBERED_MS).slice(-MOST);

/** Notes a message that the phone shows and that carries content for the app, too. */
export function recordRecentMixedPayload({ title, body, data }: Pick<PushMessage, 'title' | 'body' | 'data'>): void {
  const key = title === undefined && body === undefined ? undefined : keyOf(data.d);
  if (!key) return;
  const now = Date.now();
  writeEntries(prune([...readEntries().filter((entry) => entry.key !== key), { key, at: now }], now));
}

export function isRecentMixedPayload(data: PlainObject): boolean {
  const key = keyOf(data.d);
  if (!key) return false;
  const entries = readEntries();
  const recent = prune(entries, Date.now());
  if (recent.length < entries.length) writeEntries(recent);
  return recent.some((entry) => entry.key === key);
}
