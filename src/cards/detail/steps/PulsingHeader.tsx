import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { EASING_LOOP, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { StepHeader } from './StepHeader';

const BEAT = { duration: 1400, easing: EASING_LOOP, reduceMotion: ESSENTIAL_MOTION };

/** For what goes on without the person. */
export function PulsingHeader({ icon, title }: { readonly icon: IconDescription; readonly title: string }) {
  const { colors, size } = useTheme();
  const pulse = useSharedValue(0);
  useEffect(() => {
    pulse.value = withRepeat(withTiming(1, BEAT), -1, true, undefined, ESSENTIAL_MOTION);
    return () => cancelAnimation(pulse);
  }, [pulse]);
  const ring = useAnimatedStyle(() => ({
    opacity: 0.5 - 0.4 * pulse.value,
    transform: [{ scale: 1 + 0.5 * pulse.value }],
  }));
  const disc = (diameter: number) => ({
    width: diameter,
    height: diameter,
    borderRadius: diameter / 2,
    backgroundColor: colors.primary.main,
  });
  const picture = (
    <View style={[styles.middle, { width: size.m48, height: size.m48 }]}>
      <Animated.View style={[FIXED_POSITION, disc(size.m48), ring]} />
      <View style={[styles.middle, disc(size.m36)]}>
        <OrvikIcon {...icon} size="heading1" color={colors.primary.contrastText} />
      </View>
    </View>
  );
  return <StepHeader picture={picture} title={title} />;
}

const styles = StyleSheet.create({ middle: { alignItems: 'center', justifyContent: 'center' } });
