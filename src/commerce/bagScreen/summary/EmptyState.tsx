/** An empty bag drops in and sways, and leads back to the shop. */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  FadeIn,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_ENTRANCE, DURATION_LONG, EASING_LOOP, SPRING_LOOSE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PutBack, type PutBackProps } from '../items/PutBack';

const FALL = { duration: DURATION_LONG, easing: Easing.in(Easing.ease) };
const FROM = -200;
const SWAY_AT_MS = 700;
/** Degrees, and how long each turn takes. */
const SWAYS = [
  [16, 280],
  [-16, 280],
  [10, 220],
  [-10, 220],
  [4, 150],
] as const;

interface EmptyStateProps {
  readonly onAddItems: () => void;
  /** What was in it a moment ago. */
  readonly putBack?: PutBackProps;
}

export function EmptyState({ onAddItems, putBack }: EmptyStateProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const y = useSharedValue(FROM);
  const scale = useSharedValue(0.6);
  const angle = useSharedValue(0);
  useEffect(() => {
    y.value = withSequence(withTiming(0, FALL), withSpring(0, SPRING_LOOSE));
    scale.value = withSequence(withTiming(1.2, FALL), withSpring(1, SPRING_LOOSE));
    const land = (finished?: boolean) => {
      'worklet';
      if (finished) scheduleOnRN(feel, 'impactLight');
    };
    const sways = SWAYS.map(([degrees, duration], turn) =>
      withTiming(degrees, { duration, easing: EASING_LOOP }, turn === 0 ? land : undefined),
    );
    angle.value = withDelay(
      SWAY_AT_MS,
      withSequence(...sways, withSpring(0, { damping: 10, stiffness: 120, mass: 0.5 })),
    );
  }, [y, scale, angle]);
  const icon = useAnimatedStyle(() => ({
    transform: [{ translateY: y.value }, { rotate: `${angle.value}deg` }, { scale: scale.value }],
  }));
  return (
    <Animated.View style={[styles.column, { padding: spacing.xl, gap: spacing.lg }]}>
      <Animated.View style={icon}>
        <OrvikIcon name="shopping-bag" size="display6" color="tertiary" />
      </Animated.View>
      <Animated.View entering={FadeIn.delay(DURATION_LONG).duration(DURATION_ENTRANCE)} style={{ gap: spacing.lg }}>
        <OrvikText size="title2" color="secondary" accessibilityRole="header" style={styles.centred}>
          {t('bag.emptyTitle')}
        </OrvikText>
        <OrvikButton title={t('bag.backToShop')} onPress={onAddItems} style={styles.button} />
        {putBack ? <PutBack {...putBack} /> : null}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  centred: { textAlign: 'center' },
  button: { alignSelf: 'center' },
});
