/** One card as its screens draw it, followed live. */

import { useMemo } from 'react';
import { imageChoiceOf, resolveCardImageData } from '@/cards/face/images';
import {
  CARD_FIELDS,
  type CardFaceBack,
  type CardImageSources,
  type CardRenderData,
  type FaceCard,
  type FaceMaster,
  MASTER_FIELDS,
} from '@/cards/face/types';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useRecordTime } from '@/data/hooks/live';
import type { Card } from '@/data/records/cards/card';
import { holdsMoney, isCardExpired } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import { getCardRenderData } from './face/renderData';
import { getCardStep } from './presentation/cardStep';

export function findCardImageSources(card: Partial<FaceCard>, master?: FaceMaster | null): CardImageSources {
  const picture = resolveCardImageData(imageChoiceOf(card, master));
  if (!picture) return { fitMode: 'contain' };
  const { front, thumbnail, imageId, ...attributes } = picture;
  return {
    source: { uri: front, imageId },
    preview: thumbnail ? { uri: thumbnail, imageId } : undefined,
    fitMode: 'contain',
    attributes,
  };
}

const hasSomethingToShow = ({ barcode, number, expireDate }: Partial<CardFaceBack> = {}): boolean =>
  Boolean(barcode?.value || number || expireDate);

/** A card turns by itself when its back is what the person came for: the code for the till, not a balance. */
export function shouldAutoFlip(card: FaceCard, master: FaceMaster, back: Partial<CardFaceBack> | undefined): boolean {
  const step = getCardStep(card, master);
  return step === StepType.DONE && hasSomethingToShow(back) && !holdsMoney(card) && master.options?.noAutoFlip !== true;
}

/** A single card has no count to show and no other card to be told apart from. */
const NO_COUNTS = { attention: false, unread: 0, valid: 0 } as const;

/** For a screen that follows the records themselves. */
export const useRenderDataOf = (
  card: FaceCard | null,
  cardMaster: FaceMaster | null,
  includeBack = true,
): CardRenderData | undefined => {
  // A card can end while it is looked at.
  useRecordTime();
  const isExpired = card !== null && isCardExpired(card);
  return useMemo(() => {
    if (!card || !cardMaster) return undefined;
    const face = getCardRenderData(card, cardMaster, findCardImageSources(card, cardMaster), includeBack);
    return {
      ...face,
      front: { ...face.front, badge: NO_COUNTS },
      back: face.back && { ...face.back, isExpired },
      shouldAutoFlip: shouldAutoFlip(card, cardMaster, face.back),
    };
  }, [card, cardMaster, includeBack, isExpired]);
};

export interface CardWithRenderData {
  /** Absent until the card and its program are there. */
  readonly renderData: CardRenderData | undefined;
  readonly card: Stored<Card> | null;
  readonly cardMaster: Stored<CardMaster> | null;
}

export function useCardRenderData(cardId: string | null | undefined, includeBack = true): CardWithRenderData {
  const card = useCard(cardId, CARD_FIELDS);
  const cardMaster = useCardMaster(card?.masterId, MASTER_FIELDS);
  return { renderData: useRenderDataOf(card, cardMaster, includeBack), card, cardMaster };
}
