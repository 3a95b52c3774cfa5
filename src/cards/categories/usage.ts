/** What the person needs now comes first: cards of stores close by, then what was used last. */
import type { Card } from '@/data/records/cards/card';
import { type CardCategory, UNCATEGORIZED } from './categories';

export const PROXIMITY_SORTING = { NEARBY_THRESHOLD_M: 5000 } as const;

type UsedCard = Pick<Card, 'id'> & { _lastUsed?: Date | null; createdAt?: Date | number | null };
/** Metres from the person to the nearest store of a card, by the card's id. */
export type Distances = ReadonlyMap<string, number>;

const recencyOf = ({ _lastUsed, createdAt }: UsedCard): number => Number(_lastUsed ?? createdAt ?? 0);

/** All cards far away are equally far. */
function nearness(distances: Distances | undefined, id: string): number {
  const { NEARBY_THRESHOLD_M: far } = PROXIMITY_SORTING;
  return Math.min(far, distances?.get(id) ?? far);
}

/** Reads each card once, and not for each comparison: with hundreds of them that is what the time goes into. */
export function sortCardsByUsage<C extends UsedCard>(cards: readonly C[], distances?: Distances): C[] {
  const read = cards.map((card) => ({
    card,
    id: card.id,
    distance: nearness(distances, card.id),
    recency: recencyOf(card),
  }));
  // By id only to have one order: cards that came together are as recent, and to compare by language is slow.
  read.sort((a, b) => a.distance - b.distance || b.recency - a.recency || (a.id < b.id ? -1 : 1));
  return read.map(({ card }) => card);
}

/** Reads each card once, too. */
function usageOf(
  cards: readonly UsedCard[],
  assignment: ReadonlyMap<string, string>,
  distances: Distances | undefined,
): ReadonlyMap<string, { readonly isNearby: boolean; readonly lastUsed: number }> {
  const uses = new Map<string, { isNearby: boolean; lastUsed: number }>();
  for (const { id, _lastUsed } of cards) {
    const category = assignment.get(id);
    if (category === undefined) continue;
    const known = uses.get(category);
    uses.set(category, {
      isNearby: known?.isNearby || nearness(distances, id) < PROXIMITY_SORTING.NEARBY_THRESHOLD_M,
      lastUsed: Math.max(known?.lastUsed ?? 0, Number(_lastUsed ?? 0)),
    });
  }
  return uses;
}

export function sortCategoriesByUsage<Category extends Pick<CardCategory, 'category'>>(
  categories: readonly Category[],
  cards: readonly UsedCard[],
  assignment: ReadonlyMap<string, string>,
  distances?: Distances,
): Category[] {
  const uses = usageOf(cards, assignment, distances);
  const ranked = categories.map((entry) => {
    const { isNearby = false, lastUsed = 0 } = uses.get(entry.category) ?? {};
    return { entry, isOther: entry.category === UNCATEGORIZED, isNearby, lastUsed };
  });
  ranked.sort(
    (a, b) =>
      Number(a.isOther) - Number(b.isOther) || Number(b.isNearby) - Number(a.isNearby) || b.lastUsed - a.lastUsed,
  );
  return ranked.map(({ entry }) => entry);
}
