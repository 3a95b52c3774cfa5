/** What stands above the form makes room while somebody types: a small phone has none for both. */
import type { ViewStyle } from 'react-native';
import { type AnimatedStyle, useAnimatedStyle } from 'react-native-reanimated';
import { useKeyboardOffset } from '@/shared/ui/modals/useKeyboardOffset';

/** The keyboard is at least this high once it is up. */
const KEYBOARD_IS_UP = 180;

export function useKeyboardRetreat(distance: number): AnimatedStyle<ViewStyle> {
  const keyboard = useKeyboardOffset();
  return useAnimatedStyle(() => {
    const share = Math.min(1, keyboard.value / KEYBOARD_IS_UP);
    return { opacity: 1 - share, transform: [{ translateY: -share * distance }] };
  }, [distance]);
}
