/** A card's own photo, on its way to the server. */
import { getPartyServices } from '@/core/services';
import type { Card } from '@/data/records/cards/card';
import { PictureUploads } from '@/media/pictureUploads';
import { type EditedCardImage, isLocalImageUri } from '../face/images';
import { hydrateCustomImageFromCard } from './storedPhoto';

const uploads = new PictureUploads<{ readonly cardId: string }>('cards_uploadimage');
/** The screen's way back comes first, and the flight of a new card to the wallet. */
const FIRST_DELAY_MS = 3000;

/** Returns how many there were. */
export const cancelPendingCustomImageUpload = (cardId: string): number => uploads.cancel({ cardId });

interface UploadOptions {
  /** The server replaces that picture. */
  readonly existingImageId?: string;
  readonly initialDelay?: number;
  readonly maxRetries?: number;
}

export function queueCustomCardImageUpload(
  cardId: string,
  { id, originalUri, cropData, isRegularCard }: EditedCardImage,
  { existingImageId, initialDelay = FIRST_DELAY_MS, maxRetries }: UploadOptions = {},
): void {
  const image = { id: existingImageId ?? id, originalUri, cropData, irregularShape: isRegularCard === false };
  uploads.queue({ cardId }, image, { initialDelay, maxRetries });
}

const isOnPhoneOnly = ({ useCustomImage, image }: Card): boolean =>
  useCustomImage === true && Boolean(image?.raw && isLocalImageUri(image.raw));

export async function resumePhotoUploads(): Promise<void> {
  const cards = await getPartyServices().cardRepository.find();
  for (const card of cards) {
    if (!isOnPhoneOnly(card) || uploads.isWaiting({ cardId: card.id })) continue;
    const photo = hydrateCustomImageFromCard(card);
    if (photo) queueCustomCardImageUpload(card.id, photo.result);
  }
}
