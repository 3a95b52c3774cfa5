/** The amounts of a gift card side by side, each a page with its card, its price and its count. */
import { memo, useMemo, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedReaction, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { PaginationDot } from '@/cards/images/PaginationDot';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { pageSnapping } from '@/platform/pageSnapping';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { useWindowSize } from '@/platform/windowSize';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { DenominationCell, type DenominationCellProps } from './DenominationCell';
import { denominationFace } from './denominationFace';
import type { GiftCardDenomination } from './denominations';

interface DenominationCarouselProps extends Pick<DenominationCellProps, 'onIncrement' | 'onDecrement'> {
  readonly master: CardMaster;
  readonly denominations: readonly GiftCardDenomination[];
  /** By the denominations' keys. */
  readonly quantities: ReadonlyMap<string, number>;
  readonly isFull: boolean;
}

/** What the neighbours of a page show of themselves, both together, unless the page would be too narrow. */
const PEEK = 80;
const LEAST_WIDTH = 190;

function usePages(count: number) {
  const { width } = useWindowSize();
  const { spacing } = useTheme();
  const margin = spacing.xl;
  const gap = spacing.md;
  const most = width - 2 * margin;
  const pageWidth = count > 1 ? Math.min(most, Math.max(LEAST_WIDTH, width - PEEK - gap)) : most;
  const offsets = useMemo(() => {
    const farthest = 2 * margin + count * pageWidth + (count - 1) * gap - width;
    const centred = (page: number) => margin + page * (pageWidth + gap) - (width - pageWidth) / 2;
    return Array.from({ length: count }, (_, page) => Math.min(Math.max(0, centred(page)), farthest));
  }, [count, pageWidth, width, margin, gap]);
  return { pageWidth, offsets, margin, gap };
}

/** The page in the middle, with fractions between two of them, and as a number for screen readers. */
function useProgress(offsets: readonly number[]) {
  const progress = useSharedValue(0);
  const [current, setCurrent] = useState(0);
  const scrollHandler = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      progress.value = interpolate(contentOffset.x, [...offsets], [...offsets.keys()], Extrapolation.CLAMP);
    },
  });
  useAnimatedReaction(
    () => Math.round(progress.value),
    (page, before) => {
      if (page !== before) scheduleOnRN(setCurrent, page);
    },
  );
  return { progress, current, scrollHandler };
}

export const DenominationCarousel = memo(function DenominationCarousel({
  master,
  denominations,
  quantities,
  isFull,
  onIncrement,
  onDecrement,
}: DenominationCarouselProps) {
  const count = denominations.length;
  const { pageWidth, offsets, margin, gap } = usePages(count);
  const { progress, current, scrollHandler } = useProgress(offsets);
  const faces = useMemo(() => denominations.map((one) => denominationFace(master, one)), [master, denominations]);
  const scroller = useRef<ScrollView>(null);
  const pages = denominations.map((denomination, page) => {
    const face = faces[page];
    return face ? (
      <View key={denomination.key} style={[styles.page, pageSnapping.page]}>
        <DenominationCell
          {...{ denomination, face, isFull, onIncrement, onDecrement }}
          width={pageWidth}
          quantity={quantities.get(denomination.key) ?? 0}
        />
      </View>
    ) : null;
  });
  if (count < 2) return <View>{pages}</View>;
  return (
    <View style={{ marginHorizontal: -margin }}>
      <Animated.ScrollView
        ref={scroller}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={scrollHandler}
        contentContainerStyle={{ paddingHorizontal: margin, gap }}
        {...pageSnapping.scrollTo(offsets)}
      >
        {pages}
      </Animated.ScrollView>
      <Dots {...{ count, current, progress }} onPress={(page) => scroller.current?.scrollTo({ x: offsets[page] })} />
    </View>
  );
});
DenominationCarousel.displayName = 'DenominationCarousel';

interface DotsProps extends Pick<ReturnType<typeof useProgress>, 'progress' | 'current'> {
  readonly count: number;
  readonly onPress: (page: number) => void;
}

function Dots({ count, current, progress, onPress }: DotsProps) {
  const { colors, size, spacing } = useTheme();
  return (
    <View style={[styles.dots, { height: size.minHeight }]}>
      {[...Array(count).keys()].map((page) => (
        <PaginationDot
          key={page}
          index={page}
          total={count}
          selected={page === current}
          progress={progress}
          size={size.m6}
          spacing={spacing.sm}
          inactiveColor={applyOpacity(colors.primary.main, 0.25)}
          activeColor={colors.primary.main}
          onPress={onPress}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flexDirection: 'row' },
  dots: { flexDirection: 'row', justifyContent: 'center' },
});
