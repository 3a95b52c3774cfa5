/** The entrance of a row that turns into sight about an axis behind it. */
import { useEffect, useRef, useState } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

export const ROTATE_DURATION = 280;
const TURN = { duration: ROTATE_DURATION, easing: Easing.linear };
const PERSPECTIVE = 1000;

/** Only what counts when the row is first drawn counts. Without a style the row is at rest. */
export function useRotateIn(isNew: boolean, delay = 0, height = 0, onEnd?: () => void) {
  const first = useRef({ isNew, delay }).current;
  const progress = useSharedValue(first.isNew ? 0 : 1);
  const [hasEntered, setEntered] = useState(!first.isNew);
  const latest = useRef(onEnd);
  useEffect(() => {
    latest.current = onEnd;
  });
  useEffect(() => {
    if (!first.isNew) return;
    const end = () => {
      setEntered(true);
      latest.current?.();
    };
    const turn = withTiming(1, TURN, (finished) => {
      if (finished) scheduleOnRN(end);
    });
    progress.value = first.delay > 0 ? withDelay(first.delay, turn) : turn;
  }, [first, progress]);
  const style = useAnimatedStyle(() => ({
    opacity: progress.value,
    transformOrigin: ['50%', '50%', -height / 2],
    transform: [{ perspective: PERSPECTIVE }, { rotateX: `${90 * (1 - progress.value)}deg` }],
  }));
  return hasEntered ? undefined : style;
}
