import { useCallback, useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { logger } from '@/core/log/logger';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';

const log = logger('SwipeableRow');
const SHRINK = { duration: DURATION_STANDARD };

/** Shrinks a row away before its owner is told, and lets it grow back when the owner refuses. */
export function useDeparture(onReturn: () => void) {
  const height = useSharedValue(0);
  const fullHeight = useRef(0);
  const place = useSharedValue<'there' | 'leaving' | 'returning'>('there');
  const isLeaving = useRef(false);

  const comeBack = useCallback(() => {
    if (!isLeaving.current) return;
    const arrive = () => {
      isLeaving.current = false;
    };
    onReturn();
    place.value = 'returning';
    height.value = withTiming(fullHeight.current, SHRINK, () => {
      place.value = 'there';
      scheduleOnRN(arrive);
    });
  }, [onReturn, height, place]);

  const leave = useCallback(
    (tellOwner: () => unknown, begin?: () => void) => {
      if (isLeaving.current) return;
      begin?.();
      isLeaving.current = true;
      const finish = async () => {
        try {
          await tellOwner();
        } catch (cause) {
          log.warn('Deletion refused: the row comes back', {}, cause);
          comeBack();
        }
      };
      place.value = 'leaving';
      height.value = withTiming(0, SHRINK, (isFinished) => {
        if (isFinished) scheduleOnRN(finish);
      });
    },
    [comeBack, height, place],
  );

  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    // What shrinks or grows is no measure of the row.
    if (isLeaving.current) return;
    fullHeight.current = nativeEvent.layout.height;
    height.value = nativeEvent.layout.height;
  };
  // Every value is said in every place: one that is merely left out can stay as it was.
  const shrink = useAnimatedStyle(() => {
    const isGone = place.value === 'leaving';
    const isHeld = place.value !== 'there';
    return {
      height: isHeld ? height.value : 'auto',
      overflow: isHeld ? 'hidden' : 'visible',
      opacity: isGone ? 0 : 1,
      pointerEvents: isGone ? 'none' : 'auto',
    };
  });
  return { height, leave, comeBack, measure, shrink };
}
