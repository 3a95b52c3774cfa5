/** Light that runs once over a card that is full. */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { EASING_SYMMETRIC } from '@/shared/ui/theme/motion';

const LIGHT = ['transparent', 'rgba(255, 255, 255, 0.22)', 'transparent'] as const;
/** When the last stamp has come down. */
const DELAY_MS = 1400;
const DURATION_MS = 900;
const WIDTH = 130;

export function Glint({ width }: { readonly width: number }) {
  const isStill = useReducedMotion();
  const way = useSharedValue(0);
  useEffect(() => {
    way.value = withDelay(DELAY_MS, withTiming(1, { duration: DURATION_MS, easing: EASING_SYMMETRIC }));
  }, [way]);
  const style = useAnimatedStyle(() => ({
    transform: [{ translateX: -WIDTH * 2 + way.value * (width + 3 * WIDTH) }, { skewX: '-18deg' }],
  }));
  if (isStill) return null;
  return (
    <View pointerEvents="none" style={[FIXED_POSITION, styles.window]}>
      <Animated.View style={[styles.light, style]}>
        <LinearGradient colors={LIGHT} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={FIXED_POSITION} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  light: { position: 'absolute', top: 0, bottom: 0, width: WIDTH },
});
