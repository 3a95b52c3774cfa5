/** The card that somebody is about to get, as the flow draws it. */
import { useMemo } from 'react';
import { convertMasterImagesToCardImages } from '@/cards/face/images';
import { getCardMasterPreviewData } from '@/cards/face/renderData';
import type { CardFaceImage, CardRenderData } from '@/cards/face/types';
import { useCardRenderData } from '@/cards/useCardRenderData';
import { useCardMaster } from '@/data/hooks/cardMasters';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';

interface FlowCard {
  /** Absent when nobody knows what the card looks like. */
  readonly data: CardRenderData | undefined;
  /** To choose from, when there is more than one. */
  readonly faces: readonly CardFaceImage[];
}

interface Known {
  readonly cardId: string;
  readonly masterId: string;
  readonly cardData?: CardRenderData;
  readonly images?: readonly CardMasterImage[];
  readonly selectedImageIndex: number;
}

/** What the opener gave, else the card itself, else the face that its program gives new members. */
export function useFlowCard({ cardId, masterId, cardData, images, selectedImageIndex }: Known): FlowCard {
  const { renderData } = useCardRenderData(cardId, false);
  const master = useCardMaster(masterId);
  return useMemo(() => {
    const faces = convertMasterImagesToCardImages(images ?? []);
    const data = cardData ?? renderData ?? (master ? getCardMasterPreviewData(master) : undefined);
    const chosen = selectedImageIndex > 0 ? faces[selectedImageIndex] : undefined;
    return { data: data && chosen ? { ...data, image: chosen } : data, faces };
  }, [images, cardData, renderData, master, selectedImageIndex]);
}
