/** Cards that the person pinned to the top of the wallet: a tag with the time, so that pins travel with the cards. */
import type { Tag } from '@/data/records/shared';

export const PIN_TAG_PREFIX = 'top:';

const isPinTag = (tag: string | null): boolean => tag?.startsWith(PIN_TAG_PREFIX) === true;

/** When the card was pinned, in milliseconds; 0 for a card that is not. */
export function getPinTimestamp(tags: Tag | null | undefined): number {
  const pin = tags?.user.find(isPinTag);
  return Math.max(0, Number.parseInt(pin?.slice(PIN_TAG_PREFIX.length) ?? '', 10) || 0);
}

type Tagged = { readonly tags?: Tag | null };

/** The pinned ones, in their order. */
export const filterPinned = <Card extends Tagged>(cards: readonly Card[]): readonly Card[] =>
  cards.filter(({ tags }) => getPinTimestamp(tags) > 0);

/** Pinned cards come first, the latest pin on top; the others keep their order. */
export function sortByPinTime<Card>(cards: readonly Card[], pinnedAt: (card: Card) => number): readonly Card[] {
  const pinned = cards.filter((card) => pinnedAt(card) > 0);
  if (pinned.length === 0) return cards;
  pinned.sort((one, other) => pinnedAt(other) - pinnedAt(one));
  return [...pinned, ...cards.filter((card) => pinnedAt(card) <= 0)];
}

export const sortWithPins = <Card extends Tagged>(cards: readonly Card[]): readonly Card[] =>
  sortByPinTime(cards, ({ tags }) => getPinTimestamp(tags));

/** One write both pins and pins again: between two, a failure would lose the pin. */
export function buildUpdatedTags(tags: Tag | null | undefined, pinnedAt?: number): Tag {
  const { system = [], user = [], category = [], keyword = [] } = tags ?? {};
  const pin = pinnedAt === undefined ? [] : [`${PIN_TAG_PREFIX}${pinnedAt}`];
  return {
    system: [...system],
    user: [...user.filter((tag) => !isPinTag(tag)), ...pin],
    category: [...category],
    keyword: [...keyword],
  };
}
