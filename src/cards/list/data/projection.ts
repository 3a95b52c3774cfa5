import { getCategoryTagsForCard } from '@/cards/categories/tags';
import { getCardRenderData } from '@/cards/face/renderData';
import type { CardRenderData } from '@/cards/face/types';
import { type Awaited, findAwaited } from '@/cards/presentation/cardStep';
import { getPinTimestamp, PIN_TAG_PREFIX } from '@/cards/presentation/pins';
import { findCardImageSources, shouldAutoFlip } from '@/cards/useCardRenderData';
import { translate } from '@/core/i18n/translate';
import { getText } from '@/core/util/objects';
import { type Card, type CardState, isBeingGiven } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Tag } from '@/data/records/shared';

/** On its way to somebody else, or theirs already. */
export type Giving = typeof CardState.TRANSFERRING | typeof CardState.TRANSFERRED;

/** A card as the wallet lists it: its face, and what the list sorts, searches and filters by. */
export interface CardListItem extends CardRenderData {
  readonly tags: readonly string[];
  readonly brandLong?: string;
  /** Of its program. */
  readonly description?: string;
  readonly notes?: string;
  /** Countries in which the card is of use; none for everywhere. */
  readonly regions: readonly string[];
  /** In milliseconds. */
  readonly endTime?: number;
  /** In milliseconds. */
  modifiedAt: number;
  readonly giving?: Giving;
  readonly awaits?: Awaited;
  /** When the person pinned it to the top, in milliseconds; 0 for a card that is not pinned. */
  readonly pinTimestamp: number;
  readonly _lastUsed?: Date | null;
}

/** A pin is stored among the tags, but nobody searches for the time at which they pinned a card. */
const searchableTags = (tags: Tag | null | undefined): string[] =>
  [tags?.system, tags?.user, tags?.keyword]
    .flatMap((list) => list ?? [])
    .flatMap((tag) => (tag && !tag.startsWith(PIN_TAG_PREFIX) ? tag : []));

/** The card program may still be on its way when its card has arrived. */
export function projectCard(card: Card, master?: CardMaster): CardListItem {
  const face = getCardRenderData(card, master ?? { id: card.masterId }, findCardImageSources(card, master), false);
  const { long, short } = master?.brand ?? {};
  return {
    ...face,
    shouldAutoFlip: master !== undefined && shouldAutoFlip(card, master, { number: card.number ?? undefined }),
    brandName: face.brandName || translate('card.unknownBrand'),
    createdAt: card.createdAt.getTime(),
    tags: [...searchableTags(card.tags), ...searchableTags(master?.tags), ...getCategoryTagsForCard(card, master)],
    brandLong: long && long !== short ? long : undefined,
    description: master?.description || undefined,
    notes: getText(card.formData, 'notes') || undefined,
    regions: (master?.discover?.regions ?? []).flatMap(({ country }) => country || []),
    endTime: card.endTime?.getTime(),
    modifiedAt: (card.modifiedAt ?? card.createdAt).getTime(),
    giving: isBeingGiven(card) ? (card.state as Giving) : undefined,
    awaits: findAwaited(card),
    pinTimestamp: getPinTimestamp(card.tags),
    _lastUsed: card._lastUsed,
  };
}
