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
/** Names of theme sizes: a small card's width, and the least space on each side of a big one. */
export const SMALL_CARD_SIZE_KEY = 'm96';
export const BIG_CARD_MARGIN_KEY = 'xl';
/** How many cards are hinted at while the wallet loads. */
export const SKELETON_COUNTS = { BIG: 3, SMALL: 9 } as const;

/** The frame in which the picture for a card is cut out. */
export const DEFAULT_CROP_FRAME = { aspectRatio: '16:10', shape: 'rectangle', mode: 'free' } as const;

/** Names of theme sizes, too: above and below a card of the wallet, around a card that is edited, its width in onboarding. */
export const CARD_LIST_ITEM_MARGIN_KEY = 'sm';
export const CARD_EDIT_SPACING_KEY = 'md';
export const PROFILE_SETUP_CARD_SIZE_KEY = 'm160';

/** Above the wallet's first row and below its last. */
export const CARD_LIST_MARGIN = 10;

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

const UNKNOWN_SIDE = 100;

/**
 * The largest size of the picture's shape within the bounds. Small pictures grow, too, but only where both
 * sides are bounded.
 */
export function containFit(natural: Size, { width, height }: Partial<Size>): Size {
  if (!(natural.width > 0 && natural.height > 0)) {
    return { width: width ?? UNKNOWN_SIDE, height: height ?? UNKNOWN_SIDE };
  }
  const most = width !== undefined && height !== undefined ? Number.POSITIVE_INFINITY : 1;
  const scales = [width && width / natural.width, height && height / natural.height];
  const scale = Math.min(most, ...scales.filter((one) => one !== undefined));
  return { width: natural.width * scale, height: natural.height * scale };
}

/** Cards of plastic are this much less wide than our slots: they fill them, or nothing would stand in line with them. */
const MOST_CUT = 0.02;

const isShapedLike = (slot: Size, natural: Size): boolean =>
  Math.abs((natural.width * slot.height) / (natural.height * slot.width) - 1) < MOST_CUT;

/** The corners follow the picture as it is drawn, not its slot. */
export function computeCardImageGeometry(slot: Size, natural: Size | undefined, fitMode: FitMode) {
  const displayRect = fitMode === 'cover' || !natural || isShapedLike(slot, natural) ? slot : containFit(natural, slot);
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

/** Of the window's height. The rest is for what stands below an open card: its name, its widgets and the toolbar. */
const MOST_HEIGHT = 1 / 3;

/** On each side of a big card: more than usual where one as wide as the window would be too high for it. */
export function getCardMargin({ width, height }: Size, { spacing }: Pick<Theme, 'spacing'>): number {
  const most = height * MOST_HEIGHT * CARD_ASPECT_RATIO;
  return Math.max(spacing[BIG_CARD_MARGIN_KEY], Math.ceil((width - most) / 2));
}

/** Where a card stands that is opened, added or changed. `topInset` is what the phone keeps of the window's top. */
export const getCardDetailTop = (topInset: number, { spacing, size }: Measures): number =>
  Math.floor((topInset > 0 ? topInset : spacing.md) + size.headerBar);

export const getCardDetailPosition = (window: Size, topInset: number, theme: Measures): Point => ({
  x: getCardMargin(window, theme),
  y: getCardDetailTop(topInset, theme),
});

export const getCardDetailTargetRect = (
  window: Size,
  topInset: number,
  theme: Measures,
  image?: FittedImage,
): MorphRect => getCardTargetRect(window.width, getCardDetailPosition(window, topInset, theme), image, true);

/** The first card of a wallet without categories. */
export const getCardListPosition = (window: Size, topInset: number, theme: Measures): Point => ({
  x: getCardMargin(window, theme),
  y: getCardDetailTop(topInset, theme) + CARD_LIST_MARGIN + theme.spacing[CARD_LIST_ITEM_MARGIN_KEY],
});

export const getCardListTargetRect = (
  window: Size,
  topInset: number,
  theme: Measures,
  image?: FittedImage,
): MorphRect => getCardTargetRect(window.width, getCardListPosition(window, topInset, theme), image, true);

/** At the head of a newcomer's profile. */
export const getProfileSetupPosition = (topInset: number, { spacing, size }: Measures) => ({
  x: 0,
  y: Math.floor((topInset > 0 ? topInset : spacing.md) + spacing.xxl),
  cardSize: size[PROFILE_SETUP_CARD_SIZE_KEY],
});

export function getProfileSetupTargetRect(screenWidth: number, topInset: number, theme: Measures): MorphRect {
  const { y, cardSize: width } = getProfileSetupPosition(topInset, theme);
  const height = Math.floor(width / CARD_ASPECT_RATIO);
  return { x: Math.floor((screenWidth - width) / 2), y, width, height, borderRadius: getCardBorderRadius(width) };
}
