/** Keeps what stands at the bottom of a screen above the on-screen keyboard. */
import { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { useKeyboardOffset } from '@/shared/ui/modals/useKeyboardOffset';

interface KeyboardOptions {
  readonly enabled?: boolean;
  /** What the view keeps free below itself anyway; the keyboard covers that first. */
  readonly bottomInset?: number;
  /** Air between the keyboard and the view. */
  readonly offset?: number;
  /** The least height of the spacer. */
  readonly minHeight?: number;
  /** In place of the keyboard's own. */
  readonly animationDuration?: number;
}

export function useKeyboard({
  enabled = true,
  bottomInset = 0,
  offset = 0,
  minHeight = 0,
  animationDuration,
}: KeyboardOptions = {}) {
  const height = useKeyboardOffset(animationDuration);
  const translateY = useDerivedValue(() => {
    const isUp = enabled && height.value > 0;
    return isUp ? -Math.max(0, height.value - bottomInset + offset) : 0;
  });
  /** For a view at the bottom. */
  const offsetStyle = useAnimatedStyle(() => ({ transform: [{ translateY: translateY.value }] }));
  /** For a spacer below content that scrolls. */
  const heightStyle = useAnimatedStyle(() => ({ height: Math.max(minHeight, -translateY.value) }));
  return { offsetStyle, heightStyle, translateY, height };
}
