/** The entrance of a row that has joined a list: it fades in, grows and rises into its place. */
import { useEffect, useRef, useState } from 'react';
import { useAnimatedStyle, useSharedValue, withDelay, withSpring } from 'react-native-reanimated';
import { DELAY_CELEBRATION, SPRING_BLOOM } from '@/shared/ui/theme/motion';

/** `isNew` and `delay` are read when the row is first drawn, later ones change nothing. At rest there is no style. */
export function useSpringBloom(isNew: boolean, delay = 0, onEntered?: () => void) {
  const first = useRef({ isNew, delay }).current;
  const progress = useSharedValue(first.isNew ? 0 : 1);
  const [hasEntered, setEntered] = useState(!first.isNew);
  const latest = useRef(onEntered);
  useEffect(() => {
    latest.current = onEntered;
  });
  useEffect(() => {
    if (!first.isNew) return;
    progress.value = withDelay(first.delay, withSpring(1, SPRING_BLOOM));
    const timer = setTimeout(() => {
      setEntered(true);
      latest.current?.();
    }, first.delay + DELAY_CELEBRATION);
    return () => clearTimeout(timer);
  }, [first, progress]);
  const style = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ scale: 0.88 + 0.12 * progress.value }, { translateY: 6 * (1 - progress.value) }],
  }));
  return hasEntered ? undefined : style;
}
