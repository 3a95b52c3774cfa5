/** For a view that flights start from and land on, such as a row of the card list. */
import { useEffect } from 'react';
import type { View } from 'react-native';
import { useAnimatedRef } from 'react-native-reanimated';
import { type MorphContext, MorphDirection, MorphPhase, type MorphView } from './context';
import { registerSource, unregisterSource } from './sources';

/** Hidden while the ghost stands in for the view, which keeps its place in the layout. */
export function getSourceOpacity({ phase, direction }: MorphContext, isGhostReady: boolean): number {
  'worklet';
  if (phase === MorphPhase.IDLE) return 1;
  if (direction === MorphDirection.FORWARD) return isGhostReady || phase === MorphPhase.CLEANUP ? 0 : 1;
  return phase === MorphPhase.ANIMATING ? 0 : 1;
}

/**
 * For a view of exactly the element's size and place that stays still when the element is pressed (with
 * `collapsable={false}`). What is seen of the element lies in a `GroundedView` inside it.
 */
export function useSharedElementSource(id: string): MorphView {
  const ref = useAnimatedRef<View>();
  useEffect(() => {
    registerSource(id, ref);
    return () => unregisterSource(id, ref);
  }, [id, ref]);
  return ref;
}
