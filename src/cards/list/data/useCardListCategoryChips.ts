import { useCallback, useMemo, useRef, useState } from 'react';
import {
  ALL_CARDS,
  type CardCategory,
  cardBelongsToCategory,
  determineTargetCategory,
  UNCATEGORIZED,
} from '@/cards/categories/categories';
import { organizeCards } from '@/cards/categories/clustering';
import { type Distances, sortCategoriesByUsage } from '@/cards/categories/usage';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { useBuilt } from '@/core/util/useBuilt';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';

const findMastersBySlugs = (slugs: readonly string[]) =>
  getPartyServices().cardMasterRepository.findByCategorySlugs(slugs);

/** The categories of a large wallet, and the one that the person chose. */
export function useCardListCategoryChips(cards: readonly Card[], masters: readonly CardMaster[], distances: Distances) {
  const { t, currentLanguage } = useTranslation();
  const [selected, setSelected] = useState<string>(ALL_CARDS);
  /** What the person had chosen before a card of another category was shown for a while. */
  const interrupted = useRef<{ readonly cardId: string; readonly category: string } | null>(null);
  const select = useCallback((category: string) => {
    interrupted.current = null;
    setSelected(category);
  }, []);
  const clustering = useBuilt([cards, masters, currentLanguage], () =>
    organizeCards(cards, masters, findMastersBySlugs),
  );

  const chips = useMemo((): readonly CardCategory[] => {
    const all = { id: ALL_CARDS, category: ALL_CARDS, displayName: t('card.categories.all') };
    const { categories, assignment } = clustering;
    return [all, ...sortCategoriesByUsage(categories, cards, assignment, distances)];
  }, [clustering, cards, distances, t]);

  // A category goes with its last cards; an empty list under no chip would look like a lost wallet.
  if (!chips.some(({ category }) => category === selected)) select(ALL_CARDS);

  /** The one category that lists the card besides all; none for what fits nowhere. */
  const keysOf = useCallback(
    (cardId: string) => [clustering.assignment.get(cardId) ?? UNCATEGORIZED].filter((key) => key !== UNCATEGORIZED),
    [clustering],
  );
  const isListed = useCallback(
    (cardId: string) => cardBelongsToCategory(keysOf(cardId), { category: selected }),
    [keysOf, selected],
  );
  /** Chooses a category that lists the card; for a while, when the choice comes back with `restore`. */
  const reveal = (cardId: string, isForAWhile: boolean, target?: string): void => {
    if (isListed(cardId)) return;
    const listing = determineTargetCategory(keysOf(cardId), { category: selected }, chips);
    const category = interrupted.current?.category ?? selected;
    select(target ?? listing?.category ?? ALL_CARDS);
    if (isForAWhile) interrupted.current = { cardId, category };
  };
  const restore = (cardId: string): void => {
    if (interrupted.current?.cardId === cardId) select(interrupted.current.category);
  };

  return { chips, selected, select, isListed, reveal, restore };
}
