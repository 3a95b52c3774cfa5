import { useMemo } from 'react';
import { useEffectiveCards } from '@/data/hooks/cards';

/** The card masters that the person has cards of; the same set until there is another one. */
export function useOwnedMasterIds(): ReadonlySet<string> {
  const cards = useEffectiveCards();
  const ids = [...new Set(cards.map(({ masterId }) => masterId))].sort().join();
  return useMemo(() => new Set(ids.split(',').filter(Boolean)), [ids]);
}
