/**
 * The state of the flight that carries a card, a message's cover or the logo from its place on one
 * screen to its place on the next, while the navigator changes the screens underneath.
 *
 * One flight at a time, in the whole process. Everything here belongs to the UI thread, which
 * moves the ghost frame by frame; only the steps (`steps.ts`) write it, all others read. The
 * context is replaced as a whole, so nobody ever sees half a change.
 */
import type { View } from 'react-native';
import { type AnimatedRef, makeMutable } from 'react-native-reanimated';

export const MorphPhase = {
  /** Nothing flies; all views show normally. */
  IDLE: 'idle',
  /** The ghost is being drawn over its starting place, which still shows. */
  READYING: 'readying',
  /** The ghost moves, and the screens change. */
  ANIMATING: 'animating',
  /** The ghost has landed and is about to go. */
  CLEANUP: 'cleanup',
} as const;
export type MorphPhase = (typeof MorphPhase)[keyof typeof MorphPhase];

export const MorphDirection = { BACKWARD: 0, FORWARD: 1 } as const;
export type MorphDirection = (typeof MorphDirection)[keyof typeof MorphDirection];

/** A place in the window, with the corners of what stands there. */
export interface MorphRect {
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
}

/** What can fly, and what its ghost is drawn from. A feature that draws a ghost of its own adds it here. */
export interface MorphElements {
  message: { readonly payload: { readonly previewUrl?: string; readonly backgroundColor?: string } };
  logo: object;
}
type ElementOf<Type extends keyof MorphElements> = { readonly elementType: Type } & MorphElements[Type];
export type MorphElement<Type extends keyof MorphElements = keyof MorphElements> = {
  [Each in Type]: ElementOf<Each>;
}[Type];

/** When the ghost counts as drawn: after two frames, or at once. The picture of a card is awaited in both cases. */
export type ReadyStrategy = 'doubleRAF' | 'immediate';

/** A view that the UI thread can measure: made by `useAnimatedRef`. */
export type MorphView = AnimatedRef<View>;

export interface MorphContext {
  readonly phase: MorphPhase;
  readonly direction: MorphDirection;
  /** One higher for every flight and every turn back, so that what comes late for an older one does nothing. */
  readonly transitionId: number;
  /** What flies: a card's id, or another id under which its places are known. Kept after the landing. */
  readonly cardId: string;
  readonly element: MorphElement | null;
  readonly readyStrategy: ReadyStrategy;
  /** Both ends of the way, in window coordinates. The target of a flight home can come later than its ghost. */
  readonly sourceRect: MorphRect | null;
  readonly targetRect: MorphRect | null;
  /** How small the element is pressed when it takes off. */
  readonly sourceScale: number;
  readonly targetScale: number;
  readonly sourceOpacity: number;
  readonly targetOpacity: number;
  /** Begins to turn over on its way, and lands on its edge. Whoever stands there turns it on. */
  readonly isTurning: boolean;
}

export const INITIAL_CONTEXT: MorphContext = {
  phase: MorphPhase.IDLE,
  direction: MorphDirection.BACKWARD,
  transitionId: 0,
  cardId: '',
  element: null,
  readyStrategy: 'doubleRAF',
  sourceRect: null,
  targetRect: null,
  sourceScale: 1,
  targetScale: 1,
  sourceOpacity: 1,
  targetOpacity: 1,
  isTurning: false,
};

export const morphContext = makeMutable<MorphContext>(INITIAL_CONTEXT);
/** The ghost is drawn and stands in for the views at both ends. */
export const ghostContentReady = makeMutable(false);
/** Set during a flight: lists don't scroll, and nothing else can be chosen. */
export const morphInteractionLock = makeMutable(false);
/** From 0 at the start to 1 at the target; the spring passes 1 before it comes to rest. */
export const morphProgress = makeMutable(0);
