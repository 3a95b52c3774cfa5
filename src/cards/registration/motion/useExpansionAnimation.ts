/**
 * The movement of a surface that rises from below as a small panel, gives way when its button is
 * pressed, grows to the whole screen and leaves again. The operations only start things; every frame
 * is worked out on the UI thread.
 */
import { useEffect, useMemo, useRef } from 'react';
import { Easing, type SharedValue, useSharedValue, withDelay, withSpring, withTiming } from 'react-native-reanimated';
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
  readonly backdropOpacity: SharedValue<number>;
  /** Of what the panel shows before it grows. */
  readonly contentOpacity: SharedValue<number>;
  /** From the panel's ground, 0, to that of the whole screen, 1. */
  readonly backgroundFade: SharedValue<number>;
  readonly sink: SharedValue<number>;
  readonly exitProgress: SharedValue<number>;
  readonly enter: () => void;
  readonly sinkDown: () => void;
  readonly sinkUp: () => void;
  readonly beginExpansion: () => void;
  /** The panel drops away. Like the other exit it calls back by time, whatever becomes of the movement. */
  readonly triggerExit: (onDone: () => void) => void;
  /** The whole screen slides down. */
  readonly triggerFullscreenExit: (onDone: () => void) => void;
}

export function useExpansionAnimation(startsExpanded = false): ExpansionAnimation {
  const start = startsExpanded ? 1 : 0;
  const expansion = useSharedValue(start);
  const entrance = useSharedValue(0);
  const containerOpacity = useSharedValue(1);
  const backdropOpacity = useSharedValue(0);
  const contentOpacity = useSharedValue(1 - start);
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
      backdropOpacity,
      contentOpacity,
      backgroundFade,
      sink,
      exitProgress,
      enter() {
        entrance.value = withSpring(1, ANIMATION_TIMING.ENTRANCE_SPRING);
        backdropOpacity.value = withTiming(1, { duration: DURATION_STANDARD });
      },
      sinkDown() {
        const { SINK_SCALE, SINK_DURATION } = ANIMATION_TIMING;
        sink.value = withTiming(SINK_SCALE, { duration: SINK_DURATION, easing: EASING_ENTRANCE });
      },
      sinkUp() {
        const { SPRING_OVERSHOOT, TAP_SPRING, SETTLE_SPRING } = ANIMATION_TIMING;
        sink.value = withSpring(SPRING_OVERSHOOT, TAP_SPRING, (isFinished) => {
          'worklet';
          if (isFinished) sink.value = withSpring(1, SETTLE_SPRING);
        });
      },
      beginExpansion() {
        sink.value = withSpring(1, ANIMATION_TIMING.SETTLE_SPRING);
        expansion.value = withSpring(1, ANIMATION_TIMING.EXPANSION_SPRING);
        const leaving = { duration: DURATION_MICRO, easing: Easing.out(Easing.quad) };
        contentOpacity.value = withDelay(50, withTiming(0, leaving));
        // Over before the panel fills the screen, which would flash where the form is dark.
        backgroundFade.value = withTiming(1, { duration: DURATION_FAST, easing: EASING_SYMMETRIC });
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
    };
  }, [expansion, entrance, containerOpacity, backdropOpacity, contentOpacity, backgroundFade, sink, exitProgress]);
}
