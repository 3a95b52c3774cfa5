import { useDeferredValue, useMemo } from 'react';
import { sortCardsByUsage } from '@/cards/categories/usage';
import { getRegions } from '@/settings/installation/context';
import { searchCards, sortCardRenderDatasWithPins } from './order';
import { useCardDistanceMap } from './useCardDistanceMap';
import { useCardListCards } from './useCardListCards';
import { useCardListCategoryChips } from './useCardListCategoryChips';
import { useSortingPosition } from './useSortingPosition';
import { useStableCards } from './useStableCards';

/**
 * The cards that the list shows: pinned ones first, then those with a store close by, then the
 * latest used; of the chosen category, or all that match what is searched for.
 */
export function useWalletCards(searchText: string, excludedIds: ReadonlySet<string>) {
  const { cards, rawCards, rawMasters } = useCardListCards();
  const distances = useCardDistanceMap(cards, useSortingPosition());
  const categories = useCardListCategoryChips(rawCards, rawMasters, distances);
  // Typing goes before finding.
  const query = useDeferredValue(searchText.trim());

  const ordered = useMemo(() => {
    const left = excludedIds.size > 0 ? cards.filter(({ id }) => !excludedIds.has(id)) : cards;
    return sortCardRenderDatasWithPins(sortCardsByUsage(left, distances));
  }, [cards, distances, excludedIds]);

  const { isListed, selected } = categories;
  const wanted = useMemo(
    () => (query ? searchCards(ordered, query, getRegions()) : ordered.filter(({ id }) => isListed(id))),
    [ordered, query, isListed],
  );
  // What the person asks for shows at once, also while the list still moves.
  const asked = `${query} ${selected} ${[...excludedIds].join()}`;
  const stable = useStableCards(wanted, asked);
  return { ...stable, query, categories, cardCount: cards.length };
}
