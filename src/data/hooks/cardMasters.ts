import { useRef } from 'react';
import { logger } from '@/core/log/logger';
import { useBuilt } from '@/core/util/useBuilt';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Results, Stored } from '@/platform/database/types';
import { type Query, useRealmQuery, whereIn } from './live';
import { useRecord } from './recordHooks';

export function useCardMaster(id?: string | null, keyPaths?: readonly string[]): Stored<CardMaster> | null {
  return useRecord<CardMaster>('CardMaster', id, keyPaths);
}

/** The query text must be a constant; what varies goes into the arguments. */
export function useCardMasters(
  query?: string,
  args: readonly unknown[] = [],
  keyPaths?: readonly string[],
): Results<CardMaster> {
  const matching: Query<CardMaster> = (all) => (query ? all.filtered(query, ...args) : all);
  // Flat, because lists are often written in place and are new each time.
  return useRealmQuery('CardMaster', matching, [query, ...args.flat()], keyPaths);
}

const log = logger('useCardMastersForCards');

function masterIdsOf(cards: Iterable<Stored<Pick<Card, 'masterId'>>>): string[] {
  const ids = new Set<string>();
  try {
    for (const card of cards) if (card.isValid()) ids.add(card.masterId);
  } catch (cause) {
    log.warn('Error iterating cards', {}, cause);
  }
  return [...ids];
}

/** The card masters of the cards; without `refresh`, those of the first cards that there were. */
export function useCardMastersForCards(
  cards: Iterable<Stored<Pick<Card, 'masterId'>>>,
  refresh = true,
): Results<CardMaster> {
  const ids = useBuilt([cards], () => masterIdsOf(cards));
  const kept = useRef<readonly string[]>(ids);
  if (refresh || kept.current.length === 0) kept.current = ids;
  return useRealmQuery<CardMaster>('CardMaster', whereIn('id', kept.current), kept.current);
}
