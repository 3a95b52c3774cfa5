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

/** Where the cache store keeps up to when a model is synchronised. */
export function syncCursorKey(model: string): string {
  return `sync-until-${model}`;
}

export function deleteSyncCursors(models: readonly string[] = FULL_SYNC_MODELS): void {
  for (const model of models) cacheStorage.delete(syncCursorKey(model));
}
