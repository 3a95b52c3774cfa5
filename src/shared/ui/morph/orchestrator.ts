/**
 * Starts flights and joins them to navigation: the next screen opens, or the last one closes, at the
 * moment the ghost starts to move.
 *
 * Whatever happens to a flight, the navigation asked for takes place, and once: when nothing can
 * fly, when the ghost can't be drawn, when the drawing takes too long. The overlay tells here how
 * the flight goes on (`followFlight`) and ends everything when its mode ends (`endFlights`).
 */

import { scheduleOnRN } from 'react-native-worklets';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { backButton } from '@/platform/backButton';
import { clock } from '@/platform/clock';
import { uiThread } from '@/platform/uiThread';
import { getWindowSize } from '@/platform/windowSize';
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import {
  type ChromeBounds,
  decideMorphChromeActions,
  giveTabBarBack,
  hideChrome,
  keepTabBarAway,
  type MorphChromeActions,
  releaseMorphSuppression,
} from './chrome';
import { type MorphContext, MorphDirection, MorphPhase, type MorphRect, morphContext } from './context';
import { MORPH_DND_CONTEXT } from './events';
import { recordMorphEvent } from './history';
import { getSourceRef, setMorphSourceRect } from './sources';
import {
  activateBackward,
  activateForward,
  type BackwardFlight,
  callHome,
  type ForwardFlight,
  injectTargetRect,
  transitionToIdle,
} from './steps';

const EMITTER = 'SharedElementOrchestrator';
const log = logger(EMITTER);

/** From the tap: a ghost that is not drawn by then is not worth waiting for. */
const TAKE_OFF_WITHIN = 1000;
const LAND_WITHIN = 3000;
/** The screens change when the ghost has left its place: a browser moves nothing while it mounts a screen. */
const CHANGE_AFTER = 50;
/** A slow phone has drawn none of them by then, and the ghost would stand still until the next screen is there. */
const CHANGE_AFTER_FRAMES = 4;

export interface ForwardMorph extends ForwardFlight {
  /** Given by a list with a header and a tab bar that the element can lie under. */
  readonly chromeBounds?: ChromeBounds;
  /** Opens the next screen, without an animation of its own. */
  readonly navigate: () => void;
  /** Lets the way back call it off while no next screen is there that could answer. */
  readonly mayTurnBack?: boolean;
  /** In place of `navigate` when the person wants less motion. */
  readonly onReducedMotionSkip?: () => void;
}

interface BackwardMorph extends Omit<BackwardFlight, 'source' | 'windowHeight'> {
  /** Closes the screen, without an animation of its own. */
  readonly navigate: () => void;
  /** Closes it when nothing flies. */
  readonly fallback: () => void;
}

/** A navigation that waits for its ghost to take off. */
interface Departure {
  readonly cardId: string;
  readonly direction: MorphDirection;
  readonly navigate: () => void;
  readonly fallback: () => void;
  /** Known as soon as the UI thread has accepted the flight. */
  transitionId?: number;
  /** What goes with the element. */
  chrome?: MorphChromeActions;
}

let departure: Departure | null = null;
let isHeld = false;
/** The flight had to be ended. */
let hasTimedOut = false;
let watchdog: ReturnType<typeof setTimeout> | undefined;
let stopCounting = (): void => undefined;
/** The navigation of a ghost that has taken off, as long as it is due. */
let changeScreens: (() => void) | null = null;
let ignoreBack = (): void => undefined;

/**
 * Exactly one of the two callbacks runs, soon and once. A second tap, while a flight waits to take
 * off, does nothing.
 */
export function activateForwardMorph(morph: ForwardMorph): void {
  const { chromeBounds, navigate, mayTurnBack = false, onReducedMotionSkip = navigate, ...flight } = morph;
  if (departure) return;
  if (isMotionReduced()) {
    onReducedMotionSkip();
    return;
  }
  const open = (): void => {
    ignoreBack();
    navigate();
  };
  const mine = prepare({ cardId: flight.id, direction: MorphDirection.FORWARD, navigate: open, fallback: open });
  if (mayTurnBack) ignoreBack = backButton.watch(callOff);
  const accepted = (transitionId: number, sourceRect: MorphRect | null): void => {
    mine.transitionId = transitionId;
    if (sourceRect) setMorphSourceRect(flight.id, sourceRect);
    mine.chrome = decideMorphChromeActions(sourceRect, chromeBounds, getWindowSize().height);
    recordMorphEvent(flight.id, 'forward', true, 'READYING');
  };
  const refused = (): void => cancel(mine);
  uiThread.run(() => {
    'worklet';
    if (!activateForward(flight)) scheduleOnRN(refused);
    else scheduleOnRN(accepted, morphContext.value.transitionId, morphContext.value.sourceRect);
  });
}

/** As above; a flight forward that has not taken off yet is called off, with its navigation. */
export function activateBackwardMorph({ navigate, fallback, ...morph }: BackwardMorph): void {
  if (departure?.direction === MorphDirection.BACKWARD) return;
  const source = getSourceRef(morph.id);
  if (isMotionReduced() || !(source || morph.destinationRect || morph.pendingLandingRect)) {
    departure = null;
    fallback();
    return;
  }
  const mine = prepare({ cardId: morph.id, direction: MorphDirection.BACKWARD, navigate, fallback });
  keepTabBarAway();
  const flight: BackwardFlight = { ...morph, source, windowHeight: getWindowSize().height };
  const accepted = (transitionId: number): void => {
    mine.transitionId = transitionId;
    recordMorphEvent(morph.id, 'backward', true, 'ANIMATING');
  };
  const refused = (): void => cancel(mine);
  uiThread.run(() => {
    'worklet';
    if (activateBackward(flight)) scheduleOnRN(accepted, morphContext.value.transitionId);
    else scheduleOnRN(refused);
  });
}

/** For a way back that was begun with `pendingLandingRect`. */
export function injectBackwardTargetRect(rect: MorphRect): void {
  uiThread.run(() => {
    'worklet';
    injectTargetRect(morphContext.value.transitionId, rect);
  });
}

function callOff(): boolean {
  ignoreBack();
  dropChange();
  const isWaiting = departure !== null;
  departure = null;
  uiThread.run(callHome);
  if (isWaiting) settle();
  return true;
}

function prepare(next: Departure): Departure {
  const { cardId } = next;
  ignoreBack();
  departure = next;
  hold();
  const direction = nameOf(next);
  globalEventEmitter.emit(Events.UI_MORPH_STARTED, { cardId, direction }, EMITTER);
  watch(TAKE_OFF_WITHIN, () => {
    log.warn('The flight did not take off in time', { cardId, direction });
    endOnUI();
    cancel(next);
  });
  return next;
}

const nameOf = ({ direction }: Departure) => (direction === MorphDirection.FORWARD ? 'forward' : 'backward');

/** Nothing flies, so the screens change plainly. */
function cancel(mine: Departure): void {
  if (departure !== mine) return;
  recordMorphEvent(mine.cardId, nameOf(mine), false, 'FAILED');
  departure = null;
  if (morphContext.value.phase === MorphPhase.IDLE) settle();
  else watchLanding();
  mine.fallback();
}

/** Told each phase and each turn of a flight, in order. */
export function followFlight({ phase, direction, transitionId }: MorphContext): void {
  if (phase === MorphPhase.ANIMATING) takeOff(direction);
  if (phase !== MorphPhase.IDLE) return;
  const waiting = departure;
  // The next flight was asked for while this one ended: everything goes on for that one.
  if (waiting && (waiting.transitionId === undefined || waiting.transitionId > transitionId)) return;
  departure = null;
  settle();
  if (direction === MorphDirection.BACKWARD) releaseMorphSuppression();
  if (!waiting) return;
  log.warn('The flight ended before it took off', { transitionId });
  waiting.fallback();
}

function takeOff(direction: MorphDirection): void {
  if (departure?.direction !== direction) return;
  const { navigate, chrome } = departure;
  departure = null;
  watchLanding();
  if (chrome) hideChrome(chrome);
  changeScreens = navigate;
  countFrames(CHANGE_AFTER_FRAMES, clock.monotonic() + CHANGE_AFTER);
}

function countFrames(left: number, earliest: number): void {
  stopCounting = clock.nextFrame(() => {
    if (left <= 1 && clock.monotonic() >= earliest) changeNow();
    else countFrames(left - 1, earliest);
  });
}

function changeNow(): void {
  const navigate = changeScreens;
  dropChange();
  navigate?.();
}

function dropChange(): void {
  stopCounting();
  changeScreens = null;
}

function watchLanding(): void {
  watch(LAND_WITHIN, () => {
    log.warn('The flight did not land in time');
    endOnUI();
  });
}

/** Nothing is in the air any more. */
function settle(): void {
  clearTimeout(watchdog);
  // On a busy phone the ghost lands first. Whoever waited for the hold would be led to a screen that then closes.
  changeNow();
  giveTabBarBack();
  if (!isHeld) return;
  isHeld = false;
  store.dispatch(release(MORPH_DND_CONTEXT));
  tellRest();
}

/** Nothing flies: also told when a mode begins, to whoever waits since the last one. */
export function tellRest(): void {
  const timeout = hasTimedOut && { timeout: true };
  hasTimedOut = false;
  globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: MORPH_DND_CONTEXT, ...timeout }, EMITTER);
}

/** One hold, however often a flight turns. */
function hold(): void {
  if (isHeld) return;
  isHeld = true;
  store.dispatch(lock(MORPH_DND_CONTEXT));
}

function watch(milliseconds: number, giveUp: () => void): void {
  clearTimeout(watchdog);
  watchdog = setTimeout(() => {
    hasTimedOut = true;
    giveUp();
  }, milliseconds);
}

function endOnUI(): void {
  uiThread.run(() => {
    'worklet';
    transitionToIdle(morphContext.value.transitionId);
  });
}

/** For when the screen that a card flies home to goes away: the card would fly on over the next one. */
export function landAtOnce(): void {
  uiThread.run(() => {
    'worklet';
    const { direction, transitionId } = morphContext.value;
    if (direction === MorphDirection.BACKWARD) transitionToIdle(transitionId);
  });
}

/** The mode ends, and its screens with it: nothing may navigate any more, nothing stays hidden or held. */
export function endFlights(): void {
  departure = null;
  ignoreBack();
  dropChange();
  endOnUI();
  settle();
  releaseMorphSuppression();
}
