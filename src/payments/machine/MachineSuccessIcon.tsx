/** The mark of an opened door, which can be seen from a step away. */
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withSpring } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { FLEX_COLUMN_CENTER } from '@/shared/ui/theme/layout';
import { SPRING_BLOOM } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { announce } from '../result/PaymentStatusIcon';

const BLOOM_DELAY_MS = 50;

export function MachineSuccessIcon({ size }: { readonly size: number }) {
  const { main } = useTheme().colors.semantic.success;
  const scale = useSharedValue(isMotionReduced() ? 1 : 0);
  useEffect(() => {
    if (!isMotionReduced()) scale.value = withDelay(BLOOM_DELAY_MS, withSpring(1, SPRING_BLOOM));
    const timer = setTimeout(() => announce('notificationSuccess', SoundName.CORRECT), BLOOM_DELAY_MS);
    return () => clearTimeout(timer);
  }, [scale]);
  const bloom = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  const disc = { width: size, height: size, borderRadius: size / 2, backgroundColor: main };
  return (
    <View aria-hidden>
      <Animated.View style={[FLEX_COLUMN_CENTER, disc, bloom]}>
        <Svg width={size * 0.8} height={size * 0.8} viewBox="0 0 100 100">
          <Path
            d="M20 50L40 70L80 30"
            stroke="#FFFFFF"
            strokeWidth={14}
            strokeLinecap="round"
            strokeLinejoin="round"
            fill="none"
          />
        </Svg>
      </Animated.View>
    </View>
  );
}
