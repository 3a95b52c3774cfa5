/** A search that floats over the top of a list, which fades out behind it as it is scrolled. */
import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { feel } from '@/core/events/feel';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_TOP_POSITION, SEARCH_BLUR_AMOUNT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SIZE, SPACING } from '@/shared/ui/theme/tokens';
import { SearchBar, type SearchBarProps } from './SearchBar';

/** Lists below the bar leave as much free at their top. */
export const SEARCH_BAR_HEIGHT = SIZE.minHeight + 2 * SPACING.sm + 3;

const LEVEL = 10;
const FOG_BELOW = 40;
const FOG_FROM = 40;
/** Faint text needs much of the surface's own colour behind it. */
const TINT = 0.8;

interface AnimatedSearchBarProps extends Omit<SearchBarProps, 'clearable' | 'styles' | 'variant'> {
  /** Told whenever the text becomes empty, by the clear button or letter by letter. */
  readonly onClear?: () => void;
  /** What scrolls below fades out. */
  readonly enableFogMask?: boolean;
  /** Lets what lies below shine through. */
  readonly enableBlur?: boolean;
  /** How far the list below is scrolled; without it the fog is always there. */
  readonly animatedScrollY?: SharedValue<number>;
  readonly showClearButton?: boolean;
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly searchStyle?: SearchBarProps['styles'];
}

export function AnimatedSearchBar({
  value,
  onChangeText,
  onClear,
  onFocus,
  enableFogMask = true,
  enableBlur = false,
  animatedScrollY,
  showClearButton = true,
  containerStyle,
  searchStyle,
  testID,
  ...search
}: AnimatedSearchBarProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const surface = enableBlur ? 'transparent' : colors.background.elevated;
  return (
    <View
      testID={testID}
      pointerEvents="box-none"
      style={[
        FIXED_TOP_POSITION,
        styles.bar,
        { paddingHorizontal: spacing.xl, paddingVertical: spacing.sm },
        containerStyle,
      ]}
    >
      {enableFogMask ? <Fog scrollY={animatedScrollY} /> : null}
      <View>
        {enableBlur ? (
          <GlassSurface borderRadius={borderRadius.xl} blurAmount={SEARCH_BLUR_AMOUNT} tint={TINT} />
        ) : null}
        <SearchBar
          {...search}
          value={value}
          onChangeText={(text) => {
            onChangeText(text);
            if (!text && value) onClear?.();
          }}
          onFocus={() => {
            feel('impactLight');
            onFocus?.();
          }}
          clearable={showClearButton}
          styles={{ ...searchStyle, layoutWrapper: [{ backgroundColor: surface }, searchStyle?.layoutWrapper] }}
        />
      </View>
    </View>
  );
}

function Fog({ scrollY }: { readonly scrollY?: SharedValue<number> }) {
  const { primary } = useTheme().colors.background;
  const fog = useAnimatedStyle(() => ({
    opacity: scrollY ? interpolate(scrollY.value, [0, FOG_FROM], [0, 1], 'clamp') : 1,
  }));
  return (
    <Animated.View pointerEvents="none" style={[styles.fog, fog]}>
      <LinearGradient
        colors={[primary, applyOpacity(primary, 0.8), applyOpacity(primary, 0)]}
        locations={[0, 0.6, 1]}
        style={styles.fill}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: { zIndex: LEVEL },
  fog: { position: 'absolute', top: 0, left: 0, right: 0, bottom: -FOG_BELOW },
  fill: { flex: 1 },
});
