import { useEffect } from 'react';
import { Keyboard, type KeyboardEvent } from 'react-native';
import { type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { IS_IOS } from '@/core/device/deviceFacts';
import { DURATION_FAST, EASING_ENTRANCE, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

/** Only iOS tells before the keyboard moves. */
const [SHOW, HIDE] = IS_IOS
  ? (['keyboardWillShow', 'keyboardWillHide'] as const)
  : (['keyboardDidShow', 'keyboardDidHide'] as const);

/** The height of the on-screen keyboard, followed on the UI thread; 0 while it is down. */
export function useKeyboardOffset(): SharedValue<number> {
  const offset = useSharedValue(0);
  useEffect(() => {
    const follow = (height: number, { duration }: KeyboardEvent) => {
      const settings = { duration: duration || DURATION_FAST, easing: EASING_ENTRANCE, reduceMotion: ESSENTIAL_MOTION };
      offset.value = withTiming(height, settings);
    };
    const subscriptions = [
      Keyboard.addListener(SHOW, (event) => follow(event.endCoordinates.height, event)),
      Keyboard.addListener(HIDE, (event) => follow(0, event)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, [offset]);
  return offset;
}
