/**
 * The place of a toolbar at a screen's bottom edge. It slides away and back when somebody asks for
 * it over the event bus: the scrolling of the screen, or the screen itself.
 */
import { type ReactNode, useEffect, useState } from 'react';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { usePresence } from '@/shared/ui/primitives/usePresence';
import { BOTTOM_INSET_FALLBACK, FIXED_BOTTOM_POSITION, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import type { ChromeRequest } from './chromeRequests';

const Z_INDEX = 100;
/** Its shadow goes with it. */
const SHADOW_REACH = 10;

interface FloatingToolbarProps {
  readonly children?: ReactNode;
  /** What is kept free below the toolbar; by itself the system's own edge. */
  readonly bottomInset?: number;
  readonly toolbarHeight?: number;
  readonly hidden?: boolean;
  /** Milliseconds after which a toolbar that was called goes by itself. */
  readonly idleHideMs?: number;
}

export function FloatingToolbar({
  children,
  bottomInset,
  toolbarHeight = TOOLBAR_CONSTANTS.HEIGHT,
  hidden = false,
  idleHideMs = 0,
}: FloatingToolbarProps) {
  const { spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const { isShown, duration } = useLatestRequest(idleHideMs);
  const { presence, isGone } = usePresence(isShown, { duration, easing: EASING_SYMMETRIC });

  const paddingBottom = getBottomInsetPadding(bottomInset ?? insets.bottom, spacing[BOTTOM_INSET_FALLBACK]);
  const distance = toolbarHeight + paddingBottom + SHADOW_REACH;
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - presence.value) * distance }] }));
  if (hidden) return null;
  return (
    <Animated.View
      pointerEvents="box-none"
      style={[FIXED_BOTTOM_POSITION, { zIndex: Z_INDEX, paddingBottom, display: isGone ? 'none' : 'flex' }, slide]}
    >
      {children}
    </Animated.View>
  );
}

interface LatestRequest {
  readonly isShown: boolean;
  readonly duration: number;
  /** How many there were: each begins the wait anew. */
  readonly count: number;
}

const AT_FIRST: LatestRequest = { isShown: true, duration: TOOLBAR_CONSTANTS.ANIMATION_DURATION, count: 0 };

function useLatestRequest(idleHideMs: number): LatestRequest {
  const [latest, setLatest] = useState(AT_FIRST);
  const follow =
    (isShown: boolean) =>
    ({ animated = true, duration = TOOLBAR_CONSTANTS.ANIMATION_DURATION }: ChromeRequest = {}) =>
      setLatest(({ count }) => ({ isShown, duration: animated ? duration : 0, count: count + 1 }));
  useEventSubscription(Events.UI_TOOLBAR_SHOW, follow(true));
  useEventSubscription(Events.UI_TOOLBAR_HIDE, follow(false));

  const { isShown, count } = latest;
  useEffect(() => {
    if (!isShown || count === 0 || !idleHideMs) return;
    const timer = setTimeout(
      () => globalEventEmitter.emit(Events.UI_TOOLBAR_HIDE, { animated: true }, 'FloatingToolbar'),
      idleHideMs,
    );
    return () => clearTimeout(timer);
  }, [isShown, count, idleHideMs]);
  return latest;
}
