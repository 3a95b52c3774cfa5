/** Where the marks of the scanner stand: around the middle while it looks, around a code that it has found. */
import type { CodeFrame } from '../scanRecords';

interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Box extends Size {
  readonly x: number;
  readonly y: number;
}

/** Closer together, the marks would touch. */
const SMALLEST_SIDE = 36;

export const between = (from: number, to: number, share: number): number => {
  'worklet';
  return from + (to - from) * share;
};

/**
 * Swings between the shape of a barcode (0) and that of a square code (100). On a phone that lies on its side
 * there is text above, and neither shape reaches into it.
 */
export function getScanBox({ width, height }: Size, progress: number): Box {
  'worklet';
  const wide = Math.floor(Math.min(width * 0.85, height * 1.5));
  const side = Math.floor(Math.min(width, height) * 0.6);
  const boxWidth = between(wide, side, progress / 100);
  const boxHeight = between(Math.floor(wide * 0.4), side, progress / 100);
  return { x: (width - boxWidth) / 2, y: (height - boxHeight) / 2, width: boxWidth, height: boxHeight };
}

/** The picture fills the view, so a part of it lies beyond two of the edges. */
export function getCodeBox({ x, y, width, height, cameraFrame }: CodeFrame, view: Size): Box {
  'worklet';
  const scale = Math.max(view.width / cameraFrame.width, view.height / cameraFrame.height);
  const boxWidth = Math.max(SMALLEST_SIDE, width * scale);
  const boxHeight = Math.max(SMALLEST_SIDE, height * scale);
  const centreX = (x + width / 2 - cameraFrame.width / 2) * scale + view.width / 2;
  const centreY = (y + height / 2 - cameraFrame.height / 2) * scale + view.height / 2;
  return { x: centreX - boxWidth / 2, y: centreY - boxHeight / 2, width: boxWidth, height: boxHeight };
}

export function mix(from: Box, to: Box, share: number): Box {
  'worklet';
  return {
    x: between(from.x, to.x, share),
    y: between(from.y, to.y, share),
    width: between(from.width, to.width, share),
    height: between(from.height, to.height, share),
  };
}
