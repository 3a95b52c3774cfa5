/** One page's dot: it widens and takes colour as its page comes into view. */
import { Pressable, StyleSheet } from 'react-native';
import Animated, { interpolateColor, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';

interface PaginationDotProps {
  readonly index: number;
  readonly total: number;
  readonly selected: boolean;
  /** The pager's place in pages, with fractions between two of them. */
  readonly progress: SharedValue<number>;
  readonly size: number;
  readonly spacing: number;
  readonly inactiveColor: string;
  readonly activeColor: string;
  readonly onPress: (index: number) => void;
}

export function PaginationDot({
  index,
  total,
  selected,
  progress,
  size,
  spacing,
  inactiveColor,
  activeColor,
  onPress,
}: PaginationDotProps) {
  const { t } = useTranslation();
  const dotStyle = useAnimatedStyle(() => {
    const nearness = Math.max(1 - Math.abs(progress.value - index), 0);
    return {
      width: size + size * nearness,
      backgroundColor: interpolateColor(nearness, [0, 1], [inactiveColor, activeColor]),
    };
  });
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('cardEdit.imageSelector.page', { number: index + 1, total })}
      accessibilityState={{ selected }}
      aria-current={selected || undefined}
      onPress={() => onPress(index)}
      style={[styles.target, { paddingHorizontal: spacing }]}
    >
      <Animated.View style={[{ height: size, borderRadius: size / 2 }, dotStyle]} />
    </Pressable>
  );
}
PaginationDot.displayName = 'PaginationDot';

const styles = StyleSheet.create({
  target: { height: '100%', justifyContent: 'center' },
});
