/** A search that floats over the top of a list, which fades out behind it as it is scrolled. */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SIZE, SPACING } from '@/shared/ui/theme/tokens';

/** Lists below the bar leave as much free at their top. */
export const SEARCH_BAR_HEIGHT = SIZE.minHeight + 2 * SPACING.sm + 3;

const LEVEL = 10;
const FOG_BELOW = 40;
const FOG_FROM = 40;

interface AnimatedSearchBarProps {
  readonly value: string;
  readonly onChangeText: (text: string) => void;
  readonly placeholder: string;
  /** How far the list below is scrolled. */
  readonly scrollY: SharedValue<number>;
}

export function AnimatedSearchBar({ value, onChangeText, placeholder, scrollY }: AnimatedSearchBarProps) {
  const { colors, spacing } = useTheme();
  const surface = colors.background.primary;
  const fog = useAnimatedStyle(() => ({ opacity: interpolate(scrollY.value, [0, FOG_FROM], [0, 1], 'clamp') }));
  return (
    <View
      pointerEvents="box-none"
      style={[FIXED_TOP_POSITION, styles.bar, { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm }]}
    >
      <Animated.View pointerEvents="none" style={[styles.fog, fog]}>
        <LinearGradient
          colors={[surface, applyOpacity(surface, 0.8), applyOpacity(surface, 0)]}
          locations={[0, 0.6, 1]}
          style={styles.fill}
        />
      </Animated.View>
      <View style={[styles.field, { backgroundColor: colors.background.elevated }]}>
        <SearchInputHeaderContent searchValue={value} onSearchChange={onChangeText} placeholder={placeholder} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { zIndex: LEVEL },
  fog: { position: 'absolute', top: 0, left: 0, right: 0, bottom: -FOG_BELOW },
  fill: { flex: 1 },
  field: { borderRadius: 999 },
});
