import { type BarcodeType, isSquareBarcode } from '@/core/barcodes/barcodeTypes';

interface Size {
  readonly width: number;
  readonly height: number;
}

/** White on every side: a reader finds a code by the calm around it. */
export const QUIET_ZONE = 24;

/** Of a card's height. What a number and dates need below a square code is left free. */
const SQUARE = { withNumber: 0.5, withoutNumber: 0.6 };
/** Of the height as well, above and below the code. */
const MOST_WHITE = 0.115;

/** The size of a code on a card of the given size. */
export function getBarcodeSize(type: BarcodeType, container: Size, hideNumber: boolean): Size {
  const widest = container.width - 2 * QUIET_ZONE;
  if (!isSquareBarcode(type)) {
    return { width: Math.max(0, Math.min(container.width * 0.85, widest)), height: container.height * 0.3 };
  }
  const highest = container.height * (hideNumber ? SQUARE.withoutNumber : SQUARE.withNumber);
  const side = Math.max(0, Math.min(highest, container.width * 0.8, widest));
  return { width: side, height: side };
}

/** The white above and below a code on a card. A small one needs the room for the number, and no reader needs all of it. */
export const getQuietZone = (container: Size): number => Math.min(QUIET_ZONE, container.height * MOST_WHITE);

/** With fewer, a code would lose too much of its width. */
const FEWEST_PIXELS = 2;

/**
 * The width in which all bars that should be alike are alike on the screen, too: readers tell them by their
 * width, and one pixel more or less is a lot for a narrow one.
 */
export function fitToPixels(width: number, columns: number | undefined, pixelRatio: number): number {
  const pixels = columns ? Math.floor((width * pixelRatio) / columns) : 0;
  return columns && pixels >= FEWEST_PIXELS ? (pixels * columns) / pixelRatio : width;
}
