import { cacheStorage } from '@/core/storage/stores';

/** Models whose rows the database file holds: without the file they must be fetched from the beginning. */
export const FULL_SYNC_MODELS = [
  'Card',
  'Person',
  'UserSettings',
  'Place',
  'PlaceList',
  'WidgetData',
  'Offer',
  'Reward',
  'Message',
  'DiscoverMessage',
  'Settings',
  'Action',
  'AppEvent',
  'CardMaster',
  'Merchant',
] as const;

const PREFIX = 'sync-until-';

/** Where the cache store keeps up to when a model is synchronised. */
export const syncCursorKey = (model: string): string => PREFIX + model;

/** Whether the phone has had the server's rows of the model before, even if there were none. */
export const hasSynchronised = (model: (typeof FULL_SYNC_MODELS)[number]): boolean =>
  cacheStorage.contains(syncCursorKey(model));

/** All of them but those of the given models, whoever keeps them. */
export function deleteSyncCursors(kept: ReadonlySet<string> = new Set()): void {
  for (const key of cacheStorage.getAllKeys()) {
    if (key.startsWith(PREFIX) && !kept.has(key.slice(PREFIX.length))) cacheStorage.delete(key);
  }
}
