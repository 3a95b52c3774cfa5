import { useDeferredValue, useMemo } from 'react';
import { CARD_UI_THRESHOLDS } from '@/cards/categories/categories';
import { sortCardsByUsage } from '@/cards/categories/usage';
import { useAfterDrawing } from '@/core/util/idle';
import { useRealmCount } from '@/data/hooks/live';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { Results } from '@/platform/database/types';
import { getRegions } from '@/settings/installation/context';
import { findFirstCards, searchCards, sortCardRenderDatasWithPins } from './order';
import { useCardBadges } from './useCardBadges';
import { useCardDistanceMap } from './useCardDistanceMap';
import { useCardListCards } from './useCardListCards';
import { useCardListCategoryChips } from './useCardListCategoryChips';
import { useSortingPosition } from './useSortingPosition';
import { useStableCards } from './useStableCards';

/** Fewer cards are read and drawn so quickly that nothing is won by waiting. */
const LARGE_WALLET = 50;
/** More than a screen shows. */
const FIRST_CARDS = 12;
const NO_CARDS: readonly Card[] = [];
const firstCards = (cards: Results<Card>): Results<Card> => findFirstCards(cards, FIRST_CARDS);

/**
 * The cards that the list shows: pinned ones first, then those with a store close by, then the
 * latest used; of the chosen category, or all that match what is searched for.
 *
 * A large wallet starts with the cards that stand on top, in their places for good. To read the
 * others, too, and to sort them into categories takes longer than all the rest of the first drawing.
 */
export function useWalletCards(searchText: string, excludedIds: ReadonlySet<string>) {
  const countAtStart = useRealmCount('Card', CardQuery.effective);
  const isWhole = useAfterDrawing(countAtStart > LARGE_WALLET);
  const { cards, rawCards, rawMasters } = useCardListCards(isWhole ? undefined : firstCards);
  const position = useSortingPosition();
  // Where a store is close by can change the order, for which all cards must be there.
  const distances = useCardDistanceMap(cards, isWhole ? position : null);
  const categories = useCardListCategoryChips(isWhole ? rawCards : NO_CARDS, rawMasters, distances);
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
  // What the person asks for shows at once, also while the list still moves; so do the cards left out at first.
  const asked = `${isWhole} ${query} ${selected} ${[...excludedIds].join()}`;
  const stable = useStableCards(wanted, asked);
  // Of all cards: what tells one from another must not change with what is searched for, or used last.
  const badgeOf = useCardBadges(cards, rawCards, rawMasters);
  const shown = useMemo(() => (isWhole ? stable.cards : stable.cards.slice(0, FIRST_CARDS)), [isWhole, stable.cards]);

  const cardCount = isWhole ? cards.length : countAtStart;
  // With so many cards there always are some: what belongs to no other is in one of its own.
  const hasCategories = cardCount >= CARD_UI_THRESHOLDS.CATEGORIES_ENABLED;
  return { ...stable, cards: shown, badgeOf, query, categories, hasCategories, cardCount };
}
