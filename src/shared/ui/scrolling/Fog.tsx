/** Content dissolves in it on its way under what floats above. */
import { LinearGradient } from 'expo-linear-gradient';
import type { ColorValue } from 'react-native';
import { applyOpacity } from '@/shared/ui/theme/colors';

/** Nothing ends at a line that an eye could find. */
const STOPS = [
  { at: 0, opacity: 1 },
  { at: 0.3, opacity: 0.8 },
  { at: 0.5, opacity: 0.5 },
  { at: 0.7, opacity: 0.2 },
  { at: 1, opacity: 0 },
] as const;

interface FogProps {
  readonly color: string;
  readonly height: number;
  /** So much of it hides everything. */
  readonly denseHeight?: number;
  /** From the bottom up. */
  readonly isUpward?: boolean;
}

type Two<Item> = readonly [Item, Item, ...Item[]];

export function Fog({ color, height, denseHeight = 0, isUpward = false }: FogProps) {
  const dense = denseHeight / height;
  const colors: Two<ColorValue> = [color, color, ...STOPS.slice(1).map(({ opacity }) => applyOpacity(color, opacity))];
  const locations: Two<number> = [0, dense, ...STOPS.slice(1).map(({ at }) => dense + (1 - dense) * at)];
  const [near, far] = isUpward ? [1, 0] : [0, 1];
  return (
    <LinearGradient
      colors={colors}
      locations={locations}
      start={{ x: 0, y: near }}
      end={{ x: 0, y: far }}
      style={{ height }}
    />
  );
}
