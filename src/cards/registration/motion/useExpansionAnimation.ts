/**
 * The movement of a surface that rises from below as a small panel, gives way when its button is
 * pressed, grows to the whole screen and leaves again. The operations only start things; every frame
 * is worked out on the UI thread.
 */
import { useEffect, useMemo, useRef } from 'react';
import { Easing, type SharedValue, useSharedValue, withDelay, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  DURATION_FAST,
  DURATION_MICRO,
  DURATION_QUICK,
  DURATION_SINK,
  DURATION_STANDARD,
  EASING_ENTRANCE,
  EASING_EXIT,
  EASING_SYMMETRIC,
  SCALE_OVERSHOOT,
  SCALE_SINK,
  SPRING_CUSHIONED,
  SPRING_EXPAND_MODAL,
  SPRING_TAP,
  SPRING_TAP_SETTLE,
} from '@/shared/ui/theme/motion';

export const ANIMATION_TIMING = {
  ENTRANCE_SPRING: SPRING_CUSHIONED,
  EXPANSION_SPRING: SPRING_EXPAND_MODAL,
  TAP_SPRING: SPRING_TAP,
  SETTLE_SPRING: SPRING_TAP_SETTLE,
  SINK_DURATION: DURATION_SINK,
  SINK_SCALE: SCALE_SINK,
  SPRING_OVERSHOOT: SCALE_OVERSHOOT,
  FADE_OUT_DURATION: 250,
  EXIT_DURATION: DURATION_QUICK,
  FULLSCREEN_EXIT_DURATION: 350,
} as const;

const EXIT_SCALE = 0.82;

export interface ExpansionAnimation {
  /** 0 is the panel, 1 the whole screen; the spring passes 1 before it rests. */
  readonly expansion: SharedValue<number>;
  /** 0 is below the screen, 1 in place. */
  readonly entrance: SharedValue<number>;
  readonly containerOpacity: SharedValue<number>;
  /** Of the panel's ground alone. */
  readonly modalBackgroundOpacity: SharedValue<number>;
  readonly backdropOpacity: SharedValue<number>;
  /** Of what the panel shows before it grows. */
  readonly contentOpacity: SharedValue<number>;
  /** Takes the same away at once. */
  readonly contentFade: SharedValue<number>;
  /** From the panel's ground, 0, to that of the whole screen, 1. */
  readonly backgroundFade: SharedValue<number>;
  readonly sink: SharedValue<number>;
  readonly exitProgress: SharedValue<number>;
  /** These call back when the movement has ended, and not when something else has taken its place. */
  readonly enter: (onComplete?: () => void) => void;
  readonly sinkDown: () => void;
  readonly sinkUp: (onComplete?: () => void) => void;
  readonly beginExpansion: (onComplete?: () => void) => void;
  /** What the panel shows goes, slowly or at once. */
  readonly fadeOut: (onComplete?: () => void) => void;
  readonly snapFade: () => void;
  /** All of it goes. */
  readonly fadeOutFull: (onComplete?: () => void) => void;
  /** The panel drops away. Like the other exit it calls back by time, whatever becomes of the movement. */
  readonly triggerExit: (onDone: () => void) => void;
  /** The whole screen slides down. */
  readonly triggerFullscreenExit: (onDone: () => void) => void;
  /** Everything stands where it stood at first. */
  readonly reset: () => void;
}

/** Hears on the UI thread that a movement has stopped, and tells the application when it had come to its end. */
const ending = (onComplete?: () => void) => (isFinished?: boolean) => {
  'worklet';
  if (isFinished && onComplete) scheduleOnRN(onComplete);
};

export function useExpansionAnimation(startsExpanded = false): ExpansionAnimation {
  const start = startsExpanded ? 1 : 0;
  const expansion = useSharedValue(start);
  const entrance = useSharedValue(0);
  const containerOpacity = useSharedValue(1);
  const modalBackgroundOpacity = useSharedValue(1);
  const backdropOpacity = useSharedValue(0);
  const contentOpacity = useSharedValue(1 - start);
  const contentFade = useSharedValue(1);
  const backgroundFade = useSharedValue(start);
  const sink = useSharedValue(1);
  const exitProgress = useSharedValue(0);

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  return useMemo(() => {
    const after = (duration: number, onDone: () => void): void => {
      clearTimeout(timer.current);
      timer.current = setTimeout(onDone, duration);
    };
    return {
      expansion,
      entrance,
      containerOpacity,
      modalBackgroundOpacity,
      backdropOpacity,
      contentOpacity,
      contentFade,
      backgroundFade,
      sink,
      exitProgress,
      enter(onComplete) {
        entrance.value = withSpring(1, ANIMATION_TIMING.ENTRANCE_SPRING, ending(onComplete));
        backdropOpacity.value = withTiming(1, { duration: DURATION_STANDARD });
      },
      sinkDown() {
        const { SINK_SCALE, SINK_DURATION } = ANIMATION_TIMING;
        sink.value = withTiming(SINK_SCALE, { duration: SINK_DURATION, easing: EASING_ENTRANCE });
      },
      sinkUp(onComplete) {
        const { SPRING_OVERSHOOT, TAP_SPRING, SETTLE_SPRING } = ANIMATION_TIMING;
        const settled = ending(onComplete);
        sink.value = withSpring(SPRING_OVERSHOOT, TAP_SPRING, (isFinished) => {
          'worklet';
          if (isFinished) sink.value = withSpring(1, SETTLE_SPRING, settled);
        });
      },
      beginExpansion(onComplete) {
        sink.value = withSpring(1, ANIMATION_TIMING.SETTLE_SPRING);
        expansion.value = withSpring(1, ANIMATION_TIMING.EXPANSION_SPRING, ending(onComplete));
        const leaving = { duration: DURATION_MICRO, easing: Easing.out(Easing.quad) };
        contentOpacity.value = withDelay(50, withTiming(0, leaving));
        // Over before the panel fills the screen, which would flash where the form is dark.
        backgroundFade.value = withTiming(1, { duration: DURATION_FAST, easing: EASING_SYMMETRIC });
      },
      fadeOut(onComplete) {
        contentOpacity.value = withTiming(0, { duration: DURATION_MICRO }, ending(onComplete));
      },
      snapFade() {
        contentFade.value = 0;
      },
      fadeOutFull(onComplete) {
        const duration = ANIMATION_TIMING.FADE_OUT_DURATION;
        containerOpacity.value = withTiming(0, { duration });
        modalBackgroundOpacity.value = withTiming(0, { duration });
        backdropOpacity.value = withTiming(0, { duration }, ending(onComplete));
      },
      triggerExit(onDone) {
        const duration = ANIMATION_TIMING.EXIT_DURATION;
        const leaving = { duration, easing: Easing.in(Easing.ease) };
        containerOpacity.value = withTiming(0, leaving);
        exitProgress.value = withTiming(1, leaving);
        sink.value = withTiming(EXIT_SCALE, leaving);
        backdropOpacity.value = withTiming(0, { duration });
        after(duration, onDone);
      },
      triggerFullscreenExit(onDone) {
        const duration = ANIMATION_TIMING.FULLSCREEN_EXIT_DURATION;
        entrance.value = withTiming(0, { duration, easing: EASING_EXIT });
        backdropOpacity.value = withTiming(0, { duration });
        after(duration, onDone);
      },
      reset() {
        for (const value of [expansion, backgroundFade]) value.value = start;
        for (const value of [entrance, backdropOpacity, exitProgress]) value.value = 0;
        for (const value of [containerOpacity, modalBackgroundOpacity, contentFade, sink]) value.value = 1;
        contentOpacity.value = 1 - start;
      },
    };
  }, [
    start,
    expansion,
    entrance,
    containerOpacity,
    modalBackgroundOpacity,
    backdropOpacity,
    contentOpacity,
    contentFade,
    backgroundFade,
    sink,
    exitProgress,
  ]);
}
