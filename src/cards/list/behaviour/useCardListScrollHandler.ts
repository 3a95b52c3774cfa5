/**
 * Lets the list's header and the tab bar go as the person scrolls down, and come back on the way up:
 * the header point by point, the tab bar whole at the first step.
 *
 * All of it runs on the UI thread, so that the bars follow the finger; the application hears only
 * when a movement begins and ends, and that a way back has begun.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { type SharedValue, useAnimatedReaction, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { appState } from '@/platform/appState';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import {
  CHROME_HIDE_OFFSET,
  CHROME_TOP_DEAD_ZONE,
  releaseMorphSuppression,
  scrollHeaderOffset,
} from '@/shared/ui/morph/chrome';
import { landAtTouch } from '@/shared/ui/morph/steps';
import { SPRING_CHROME_HIDE, SPRING_SCROLL_SHOW } from '@/shared/ui/theme/motion';

interface CardListScrolling {
  readonly scrollY: SharedValue<number>;
  /** How far the tab bar has gone. */
  readonly tabBarOffset: SharedValue<number>;
  readonly onMove: () => void;
  readonly onRest: () => void;
}

function show(offset: SharedValue<number>): void {
  'worklet';
  if (offset.value !== 0) offset.value = withSpring(0, SPRING_SCROLL_SHOW);
}

/** The tab bar and the list's header, whole. */
export function showBars(tabBarOffset: SharedValue<number>): void {
  'worklet';
  show(tabBarOffset);
  show(scrollHeaderOffset);
}

/** Bars that were let go halfway would lie over a card half transparent: each goes the shorter way. */
function settleBars(tabBarOffset: SharedValue<number>, y: number): void {
  'worklet';
  for (const offset of [tabBarOffset, scrollHeaderOffset]) {
    // Without a header there would be nothing above the first card.
    if (y <= CHROME_HIDE_OFFSET || offset.value <= CHROME_HIDE_OFFSET / 2) show(offset);
    else if (offset.value < CHROME_HIDE_OFFSET) offset.value = withSpring(CHROME_HIDE_OFFSET, SPRING_CHROME_HIDE);
  }
}

export function useCardListScrollHandler({ scrollY, tabBarOffset, onMove, onRest }: CardListScrolling) {
  const lastY = useSharedValue(0);
  const isByPerson = useSharedValue(false);
  /** The person scrolls up, and the tab bar has come back for it. */
  const isReturning = useSharedValue(false);

  useEffect(() => {
    lastY.value = 0;
    tabBarOffset.value = 0;
    scrollHeaderOffset.value = 0;
    releaseMorphSuppression();
  }, [lastY, tabBarOffset]);

  useFocusEffect(
    useCallback(
      () => () => {
        isByPerson.value = false;
      },
      [isByPerson],
    ),
  );

  useEffect(
    () =>
      appState.watch((phase) => {
        if (phase !== 'active') return;
        isByPerson.value = false;
        lastY.value = scrollY.value;
      }),
    [isByPerson, lastY, scrollY],
  );

  // Also for a list that a filter has made short, or that the screen itself has taken to its top.
  useAnimatedReaction(
    () => scrollY.value <= CHROME_TOP_DEAD_ZONE,
    (isAtTop) => {
      if (isAtTop) showBars(tabBarOffset);
    },
  );

  return useAnimatedScrollHandler({
    onBeginDrag: ({ contentOffset }) => {
      landAtTouch();
      isByPerson.value = true;
      isReturning.value = false;
      lastY.value = contentOffset.y;
      scheduleOnRN(onMove);
    },
    onEndDrag: ({ contentOffset }) => {
      // Momentum, if any follows, moves them on from where they are by then.
      settleBars(tabBarOffset, contentOffset.y);
      scheduleOnRN(onRest);
    },
    onMomentumBegin: () => {
      scheduleOnRN(onMove);
    },
    onMomentumEnd: ({ contentOffset }) => {
      isByPerson.value = false;
      settleBars(tabBarOffset, contentOffset.y);
      scheduleOnRN(onRest);
    },
    onScroll: ({ contentOffset: { y } }) => {
      const step = y - lastY.value;
      lastY.value = y;
      scrollY.value = y;
      if (y <= CHROME_TOP_DEAD_ZONE) {
        showBars(tabBarOffset);
      } else if (isByPerson.value && step > 0) {
        tabBarOffset.value = Math.min(tabBarOffset.value + step, CHROME_HIDE_OFFSET);
        scrollHeaderOffset.value = Math.min(scrollHeaderOffset.value + step, CHROME_HIDE_OFFSET);
        isReturning.value = false;
      } else if (isByPerson.value && step < 0) {
        scrollHeaderOffset.value = Math.max(0, scrollHeaderOffset.value + step);
        if (isReturning.value) return;
        isReturning.value = true;
        show(tabBarOffset);
        scheduleOnRN(releaseMorphSuppression);
      }
    },
  });
}
