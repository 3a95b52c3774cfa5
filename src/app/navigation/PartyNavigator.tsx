/**
 * All navigation of the signed-in mode: the tabs, and every other screen above them.
 *
 * It also tells the others where the person has got to: the router may navigate from now on, a
 * deep link has arrived, a navigation has ended.
 */
import {
  DefaultTheme,
  NavigationContainer,
  type NavigationContainerRefWithCurrent,
  type NavigationState,
  type ParamListBase,
  type PartialState,
  useNavigationContainerRef,
} from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { StatusBar } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import {
  getDirectNavTarget,
  getTargetCardId,
  getTargetWidgetKey,
  isDeepLinkTransitionActive,
  setDeepLinkTransitionPending,
} from '@/links/deepLinkTransition';
import { createRouterService } from '@/links/routerService';
import { backButton } from '@/platform/backButton';
import { SSOWebViewOverlay } from '@/shared/signOn/SSOWebViewOverlay';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { UNTITLED } from '@/shared/ui/navigation/ScreenInPlace';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type RouteName, routes } from '../party/areas/list';
import { DeepLinkArrival } from './deepLinkArrival';
import { getFocusedRouteName } from './focusedRoute';
import { RootStack } from './RootStack';

const SOURCE = 'PartyNavigator';
const UNKNOWN: RouteName = 'NotAvailable';
type Container = NavigationContainerRefWithCurrent<ParamListBase>;

interface PartyNavigatorProps {
  readonly onNavigationReady?: () => void;
  readonly initialState?: PartialState<NavigationState>;
}

export function PartyNavigator({ onNavigationReady, initialState }: PartyNavigatorProps) {
  const container = useNavigationContainerRef<ParamListBase>();
  const arrival = useDeepLinkArrival(container);
  const reportCompleted = useCompletionReport(container);
  useWayBack(container);
  useEffect(() => () => createRouterService(globalEventEmitter).removeNavigationRef(), []);
  const { colors, mode } = useTheme();
  const surface = colors.background.primary;
  const theme = useMemo(
    () => ({ ...DefaultTheme, colors: { ...DefaultTheme.colors, background: surface, card: surface } }),
    [surface],
  );

  const handleReady = () => {
    const closeSheets = () => ModalManager.hideAllBottomSheets();
    createRouterService(globalEventEmitter).setNavigationRef(container, routes, closeSheets);
    if (isDeepLinkTransitionActive()) arrival.begin(getFocusedRouteName(container.getRootState()));
    onNavigationReady?.();
  };

  const handleStateChange = (state?: NavigationState) => {
    reportCompleted.expect();
    arrival.routeFocused(getFocusedRouteName(state));
  };

  return (
    <NavigationContainer
      ref={container}
      theme={theme}
      documentTitle={UNTITLED}
      initialState={initialState}
      onReady={handleReady}
      onStateChange={handleStateChange}
      // Brands, links and pushes may name screens that this version does not have.
      onUnhandledAction={() => container.navigate(UNKNOWN)}
    >
      <StatusBar barStyle={mode === 'dark' ? 'light-content' : 'dark-content'} />
      <SSOWebViewOverlay />
      <RootStack onTransitionEnd={reportCompleted.now} />
    </NavigationContainer>
  );
}

/** For screens without a way back of their own: React Navigation hears a phone's button, but no keyboard. */
function useWayBack(container: Container): void {
  useEffect(
    () =>
      backButton.watch(() => {
        const canGoBack = container.isReady() && container.canGoBack();
        if (canGoBack) container.goBack();
        return canGoBack;
      }),
    [container],
  );
}

function useDeepLinkArrival(container: Container): DeepLinkArrival {
  const arrival = useMemo(
    () =>
      new DeepLinkArrival({
        isDeepLinkTransitionActive,
        getDirectNavTarget,
        getTargetCardId,
        getTargetWidgetKey,
        setDeepLinkTransitionPending,
      }),
    [],
  );
  useEffect(() => () => arrival.dispose(), [arrival]);
  useEventSubscription(Events.DEEP_LINK_TRANSITION_START, () => {
    if (container.isReady()) arrival.begin(getFocusedRouteName(container.getRootState()));
  });
  useEventSubscription(Events.NAVIGATION_TARGET_READY, ({ targetType }) => arrival.targetReady(targetType));
  return arrival;
}

/** One report a navigation, when the first of its transitions has ended. */
function useCompletionReport(container: Container): { readonly expect: () => void; readonly now: () => void } {
  const isReported = useRef(false);
  const now = useCallback(() => {
    if (isReported.current) return;
    isReported.current = true;
    const route = (container.isReady() && getFocusedRouteName(container.getRootState())) || '';
    globalEventEmitter.emit(Events.ENGAGE_NAVIGATION_COMPLETED, { route }, SOURCE);
  }, [container]);
  const expect = useCallback(() => {
    isReported.current = false;
  }, []);
  return { expect, now };
}
