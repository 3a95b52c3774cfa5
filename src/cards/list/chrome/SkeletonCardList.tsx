/** The shapes of the cards that are on their way, breathing one after the other. */
import { useEffect } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  cancelAnimation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { getCardBorderRadius, SKELETON_COUNTS } from '@/cards/face/geometry';
import { CardSize } from '@/cards/presentation/cardModes';
import { useCardSize } from '@/cards/presentation/useCardSize';
import type { CardViewMode } from '@/cards/presentation/useCardViewModePersistence';
import { useTranslation } from '@/core/i18n/useTranslation';
import { EASING_GLOW, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { BIG_CARD_ROW_PADDING_V } from '../rows/BigCardRow';

const BREATH_MS = 1200;
const STAGGER_MS = 200;
const LOGO = { size: 40, inset: 12 };

/** It tells that the app is at work, so it moves for everybody. */
function useBreathing(index: number): AnimatedStyle<ViewStyle> {
  const breath = useSharedValue(0);
  useEffect(() => {
    const inAndOut = withRepeat(
      withTiming(1, { duration: BREATH_MS, easing: EASING_GLOW, reduceMotion: ESSENTIAL_MOTION }),
      -1,
      true,
      undefined,
      ESSENTIAL_MOTION,
    );
    breath.value = withDelay(index * STAGGER_MS, inAndOut, ESSENTIAL_MOTION);
    return () => cancelAnimation(breath);
  }, [breath, index]);
  return useAnimatedStyle(() => ({
    opacity: interpolate(breath.value, [0, 1], [0.6, 1]),
    transform: [{ scale: interpolate(breath.value, [0, 1], [0.98, 1]) }],
  }));
}

function BigShape({ index }: { readonly index: number }) {
  const { colors, spacing, size, fontSize } = useTheme();
  const slot = useCardSize();
  const part = { backgroundColor: colors.neutral.level3 };
  return (
    <Animated.View
      style={[
        slot,
        styles.big,
        { marginVertical: BIG_CARD_ROW_PADDING_V, borderRadius: getCardBorderRadius(slot.width) },
        { backgroundColor: colors.neutral.level2, padding: spacing.lg, gap: spacing.xs },
        useBreathing(index),
      ]}
    >
      <View style={[styles.logo, part]} />
      <View style={[part, { width: size.m120, height: fontSize.body1, borderRadius: spacing.xxs }]} />
      <View style={[part, { width: size.m80, height: fontSize.caption2, borderRadius: spacing.xxs }]} />
    </Animated.View>
  );
}

function SmallShape({ index }: { readonly index: number }) {
  const { colors, spacing, size, fontSize } = useTheme();
  const slot = useCardSize(CardSize.SMALL);
  const part = { backgroundColor: colors.neutral.level2 };
  return (
    <Animated.View
      style={[
        styles.small,
        { gap: spacing.md, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
        useBreathing(index),
      ]}
    >
      <View style={[slot, part, { borderRadius: getCardBorderRadius(slot.width) }]} />
      <View style={[styles.names, { gap: spacing.xs }]}>
        <View style={[part, { width: size.m80, height: fontSize.caption1, borderRadius: spacing.xxs }]} />
        <View style={[part, { width: size.m100, height: fontSize.body2, borderRadius: spacing.xxs }]} />
      </View>
    </Animated.View>
  );
}

export interface SkeletonCardListProps {
  readonly paddingTop: number;
  readonly viewMode: CardViewMode;
}

export function SkeletonCardList({ paddingTop, viewMode }: SkeletonCardListProps) {
  const { t } = useTranslation();
  const [Shape, count] = viewMode === 'small' ? [SmallShape, SKELETON_COUNTS.SMALL] : [BigShape, SKELETON_COUNTS.BIG];
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={t('card.list.loading')}
      style={[styles.list, { paddingTop }]}
    >
      {Array.from({ length: count }, (_, place) => place).map((place) => (
        <Shape key={place} index={place} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, overflow: 'hidden' },
  big: { alignSelf: 'center', justifyContent: 'flex-end' },
  logo: {
    position: 'absolute',
    top: LOGO.inset,
    left: LOGO.inset,
    width: LOGO.size,
    height: LOGO.size,
    borderRadius: LOGO.size / 2,
  },
  small: { flexDirection: 'row', alignItems: 'center' },
  names: { flex: 1 },
});
