/** Light that runs once over a card or a picture, and the rim that shines with it. */
import { LinearGradient } from 'expo-linear-gradient';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';

type MovingStyle = StyleProp<AnimatedStyle<StyleProp<ViewStyle>>>;

export interface LightSweepProps {
  /** Moves the light; the caller animates it. */
  readonly shimmerStyle: MovingStyle;
  readonly borderStyle?: MovingStyle;
  readonly shimmerContainerWidth: number;
}

const LIGHT = [
  'transparent',
  'rgba(255, 255, 255, 0.04)',
  'rgba(255, 255, 255, 0.22)',
  'rgba(255, 255, 255, 0.04)',
  'transparent',
] as const;
const PLACES = [0, 0.35, 0.5, 0.65, 1] as const;
const RIM = { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.15)' } as const;

export function LightSweep({
  shimmerStyle,
  borderStyle,
  shimmerContainerWidth,
  borderRadius,
}: LightSweepProps & { readonly borderRadius: number }) {
  return (
    <>
      <Animated.View pointerEvents="none" style={[FIXED_POSITION, { width: shimmerContainerWidth }, shimmerStyle]}>
        <LinearGradient
          colors={LIGHT}
          locations={PLACES}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={FIXED_POSITION}
        />
      </Animated.View>
      <Animated.View pointerEvents="none" style={[FIXED_POSITION, RIM, { borderRadius }, borderStyle]} />
    </>
  );
}
