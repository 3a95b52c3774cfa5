import { useMemo, useState } from 'react';
import { convertMasterImagesToCardImages } from '@/cards/face/images';
import type { CardFaceImage, CardRenderData } from '@/cards/face/types';
import { type Card, isBeingGiven } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';

const GIFTS: ReadonlySet<StepType> = new Set([StepType.SHARE, StepType.SHAREORUSE]);
const NONE: readonly CardFaceImage[] = [];

export interface Designs {
  /** Empty when there is nothing to choose from. */
  readonly images: readonly CardFaceImage[];
  readonly imageIndex: number;
  readonly onImageSelected: (index: number) => void;
}

/** Whoever gives a card away chooses how it looks. `renderData` then shows the choice, which is saved with the gift. */
export function useDesigns(
  card: Card | null,
  master: CardMaster | null,
  step: StepType,
  renderData: CardRenderData | undefined,
): { readonly designs: Designs; readonly renderData: CardRenderData | undefined } {
  const [chosen, onImageSelected] = useState<number>();
  const isOffered = card && GIFTS.has(step) && !isBeingGiven(card) && !card.useCustomImage;
  const images = useMemo(
    () =>
      isOffered && master && master.images.length > 1 && master.options?.cardImage !== true
        ? convertMasterImagesToCardImages([...master.images])
        : NONE,
    [isOffered, master],
  );
  const imageIndex = chosen ?? card?.imageIndex ?? 0;
  const image = images[imageIndex];
  const shown = useMemo(() => (renderData && image ? { ...renderData, image } : renderData), [renderData, image]);
  return { designs: { images, imageIndex, onImageSelected }, renderData: shown };
}
