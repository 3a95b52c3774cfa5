/**
 * What floats over the list: its header, and below that the categories. Both fade as the list is
 * scrolled down, and what has faded takes no touch: people press the card that they see.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CardCategory } from '@/cards/categories/categories';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { CHROME_HIDE_OFFSET, CHROME_TOP_DEAD_ZONE, headerSuppress, scrollHeaderOffset } from '@/shared/ui/morph/chrome';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardListHeader, type CardListHeaderProps } from './CardListHeader';
import { CategoryChipsRow } from './CategoryChipsRow';

const LEVEL = 10;
/** The header has faded after this part of its way. */
const FADE_END = 0.6;
/** Where the backdrop is whole that hides the cards behind the title. */
const BACKDROP_WHOLE = 30;

interface ListChromeProps extends Omit<CardListHeaderProps, 'backdropStyle' | 'backdropExtendBy'> {
  readonly scrollY: SharedValue<number>;
  /** Counts each return to the screen, after which its styles are bound anew. */
  readonly reattachTick: SharedValue<number>;
  readonly headerHeight: number;
  readonly chipRowHeight: number;
  readonly chips: readonly CardCategory[];
  readonly selected: string;
  readonly onSelect: (category: string) => void;
}

export function ListChrome({
  scrollY,
  reattachTick,
  headerHeight,
  chipRowHeight,
  chips,
  selected,
  onSelect,
  ...header
}: ListChromeProps) {
  const { spacing } = useTheme();
  /** So far the ground of the header reaches below it. */
  const groundBelow = chipRowHeight > 0 ? chipRowHeight + spacing.xs : 0;
  const progress = useDerivedValue(() => Math.max(scrollHeaderOffset.value, headerSuppress.value) / CHROME_HIDE_OFFSET);
  const visibility = useDerivedValue(() => Math.min(1, Math.max(0, 1 - progress.value / FADE_END)));
  const headerStyle = useAnimatedStyle(() => {
    void reattachTick.value;
    return { opacity: visibility.value };
  });
  const backdropStyle = useAnimatedStyle(() => {
    void reattachTick.value;
    const scrolled = interpolate(scrollY.value, [CHROME_TOP_DEAD_ZONE, BACKDROP_WHOLE], [0, 1], 'clamp');
    return {
      opacity: scrolled * visibility.value,
      bottom: -Math.max(0, groundBelow - progress.value * headerHeight),
    };
  });
  const chipsStyle = useAnimatedStyle(() => ({
    opacity: visibility.value,
    transform: [{ translateY: -progress.value * headerHeight }],
  }));

  return (
    <Layer visibility={visibility}>
      <Animated.View pointerEvents="box-none" style={headerStyle}>
        <CardListHeader {...header} backdropStyle={backdropStyle} backdropExtendBy={groundBelow} />
      </Animated.View>
      {chipRowHeight > 0 && (
        <CategoryChipsRow
          categoryChipData={chips}
          keyExtractor={({ category }) => category}
          selectedCategories={[selected]}
          onSelectionChange={([category]) => typeof category === 'string' && onSelect(category)}
          headerHeight={headerHeight}
          height={chipRowHeight}
          animatedStyle={chipsStyle}
          // A chip keeps some room to each side of its text, which begins where the title does.
          contentContainerStyle={{ paddingHorizontal: spacing.xl - spacing.sm, gap: spacing.lg }}
          renderChip={({ displayName }, isSelected, onPress) => (
            <OrvikChip
              accessibilityRole="radio"
              variant="text"
              textSize="body1"
              label={displayName}
              selected={isSelected}
              selectedStyle={styles.selected}
              onPress={onPress}
            />
          )}
        />
      )}
    </Layer>
  );
}

/** Takes its content away once that has faded, without drawing it anew while somebody scrolls. */
function Layer({ visibility, children }: { readonly visibility: SharedValue<number>; readonly children: ReactNode }) {
  const [isGone, setGone] = useState(false);
  useAnimatedReaction(
    () => visibility.value === 0,
    (isNow, before) => {
      if (isNow !== (before ?? false)) scheduleOnRN(setGone, isNow);
    },
  );
  return (
    <View pointerEvents="box-none" style={[FIXED_TOP_POSITION, styles.layer, isGone && styles.gone]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { zIndex: LEVEL, elevation: LEVEL },
  gone: { display: 'none' },
  selected: { fontWeight: 'bold' },
});
