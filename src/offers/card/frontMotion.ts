/** What moves on the front of an offer while somebody scrolls it. */
import { interpolate, type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

const LIFT = { way: 120, by: -20 };
const FADE = 60;
const SPACING = { described: [0, 60, 140], margins: [24, 12, 0] };

/**
 * The longer the description, the more there is to scroll, and the later things go: first what stands over the
 * picture, then the picture itself.
 */
export function useFrontMotion(offset: SharedValue<number>) {
  /** The height of the description. */
  const described = useSharedValue(0);
  const lift = useAnimatedStyle(() => ({
    opacity: described.value === 0 ? 1 : interpolate(offset.value, [0, described.value], [1, 0], 'clamp'),
    transform: [{ translateY: interpolate(offset.value, [0, LIFT.way], [0, LIFT.by], 'clamp') }],
  }));
  const fade = useAnimatedStyle(() => ({
    opacity: interpolate(offset.value, [described.value, described.value + FADE], [1, 0], 'clamp'),
  }));
  const spacing = useAnimatedStyle(() => ({
    marginTop: interpolate(described.value, SPACING.described, SPACING.margins, 'clamp'),
  }));
  return { described, lift, fade, spacing };
}
