import { translate } from '@/core/i18n/translate';
import { toPlainObject } from '@/data/records/base/stringified';
import type { BrandStyleConfig } from '@/data/records/cards/brand';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { getBrandName, getHolderName } from '../cardNames';
import { imageChoiceOf, resolveCardImageData } from '../face/images';
import type { CardEngagement } from '../records/engagement';

interface Presentation {
  title: string;
  message?: string;
  image?: { source: string; preview?: string };
  avatarImage?: string;
  avatarName: string;
  brandStyle?: BrandStyleConfig;
  issuedAt: Date;
}
export type CardPresentation = CardEngagement['data'] & Presentation;

/** How a card that was sent introduces itself. */
export function presentCard(card: Card, master: CardMaster | null): Presentation {
  const image = resolveCardImageData(imageChoiceOf(card, master));
  const title = getHolderName(card) || translate('card.new');
  return {
    title,
    message: master?.name ? translate('card.sentBy', { brand: master.name }) : undefined,
    image: image && { source: image.front, preview: image.thumbnail },
    avatarImage: master?.brand?.logos[0]?.front || card.cardImage?.front || undefined,
    avatarName: master ? getBrandName(master) : getHolderName(card) || translate('card.one'),
    brandStyle: toPlainObject(master?.brand?.style) ?? undefined,
    issuedAt: card.createdAt,
  };
}
