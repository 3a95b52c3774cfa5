/** What the library shows: the row that it opens with, and a row for each category. */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { type CatalogueEntry, isCatalogueBehind, useCatalogue } from '@/cards/search/catalogue';
import { useArrival } from '@/cards/services/useArrival';
import { useRealm } from '@/data/hooks/live';
import { type CategoryCards, getCategoryCards } from '../ranking/categoryCards';
import { type FeaturedCard, getFeaturedCards, type Shopper } from '../ranking/featured';
import { useIsMorphing } from './useIsMorphing';

export interface LibraryCards {
  readonly featured: readonly FeaturedCard[];
  /** By the category's key. */
  readonly categories: ReadonlyMap<string, CategoryCards>;
}

function rank(catalogue: readonly CatalogueEntry[], shopper: Shopper): LibraryCards {
  const featured = getFeaturedCards(catalogue, shopper);
  const shownIds = new Set(featured.map(({ id }) => id));
  const rows = shopper.categories.map((category) => {
    const { results } = getCategoryCards(
      catalogue,
      category,
      shopper.regions,
      shopper.excludedIds,
      Number.POSITIVE_INFINITY,
    );
    // What stands above already comes last; without it a row would have fewer cards than it says, or be gone.
    const byNews = [...results].sort((one, other) => Number(shownIds.has(one.id)) - Number(shownIds.has(other.id)));
    return [category.key, { results: byNews, count: results.length }] as const;
  });
  return { featured, categories: new Map(rows) };
}

const isEmpty = ({ featured, categories }: LibraryCards): boolean =>
  featured.length === 0 && [...categories.values()].every(({ results }) => results.length === 0);

/**
 * Null until they are ranked for the first time. Later they change when the person comes back to
 * the tab, or has another card: never under a card that flies, nor behind another screen.
 */
export function useLibraryCards(shopper: Shopper, isActive: boolean): LibraryCards | null {
  const catalogue = useCatalogue();
  const database = useRealm();
  const isAwaited = useArrival('CardMaster').arrival === 'awaited';
  const isFocused = useIsFocused();
  const isMorphing = useIsMorphing();
  const [cards, setCards] = useState<LibraryCards | null>(null);
  const ranked = useRef<readonly [unknown, unknown]>([null, null]);
  const isQuiet = isActive && isFocused && !isMorphing;

  useEffect(() => {
    const [ofCatalogue, forShopper] = ranked.current;
    if (!catalogue || !isQuiet || (ofCatalogue === catalogue && forShopper === shopper)) return;
    const next = rank(catalogue, shopper);
    // After a sign-in the first brands to come are those of the person's own cards.
    if (isEmpty(next) && (isAwaited || isCatalogueBehind(database))) return;
    ranked.current = [catalogue, shopper];
    setCards(next);
  }, [catalogue, shopper, isQuiet, isAwaited, database]);
  return cards;
}
