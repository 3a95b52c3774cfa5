/** Lets the content of a screen grow into its place once the screen itself has come. */
import { useEffect, useRef, useState } from 'react';
import {
  cancelAnimation,
  Extrapolation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
} from 'react-native-reanimated';
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import { DURATION_FAST, DURATION_LONG } from '@/shared/ui/theme/motion';

const GROW = { damping: 16, stiffness: 160, mass: 1, overshootClamping: false } as const;

/** Without a style it is at rest. Touches that were meant for the screen before are for nothing here. */
export function useContentEntrance() {
  const isStill = useRef(isMotionReduced()).current;
  const [phase, setPhase] = useState<'waiting' | 'growing' | 'there'>(isStill ? 'there' : 'waiting');
  const progress = useSharedValue(isStill ? 1 : 0);
  useEffect(() => {
    if (isStill) return;
    progress.value = withDelay(DURATION_FAST, withSpring(1, GROW));
    const timers = [
      setTimeout(() => setPhase('growing'), DURATION_FAST),
      setTimeout(() => setPhase('there'), DURATION_FAST + 2 * DURATION_LONG),
    ];
    return () => {
      for (const timer of timers) clearTimeout(timer);
      cancelAnimation(progress);
    };
  }, [isStill, progress]);
  const style = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.35], [0, 1], Extrapolation.CLAMP),
    transform: [{ scale: interpolate(progress.value, [0, 1, 1.4], [0.95, 1, 1.03], Extrapolation.CLAMP) }],
  }));
  return {
    style: phase === 'there' ? undefined : style,
    pointerEvents: phase === 'waiting' ? ('none' as const) : ('auto' as const),
  };
}
