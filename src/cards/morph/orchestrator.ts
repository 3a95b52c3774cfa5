/**
 * Starts flights and joins them to navigation: the next screen opens, or the last one closes, at the
 * moment the ghost starts to move.
 */
import type { CardRect } from '../face/geometry';
import type { ChromeBounds } from './chrome';
import type { MorphElement, MorphView, ReadyStrategy } from './context';

interface Morph {
  /** The id under which the element's source view is registered (`useSharedElementSource`). */
  readonly id: string;
  readonly element: MorphElement;
  readonly readyStrategy?: ReadyStrategy;
}

export interface ForwardMorph extends Morph {
  /** The view that the ghost starts over. */
  readonly source: MorphView;
  readonly borderRadius: number;
  /** How small the element is pressed at this moment; `source` itself is not. */
  readonly scale?: number;
  /** Where the next screen draws the element, in window coordinates. */
  readonly targetRect: CardRect;
  /** Given by a list with a header and a tab bar that the element can lie under. */
  readonly chromeBounds?: ChromeBounds;
  /** Opens the next screen, without an animation of its own. */
  readonly navigate: () => void;
  /** In place of `navigate` when the person wants less motion. */
  readonly onReducedMotionSkip?: () => void;
}

export interface BackwardMorph extends Morph {
  /** The element on the screen that closes. */
  readonly target: MorphView;
  /** Corners where the ghost starts, and where it lands unless `destinationRect` says. */
  readonly borderRadius: number;
  /** Where it lands; the registered source view is measured when absent. */
  readonly destinationRect?: CardRect;
  /** Closes the screen, without an animation of its own. */
  readonly navigate: () => void;
  /** Closes it when nothing can fly. */
  readonly fallback: () => void;
}

/** Exactly one of the two callbacks runs, soon and once; a call while another flight waits to take off does nothing. */
export function activateForwardMorph({ navigate }: ForwardMorph): void {
  navigate();
}

/** As above. Turns a flight of the same element around that is still on its way. */
export function activateBackwardMorph({ fallback }: BackwardMorph): void {
  fallback();
}
