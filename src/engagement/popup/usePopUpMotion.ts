/** A pop-up rises into its place, and sinks out of it when the person has answered. */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { DURATION_FAST, EASING_EXIT, ESSENTIAL_MOTION, SPRING_ENTRANCE } from '@/shared/ui/theme/motion';

const RISE = 60;
const SMALLER = 0.08;
const EXIT = { duration: DURATION_FAST, easing: EASING_EXIT, reduceMotion: ESSENTIAL_MOTION };

export function usePopUpMotion() {
  const presence = useSharedValue(0);
  const backdrop = useSharedValue(0);
  useEffect(() => {
    presence.value = withSpring(1, SPRING_ENTRANCE);
    backdrop.value = withTiming(1, { duration: DURATION_FAST });
  }, [presence, backdrop]);

  const panelStyle = useAnimatedStyle(() => ({
    opacity: Math.min(1, presence.value * 2),
    transform: [{ translateY: (1 - presence.value) * RISE }, { scale: 1 - (1 - presence.value) * SMALLER }],
  }));
  const backdropStyle = useAnimatedStyle(() => ({ opacity: backdrop.value }));

  /** Ends when it has gone from the eye; a second call ends with the first. */
  const [exit] = useState<{ done?: Promise<void> }>(() => ({}));
  const leave = useCallback((): Promise<void> => {
    exit.done ??= new Promise((resolve) => {
      backdrop.value = withTiming(0, EXIT);
      presence.value = withTiming(0, EXIT, () => scheduleOnRN(resolve));
    });
    return exit.done;
  }, [exit, presence, backdrop]);
  return useMemo(() => ({ panelStyle, backdropStyle, leave }), [panelStyle, backdropStyle, leave]);
}
