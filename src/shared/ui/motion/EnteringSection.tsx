import type { ReactNode } from 'react';
import Animated from 'react-native-reanimated';
import { useSectionStyle } from './useStaggerEntrance';

interface EnteringSectionProps {
  readonly entrance: Parameters<typeof useSectionStyle>[0];
  readonly index: number;
  readonly children: ReactNode;
}

/** A part of a screen that comes in after those before it. */
export function EnteringSection({ entrance, index, children }: EnteringSectionProps) {
  return <Animated.View style={useSectionStyle(entrance, index)}>{children}</Animated.View>;
}
