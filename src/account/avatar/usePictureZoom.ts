/** The person's picture grows while it is dragged down, or the page is pulled past its top, and springs back. */
import { useEffect } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  type SharedValue,
  useAnimatedReaction,
  useReducedMotion,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { IS_IOS } from '@/core/device/deviceFacts';
import { feel } from '@/core/events/feel';
import { DURATION_QUICK, EASING_ENTRANCE } from '@/shared/ui/theme/motion';

const FULL_PULL = 150;
const MOST_GROWTH = 0.5;
/** Farther down the drag means the page. */
const AT_TOP = 5;
const DRAG_FROM = 10;
const SPRING_BACK = { damping: 15, stiffness: 150, mass: 1 };
const PULSE = { scale: 1.05, spring: { damping: 15, stiffness: 200 } };

function growth(distance: number): number {
  'worklet';
  return 1 + Math.min(Math.max(distance, 0) / FULL_PULL, 1) * MOST_GROWTH;
}

const tick = () => feel('impactLight', 'avatar_drag_start');

export function usePictureZoom(scrollY: SharedValue<number>, isEditing: boolean) {
  const scale = useSharedValue(1);
  const isPulled = useSharedValue(false);
  const isStill = useReducedMotion();

  useAnimatedReaction(
    () => scrollY.value,
    (y, before) => {
      if (!IS_IOS || isEditing) return;
      if (y < 0) {
        scale.value = growth(-y);
        if (-y > AT_TOP && !isPulled.value) {
          isPulled.value = true;
          scheduleOnRN(tick);
        }
      } else if (before !== null && before < 0) {
        isPulled.value = false;
        scale.value = withSpring(1, SPRING_BACK);
      }
    },
    [isEditing],
  );

  useEffect(() => {
    if (!isEditing || isStill) return;
    const swell = { duration: DURATION_QUICK, easing: EASING_ENTRANCE };
    scale.value = withSequence(withTiming(PULSE.scale, swell), withSpring(1, PULSE.spring));
  }, [isEditing, isStill, scale]);

  const drag = Gesture.Pan()
    .enabled(!isEditing)
    // Upwards, sideways and farther down the finger scrolls the page.
    .onTouchesDown((_, manager) => {
      if (scrollY.value > AT_TOP) manager.fail();
    })
    .activeOffsetY(DRAG_FROM)
    .failOffsetY(-DRAG_FROM)
    .failOffsetX([-DRAG_FROM, DRAG_FROM])
    .onStart(() => scheduleOnRN(tick))
    .onUpdate(({ translationX, translationY }) => {
      if (translationY <= 1.2 * Math.abs(translationX)) return;
      scale.value = growth(translationY);
    })
    .onFinalize(() => {
      if (scale.value !== 1) scale.value = withSpring(1, SPRING_BACK);
    });
  return { scale, drag };
}
