import { imageChoiceOf, resolveCardImageData } from './face/images';
import type { FaceCard, FaceMaster } from './face/types';

/** The address of a card's small picture, for lists that show more than cards. */
export const getCardThumbnail = (card: Partial<FaceCard>, master?: Partial<FaceMaster> | null): string | undefined =>
  resolveCardImageData(imageChoiceOf(card, master))?.thumbnail;
