/** For the view that a flight goes to, and from which the way back starts: the card of an opened screen. */
import { useEffect } from 'react';
import type { View, ViewStyle } from 'react-native';
import { type AnimatedStyle, type SharedValue, useAnimatedRef, useAnimatedStyle } from 'react-native-reanimated';
import { ghostContentReady, MorphPhase, type MorphView, morphContext } from './context';
import { registerTarget, unregisterTarget } from './sources';

/**
 * `ref` belongs on a view of exactly the element's size and place (with `collapsable={false}`); it
 * is what the flight back is started with. `reattachTick` comes from `useReattachOnFocusAndResume`.
 */
export function useSharedElementTarget(
  id: string,
  reattachTick?: SharedValue<number>,
  enabled = true,
): { readonly ref: MorphView; readonly targetAnimatedStyle: AnimatedStyle<ViewStyle> } {
  const ref = useAnimatedRef<View>();
  useEffect(() => {
    registerTarget(id, ref);
    return () => unregisterTarget(id, ref);
  }, [id, ref]);
  const targetAnimatedStyle = useAnimatedStyle(() => {
    void reattachTick?.value;
    const { cardId, phase } = morphContext.value;
    const isReplaced = enabled && cardId === id && phase !== MorphPhase.IDLE && ghostContentReady.value;
    return { opacity: isReplaced ? 0 : 1 };
  }, [enabled, id, reattachTick]);
  return { ref, targetAnimatedStyle };
}
