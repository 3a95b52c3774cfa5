import { useEffect } from 'react';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { DURATION_STANDARD, EASING_GLOW } from '@/shared/ui/theme/motion';

const RISE = 24;
/** So much of the way is behind the form when it begins to show. */
const HIDDEN_PART = 0.25;

/** Brings the form in below a card that is already there: what floats fades in, the form rises into its place. */
export function useFormEntrance() {
  const reattachTick = useReattachOnFocusAndResume();
  const presence = useSharedValue(0);
  useEffect(() => {
    presence.value = withTiming(1, { duration: DURATION_STANDARD, easing: EASING_GLOW });
  }, [presence]);
  const chromeStyle = useAnimatedStyle(() => {
    void reattachTick.value;
    return { opacity: presence.value };
  });
  const formStyle = useAnimatedStyle(() => {
    void reattachTick.value;
    const way = presence.value ** 3;
    return {
      opacity: Math.max(0, (way - HIDDEN_PART) / (1 - HIDDEN_PART)),
      transform: [{ translateY: RISE * (1 - way) }],
    };
  });
  return { chromeStyle, formStyle };
}
