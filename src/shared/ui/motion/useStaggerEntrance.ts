/**
 * Lets a screen's content arrive in order: a hero picture fades in and settles, then each section
 * fades in and rises into its place.
 *
 * It happens once. Afterwards every part has a plain style that says where it is: whatever the UI
 * thread forgets while the app is away, nothing stays invisible.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { ViewStyle } from 'react-native';
import {
  type AnimatedStyle,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  type WithSpringConfig,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { appState } from '@/platform/appState';
import {
  DELAY_CONTENT_BASE,
  DELAY_HERO_ENTRANCE,
  DURATION_ENTRANCE,
  DURATION_STAGGER,
  EASING_ENTRANCE,
  SCALE_HERO_INITIAL,
  SPRING_ENTRANCE,
  TRANSLATE_Y_ENTRANCE,
} from '@/shared/ui/theme/motion';

export interface StaggerOptions {
  readonly sections: number;
  readonly hero?: boolean;
  readonly heroDelay?: number;
  readonly heroInitialScale?: number;
  readonly contentBaseDelay?: number;
  readonly staggerDelay?: number;
  readonly entranceDuration?: number;
  readonly initialTranslateY?: number;
  readonly spring?: WithSpringConfig;
  readonly skipAnimation?: boolean;
}

type Style = AnimatedStyle<ViewStyle>;

/** For the springs, which go on after the fades. */
const SPRING_TIME = 800;
const HERO_AT_REST: Style = { opacity: 1, transform: [{ scale: 1 }] };
const SECTION_AT_REST: Style = { opacity: 1, transform: [{ translateY: 0 }] };

interface Arrival {
  readonly delay: number;
  readonly duration: number;
  readonly from: number;
  readonly to: number;
  readonly spring: WithSpringConfig;
}

/** One part's opacity, and its way from one number to another, both on the UI thread. `run` is 0 before each entrance. */
function useArrival(run: SharedValue<number>, { delay, duration, from, to, spring }: Arrival) {
  const opacity = useSharedValue(0);
  const place = useSharedValue(from);
  useAnimatedReaction(
    () => run.value,
    (now, before) => {
      if (now === (before ?? 0)) return;
      opacity.value = 0;
      place.value = from;
      if (now === 0) return;
      opacity.value = withDelay(delay, withTiming(1, { duration, easing: EASING_ENTRANCE }));
      place.value = withDelay(delay, withSpring(to, spring));
    },
  );
  return { opacity, place };
}

export function useStaggerEntrance({
  sections,
  hero = false,
  heroDelay = DELAY_HERO_ENTRANCE,
  heroInitialScale = SCALE_HERO_INITIAL,
  contentBaseDelay = DELAY_CONTENT_BASE,
  staggerDelay = DURATION_STAGGER,
  entranceDuration: duration = DURATION_ENTRANCE,
  initialTranslateY = TRANSLATE_Y_ENTRANCE,
  spring = SPRING_ENTRANCE,
  skipAnimation = false,
}: StaggerOptions) {
  const isStill = useReducedMotion() || skipAnimation;
  const [hasSettled, setSettled] = useState(false);
  const isAtRest = isStill || hasSettled;
  const run = useSharedValue(0);
  const runs = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);

  const heroEnd = hero ? heroDelay + duration : 0;
  const contentEnd = sections > 0 ? contentBaseDelay + (sections - 1) * staggerDelay + duration : 0;
  const end = Math.max(heroEnd, contentEnd) + SPRING_TIME;

  /** To be called whenever the screen gains the focus: the first time plays, every other shows all at once. */
  const enter = useCallback(() => {
    if (timer.current !== undefined) return setSettled(true);
    setSettled(false);
    runs.current += 1;
    run.value = runs.current;
    timer.current = setTimeout(() => setSettled(true), end);
  }, [run, end]);

  /** Back to before the entrance, hidden or all in place: the next `enter` plays again. */
  const reset = useCallback(
    (toRest = false) => {
      clearTimeout(timer.current);
      timer.current = undefined;
      run.value = 0;
      setSettled(toRest);
    },
    [run],
  );
  const replay = useCallback(() => {
    reset();
    enter();
  }, [reset, enter]);

  useEffect(() => {
    const stop = appState.watch((phase) => {
      if (phase === 'active' && timer.current !== undefined) setSettled(true);
    });
    return () => {
      stop();
      clearTimeout(timer.current);
    };
  }, []);

  const { opacity, place: scale } = useArrival(run, {
    delay: heroDelay,
    duration,
    from: heroInitialScale,
    to: 1,
    spring,
  });
  const heroArrival = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ scale: scale.value }] }));

  const heroStyle: Style | undefined = hero ? (isAtRest ? HERO_AT_REST : heroArrival) : undefined;
  const content = { delay: contentBaseDelay, stagger: staggerDelay, duration, from: initialTranslateY, spring };
  return { heroStyle, enter, reset, replay, sections, isAtRest, run, content };
}

type Entrance = Pick<ReturnType<typeof useStaggerEntrance>, 'sections' | 'isAtRest' | 'run' | 'content'>;

/** The style of one section of an entrance, the first being 0. */
export function useSectionStyle({ sections, isAtRest, run, content }: Entrance, index: number): Style {
  const { delay, stagger, duration, from, spring } = content;
  const arrival = useArrival(run, { delay: delay + index * stagger, duration, from, to: 0, spring });
  const style = useAnimatedStyle(() => ({
    opacity: arrival.opacity.value,
    transform: [{ translateY: arrival.place.value }],
  }));
  return isAtRest || index < 0 || index >= sections ? SECTION_AT_REST : style;
}
