/** The scene on the screen, and the one at which it comes to rest: that is what gets saved, whatever still moves. */
import { useMemo } from 'react';
import { useDerivedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { DURATION_STANDARD, EASING_ACCORDION } from '@/shared/ui/theme/motion';
import { mixScenes, type Scene } from '../geometry/scene';

const SETTLING = { duration: DURATION_STANDARD, easing: EASING_ACCORDION };

export function useScene(first: Scene) {
  const from = useSharedValue(first);
  const rest = useSharedValue(first);
  const progress = useSharedValue(1);
  const shown = useDerivedValue(() => mixScenes(from.value, rest.value, progress.value));
  return useMemo(() => {
    const now = () => {
      'worklet';
      return mixScenes(from.value, rest.value, progress.value);
    };
    return {
      shown,
      rest,
      now,
      put: (scene: Scene) => {
        'worklet';
        progress.value = 1;
        rest.value = scene;
      },
      moveTo: (scene: Scene) => {
        'worklet';
        from.value = now();
        rest.value = scene;
        progress.value = 0;
        progress.value = withTiming(1, SETTLING);
      },
    };
  }, [shown, from, rest, progress]);
}

export type MovingScene = ReturnType<typeof useScene>;
