/**
 * Turns a view with two faces about its vertical axis: a card, an offer, a ticket.
 *
 * The owner lays both faces over each other and binds each once. During a turn everything is
 * computed on the UI thread; the application's thread starts, resets and reports.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { ViewProps } from 'react-native';
import {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useWindowSize } from '@/platform/windowSize';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { DURATION_ENTRANCE, EASING_EXIT, EASING_SYMMETRIC, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { type FlipDirection, type FlipTouch, getRotateRange, PERSPECTIVE, resolveDirection } from './flipGeometry';
import { isMotionReduced } from './reducedMotion';

export interface FlipOptions {
  readonly duration?: number;
  /** How far the view goes away from the eye halfway, as a share of its size. */
  readonly zoom?: number;
  readonly perspective?: number;
  /** Given by an owner who keeps the face himself. */
  readonly isFlipped?: boolean;
  /**
   * The view begins on its edge, as something that turned on its way here has left it. From then on that this is
   * false it can be turned on to its back; without a word it shows its front.
   */
  readonly isOnEdge?: boolean;
  /** Told the new face at the start of every flip. */
  readonly onFlip?: (isFlipped: boolean) => void;
  readonly onAnimationComplete?: () => void;
  /** Binds the styles anew whenever it changes (see `useReattachOnResume`). */
  readonly reattachTick?: SharedValue<number>;
  /** What is shown, such as an offer's id: another one begins on its front. */
  readonly resetKey?: unknown;
}

export type Flip = (touch?: FlipTouch, containerWidth?: number, orientationAngle?: number) => void;

const FRONT = 0;
const BACK = 100;
const MIDDLE = 50;
const SETTLE = Easing.out(Easing.quad);
/** So long a view on its edge waits to be turned on. */
const EDGE_MS = 100;

/** Nobody reaches the face that is turned away. */
const faceProps = (isHidden: boolean): Pick<ViewProps, 'aria-hidden' | 'pointerEvents'> => ({
  ...unreachable(isHidden),
  pointerEvents: isHidden ? 'none' : 'auto',
});

export function useFlip(options: FlipOptions = {}) {
  const {
    duration = DURATION_ENTRANCE,
    zoom: depth = 0.22,
    perspective = PERSPECTIVE,
    reattachTick,
    resetKey,
  } = options;
  const ownerFace = options.isFlipped;
  const [ownFace, setOwnFace] = useState(ownerFace ?? false);
  const isFlipped = ownerFace ?? ownFace;
  const window = useWindowSize();

  const isOnEdge = options.isOnEdge ?? false;
  /** It still stands on its edge, as it was first drawn. */
  const isLeftOnEdge = useRef(isOnEdge);
  const progress = useSharedValue(isOnEdge ? MIDDLE : isFlipped ? BACK : FRONT);
  const target = useSharedValue(isFlipped ? BACK : FRONT);
  const direction = useSharedValue<FlipDirection>(1);
  const zoom = useSharedValue(isOnEdge ? 1 : 0);
  /** The same as `target`, without asking the UI thread. */
  const heading = useRef(isFlipped);

  const latest = useRef({ options, window });
  useEffect(() => {
    latest.current = { options, window };
  });

  const jumpTo = useCallback(
    (isBack: boolean) => {
      cancelAnimation(progress);
      cancelAnimation(zoom);
      isLeftOnEdge.current = false;
      heading.current = isBack;
      target.value = isBack ? BACK : FRONT;
      progress.value = isBack ? BACK : FRONT;
      zoom.value = 0;
    },
    [progress, target, zoom],
  );

  const turnFromEdge = useCallback(
    (isBack: boolean, complete?: () => void) => {
      isLeftOnEdge.current = false;
      const half = { duration: duration / 2, easing: SETTLE, reduceMotion: ESSENTIAL_MOTION };
      progress.value = withTiming(isBack ? BACK : FRONT, half, (isFinished) => {
        if (isFinished && complete) scheduleOnRN(complete);
      });
      zoom.value = withTiming(0, half);
    },
    [duration, progress, zoom],
  );
  useEffect(() => {
    if (isOnEdge || !isLeftOnEdge.current) return;
    const timer = setTimeout(() => isLeftOnEdge.current && turnFromEdge(false), EDGE_MS);
    return () => clearTimeout(timer);
  }, [isOnEdge, turnFromEdge]);

  const turnTo = useCallback(
    (isBack: boolean, ...[touch, containerWidth, orientationAngle]: Parameters<Flip>) => {
      const { onFlip } = latest.current.options;
      const complete = () => latest.current.options.onAnimationComplete?.();
      direction.value = resolveDirection({ touch, containerWidth, orientationAngle, window: latest.current.window });
      setOwnFace(isBack);
      if (isMotionReduced()) {
        jumpTo(isBack);
        onFlip?.(isBack);
        complete();
        return;
      }
      heading.current = isBack;
      target.value = isBack ? BACK : FRONT;
      onFlip?.(isBack);
      if (isLeftOnEdge.current) {
        turnFromEdge(isBack, complete);
        return;
      }
      const turn = { duration, easing: EASING_SYMMETRIC, reduceMotion: ESSENTIAL_MOTION };
      progress.value = withTiming(isBack ? BACK : FRONT, turn, (isFinished) => {
        if (isFinished) scheduleOnRN(complete);
      });
      zoom.value = withSequence(
        withTiming(1, { ...turn, duration: duration / 2, easing: EASING_EXIT }),
        withTiming(0, { ...turn, duration: duration / 2, easing: SETTLE }),
      );
    },
    [direction, duration, jumpTo, progress, target, turnFromEdge, zoom],
  );

  const flipToBack = useCallback<Flip>((...touch) => turnTo(true, ...touch), [turnTo]);
  const flipToFront = useCallback<Flip>((...touch) => turnTo(false, ...touch), [turnTo]);
  const flip = useCallback<Flip>((...touch) => turnTo(!heading.current, ...touch), [turnTo]);

  // An owner who only stores what `onFlip` told him lets the flip run to its end.
  useEffect(() => {
    if (ownerFace !== undefined && ownerFace !== heading.current) jumpTo(ownerFace);
  }, [ownerFace, jumpTo]);

  const shownKey = useRef(resetKey);
  useEffect(() => {
    if (shownKey.current === resetKey) return;
    shownKey.current = resetKey;
    direction.value = 1;
    setOwnFace(false);
    jumpTo(latest.current.options.isFlipped ?? false);
  }, [resetKey, direction, jumpTo]);

  useEffect(() => () => jumpTo(heading.current), [jumpTo]);

  const frontAnimatedStyle = useAnimatedStyle(() => {
    void reattachTick?.value;
    const degrees = interpolate(progress.value, [FRONT, BACK], getRotateRange(target.value === BACK, direction.value));
    return {
      opacity: interpolate(progress.value, [MIDDLE, MIDDLE + 1], [1, 0], 'clamp'),
      zIndex: progress.value < MIDDLE ? 1 : 0,
      transform: [{ perspective }, { rotateY: `${degrees}deg` }],
    };
  });
  const backAnimatedStyle = useAnimatedStyle(() => {
    void reattachTick?.value;
    const degrees = interpolate(progress.value, [FRONT, BACK], getRotateRange(target.value === BACK, direction.value));
    return {
      opacity: interpolate(progress.value, [MIDDLE, MIDDLE + 1], [0, 1], 'clamp'),
      zIndex: progress.value < MIDDLE ? 0 : 1,
      transform: [{ perspective }, { rotateY: `${degrees + 180}deg` }],
    };
  });
  const scaleAnimatedStyle = useAnimatedStyle(() => {
    void reattachTick?.value;
    return { transform: [{ scale: 1 - depth * zoom.value }] };
  });

  return useMemo(
    () => ({
      isFlipped,
      flip,
      flipToBack,
      flipToFront,
      frontAnimatedStyle,
      backAnimatedStyle,
      scaleAnimatedStyle,
      frontProps: faceProps(isFlipped),
      backProps: faceProps(!isFlipped),
    }),
    [isFlipped, flip, flipToBack, flipToFront, frontAnimatedStyle, backAnimatedStyle, scaleAnimatedStyle],
  );
}
