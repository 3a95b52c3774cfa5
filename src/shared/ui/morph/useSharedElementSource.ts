/** For a view that flights start from and land on, such as a row of the card list. */
import { useEffect, useState } from 'react';
import type { View, ViewStyle } from 'react-native';
import { type AnimatedStyle, useAnimatedReaction, useAnimatedRef, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  ghostContentReady,
  type MorphContext,
  MorphDirection,
  MorphPhase,
  type MorphView,
  morphContext,
} from './context';
import { registerSource, unregisterSource } from './sources';

const ALWAYS_VISIBLE: AnimatedStyle<ViewStyle> = { opacity: 1 };

/** Hidden while the ghost stands in for the view, which keeps its place in the layout. */
export function getSourceOpacity({ phase, direction }: MorphContext, isGhostReady: boolean): number {
  'worklet';
  if (phase === MorphPhase.IDLE) return 1;
  if (direction === MorphDirection.FORWARD) return isGhostReady || phase === MorphPhase.CLEANUP ? 0 : 1;
  return phase === MorphPhase.ANIMATING ? 0 : 1;
}

/**
 * `ref` belongs on a view of exactly the element's size and place that stays still when the element
 * is pressed (with `collapsable={false}`), `visibilityStyle` on that view or on one inside it.
 */
export function useSharedElementSource(id: string): {
  readonly ref: MorphView;
  readonly visibilityStyle: AnimatedStyle<ViewStyle>;
} {
  const ref = useAnimatedRef<View>();
  useEffect(() => {
    registerSource(id, ref);
    return () => unregisterSource(id, ref);
  }, [id, ref]);

  // A long list binds no style that changes with every frame: only the row that flies has one.
  const [isFlying, setFlying] = useState(false);
  useAnimatedReaction(
    () => morphContext.value.cardId === id && morphContext.value.phase !== MorphPhase.IDLE,
    (isNow, before) => {
      if (isNow !== (before ?? false)) scheduleOnRN(setFlying, isNow);
    },
    [id],
  );
  const flyingStyle = useAnimatedStyle(() => {
    const context = morphContext.value;
    return { opacity: context.cardId === id ? getSourceOpacity(context, ghostContentReady.value) : 1 };
  }, [id]);
  return { ref, visibilityStyle: isFlying ? flyingStyle : ALWAYS_VISIBLE };
}
