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
  withTiming,
} from 'react-native-reanimated';
import { EASING_SYMMETRIC } from '@/shared/ui/theme/motion';

/** Points of scrolling from shown to hidden, and how far the topics slide meanwhile. */
const REVEAL_END = 42;
const AT_REST = 2;
const TIMING = { duration: 250, easing: EASING_SYMMETRIC };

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
  /** Somebody else than the scrolling person has the say. */
  const isTold = useSharedValue(false);
  const byOrder = useSharedValue(1);
  const presence = useDerivedValue(() => (isTold.value ? byOrder.value : Math.max(byPlace.value, byScrolling.value)));

  /** What is to be seen now stays, and goes on with the scrolling. */
  const resetToScroll = () => {
    'worklet';
    byScrolling.value = presence.value;
    isTold.value = false;
  };
  const order = (to: number) => {
    byOrder.value = presence.value;
    isTold.value = true;
    byOrder.value = withTiming(to, TIMING, (isFinished) => {
      if (isFinished && to === 1) resetToScroll();
    });
  };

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
  return {
    header,
    chips,
    backdrop,
    show: () => order(1),
    /** Until it is shown or handed back. */
    hide: () => order(0),
    resetToScroll,
  };
}
