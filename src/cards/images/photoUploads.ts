/**
 * A card's own photo waits for its upload in the queue of deferred operations. It is tried until it
 * succeeds: until then the photo is on this phone only.
 */
import { getPartyServices } from '@/core/services';
import type { Card } from '@/data/records/cards/card';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { type EditedCardImage, isLocalImageUri } from '../face/images';
import { hydrateCustomImageFromCard } from './storedPhoto';

const OPERATION = 'cards_uploadimage';
/** The screen's way back comes first, and the flight of a new card to the wallet. */
const FIRST_DELAY_MS = 3000;

/** Returns how many there were. */
export const cancelPendingCustomImageUpload = (cardId: string): number =>
  DeferredOperationsService.removeBy(OPERATION, ({ data }) => data.cardId === cardId);

interface UploadOptions {
  /** The server replaces that picture. */
  readonly existingImageId?: string;
  readonly initialDelay?: number;
  readonly maxRetries?: number;
}

/** Takes the place of an upload that still waits. */
export function queueCustomCardImageUpload(
  cardId: string,
  { id, originalUri, cropData, isRegularCard }: EditedCardImage,
  { existingImageId, initialDelay = FIRST_DELAY_MS, maxRetries = Number.MAX_SAFE_INTEGER }: UploadOptions = {},
): void {
  cancelPendingCustomImageUpload(cardId);
  const image = { id: existingImageId ?? id, originalUri, cropData, irregularShape: isRegularCard === false };
  DeferredOperationsService.add(OPERATION, { cardId, image }, { initialDelay, maxRetries });
}

const isWaiting = (cardId: string): boolean =>
  DeferredOperationsService.getPendingOperations().some(
    ({ operation, data }) => operation === OPERATION && data.cardId === cardId,
  );

const isOnPhoneOnly = ({ useCustomImage, image }: Card): boolean =>
  useCustomImage === true && Boolean(image?.raw && isLocalImageUri(image.raw));

/** For each start: the queue gives up what the server refuses, and loses what the phone could not store. */
export async function resumePhotoUploads(): Promise<void> {
  const cards = await getPartyServices().cardRepository.find();
  for (const card of cards) {
    if (!isOnPhoneOnly(card) || isWaiting(card.id)) continue;
    const photo = hydrateCustomImageFromCard(card);
    if (photo) queueCustomCardImageUpload(card.id, photo.result);
  }
}
