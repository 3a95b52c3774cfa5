/** The shapes of the library's cards, in their places, until it is known which they are. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { getCardBorderRadius, type Size } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { Glow } from '@/shared/ui/motion/Glow';
import { useBreathing } from '@/shared/ui/motion/useBreathing';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getFeaturedCardMetrics, getTileSize } from './measures';

const ROWS = [0, 1, 2];
const TILES = [0, 1, 2, 3];
const HERO_STAGGER_MS = 200;
const TILE_STAGGER_MS = 150;
const HERO_GLOW = 0.2;
const TILE_GLOW = 0.15;
/** Under a small card. */
const NAME = { share: 0.6, height: 12, radius: 3 };

interface BreathingProps {
  readonly delay: number;
  readonly children: ReactNode;
}

const Breathing = ({ delay, children }: BreathingProps) => (
  <Animated.View style={useBreathing(delay)}>{children}</Animated.View>
);

interface BarProps extends Size {
  readonly borderRadius?: number;
}

function Bar({ width, height, borderRadius = height / 3 }: BarProps) {
  const { colors } = useTheme();
  return <View style={{ width, height, borderRadius, backgroundColor: colors.neutral.level2 }} />;
}

interface CardShapeProps {
  readonly slot: Size;
  readonly delay: number;
  /** How brightly it glows. */
  readonly glow: number;
}

function CardShape({ slot, delay, glow }: CardShapeProps) {
  const { colors } = useTheme();
  const shape = { borderRadius: getCardBorderRadius(slot.width), backgroundColor: colors.neutral.level2 };
  return (
    <View style={[styles.card, slot, shape]}>
      <Glow delay={delay} peak={glow} density={1} />
    </View>
  );
}

function FeaturedShapes() {
  const theme = useTheme();
  const { spacing, size, fontSize } = theme;
  const { slot, leftPadding, gap } = getFeaturedCardMetrics(useWindowSize().width, theme);
  return (
    <View style={[styles.row, { paddingLeft: leftPadding, gap, paddingTop: spacing.xs }]}>
      {[0, 1].map((place) => (
        <Breathing key={place} delay={place * HERO_STAGGER_MS}>
          <View style={{ gap: spacing.sm, marginBottom: spacing.sm }}>
            <Bar width={size.m60} height={fontSize.tip2} />
            <Bar width={size.m120} height={fontSize.title2} />
          </View>
          <CardShape slot={slot} delay={place * HERO_STAGGER_MS} glow={HERO_GLOW} />
        </Breathing>
      ))}
    </View>
  );
}

function CategoryShapes({ row }: { readonly row: number }) {
  const { spacing, size, fontSize } = useTheme();
  const slot = getTileSize(useWindowSize().width);
  return (
    <View style={{ paddingLeft: spacing.xl }}>
      <Breathing delay={row * TILE_STAGGER_MS}>
        <View style={[styles.header, { height: size.minHeight }]}>
          <Bar width={size.m80} height={fontSize.body1} />
        </View>
      </Breathing>
      <View style={[styles.row, { gap: spacing.md }]}>
        {TILES.map((place) => {
          const delay = (place + row * TILES.length) * TILE_STAGGER_MS;
          return (
            <Breathing key={place} delay={delay}>
              <View style={[styles.tile, { gap: spacing.xxs }]}>
                <CardShape slot={slot} delay={delay} glow={TILE_GLOW} />
                <Bar width={slot.width * NAME.share} height={NAME.height} borderRadius={NAME.radius} />
              </View>
            </Breathing>
          );
        })}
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
  card: { overflow: 'hidden' },
  tile: { alignItems: 'center' },
});
