/** A wall of brands' cards that drifts by in six rows. It lies behind the screen and says nothing by itself. */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useWindowSize } from '@/platform/windowSize';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface Row {
  /** 1 to the right, -1 to the left. */
  readonly direction: 1 | -1;
  readonly speed: number;
  /** In widths of a card. */
  readonly offset: number;
  /** Where its three pictures begin in the list: the country's own cards come first, and stand in the middle. */
  readonly first: number;
}

const ROWS: readonly Row[] = [
  { direction: 1, speed: 1, offset: 0.5, first: 6 },
  { direction: -1, speed: 1.4, offset: 0, first: 9 },
  { direction: 1, speed: 1.6, offset: 0.2, first: 0 },
  { direction: -1, speed: 1.2, offset: 0.3, first: 3 },
  { direction: 1, speed: 1.5, offset: 0.1, first: 12 },
  { direction: -1, speed: 1.3, offset: 0.4, first: 15 },
];
const IN_A_ROW = 3;
/** Each picture comes twice, so that the row can begin again without a jump. */
const TILES = [0, 1, 2, 3, 4, 5];
const ROUND_MS = 200_000;
const BEGIN_AFTER_MS = 600;
/** On a tablet the cards don't grow any more. */
const WIDEST_WINDOW = 600;

/** The screen's colour over the wall from top to bottom: a headline and a button stand on it. */
const VEIL = [
  [0, 1],
  [0.06, 0.95],
  [0.12, 0.8],
  [0.24, 0.45],
  [0.35, 0.75],
  [0.5, 0.92],
  [0.65, 1],
  [1, 1],
] as const;

export function CardWall({ images }: { readonly images: readonly string[] }) {
  const { width } = useWindowSize();
  const { colors, spacing } = useTheme();
  const card = Math.min(width, WIDEST_WINDOW) / 2.4;
  const height = card / 1.6;
  const surface = colors.background.secondary;
  const [start, next, ...rest] = VEIL.map(([, opacity]) => applyOpacity(surface, opacity));
  const [firstStop, nextStop, ...stops] = VEIL.map(([stop]) => stop);
  return (
    <View pointerEvents="none" aria-hidden importantForAccessibility="no-hide-descendants" style={styles.layer}>
      <View style={[styles.wall, { top: -height / 10, gap: spacing.md }]}>
        {ROWS.map((row) => (
          <DriftingRow
            key={row.first}
            {...row}
            images={images.slice(row.first, row.first + IN_A_ROW)}
            width={card}
            height={height}
            gap={spacing.md}
          />
        ))}
      </View>
      {start && next ? (
        <LinearGradient
          colors={[start, next, ...rest]}
          locations={[firstStop ?? 0, nextStop ?? 1, ...stops]}
          style={FIXED_POSITION}
        />
      ) : null}
    </View>
  );
}

interface DriftingRowProps extends Row {
  readonly images: readonly string[];
  readonly width: number;
  readonly height: number;
  readonly gap: number;
}

const DriftingRow = memo(function DriftingRow({
  images,
  direction,
  speed,
  offset,
  width,
  height,
  gap,
}: DriftingRowProps) {
  const { borderRadius } = useTheme();
  const isStill = useReducedMotion();
  const progress = useSharedValue(0);
  const slot = width + gap;
  useEffect(() => {
    if (isStill) return;
    const round = withTiming(1, { duration: ROUND_MS / speed, easing: Easing.linear });
    progress.value = withDelay(BEGIN_AFTER_MS, withRepeat(round, -1));
    return () => cancelAnimation(progress);
  }, [isStill, progress, speed]);
  const drift = useAnimatedStyle(() => ({
    transform: [{ translateX: progress.value * IN_A_ROW * slot * direction }],
  }));
  const start = (direction === 1 ? -IN_A_ROW * slot : 0) + (offset - 1) * width;
  return (
    <Animated.View style={[{ height }, drift]}>
      {[...TILES, TILES.length].map((tile) => {
        const uri = images[tile % IN_A_ROW];
        if (!uri) return null;
        const place = { left: start + tile * slot, width, height, borderRadius: borderRadius.sm };
        return (
          <CachedImage
            key={tile}
            source={{ uri }}
            placeholder={null}
            cacheProfile="immutable"
            accessibilityLabel=""
            style={[styles.tile, place]}
          />
        );
      })}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  layer: { ...FIXED_POSITION, overflow: 'hidden' },
  wall: { position: 'absolute', left: 0, right: 0, opacity: 0.7 },
  tile: { position: 'absolute', top: 0 },
});
