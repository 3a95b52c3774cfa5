/**
 * A switch that only draws, as `SelectMark` does: the row around it takes the touches and speaks to
 * screen readers. A control inside a control can't be reached by either.
 */
import { memo, useEffect } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { interpolateColor, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { edge } from '@/platform/ownColors';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import type { SemanticRole } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface SwitchMarkProps {
  readonly isOn?: boolean;
  readonly disabled?: boolean;
  /** Of the track while it is on. */
  readonly color?: SemanticRole;
  readonly style?: StyleProp<ViewStyle>;
}

const TRACK = { width: 48, height: 28 };
const INSET = 3;
const THUMB = TRACK.height - 2 * INSET;
const WHITE = '#FFFFFF';
const WAY = TRACK.width - TRACK.height;

export const SwitchMark = memo(function SwitchMark({
  isOn = false,
  disabled = false,
  color = 'info',
  style,
}: SwitchMarkProps) {
  const { semantic, text } = useTheme().colors;
  const { main, contrastText } = semantic[color];
  const progress = useSharedValue(isOn ? 1 : 0);
  useEffect(() => {
    progress.value = withTiming(isOn ? 1 : 0, { duration: DURATION_FAST });
  }, [isOn, progress]);

  const track = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(progress.value, [0, 1], [text.tertiary, main]),
  }));
  const thumb = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(progress.value, [0, 1], [WHITE, contrastText]),
    transform: [{ translateX: WAY * progress.value }],
  }));
  return (
    <Animated.View aria-hidden style={[styles.track, track, disabled && styles.disabled, style]}>
      <Animated.View style={[styles.thumb, thumb]} />
    </Animated.View>
  );
});
SwitchMark.displayName = 'SwitchMark';

const styles = StyleSheet.create({
  track: { ...TRACK, ...edge, borderRadius: TRACK.height / 2, padding: INSET },
  thumb: { ...edge, width: THUMB, height: THUMB, borderRadius: THUMB / 2 },
  disabled: { opacity: 0.5 },
});
