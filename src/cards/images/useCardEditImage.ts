/**
 * The face of a card that is being changed: one of its brand's, or the person's own photo. Nothing is
 * written here; `photoChange` says what a save has to do.
 */
import { useCallback, useMemo, useRef, useState } from 'react';
import { logger } from '@/core/log/logger';
import { isSameValue } from '@/core/util/sameValue';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import { showPictureFailure } from '@/shared/ui/images/pictureFailure';
import {
  convertMasterImagesToCardImages,
  type EditedCardImage,
  imageEditorResultToCustomImage,
  toFaceImage,
} from '../face/images';
import type { CardFaceImage } from '../face/types';
import type { CardNumberField } from '../formScreen/cardNumberField';
import { editCardPicture } from '../pictureEditor';
import { scanCustomImageForCardNumber } from './photoCodes';
import { hydrateCustomImageFromCard } from './storedPhoto';

const log = logger('useCardEditImage');

interface CardEditImageOptions {
  /** Absent for a card that is being added. */
  readonly card?: Stored<Card> | null;
  readonly master: Stored<CardMaster> | null;
  readonly initialImageIndex?: number;
  /** Filled in from a new photo. */
  readonly cardNumber: CardNumberField;
}

interface Faces {
  /** As the card has it. */
  readonly stored: EditedCardImage | null;
  readonly photo: EditedCardImage | null;
  readonly isPhotoChosen: boolean;
  readonly masterIndex: number;
}

const isSamePhoto = (one: EditedCardImage | null, other: EditedCardImage | null): boolean =>
  one?.id === other?.id && one?.uri === other?.uri;

/** A synchronised photo replaces the one on screen, but not one that the person has just taken. */
function follow(faces: Faces, stored: EditedCardImage | null): Faces {
  if (faces.photo !== faces.stored) return { ...faces, stored };
  const isPhotoChosen = stored !== null && (faces.isPhotoChosen || faces.stored === null);
  return { ...faces, stored, photo: stored, isPhotoChosen };
}

function faceOf(photo: EditedCardImage, card: Stored<Card> | null | undefined): CardFaceImage {
  const isStored = photo.uri === card?.image?.front;
  const face = toFaceImage(isStored ? (card.image ?? {}) : imageEditorResultToCustomImage(photo));
  // The link of a stored photo runs out, and can be renewed.
  return isStored && face.source ? { ...face, source: { ...face.source, imageId: photo.id } } : face;
}

export function useCardEditImage({ card, master, initialImageIndex, cardNumber }: CardEditImageOptions) {
  const found = useMemo(() => hydrateCustomImageFromCard(card)?.result ?? null, [card]);
  const [kept, setFaces] = useState<Faces>(() => ({
    stored: found,
    photo: found,
    isPhotoChosen: found !== null,
    masterIndex: initialImageIndex ?? card?.imageIndex ?? 0,
  }));
  const faces = isSamePhoto(kept.stored, found) ? kept : follow(kept, found);
  if (faces !== kept) setFaces(faces);
  const { photo, isPhotoChosen, masterIndex } = faces;

  const [isEditorOpen, setEditorOpen] = useState(false);
  const latest = useRef<EditedCardImage | null>(null);
  const take = (next: EditedCardImage | null) => {
    latest.current = next;
    setFaces((now) => ({ ...now, photo: next, isPhotoChosen: next !== null }));
    if (!next || !master) return;
    const before = cardNumber.read();
    scanCustomImageForCardNumber(next, master).then(
      (found) => {
        // Not when the photo has been replaced meanwhile, or the number typed in.
        if (found && latest.current === next && isSameValue(cardNumber.read(), before)) cardNumber.fillIn(found);
      },
      (cause: unknown) => log.warn('Failed to scan card number from image', {}, cause),
    );
  };
  const handleUploadCardImage = async () => {
    setEditorOpen(true);
    try {
      const answer = await editCardPicture({ current: photo });
      if (answer !== 'unchanged') take(answer === 'removed' ? null : answer);
    } catch (cause) {
      await showPictureFailure(cause);
    } finally {
      setEditorOpen(false);
    }
  };

  const masterFaces = useMemo(() => convertMasterImagesToCardImages([...(master?.images ?? [])]), [master]);
  const photoFace = useMemo(() => (photo ? faceOf(photo, card) : undefined), [photo, card]);
  const images = useMemo(() => (photoFace ? [...masterFaces, photoFace] : masterFaces), [masterFaces, photoFace]);
  const customSlideIndex = photoFace && masterFaces.length;
  const currentImageIndex = isPhotoChosen && customSlideIndex !== undefined ? customSlideIndex : masterIndex;
  const onImageSelected = useCallback(
    (index: number) =>
      setFaces((now) =>
        index === customSlideIndex
          ? { ...now, isPhotoChosen: true }
          : { ...now, isPhotoChosen: false, masterIndex: index },
      ),
    [customSlideIndex],
  );

  return {
    images,
    masterImageCount: masterFaces.length,
    customSlideIndex,
    currentImageIndex,
    onImageSelected,
    face: images[currentImageIndex] ?? masterFaces[0],
    masterIndex,
    photoChange: photoChangeOf(faces),
    handleUploadCardImage,
    isEditorOpen,
  };
}

/** Null when the card shall lose its photo; absent when it stays as it is. */
export type PhotoChange = EditedCardImage | null | undefined;

function photoChangeOf({ stored, photo, isPhotoChosen }: Faces): PhotoChange {
  if (isPhotoChosen) return photo === stored ? undefined : photo;
  return stored ? null : undefined;
}
