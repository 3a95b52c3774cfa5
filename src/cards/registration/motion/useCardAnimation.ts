import { useMemo } from 'react';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ANIMATION_TIMING } from './useExpansionAnimation';

/** The size and place of a card that gets smaller as the panel around it grows. */
export function useCardAnimation(initialScale: number, targetScale: number, onScaleDownSettled?: () => void) {
  const scale = useSharedValue(initialScale);
  const position = useSharedValue({ x: 0, y: 0 });
  return useMemo(
    () => ({
      scale,
      position,
      scaleDown() {
        scale.value = withSpring(targetScale, ANIMATION_TIMING.EXPANSION_SPRING, (isFinished) => {
          'worklet';
          if (isFinished && onScaleDownSettled) scheduleOnRN(onScaleDownSettled);
        });
      },
      reset() {
        scale.value = initialScale;
        position.value = { x: 0, y: 0 };
      },
    }),
    [scale, position, initialScale, targetScale, onScaleDownSettled],
  );
}
