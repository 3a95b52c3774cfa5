import { useEffect } from 'react';
import { KeyboardEvents } from 'react-native-keyboard-controller';
import { type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { DURATION_FAST, EASING_ENTRANCE, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

/**
 * The height of the on-screen keyboard, followed on the UI thread; 0 while it is down. On Android, React Native's own
 * events leave out the navigation bar, which the app draws behind. It takes as long as the keyboard, unless told otherwise.
 */
export function useKeyboardOffset(animationDuration?: number): SharedValue<number> {
  const offset = useSharedValue(0);
  useEffect(() => {
    let target = 0;
    const follow = (height: number, duration: number) => {
      if (height === target) return;
      target = height;
      const settings = { easing: EASING_ENTRANCE, reduceMotion: ESSENTIAL_MOTION };
      offset.value = withTiming(height, { ...settings, duration: animationDuration ?? (duration || DURATION_FAST) });
    };
    // A phone whose animations are off tells only afterwards.
    const subscriptions = [
      ...(['keyboardWillShow', 'keyboardDidShow'] as const).map((name) =>
        KeyboardEvents.addListener(name, ({ height, duration }) => follow(height, duration)),
      ),
      ...(['keyboardWillHide', 'keyboardDidHide'] as const).map((name) =>
        KeyboardEvents.addListener(name, ({ duration }) => follow(0, duration)),
      ),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, [offset, animationDuration]);
  return offset;
}
