import type { ScrollEvent, ScrollHandlerProcessed } from 'react-native-reanimated';

/** A drag is the finger's own movement, momentum what follows when it lets go. */
export interface ScrollHandlers {
  readonly onScroll?: (event: ScrollEvent) => void;
  readonly onBeginDrag?: (event: ScrollEvent) => void;
  readonly onEndDrag?: (event: ScrollEvent) => void;
  readonly onMomentumBegin?: (event: ScrollEvent) => void;
  readonly onMomentumEnd?: (event: ScrollEvent) => void;
}

/**
 * Follows a scroll view on the UI thread; the result is its `onScroll`. It keeps the animation
 * engine's name because the compiler knows by it that the handlers run on that thread.
 */
export type UseAnimatedScrollHandler = (handlers: ScrollHandlers) => ScrollHandlerProcessed;
