/** The shapes of the library's cards, in their places, until it is known which they are. */
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { getCardBorderRadius, type Size } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useBreathing } from '@/shared/ui/motion/useBreathing';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getFeaturedCardMetrics, getTileSize } from './measures';

const ROWS = [0, 1, 2];
const TILES = [0, 1, 2, 3];
const HERO_STAGGER_MS = 200;
const TILE_STAGGER_MS = 150;

interface BreathingProps {
  readonly delay: number;
  readonly children: ReactNode;
}

const Breathing = ({ delay, children }: BreathingProps) => (
  <Animated.View style={useBreathing(delay)}>{children}</Animated.View>
);

function Bar({ width, height }: Size) {
  const { colors } = useTheme();
  return <View style={{ width, height, borderRadius: height / 3, backgroundColor: colors.neutral.level2 }} />;
}

function CardShape(slot: Size) {
  const { colors } = useTheme();
  return (
    <View style={[slot, { borderRadius: getCardBorderRadius(slot.width), backgroundColor: colors.neutral.level2 }]} />
  );
}

function FeaturedShapes() {
  const theme = useTheme();
  const { spacing, size, fontSize } = theme;
  const { slot, leftPadding, gap } = getFeaturedCardMetrics(useWindowDimensions().width, theme);
  return (
    <View style={[styles.row, { paddingLeft: leftPadding, gap, paddingTop: spacing.xs }]}>
      {[0, 1].map((place) => (
        <Breathing key={place} delay={place * HERO_STAGGER_MS}>
          <View style={{ gap: spacing.sm, marginBottom: spacing.sm }}>
            <Bar width={size.m60} height={fontSize.tip2} />
            <Bar width={size.m120} height={fontSize.title2} />
          </View>
          <CardShape {...slot} />
        </Breathing>
      ))}
    </View>
  );
}

function CategoryShapes({ row }: { readonly row: number }) {
  const { spacing, size, fontSize } = useTheme();
  const slot = getTileSize(useWindowDimensions().width);
  return (
    <View style={{ paddingLeft: spacing.lg }}>
      <Breathing delay={row * TILE_STAGGER_MS}>
        <View style={[styles.header, { height: size.minHeight }]}>
          <Bar width={size.m80} height={fontSize.body1} />
        </View>
      </Breathing>
      <View style={[styles.row, { gap: spacing.md }]}>
        {TILES.map((place) => (
          <Breathing key={place} delay={(place + row * TILES.length) * TILE_STAGGER_MS}>
            <CardShape {...slot} />
          </Breathing>
        ))}
      </View>
    </View>
  );
}

export function LibrarySkeleton({ paddingTop }: { readonly paddingTop: number }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={t('cardLibrary.loading')}
      style={[styles.page, { paddingTop, gap: spacing.xl }]}
    >
      <FeaturedShapes />
      {ROWS.map((row) => (
        <CategoryShapes key={row} row={row} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden' },
  row: { flexDirection: 'row' },
  header: { justifyContent: 'center' },
});
