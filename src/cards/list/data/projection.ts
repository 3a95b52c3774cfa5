import { getCategoryTagsForCard } from '@/cards/categories/tags';
import { imageChoiceOf, resolveCardImageData } from '@/cards/face/images';
import { getCardRenderData } from '@/cards/face/renderData';
import type { CardImageSources, CardRenderData, FaceMaster } from '@/cards/face/types';
import { translate } from '@/core/i18n/translate';
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Tag } from '@/data/records/shared';

/** A card as the wallet lists it: its face, and what the list sorts, searches and filters by. */
export interface CardListItem extends CardRenderData {
  readonly tags: readonly string[];
  readonly brandLong?: string;
  readonly notes?: string;
  /** Countries in which the card is of use; none for everywhere. */
  readonly regions: readonly string[];
  /** When the person pinned it to the top, in milliseconds; 0 for a card that is not pinned. */
  readonly pinTimestamp: number;
  readonly _lastUsed?: Date | null;
}

const PIN_TAG_PREFIX = 'top:';

function getPinTimestamp(tags: Tag | null | undefined): number {
  const pin = tags?.user.find((tag) => tag?.startsWith(PIN_TAG_PREFIX));
  return Math.max(0, Number.parseInt(pin?.slice(PIN_TAG_PREFIX.length) ?? '', 10) || 0);
}

/** A pin is stored among the tags, but nobody searches for the time at which they pinned a card. */
const searchableTags = (tags: Tag | null | undefined): string[] =>
  [tags?.system, tags?.user, tags?.keyword]
    .flatMap((list) => list ?? [])
    .flatMap((tag) => (tag && !tag.startsWith(PIN_TAG_PREFIX) ? tag : []));

function findPictures(card: Card, master: FaceMaster | undefined): CardImageSources {
  const picture = resolveCardImageData(imageChoiceOf(card, master));
  if (!picture) return { fitMode: 'contain' };
  const { front, thumbnail, imageId, ...attributes } = picture;
  return {
    source: { uri: front, imageId },
    preview: thumbnail && thumbnail !== front ? { uri: thumbnail, imageId } : undefined,
    fitMode: 'contain',
    attributes,
  };
}

/** The card program may still be on its way when its card has arrived. */
export function projectCard(card: Card, master?: FaceMaster): CardListItem {
  const face = getCardRenderData(card, master ?? { id: card.masterId }, findPictures(card, master), false);
  const { long, short } = master?.brand ?? {};
  return {
    ...face,
    brandName: face.brandName || translate('card.unknownBrand'),
    createdAt: card.createdAt.getTime(),
    tags: [...searchableTags(card.tags), ...searchableTags(master?.tags), ...getCategoryTagsForCard(card, master)],
    brandLong: long && long !== short ? long : undefined,
    notes: getText(card.formData, 'notes') || undefined,
    regions: (master?.discover?.regions ?? []).flatMap(({ country }) => country || []),
    pinTimestamp: getPinTimestamp(card.tags),
    _lastUsed: card._lastUsed,
  };
}
