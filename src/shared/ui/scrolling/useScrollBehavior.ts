/**
 * Hides a screen's toolbar and header while the person scrolls down into its content, and brings
 * them back on the way up. It moves nothing itself: it asks over the event bus.
 *
 * Lists tell their scrolling on the UI thread, web pages on the application's; each has a handler.
 */
import { useCallback, useRef } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { SCROLL_CONSTANTS, TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';

const EMITTER = 'useScrollBehavior';
const { TRIGGER_Y, DELTA_THRESHOLD } = SCROLL_CONSTANTS;
/** Between the last row and the toolbar. */
const BOTTOM_AIR = 20;
/** Until it is measured. */
const HEADER_HEIGHT = 100;
/** So near to its end a page bounces, which is no way up. */
const END_ZONE = 10;

export interface ScrollBehaviorOptions {
  readonly bottomBarType?: 'toolbar' | 'none';
  /** A header that is "auto-hide" goes and comes with the toolbar. */
  readonly headerMode?: 'auto-hide' | 'static';
  /** Nothing hides above this offset. */
  readonly minScrollY?: number;
  readonly bottomBarHeight?: number;
  readonly headerHeight?: number;
  /** Hears of each step on the UI thread, before anything is decided. */
  readonly onScrollWorklet?: (offset: number) => void;
}

export function useScrollBehavior({
  bottomBarType = 'none',
  headerMode = 'static',
  minScrollY = TRIGGER_Y,
  bottomBarHeight = TOOLBAR_CONSTANTS.HEIGHT,
  headerHeight: firstHeaderHeight = HEADER_HEIGHT,
  onScrollWorklet,
}: ScrollBehaviorOptions = {}) {
  const insets = useSafeAreaInsets();
  const hasToolbar = bottomBarType === 'toolbar';
  const hidesHeader = headerMode === 'auto-hide';

  const setVisible = useCallback(
    (visible: boolean, source: EventSource = EventSource.SCROLL) => {
      const request = { animated: true, source };
      const [toolbar, header] = visible
        ? [Events.UI_TOOLBAR_SHOW, Events.UI_HEADER_SHOW]
        : [Events.UI_TOOLBAR_HIDE, Events.UI_HEADER_HIDE];
      if (hasToolbar) globalEventEmitter.emit(toolbar, request, EMITTER);
      if (hidesHeader) globalEventEmitter.emit(header, request, EMITTER);
    },
    [hasToolbar, hidesHeader],
  );

  const scrollY = useSharedValue(0);
  const lastY = useSharedValue(0);
  const isHidden = useSharedValue(false);
  const isByPerson = useSharedValue(false);
  const isScrolling = useSharedValue(false);
  const headerHeight = useSharedValue(firstHeaderHeight);

  const decide = useCallback(
    (hide: boolean, byPerson: boolean) => {
      setVisible(!hide);
      if (!hide || !byPerson) return;
      globalEventEmitter.emit(Events.UI_CARD_LIST_HIDE_SEARCH, { source: EventSource.SCROLL }, EMITTER);
    },
    [setVisible],
  );

  const scrollHandler = useAnimatedScrollHandler({
    onBeginDrag: () => {
      isScrolling.value = true;
      isByPerson.value = true;
    },
    onEndDrag: () => {
      isScrolling.value = false;
      isByPerson.value = false;
    },
    onMomentumBegin: () => {
      isByPerson.value = true;
    },
    onMomentumEnd: () => {
      isByPerson.value = false;
    },
    onScroll: ({ contentOffset }) => {
      onScrollWorklet?.(contentOffset.y);
      scrollY.value = contentOffset.y;
      const y = Math.max(0, contentOffset.y);
      const step = y - lastY.value;
      lastY.value = y;
      // At its top a list has no way up left that could bring the bars back.
      if (Math.abs(step) < DELTA_THRESHOLD && y > 0) return;
      const hide = step > 0 && y > minScrollY;
      if (hide === isHidden.value) return;
      isHidden.value = hide;
      scheduleOnRN(decide, hide, isByPerson.value);
    },
  });

  const page = useRef({ lastY: 0, isGoingDown: false, isNew: false });

  /** For what reports on the application's thread; both heights are those of the page and of what is seen of it. */
  const handleScroll = useCallback(
    (y: number, contentHeight?: number, layoutHeight?: number) => {
      const { current } = page;
      if (current.isNew) {
        page.current = { ...current, lastY: y, isNew: false };
        return;
      }
      const isAtEnd =
        contentHeight !== undefined && layoutHeight !== undefined && y + layoutHeight >= contentHeight - END_ZONE;
      if (isAtEnd) return;
      const isGoingDown = y > current.lastY;
      if (Math.abs(y - current.lastY) <= DELTA_THRESHOLD && isGoingDown === current.isGoingDown) return;
      page.current = { lastY: y, isGoingDown, isNew: false };
      setVisible(!(isGoingDown && y > minScrollY));
    },
    [minScrollY, setVisible],
  );

  /** Another content has come into the screen: its bars are there, wherever the last one was left. */
  const resetVisibility = useCallback(() => {
    scrollY.value = 0;
    isHidden.value = false;
    page.current = { lastY: 0, isGoingDown: false, isNew: true };
    setVisible(true, EventSource.FOCUS);
  }, [scrollY, isHidden, setVisible]);

  const updateHeaderHeight = useCallback((height: number) => headerHeight.set(height), [headerHeight]);

  const bottomPadding = hasToolbar ? bottomBarHeight + insets.bottom + BOTTOM_AIR : 0;
  return {
    scrollHandler,
    handleScroll,
    bottomPadding,
    resetVisibility,
    scrollY,
    isScrolling,
    headerHeight,
    updateHeaderHeight,
  };
}
