/** From gravity to the way a phone is held. */
import { Hold } from './types';

/** In units of g: below it an axis says nothing about the hand's intention. */
const CLEAR = 0.7;

/**
 * x grows to the right of an upright screen, y to its top, z out of it; a phone at rest reads
 * +1 on the axis that points up. Between two positions the last one stands.
 */
export function holdOf({ x, y, z }: { x: number; y: number; z: number }): Hold | null {
  if (y > CLEAR) return Hold.PORTRAIT;
  if (y < -CLEAR) return Hold.UPSIDE_DOWN;
  // The left edge points up when the phone was turned clockwise.
  if (x < -CLEAR) return Hold.LANDSCAPE_RIGHT;
  if (x > CLEAR) return Hold.LANDSCAPE_LEFT;
  if (z > CLEAR) return Hold.FACE_UP;
  if (z < -CLEAR) return Hold.FACE_DOWN;
  return null;
}
