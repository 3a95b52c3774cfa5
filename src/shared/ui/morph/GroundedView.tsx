import { type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle, useAnimatedReaction, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ghostContentReady, MorphPhase, morphContext } from './context';
import { getSourceOpacity } from './useSharedElementSource';

const ALWAYS_VISIBLE: AnimatedStyle<ViewStyle> = { opacity: 1 };

interface GroundedViewProps {
  /** Of the element, as it is registered for flights. */
  readonly id: string;
  readonly style?: StyleProp<AnimatedStyle<StyleProp<ViewStyle>>>;
  readonly children?: ReactNode;
  readonly testID?: string;
}

/** Shows an element but for the time in which its ghost flies, and only this view is drawn anew for that. */
export function GroundedView({ id, style, ...view }: GroundedViewProps) {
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
  return <Animated.View {...view} style={[style, isFlying ? flyingStyle : ALWAYS_VISIBLE]} />;
}
