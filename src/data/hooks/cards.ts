import { type Card, CardQuery } from '@/data/records/cards/card';
import type { Results, Stored } from '@/platform/database/types';
import { useRealmQuery } from './live';
import { useRecord, useRecords } from './recordHooks';

export function useCard(id?: string | null, keyPaths?: readonly string[]): Stored<Card> | null {
  return useRecord<Card>('Card', id, keyPaths);
}

export function useCards(query?: string): Results<Card> {
  return useRecords<Card>('Card', query);
}

/** What the wallet shows, newest first. */
export function useEffectiveCards(): Results<Card> {
  return useRealmQuery<Card>('Card', (all) => all.filtered(CardQuery.effective).sorted('createdAt', true));
}
