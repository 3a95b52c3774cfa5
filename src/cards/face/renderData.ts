import { resolveBarcodeType } from '@/core/barcodes/barcodeTypes';
import { formatCardNumberForDisplay } from '@/core/barcodes/cardNumber';
import { translate } from '@/core/i18n/translate';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isCardExpired } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard, isManagedCard } from '@/data/records/cards/cardMaster';
import {
  getBrandName,
  getCardDisplayName,
  getFullCardName,
  getFullMasterName,
  getHolderName,
  getMasterName,
  NEW_CARD_NAME,
} from '../cardNames';
import { getBalanceFields } from './balance';
import { toFaceImage } from './images';
import type { CardFaceBack, CardImageSources, CardRenderData, FaceCard, FaceMaster } from './types';

const dateText = (time: Date | null | undefined) => (time ? formatDateTime(time).format('ll') : undefined);

function numberText(card: FaceCard, master: FaceMaster): string | undefined {
  if (master.options?.noCardNumber) return '';
  const number = card.number || card.barcode;
  return number ? formatCardNumberForDisplay(number, master.numberPatterns, master.numberFormats) : undefined;
}

function getBack(card: FaceCard, master: FaceMaster): CardFaceBack {
  const type = resolveBarcodeType(card.barcodeType, master.barcodeTypes?.slice(0, 1));
  return {
    barcode: type && { value: card.barcode || card.number || '', type },
    number: numberText(card, master),
    joinDate: dateText(card.startTime),
    expireDate: dateText(card.endTime),
    isExpired: isCardExpired(card),
    managed: isManagedCard(master),
  };
}

/** Lists leave the back out: it takes longer than all the rest. */
export function getCardRenderData(
  card: FaceCard,
  master: FaceMaster,
  { source, preview, fitMode, attributes }: CardImageSources,
  includeBack = true,
): CardRenderData {
  const cardName = getCardDisplayName(card, master);
  const isCustom = isCustomCard(master.id);
  const unnamed = card.displayName === NEW_CARD_NAME ? translate('card.new') : '';
  return {
    id: card.id,
    masterId: master.id,
    brandName: getBrandName(master),
    cardName,
    userDisplayName: getHolderName(card),
    isCustomCard: isCustom,
    image: {
      source,
      preview,
      fitMode,
      irregularShape: attributes?.irregularShape === true,
      transparency: attributes?.transparency === true,
      width: attributes?.width ?? undefined,
      height: attributes?.height ?? undefined,
    },
    front: {
      fullCardName: getFullCardName(cardName, master) || unnamed,
      showCardName: isCustom && !(card.useCustomImage && card.image?.front),
      ...getBalanceFields(card, master),
    },
    ...(includeBack && { back: getBack(card, master) }),
  };
}

/** The face of a card that nobody has yet. */
export function getCardMasterPreviewData(master: FaceMaster & Partial<Pick<CardMaster, 'createdAt'>>): CardRenderData {
  return {
    id: master.id,
    masterId: master.id,
    brandName: getBrandName(master),
    cardName: getMasterName(master),
    userDisplayName: '',
    isCustomCard: isCustomCard(master.id),
    createdAt: master.createdAt?.getTime(),
    image: toFaceImage(master.images?.[0]),
    front: {
      fullCardName: getFullMasterName(master),
      showCardName: false,
      badge: { attention: false, unread: 0, valid: 0 },
    },
    shouldAutoFlip: false,
  };
}
