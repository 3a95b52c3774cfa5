import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useAnimatedScrollHandler } from '@/platform/scrolling';

/** For a picture above what scrolls: pulled down it grows, in place of leaving a gap above itself. */
export function useStretch(height: number) {
  const offset = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      'worklet';
      offset.value = contentOffset.y;
    },
  });
  const style = useAnimatedStyle(() => ({
    height: height + Math.max(0, -offset.value),
    marginTop: Math.min(0, offset.value),
  }));
  return { onScroll, offset, style };
}
