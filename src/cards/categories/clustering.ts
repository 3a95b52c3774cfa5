/**
 * Sorts a large wallet into categories that help: each with enough cards, not too many of them,
 * and every card in one.
 *
 * A card's tags lead from a broad category to a narrow one. It belongs to the narrowest that is
 * offered; one that gets too few cards that way gives way to a broader one, or takes in a narrower.
 */
import { translate } from '@/core/i18n/translate';
import { CARD_UI_THRESHOLDS, type CardCategory, UNCATEGORIZED } from './categories';
import { type FindMastersBySlugs, type NamingMaster, nameCategories } from './categoryNames';
import { getCategoryTagsForCard, type TaggedCard } from './tags';

export const CLUSTERING_CONSTRAINTS = { TARGET_MIN: 5, MAX_CATEGORIES: 12 } as const;
type Constraints = Readonly<Record<keyof typeof CLUSTERING_CONSTRAINTS, number>>;

const MAX_TAG_DEPTH = 3;
/** In a small wallet two cards are reason enough to show the others. */
const MIN_OTHERS = 2;

export interface Clustering {
  categories: CardCategory[];
  /** The category of each card by its id. */
  assignment: Map<string, string>;
}

type Tags = readonly string[];

const narrowestOf = (tags: Tags, offered: readonly string[]): string =>
  tags.filter((tag) => offered.includes(tag)).at(-1) ?? UNCATEGORIZED;

function countBy(keys: Iterable<string>): Map<string, number> {
  const counts = new Map<string, number>();
  for (const key of keys) counts.set(key, (counts.get(key) ?? 0) + 1);
  return counts;
}

const sizesOf = (cards: readonly Tags[], offered: readonly string[]): Map<string, number> =>
  countBy(cards.map((tags) => narrowestOf(tags, offered)));

/** Which category to give up so that the one with too few cards is no longer offered like that. */
function surplusFor(small: string, cards: readonly Tags[], offered: readonly string[]): string {
  const isOffered = (tag: string): boolean => offered.includes(tag);
  const members = cards.filter((tags) => narrowestOf(tags, offered) === small);
  if (members.some((tags) => tags.slice(0, tags.indexOf(small)).some(isOffered))) return small;

  const narrower = cards.flatMap((tags) => {
    const place = tags.indexOf(small);
    return tags.flatMap((tag, depth) => (place >= 0 && depth > place && isOffered(tag) ? { tag, depth } : []));
  });
  return narrower.sort((a, b) => b.depth - a.depth)[0]?.tag ?? small;
}

function chooseCategories(cards: readonly Tags[], { TARGET_MIN, MAX_CATEGORIES }: Constraints): string[] {
  const counts = countBy(cards.flat());
  let offered = [...counts.keys()].filter((tag) => (counts.get(tag) ?? 0) >= TARGET_MIN);
  for (;;) {
    const sizes = sizesOf(cards, offered);
    const size = (tag: string): number => sizes.get(tag) ?? 0;
    const small = offered.find((tag) => size(tag) < TARGET_MIN);
    if (small === undefined) {
      const largest = [...offered].sort((a, b) => size(b) - size(a)).slice(0, MAX_CATEGORIES);
      return offered.filter((tag) => largest.includes(tag));
    }
    const surplus = surplusFor(small, cards, offered);
    offered = offered.filter((tag) => tag !== surplus);
  }
}

export function deriveBalancedCategories(
  cards: readonly TaggedCard[],
  masters: ReadonlyMap<string, NamingMaster>,
  constraints: Constraints = CLUSTERING_CONSTRAINTS,
  findMastersBySlugs?: FindMastersBySlugs,
): Clustering {
  const tagsOf = cards.map((card) => getCategoryTagsForCard(card, masters.get(card.masterId)).slice(0, MAX_TAG_DEPTH));
  const offered = chooseCategories(tagsOf, constraints);
  const assignment = new Map(cards.map(({ id }, index) => [id, narrowestOf(tagsOf[index] ?? [], offered)]));

  const sizes = countBy(assignment.values());
  const size = (tag: string): number => sizes.get(tag) ?? 0;
  const nameOf = nameCategories(offered, masters.values(), findMastersBySlugs);
  const categories = offered
    .sort((a, b) => size(b) - size(a))
    .map((slug) => ({ id: slug, category: slug, displayName: nameOf(slug) }));

  const isSmall = cards.length < CARD_UI_THRESHOLDS.CATEGORIES_ENABLED;
  if (size(UNCATEGORIZED) >= (isSmall ? MIN_OTHERS : constraints.TARGET_MIN)) {
    const displayName = translate('card.categories.other');
    categories.push({ id: UNCATEGORIZED, category: UNCATEGORIZED, displayName });
  }
  return { categories, assignment };
}

/** The categories of a wallet; a small one has none. */
export function organizeCards(
  cards: readonly TaggedCard[],
  masters: readonly NamingMaster[],
  findMastersBySlugs?: FindMastersBySlugs,
): Clustering {
  if (cards.length < CARD_UI_THRESHOLDS.CATEGORIES_ENABLED) return { categories: [], assignment: new Map() };
  const mastersById = new Map(masters.map((master) => [master.id, master]));
  return deriveBalancedCategories(cards, mastersById, undefined, findMastersBySlugs);
}
