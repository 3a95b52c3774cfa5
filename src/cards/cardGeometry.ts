/**
 * Where cards stand on the screens, and what size they have there. A card that flies from one screen
 * to the next lands where that one draws it only because both ask here. All in layout points.
 */
import type { MorphRect } from '@/shared/ui/morph/context';
import type { Theme } from '@/shared/ui/theme/theme';
import type { CardFaceImage, FitMode } from './face/types';

/** Width to height, of every card. */
export const CARD_ASPECT_RATIO = 1.6;
/** Of the card's drawn width. */
const CARD_BORDER_RADIUS_FACTOR = 0.06;
/** Names of theme sizes: a small card's width, and the space on each side of a big one. */
export const SMALL_CARD_SIZE_KEY = 'm96';
export const BIG_CARD_MARGIN_KEY = 'xl';
/** How many cards are hinted at while the wallet loads. */
export const SKELETON_COUNTS = { BIG: 3, SMALL: 9 } as const;

export interface Size {
  width: number;
  height: number;
}
export interface Point {
  x: number;
  y: number;
}
type FittedImage = Partial<Pick<CardFaceImage, 'width' | 'height' | 'fitMode'>>;

export const getCardBorderRadius = (width: number): number => Math.floor(width * CARD_BORDER_RADIUS_FACTOR);

/** The largest size of the picture's shape within the slot; small pictures grow, too. */
function containFit(natural: Size, slot: Size): Size {
  if (!(natural.width > 0 && natural.height > 0)) return slot;
  const scale = Math.min(slot.width / natural.width, slot.height / natural.height);
  return { width: natural.width * scale, height: natural.height * scale };
}

/** The corners follow the picture as it is drawn, not its slot. */
export function computeCardImageGeometry(slot: Size, natural: Size | undefined, fitMode: FitMode) {
  const displayRect = fitMode === 'cover' || !natural ? slot : containFit(natural, slot);
  return { displayRect, borderRadiusBasis: displayRect };
}

export function getCardContentSize(image: FittedImage | undefined, slot: Size): Size {
  const { width, height, fitMode = 'contain' } = image ?? {};
  const natural = width && height ? { width, height } : undefined;
  return computeCardImageGeometry(slot, natural, fitMode).displayRect;
}

/** The rectangle of the picture in a slot that begins at the origin and leaves as much room on its right. */
export function getCardTargetRect(
  screenWidth: number,
  origin: Point,
  image: FittedImage | undefined,
  centreVertically: boolean,
): MorphRect {
  const width = Math.floor(screenWidth - 2 * origin.x);
  const height = Math.floor(width / CARD_ASPECT_RATIO);
  const content = getCardContentSize(image, { width, height });
  return {
    x: origin.x + Math.floor((width - content.width) / 2),
    y: origin.y + (centreVertically ? Math.floor((height - content.height) / 2) : 0),
    ...content,
    borderRadius: getCardBorderRadius(content.width),
  };
}

type Measures = Pick<Theme, 'spacing' | 'size'>;

/** `topInset` is what the phone keeps of the window's top for itself. */
export const getCardDetailPosition = (topInset: number, { spacing, size }: Measures): Point => ({
  x: spacing[BIG_CARD_MARGIN_KEY],
  y: Math.floor((topInset > 0 ? topInset : spacing.md) + size.headerBar),
});

export const getCardDetailTargetRect = (
  screenWidth: number,
  topInset: number,
  theme: Measures,
  image?: FittedImage,
): MorphRect => getCardTargetRect(screenWidth, getCardDetailPosition(topInset, theme), image, true);

/** On the screen where a card is added. */
export function getCardAddTargetRect(
  screenWidth: number,
  topInset: number,
  { spacing, size }: Measures,
  image?: FittedImage,
): MorphRect {
  const origin = { x: spacing[BIG_CARD_MARGIN_KEY], y: Math.floor(topInset + size.headerBar) };
  return getCardTargetRect(screenWidth, origin, image, true);
}
