/** The waves of a network fill up once the person is in it; the dot below tells whether it leads anywhere. */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import type { ColorName } from '@/shared/ui/theme/roles';
import type { WifiConnection } from '../wifi/wifiWidget';
import { WIDGET_LAYOUT } from './layout';

/** How clear each wave is while the connection comes up, the largest wave last. */
const STEPS = [0, 1, 2, 3, 4];
const WAVES = [
  { name: 'wifi-4', opacity: [0.2, 0.2, 0.2, 0.4, 1] },
  { name: 'wifi-3', opacity: [0.2, 0.2, 0.4, 0.6, 1] },
  { name: 'wifi-2', opacity: [0.2, 0.2, 0.6, 0.8, 1] },
] as const;
const FULL = 4;
const FILL_MS = 600;

interface WaveProps {
  readonly name: string;
  readonly size: number;
  readonly color?: ColorName;
}

const Glyph = (props: WaveProps) => (
  <OrvikIcon {...props} type="tesvo" allowFontScaling={false} accessible={false} aria-hidden />
);

function Wave({ level, opacity, ...glyph }: WaveProps & { level: SharedValue<number>; opacity: readonly number[] }) {
  const style = useAnimatedStyle(() => ({ opacity: interpolate(level.value, STEPS, [...opacity]) }));
  return (
    <Animated.View style={[FIXED_POSITION, styles.middle, style]}>
      <Glyph {...glyph} />
    </Animated.View>
  );
}

export function WifiFace({
  isOnline,
  isConnected,
  color,
  diameter,
}: WifiConnection & { readonly color?: ColorName; readonly diameter: number }) {
  const level = useSharedValue(isConnected ? FULL : 0);
  useEffect(() => {
    level.value = withTiming(isConnected ? FULL : 0, { duration: FILL_MS });
  }, [isConnected, level]);
  const size = Math.round(diameter * WIDGET_LAYOUT.GLYPH) + 5;
  return (
    <View style={[styles.middle, { width: diameter, height: diameter }]}>
      {WAVES.map((wave) => (
        <Wave key={wave.name} {...wave} level={level} size={size} color={color} />
      ))}
      <Glyph name="wifi-1" size={size} color={isOnline ? 'success' : 'error'} />
    </View>
  );
}

const styles = StyleSheet.create({ middle: { alignItems: 'center', justifyContent: 'center' } });
