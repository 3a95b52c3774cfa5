/** The light that runs once over a card when it is presented; `LightSweep` draws it. */
import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { EASING_ENTRANCE } from '@/shared/ui/theme/motion';

const LEAST_BAND_WIDTH = 240;

function getSweep(width: number) {
  const band = Math.max(2.2 * width, LEAST_BAND_WIDTH);
  return { band, from: -band, to: width + 0.1 * band };
}

export function useShimmerAnimation(width: number, delay = 450, duration = 1400) {
  const { band, from, to } = getSweep(width);
  const place = useSharedValue(from);
  const light = useSharedValue(0);
  const rim = useSharedValue(0);

  useEffect(() => {
    place.value = withDelay(delay, withTiming(to, { duration, easing: EASING_ENTRANCE }));
    light.value = withDelay(
      delay,
      withSequence(
        withTiming(1, { duration: duration * 0.25, easing: Easing.out(Easing.quad) }),
        withTiming(1, { duration: duration * 0.45, easing: Easing.linear }),
        withTiming(0, { duration: duration * 0.3, easing: Easing.in(Easing.quad) }),
      ),
    );
    rim.value = withDelay(
      delay + duration * 0.25,
      withSequence(
        withTiming(1, { duration: duration * 0.25, easing: EASING_ENTRANCE }),
        withTiming(0, { duration: duration * 0.35, easing: Easing.inOut(Easing.cubic) }),
      ),
    );
    return () => {
      for (const value of [place, light, rim]) cancelAnimation(value);
      place.value = from;
      light.value = 0;
      rim.value = 0;
    };
  }, [delay, duration, from, to, place, light, rim]);

  const shimmerStyle = useAnimatedStyle(() => ({
    opacity: light.value,
    transform: [{ translateX: place.value }, { skewX: '-18deg' }],
  }));
  const borderStyle = useAnimatedStyle(() => ({ opacity: rim.value }));
  return { shimmerStyle, borderStyle, shimmerContainerWidth: band };
}
