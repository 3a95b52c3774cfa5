import { useEffect } from 'react';
import type { ViewStyle } from 'react-native';
import {
  type AnimatedStyle,
  cancelAnimation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { EASING_GLOW, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

const BREATH_MS = 1200;

/** For the shape of something that is on its way. It tells that the app is at work, so it moves for everybody. */
export function useBreathing(delay: number): AnimatedStyle<ViewStyle> {
  const breath = useSharedValue(0);
  useEffect(() => {
    const inAndOut = withRepeat(
      withTiming(1, { duration: BREATH_MS, easing: EASING_GLOW, reduceMotion: ESSENTIAL_MOTION }),
      -1,
      true,
      undefined,
      ESSENTIAL_MOTION,
    );
    breath.value = withDelay(delay, inAndOut, ESSENTIAL_MOTION);
    return () => cancelAnimation(breath);
  }, [breath, delay]);
  return useAnimatedStyle(() => ({
    opacity: interpolate(breath.value, [0, 1], [0.6, 1]),
    transform: [{ scale: interpolate(breath.value, [0, 1], [0.98, 1]) }],
  }));
}
