/**
 * What moves a flight from phase to phase, all on the UI thread.
 *
 * A step that ends or changes a flight names the one it means: what comes late for an older flight
 * does nothing. Callees stand before their callers, since the UI thread gets each function with
 * what is known when it is defined.
 */
import { withSpring } from 'react-native-reanimated';
import { ESSENTIAL_MOTION, SPRING_MORPH_BACKWARD, SPRING_MORPH_FORWARD } from '@/shared/ui/theme/motion';
import {
  ghostContentReady,
  INITIAL_CONTEXT,
  type MorphContext,
  MorphDirection,
  type MorphElement,
  MorphPhase,
  type MorphRect,
  type MorphView,
  morphContext,
  morphInteractionLock,
  morphProgress,
  type ReadyStrategy,
} from './context';
import { measureView } from './measureView';

export interface ForwardFlight {
  readonly id: string;
  readonly element: MorphElement;
  readonly source: MorphView;
  readonly borderRadius: number;
  readonly scale?: number;
  readonly targetRect: MorphRect;
  readonly readyStrategy?: ReadyStrategy;
  readonly isTurning?: boolean;
}

type Ends = Pick<MorphContext, 'sourceScale' | 'targetScale' | 'sourceOpacity' | 'targetOpacity'>;

export interface BackwardFlight extends Partial<Ends> {
  readonly id: string;
  readonly element: MorphElement;
  readonly target: MorphView;
  readonly windowHeight: number;
  readonly borderRadius: number;
  readonly readyStrategy?: ReadyStrategy;
  /** Where it lands: a place that is known, or a view that is measured. */
  readonly destinationRect?: MorphRect;
  readonly source?: MorphView;
  /** Where it lands is told later (`injectTargetRect`); the ghost waits for that in its place. */
  readonly pendingLandingRect?: boolean;
}

/** Ends a flight in whatever phase. Who follows the context still reads what has ended, and which way it went. */
export function transitionToIdle(transitionId: number): void {
  'worklet';
  const { cardId, direction, phase, transitionId: current } = morphContext.value;
  if (current !== transitionId || phase === MorphPhase.IDLE) return;
  ghostContentReady.value = false;
  morphInteractionLock.value = false;
  morphContext.value = { ...INITIAL_CONTEXT, cardId, direction, transitionId };
  morphProgress.value = 0;
}

/** The ghost has landed. It stays for one more frame, over the view that shows again below it. */
export function transitionToCleanup(transitionId: number): void {
  'worklet';
  const context = morphContext.value;
  if (context.transitionId !== transitionId || context.phase !== MorphPhase.ANIMATING) return;
  morphContext.value = { ...context, phase: MorphPhase.CLEANUP };
  requestAnimationFrame(() => transitionToIdle(transitionId));
}

/** At home a card only swings around its place, and the list can be used again. */
export function unlockAtHome(): void {
  'worklet';
  if (morphContext.value.direction === MorphDirection.BACKWARD) morphInteractionLock.value = false;
}

/** Whoever touches the list while a card still swings there finds it landed, and no touch is lost. */
export function landAtTouch(): void {
  'worklet';
  if (!morphInteractionLock.value) transitionToIdle(morphContext.value.transitionId);
}

function spring(transitionId: number, direction: MorphDirection): void {
  'worklet';
  const curve = direction === MorphDirection.FORWARD ? SPRING_MORPH_FORWARD : SPRING_MORPH_BACKWARD;
  morphProgress.value = withSpring(1, { ...curve, reduceMotion: ESSENTIAL_MOTION }, (isFinished) => {
    if (isFinished) transitionToCleanup(transitionId);
  });
}

/** The ghost is drawn: it stands in for the element from now on, and takes off. */
export function transitionToAnimating(transitionId: number): void {
  'worklet';
  const context = morphContext.value;
  if (context.transitionId !== transitionId || context.phase !== MorphPhase.READYING) return;
  ghostContentReady.value = true;
  if (!context.targetRect) return;
  morphContext.value = { ...context, phase: MorphPhase.ANIMATING };
  spring(transitionId, context.direction);
}

/** Tells a flight where it lands that was begun without knowing. */
export function injectTargetRect(transitionId: number, rect: MorphRect): void {
  'worklet';
  const context = morphContext.value;
  if (context.transitionId !== transitionId || context.phase !== MorphPhase.READYING) return;
  morphContext.value = { ...context, targetRect: rect };
  if (ghostContentReady.value) transitionToAnimating(transitionId);
}

function begin(flight: Omit<MorphContext, 'phase' | 'transitionId'>): void {
  'worklet';
  ghostContentReady.value = false;
  morphInteractionLock.value = true;
  morphProgress.value = 0;
  const transitionId = morphContext.value.transitionId + 1;
  morphContext.value = { ...flight, phase: MorphPhase.READYING, transitionId };
}

/** A ghost in the air goes on from where it is; one that has not taken off, or has landed, is made ready anew. */
function turnBack(running: MorphContext): void {
  'worklet';
  const isFlying = running.phase === MorphPhase.ANIMATING;
  const progress = isFlying ? 1 - morphProgress.value : 0;
  const transitionId = running.transitionId + 1;
  morphInteractionLock.value = true;
  if (!isFlying) ghostContentReady.value = false;
  morphContext.value = {
    ...running,
    phase: isFlying ? MorphPhase.ANIMATING : MorphPhase.READYING,
    direction: MorphDirection.BACKWARD,
    transitionId,
    sourceRect: running.targetRect,
    targetRect: running.sourceRect,
    sourceScale: running.targetScale,
    targetScale: 1,
    sourceOpacity: running.targetOpacity,
    targetOpacity: running.sourceOpacity,
  };
  morphProgress.value = progress;
  if (isFlying) spring(transitionId, MorphDirection.BACKWARD);
}

/** For what was called off before its next screen was there: it goes home from wherever it is. */
export function callHome(): void {
  'worklet';
  const running = morphContext.value;
  if (running.direction !== MorphDirection.FORWARD) return;
  if (running.phase === MorphPhase.ANIMATING) {
    turnBack(running);
    return;
  }
  // Who follows the flight would take the card for opened.
  morphContext.value = { ...running, direction: MorphDirection.BACKWARD };
  transitionToIdle(running.transitionId);
}

/** False when nothing can fly: another flight is on its way, or the view has no place on the screen. */
export function activateForward(flight: ForwardFlight): boolean {
  'worklet';
  // Keys and screen readers choose without a touch.
  landAtTouch();
  if (morphContext.value.phase !== MorphPhase.IDLE) return false;
  const rect = measureView(flight.source);
  if (!rect) return false;
  begin({
    direction: MorphDirection.FORWARD,
    cardId: flight.id,
    element: flight.element,
    readyStrategy: flight.readyStrategy ?? 'doubleRAF',
    sourceRect: { ...rect, borderRadius: flight.borderRadius },
    targetRect: flight.targetRect,
    sourceScale: flight.scale ?? 1,
    targetScale: 1,
    sourceOpacity: 1,
    targetOpacity: 1,
    isTurning: flight.isTurning ?? false,
  });
  return true;
}

/** Turns a flight of the same element around where it is, and ends one of another. */
export function activateBackward(flight: BackwardFlight): boolean {
  'worklet';
  const running = morphContext.value;
  if (running.phase !== MorphPhase.IDLE) {
    if (running.cardId === flight.id && running.direction === MorphDirection.FORWARD) {
      turnBack(running);
      return true;
    }
    transitionToIdle(running.transitionId);
  }
  const rect = measureView(flight.target);
  if (!rect) return false;
  const isSeen = rect.y + rect.height > 0 && rect.y < flight.windowHeight;
  const isPending = flight.pendingLandingRect === true;
  const landing = flight.destinationRect ?? (!isPending && isSeen && flight.source && measureView(flight.source));
  if (!landing && !isPending) return false;
  begin({
    direction: MorphDirection.BACKWARD,
    cardId: flight.id,
    element: flight.element,
    readyStrategy: flight.readyStrategy ?? 'doubleRAF',
    sourceRect: { ...rect, borderRadius: flight.borderRadius },
    targetRect: landing ? { borderRadius: flight.borderRadius, ...landing } : null,
    sourceScale: flight.sourceScale ?? 1,
    targetScale: flight.targetScale ?? 1,
    sourceOpacity: flight.sourceOpacity ?? 1,
    targetOpacity: flight.targetOpacity ?? 1,
    isTurning: false,
  });
  return true;
}
