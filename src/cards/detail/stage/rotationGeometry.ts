/** How a card lies on an upright screen for somebody who holds the phone on its side. */
import { CARD_ASPECT_RATIO, type Size } from '@/cards/cardGeometry';
import { Hold } from '@/platform/hold/types';

/** 1 while the phone is turned to the right, -1 to the left, 0 upright. */
export type Turn = -1 | 0 | 1;

export function turnOf(hold: Hold): Turn {
  if (hold === Hold.LANDSCAPE_RIGHT) return 1;
  return hold === Hold.LANDSCAPE_LEFT ? -1 : 0;
}

export function holdOf(turn: Turn): Hold {
  if (turn === 0) return Hold.PORTRAIT;
  return turn === 1 ? Hold.LANDSCAPE_RIGHT : Hold.LANDSCAPE_LEFT;
}

/** A phone on the table or on its head says nothing about which way its card is read. */
export const isTelling = (hold: Hold): boolean => hold === Hold.PORTRAIT || turnOf(hold) !== 0;

interface StagePlace {
  readonly window: Size;
  readonly margin: number;
  /** The top of the card on the upright screen. */
  readonly cardLayoutY: number;
  readonly safeAreaTop: number;
  readonly safeAreaBottom: number;
}

/** As large as the screen allows, in the middle of what the phone leaves free. */
export function getLandscapePose({ window, margin, cardLayoutY, safeAreaTop, safeAreaBottom }: StagePlace) {
  const short = Math.min(window.width, window.height);
  const long = Math.max(window.width, window.height);
  const width = short - 2 * margin;
  const height = Math.floor(width / CARD_ASPECT_RATIO);
  const lyingWidth = Math.min(width * CARD_ASPECT_RATIO, long - 2 * margin);
  const middle = long / 2 - Math.max(safeAreaBottom - safeAreaTop, 0) / 2;
  return { scale: lyingWidth / width, shift: middle - (cardLayoutY + height / 2) };
}
