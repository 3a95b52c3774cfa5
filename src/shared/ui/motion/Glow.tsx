import { useEffect } from 'react';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { EASING_GLOW } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const GLOW_MS = 1600;

interface GlowProps {
  readonly delay: number;
  /** How bright it gets, from 0 to 1. */
  readonly peak: number;
  /** How much of the colour there is in the light. */
  readonly density?: number;
}

/** Light in the app's colour that comes and goes over the shape of a card on its way. Not for people who want less motion. */
export const Glow = (props: GlowProps) => (useReducedMotion() ? null : <Light {...props} />);

function Light({ delay, peak, density = 0.3 }: GlowProps) {
  const { colors } = useTheme();
  const light = useSharedValue(0);
  useEffect(() => {
    const comingAndGoing = withRepeat(withTiming(peak, { duration: GLOW_MS, easing: EASING_GLOW }), -1, true);
    light.value = withDelay(delay, comingAndGoing);
    return () => cancelAnimation(light);
  }, [light, delay, peak]);
  const shining = useAnimatedStyle(() => ({ opacity: light.value }));
  return (
    <Animated.View
      pointerEvents="none"
      style={[FIXED_POSITION, { backgroundColor: applyOpacity(colors.primary.main, density) }, shining]}
    />
  );
}
