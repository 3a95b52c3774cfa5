import { useMemo } from 'react';
import { Gesture, type PanGesture } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { IS_IOS } from '@/core/device/deviceFacts';
import { SWIPE_BACK_EDGE_WIDTH } from '@/shared/ui/theme/motion';

/** In points, and points per second. */
const FAR = 60;
const SHORT = 20;
const FAST = 500;
const ACTIVE_FROM = 10;
const UPRIGHT_FROM = 20;

function isSwipeBack(travel: number, velocity: number): boolean {
  'worklet';
  return travel > FAR || (travel > SHORT && velocity > FAST);
}

/** Android keeps swipes over the screen for what scrolls on it: there only the edge leads back. */
function canStartSwipe(x: number, isFromAnywhere: boolean): boolean {
  'worklet';
  return isFromAnywhere || x <= SWIPE_BACK_EDGE_WIDTH;
}

export function useSwipeBack(isEnabled: boolean, onBack: () => void, isFromAnywhere = IS_IOS): PanGesture {
  return useMemo(
    () =>
      Gesture.Pan()
        .enabled(isEnabled)
        .activeOffsetX(ACTIVE_FROM)
        .failOffsetY([-UPRIGHT_FROM, UPRIGHT_FROM])
        .onTouchesDown(({ allTouches: [first] }, manager) => {
          if (!first || !canStartSwipe(first.absoluteX, isFromAnywhere)) manager.fail();
        })
        .onEnd(({ translationX, velocityX }) => {
          if (isSwipeBack(translationX, velocityX)) scheduleOnRN(onBack);
        }),
    [isEnabled, onBack, isFromAnywhere],
  );
}
