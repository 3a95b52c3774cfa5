/**
 * Values that expire, in the cache store. Other owners keep records of their own there: only
 * text that is no JSON at all is swept away with the expired entries.
 */
import { cacheStorage } from './stores';

interface CacheEntry {
  value?: unknown;
  /** When it was written and how long it lives, in milliseconds. */
  timestamp?: unknown;
  ttl?: unknown;
}

const UNREADABLE = Symbol('unreadable');

function parseEntry(text: string): CacheEntry | typeof UNREADABLE {
  try {
    const parsed: unknown = JSON.parse(text);
    return typeof parsed === 'object' && parsed !== null ? parsed : {};
  } catch {
    return UNREADABLE;
  }
}

function isOver(entry: CacheEntry | typeof UNREADABLE): boolean {
  if (entry === UNREADABLE) return true;
  const { timestamp, ttl } = entry;
  return typeof timestamp === 'number' && typeof ttl === 'number' && Date.now() - timestamp > ttl;
}

export const cacheUtilities = {
  setCache(key: string, value: unknown, ttlSeconds = 3600): void {
    cacheStorage.set(key, JSON.stringify({ value, timestamp: Date.now(), ttl: ttlSeconds * 1000 }));
  },

  /** The caller knows what it stored under the key and names the type. */
  getCache<T>(key: string): T | null {
    const text = cacheStorage.getString(key);
    if (!text) return null;
    const entry = parseEntry(text);
    if (entry === UNREADABLE || isOver(entry)) {
      cacheStorage.delete(key);
      return null;
    }
    return (entry.value ?? null) as T | null;
  },

  clearExpiredCache(): void {
    for (const key of cacheStorage.getAllKeys()) {
      const text = cacheStorage.getString(key);
      if (text && isOver(parseEntry(text))) cacheStorage.delete(key);
    }
  },
};
