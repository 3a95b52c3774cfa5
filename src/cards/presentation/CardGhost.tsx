/** A card in flight from one screen to the next. */
import { useEffect } from 'react';
import type { GhostFaceProps, GhostFaces } from '@/shared/ui/morph/GhostContent';
import { type CardFaceData, CardFront } from '../CardFront';

declare module '@/shared/ui/morph/context' {
  interface MorphElements {
    card: { readonly payload: { readonly data: CardFaceData } };
  }
}

function CardGhost({ element, size, onPicture }: GhostFaceProps<'card'>) {
  const { data } = element.payload;
  const hasPicture = Boolean(data.image.source ?? data.image.preview);
  useEffect(() => {
    if (!hasPicture) onPicture();
  }, [hasPicture, onPicture]);
  return (
    <CardFront
      data={data}
      slotSize={size}
      showBadge={false}
      showInitials={false}
      transition="none"
      onImageReady={onPicture}
    />
  );
}

/** For the overlay in which cards fly. */
export const CARD_GHOST: GhostFaces = { card: CardGhost };
