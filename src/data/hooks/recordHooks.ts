/** What the hooks of most record types have in common. */
import { useMemo } from 'react';
import type { Results, Stored } from '@/platform/database/types';
import { useRealmQuery, useRecordTime, whereIn } from './live';

/** All records of the type, or those that match a query text, which must be a constant. */
export function useRecords<T>(type: string, query?: string): Results<T> {
  return useRealmQuery<T>(type, (all) => (query ? all.filtered(query) : all), [query]);
}

/** The record with the id, drawn again only for changes of the key paths when they are given. */
export function useRecord<T>(type: string, id?: string | null, keyPaths?: readonly string[]): Stored<T> | null {
  const ids = id ? [id] : [];
  return useRealmQuery<T>(type, whereIn('id', ids), ids, keyPaths)[0] ?? null;
}

interface OfCardsOptions {
  /** $0 is the time. */
  condition?: string;
  /** They keep counts over the whole wallet cheap. */
  keyPaths?: readonly string[];
}

export function useRecordsOfCards<T>(
  type: string,
  cardIds: readonly string[],
  { condition = 'TRUEPREDICATE', keyPaths }: OfCardsOptions = {},
): Results<T> {
  const ofCards = whereIn<T>('cardId', cardIds);
  const now = useRecordTime();
  return useRealmQuery<T>(type, (all) => ofCards(all).filtered(condition, now), [now, ...cardIds], keyPaths);
}

/** One view a record, made again when the records change. */
export function useInstances<T, View>(records: Results<T>, Instance: new (record: Stored<T>) => View): View[] {
  return useMemo(() => records.map((record) => new Instance(record)), [records, Instance]);
}
