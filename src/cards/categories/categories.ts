/** The categories that the wallet offers above its list. */

export interface CardCategory {
  id: string;
  /** The slug by which brands tag their card masters, or one of the two below. */
  category: string;
  displayName: string;
}

export const ALL_CARDS = 'all';
/** The cards that fall into no category of the wallet. */
export const UNCATEGORIZED = 'uncategorized';
/** Where the library offers to make a card of one's own. */
export const CUSTOM_CATEGORY_KEY = 'custom';

/** From how many cards on the wallet offers more than its plain list. */
export const CARD_UI_THRESHOLDS = {
  VIEW_TOGGLE_ENABLED: 8,
  SEARCH_ENABLED: 20,
  CATEGORIES_ENABLED: 20,
  ADVANCED_ENABLED: 30,
} as const;

/** How a wallet helps to find a card, the largest ones last. */
export const CardUIMode = {
  SIMPLE: 'simple',
  SEARCH: 'search',
  CATEGORIES: 'categories',
  ADVANCED: 'advanced',
} as const;
export type CardUIMode = (typeof CardUIMode)[keyof typeof CardUIMode];

export function getCardUIMode(cardCount: number): CardUIMode {
  if (cardCount < CARD_UI_THRESHOLDS.CATEGORIES_ENABLED) return CardUIMode.SIMPLE;
  return cardCount < CARD_UI_THRESHOLDS.ADVANCED_ENABLED ? CardUIMode.CATEGORIES : CardUIMode.ADVANCED;
}

type Entry = Pick<CardCategory, 'category'>;

export function cardBelongsToCategory(tags: readonly string[] = [], { category }: Entry): boolean {
  if (category === ALL_CARDS) return true;
  return category === UNCATEGORIZED ? tags.length === 0 : tags.some((tag) => tag.toLowerCase() === category);
}

/** Where a card with these tags is listed: the current category if it is there, else the first that has it. */
export function determineTargetCategory(
  tags: readonly string[] | undefined,
  current: Entry,
  categories: readonly Entry[],
): Entry | undefined {
  const special: readonly string[] = [ALL_CARDS, UNCATEGORIZED];
  const others = categories.filter(({ category }) => !special.includes(category));
  return [current, ...others].find((entry) => cardBelongsToCategory(tags, entry));
}
