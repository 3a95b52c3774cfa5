/**
 * Title and topics over the feed: they dissolve while the person scrolls down, and every point up brings some of
 * them back, wherever that is. All of it happens on the UI thread.
 */
import {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';

/** Points of scrolling from shown to hidden, and how far the topics slide meanwhile. */
const REVEAL_END = 42;
const AT_REST = 2;

interface Scrolling {
  readonly scrollY: SharedValue<number>;
  readonly isUserGesture: SharedValue<boolean>;
}

export function useDiscoverChrome({ scrollY, isUserGesture }: Scrolling) {
  const byPlace = useSharedValue(1);
  const byScrolling = useSharedValue(1);
  const lastY = useSharedValue(0);
  useAnimatedReaction(
    () => scrollY.value,
    (offset) => {
      const y = Math.max(0, offset);
      const step = y - lastY.value;
      lastY.value = y;
      if (y === 0) {
        byPlace.value = 1;
        byScrolling.value = 1;
        return;
      }
      if (!isUserGesture.value) return;
      byPlace.value = 1 - Math.min(1, y / REVEAL_END);
      const earned = Math.min(1, Math.max(0, byScrolling.value - step / REVEAL_END));
      byScrolling.value = Math.max(earned, byPlace.value);
    },
  );
  const presence = useDerivedValue(() => Math.max(byPlace.value, byScrolling.value));

  const header = useAnimatedStyle(() => ({ opacity: presence.value }));
  const chips = useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [{ translateY: -(1 - presence.value) * REVEAL_END }],
  }));
  const backdrop = useAnimatedStyle(() =>
    scrollY.value <= AT_REST
      ? { opacity: 0, transform: [{ translateY: 0 }] }
      : { opacity: presence.value, transform: [{ translateY: -(1 - presence.value) * REVEAL_END }] },
  );
  return { header, chips, backdrop };
}
