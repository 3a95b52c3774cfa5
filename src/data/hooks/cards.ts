import { useMemo } from 'react';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { Results, Stored } from '@/platform/database/types';
import { type Query, useRealmQuery } from './live';
import { useRecord, useRecords } from './recordHooks';

export function useCard(id?: string | null, keyPaths?: readonly string[]): Stored<Card> | null {
  return useRecord<Card>('Card', id, keyPaths);
}

export function useCards(query?: string): Results<Card> {
  return useRecords<Card>('Card', query);
}

/** What the wallet shows, newest first; with `part`, which must be a constant, only some of it. */
export function useEffectiveCards(part?: Query<Card>): Results<Card> {
  const effective: Query<Card> = (all) => all.filtered(CardQuery.effective).sorted('createdAt', true);
  return useRealmQuery<Card>('Card', (all) => (part ? part(effective(all)) : effective(all)), [part]);
}

/** On one of these cards, or on none: what lies on a card that the person doesn't hold is out of their reach. */
export const onHeldCards = (argument = 0): string => `(cardId == null || cardId IN $${argument})`;

export function useHeldCardIds(): readonly string[] {
  const cards = useRealmQuery<Card>('Card', (all) => all.filtered(CardQuery.held), [], ['deletedAt', 'hiddenAt']);
  return useMemo(() => cards.map(({ id }) => id), [cards]);
}
