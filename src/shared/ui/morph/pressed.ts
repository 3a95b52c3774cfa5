/**
 * What is pressed will probably fly, so its ghost is drawn while the finger is still down, unseen.
 * When the press becomes a tap, the ghost is there and takes off at once.
 */
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import type { MorphElement, MorphRect } from './context';

interface PressedElement {
  readonly cardId: string;
  readonly element: MorphElement;
  readonly targetRect: MorphRect;
}

type Draw = (pressed: PressedElement) => void;
let overlay: Draw | null = null;

/** For the overlay that is mounted; returns the function by which it leaves. */
export function drawPressedIn(draw: Draw): () => void {
  overlay = draw;
  return () => {
    if (overlay === draw) overlay = null;
  };
}

/** Nothing is drawn for people who want less motion: for them nothing flies. */
export const expectFlight: Draw = (pressed) => {
  if (!isMotionReduced()) overlay?.(pressed);
};
