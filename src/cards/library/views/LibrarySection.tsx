/** A part of the library that arrives with the others, one after the other from the top. */
import type { ReactNode } from 'react';
import Animated from 'react-native-reanimated';
import { useSectionStyle, type useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { SPRING_CUSHIONED } from '@/shared/ui/theme/motion';

/** What is below these arrives with the last of them. */
const SECTIONS = 6;

export const LIBRARY_ENTRANCE = {
  sections: SECTIONS,
  contentBaseDelay: 0,
  staggerDelay: 60,
  entranceDuration: 380,
  initialTranslateY: 20,
  spring: SPRING_CUSHIONED,
} as const;

interface LibrarySectionProps {
  readonly entrance: ReturnType<typeof useStaggerEntrance>;
  readonly place: number;
  readonly children: ReactNode;
}

export function LibrarySection({ entrance, place, children }: LibrarySectionProps) {
  return <Animated.View style={useSectionStyle(entrance, Math.min(place, SECTIONS - 1))}>{children}</Animated.View>;
}
