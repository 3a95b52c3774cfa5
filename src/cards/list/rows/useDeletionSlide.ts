import { useEffect, useLayoutEffect, useRef } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useWindowSize } from '@/platform/windowSize';

const SLIDE = { duration: 260, easing: Easing.bezier(0.42, 0, 1, 1) };

export interface DeletionSlide {
  readonly isDeleting?: boolean;
  /** Another one puts a row back in its place: its card could not be deleted after all. */
  readonly returns?: number;
  readonly onDeleteAnimationComplete?: () => void;
}

export interface RecycledRow extends DeletionSlide {
  readonly cardId: string;
  /** Ends what a touch on the former card has begun. */
  readonly reset: () => void;
}

/** Moves a row out to the left while its card is deleted. A row that gets another card is back at once. */
export function useDeletionSlide({
  cardId,
  reset,
  isDeleting = false,
  returns = 0,
  onDeleteAnimationComplete,
}: RecycledRow) {
  const { width } = useWindowSize();
  const offset = useSharedValue(0);

  const place = `${cardId} ${returns}`;
  const lastPlace = useRef(place);
  useLayoutEffect(() => {
    if (lastPlace.current === place) return;
    lastPlace.current = place;
    offset.value = 0;
    reset();
  }, [place, offset, reset]);

  useEffect(() => {
    if (!isDeleting) return;
    offset.value = withTiming(-width, SLIDE, (isFinished) => {
      'worklet';
      if (isFinished && onDeleteAnimationComplete) scheduleOnRN(onDeleteAnimationComplete);
    });
  }, [isDeleting, width, offset, onDeleteAnimationComplete]);

  return useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }));
}
