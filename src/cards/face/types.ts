/** What every card face draws: a card and its card master, brought into one form. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { STEP_FIELDS } from '../presentation/cardStep';

/** What a face is made of, and followed by. Synchronisation changes cards in many other ways, which nobody sees. */
export const CARD_FIELDS = [
  ...(['id', 'masterId', 'displayName', 'barcodeType', 'barcode', 'number', 'startTime', 'endTime'] as const),
  ...(['storedValue', 'options', 'useCustomImage', 'image', 'imageIndex', 'cardImage', 'formData'] as const),
  ...STEP_FIELDS,
];
export const MASTER_FIELDS = [
  ...(['id', 'name', 'brand', 'globalize', 'images', 'barcodeTypes', 'numberPatterns', 'numberFormats'] as const),
  ...(['options', 'features', 'storedValue', 'payments', 'minAppVersion'] as const),
];

/** A stored card, or what screens know of one that does not exist yet. */
export type FaceCard = Pick<Card, 'id' | 'masterId'> & Partial<Pick<Card, (typeof CARD_FIELDS)[number]>>;
export type FaceMaster = Pick<CardMaster, 'id'> & Partial<Pick<CardMaster, (typeof MASTER_FIELDS)[number]>>;

export type FitMode = 'contain' | 'cover';

/** `imageId` names the stored image behind a link that runs out. */
interface CardImageSource {
  uri: string;
  imageId?: string;
}

export interface CardFaceImage {
  source?: CardImageSource;
  /** The small picture, shown until the large one is there. */
  preview?: CardImageSource;
  /** The picture has a shape of its own, without the corners of a card. */
  irregularShape: boolean;
  transparency: boolean;
  /** The picture's own size. */
  width?: number;
  height?: number;
  fitMode: FitMode;
}

/** What a brand says of the look of its balances; the two styles are made for a card of full size. */
export interface BalanceStyle {
  color?: string;
  fontSize?: number;
  containerStyle?: Readonly<Record<string, unknown>>;
  textStyle?: Readonly<Record<string, unknown>>;
}

export interface FaceBadge {
  attention: boolean;
  unread: number;
  valid: number;
}

export interface CardFaceFront {
  fullCardName: string;
  /** Whether the name is printed over the picture. */
  showCardName: boolean;
  /** Absent when the card has none, and when it is hidden. */
  balance?: number;
  balanceCurrency?: string;
  balanceSymbol?: string;
  balancePrecision?: number;
  balanceFormat?: string;
  balanceStyle?: BalanceStyle;
  /** Counted and filled in by the screen. */
  badge?: FaceBadge;
  /** Filled in by the wallet, where cards of one brand are told apart by them. */
  userInitials?: string;
}

export interface CardFaceBack {
  barcode?: { value: string; type: BarcodeType };
  /** As it is printed; empty where the brand prints none. */
  number?: string;
  joinDate?: string;
  expireDate?: string;
  isExpired: boolean;
  managed: boolean;
}

export interface CardRenderData {
  id: string;
  masterId: string;
  brandName: string;
  cardName: string;
  /** Whose card it is; empty when nobody said. */
  userDisplayName: string;
  isCustomCard: boolean;
  /** Of a card master without a card, in milliseconds. */
  createdAt?: number;
  image: CardFaceImage;
  front: CardFaceFront;
  back?: CardFaceBack;
  /** The card turns its back by itself; decided by its screen. */
  shouldAutoFlip?: boolean;
}

/** The pictures found for a card, and what is known of them. */
export interface CardImageSources {
  source?: CardImageSource;
  preview?: CardImageSource;
  fitMode: FitMode;
  attributes?: {
    irregularShape?: boolean | null;
    transparency?: boolean | null;
    width?: number | null;
    height?: number | null;
  };
}
