/** Which picture a card shows: the person's own, one of its card master's, or the card's copy of one. */
import type { JsonObject } from '@/data/records/base/schema';
import type { CardImage, CardMasterImage } from '@/data/records/cards/cardMasterParts';
import type { CustomImage } from '@/data/records/person/sharing';
import type { CardFaceImage, FaceCard, FaceMaster } from './types';

type Picture = Partial<CardImage>;

export interface CardImageChoice {
  imageIndex?: number | null;
  useCustomImage?: boolean | null;
  customImage?: Partial<CustomImage> | null;
  cardImageSnapshot?: Picture | null;
  masterImages?: readonly Picture[] | null;
}

interface CardImageData {
  front: string;
  thumbnail?: string;
  irregularShape?: boolean;
  transparency?: boolean;
  width?: number;
  height?: number;
  /** Of the person's own picture, whose links run out. */
  imageId?: string;
}

export function resolveCardImageData(choice: CardImageChoice): CardImageData | undefined {
  const { customImage, cardImageSnapshot: snapshot } = choice;
  const own = choice.useCustomImage === true && customImage?.front ? customImage : undefined;
  const { masterImages: faces } = choice;
  // There may be fewer faces than amounts of a gift card.
  const chosen = [own, faces?.[choice.imageIndex ?? 0], snapshot, faces?.[0]].find((picture) => picture?.front);
  if (!chosen?.front) return undefined;
  return {
    front: chosen.front,
    thumbnail: chosen.thumbnail || undefined,
    irregularShape: chosen.irregularShape ?? undefined,
    transparency: chosen.transparency ?? undefined,
    width: chosen.width ?? snapshot?.width ?? undefined,
    height: chosen.height ?? snapshot?.height ?? undefined,
    ...(own && { imageId: own.id }),
  };
}

export const imageChoiceOf = (card: Partial<FaceCard>, master?: Partial<FaceMaster> | null): CardImageChoice => ({
  imageIndex: card.imageIndex,
  useCustomImage: card.useCustomImage,
  customImage: card.image,
  cardImageSnapshot: card.cardImage,
  masterImages: master?.images,
});

/** What to load before the card is looked at: the small picture first. */
export function selectCardImageUrls(
  card: Partial<FaceCard>,
  master?: Partial<FaceMaster> | null,
): { spotlightUrl?: string; preloadUris: string[] } {
  const { thumbnail, front } = resolveCardImageData(imageChoiceOf(card, master)) ?? {};
  const preloadUris = [...new Set([thumbnail, front])].filter((uri) => uri !== undefined);
  return { spotlightUrl: preloadUris[0], preloadUris };
}

const sourceOf = (uri: string | null | undefined) => (uri ? { uri } : undefined);

/** A card master's picture as a face draws it. */
export const toFaceImage = (picture: Partial<CardMasterImage> = {}): CardFaceImage => ({
  source: sourceOf(picture.front),
  preview: sourceOf(picture.thumbnail),
  irregularShape: picture.irregularShape === true,
  transparency: picture.transparency === true,
  width: picture.width ?? undefined,
  height: picture.height ?? undefined,
  fitMode: 'contain',
});

export const convertMasterImagesToCardImages = (images: readonly Partial<CardMasterImage>[]): CardFaceImage[] =>
  images.map(toFaceImage);

/** The part of the full picture that was cut out, in its pixels. */
export type ImageCrop = JsonObject & { size: { width: number; height: number } };

export interface EditedCardImage {
  id: string;
  uri: string;
  originalUri: string;
  cropData: ImageCrop;
  isRegularCard?: boolean;
  filename?: string;
  /** Cut out on its side, as cards are. */
  isLandscape?: boolean;
  dimensions?: { width: number; height: number };
}

type UploadedImage = Partial<Pick<CustomImage, 'front' | 'thumbnail' | 'raw' | 'original'>>;

/** Shows the picture from the phone until it is uploaded. */
export function imageEditorResultToCustomImage(
  { id, uri, originalUri, cropData, isRegularCard }: EditedCardImage,
  uploaded?: UploadedImage,
): Partial<CustomImage> {
  return {
    id,
    front: uploaded?.front ?? uri,
    thumbnail: uploaded?.thumbnail ?? uri,
    raw: uploaded?.raw ?? originalUri,
    original: uploaded?.original,
    transform: cropData,
    width: Math.round(cropData.size.width),
    height: Math.round(cropData.size.height),
    irregularShape: isRegularCard === false,
  };
}

/** A picture on the phone still has to be uploaded. */
export const isLocalImageUri = (uri: string): boolean => !uri.startsWith('http');
