/** Makes a tab's main screen the one that the floating tab bar belongs to while it has the focus. */
import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { appState } from '@/platform/appState';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { SPRING_SCROLL_SHOW } from '@/shared/ui/theme/motion';
import { TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { tabBarRegistry } from './tabBarRegistry';

/** Smaller moves are a finger that rests. */
const JITTER_THRESHOLD = 3;
/** The bar's height and the air below it; a screen leaves as much free under its content. */
export const HIDE_OFFSET = TAB_BAR_CONSTANTS.HEIGHT + 36;

export function useTabBar({ enabled = true }: { readonly enabled?: boolean } = {}) {
  const { key } = useRoute();
  const scrollOffset = useSharedValue(0);
  const scrollY = useSharedValue(0);
  const isUserGesture = useSharedValue(false);
  const lastY = useSharedValue(0);

  useFocusEffect(
    useCallback(() => {
      if (!enabled) return;
      tabBarRegistry.registerHub(key, scrollOffset);
      return () => tabBarRegistry.clearHub(key);
    }, [enabled, key, scrollOffset]),
  );

  useEffect(
    () =>
      appState.watch((phase) => {
        if (phase !== 'active') return;
        isUserGesture.value = false;
        lastY.value = scrollY.value;
      }),
    [isUserGesture, lastY, scrollY],
  );

  // Only the person's own scrolling moves the bar, not a list that settles or is scrolled by code.
  const scrollHandler = useAnimatedScrollHandler({
    onBeginDrag: ({ contentOffset }) => {
      isUserGesture.value = true;
      lastY.value = contentOffset.y;
    },
    onMomentumEnd: () => {
      isUserGesture.value = false;
    },
    onScroll: ({ contentOffset: { y } }) => {
      scrollY.value = y;
      // A list that a filter has made short comes to its top without a finger, and then has no way to scroll back.
      if (y <= 0) {
        scrollOffset.value = withSpring(0, SPRING_SCROLL_SHOW);
        lastY.value = 0;
        return;
      }
      if (!isUserGesture.value) return;
      const delta = y - lastY.value;
      if (Math.abs(delta) < JITTER_THRESHOLD) return;
      lastY.value = y;
      scrollOffset.value = Math.min(HIDE_OFFSET, Math.max(0, scrollOffset.value + delta));
    },
  });

  return { scrollHandler, scrollOffset, scrollY, bottomPadding: HIDE_OFFSET, isUserGesture };
}
