/** How a row comes into the list: one after the other when it opens, from above when a message has just arrived. */
import { type ReactNode, useEffect, useState } from 'react';
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withSpring, withTiming } from 'react-native-reanimated';
import { EASING_ENTRANCE, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';

const FIRST_MS = 80;
const NEXT_MS = 60;
const LAST_TURN = 6;
const BELOW = 24;
const ABOVE = -20;
const SPRING = { damping: 15, stiffness: 200, mass: 1.5 };
const ARRIVAL_MS = 250;

interface EntranceProps {
  /** Its turn among those that come together; none for a row that is simply there. */
  readonly turn: number | null;
  readonly hasArrived: boolean;
  readonly children: ReactNode;
}

export function Entrance({ children, ...props }: EntranceProps) {
  // Once: a row that is there doesn't come again.
  const [{ turn, hasArrived }] = useState(props);
  const comes = turn !== null || hasArrived;
  const shift = useSharedValue(!comes ? 0 : turn === null ? ABOVE : BELOW);
  const opacity = useSharedValue(comes ? 0 : 1);
  useEffect(() => {
    if (turn !== null) {
      const delay = FIRST_MS + Math.min(turn, LAST_TURN) * NEXT_MS;
      shift.value = withDelay(delay, withSpring(0, SPRING));
      opacity.value = withDelay(delay, withTiming(1, { duration: 380, easing: EASING_ENTRANCE }));
    } else if (hasArrived) {
      shift.value = withTiming(0, { duration: ARRIVAL_MS, easing: EASING_ENTRANCE });
      opacity.value = withTiming(1, { duration: ARRIVAL_MS, easing: EASING_SYMMETRIC });
    }
  }, [turn, hasArrived, shift, opacity]);
  const coming = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ translateY: shift.value }] }));
  return (
    <Animated.View role="listitem" style={coming}>
      {children}
    </Animated.View>
  );
}
