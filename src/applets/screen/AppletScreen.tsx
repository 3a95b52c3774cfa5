/** A brand's page on a screen of its own, under a toolbar of the app's. */

import { useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getValue } from '@/core/util/objects';
import { useFreshSSORecovery } from '@/shared/signOn/useFreshSSORecovery';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { FloatingToolbar } from '@/shared/ui/scrolling/FloatingToolbar';
import { useScrollBehavior } from '@/shared/ui/scrolling/useScrollBehavior';
import { useToolbarReach } from '@/shared/ui/scrolling/useToolbarReach';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { openPageBag, type PageBag } from '../bag/pageBag';
import { type AppletPageHandle, type AppletSource, AppletWebView } from '../page/AppletWebView';
import { consumeLaunch } from '../page/launches';
import { StorefrontSearch } from '../search/StorefrontSearch';
import { AppletToolbar } from './AppletToolbar';
import { usePageHistory } from './historyUrl';
import { type AppletScreenParams, readAppletScreenParams } from './screenParams';
import { useBagQuantity } from './useBagQuantity';

const EMITTER = 'AppletScreen';
const log = logger(EMITTER);
const NOBODY = 'applet-without-widget';

export function AppletScreen() {
  const { params } = useRoute();
  const page = readAppletScreenParams(params);
  // A second tap brings new parameters for the page that is open already.
  return <AppletPage key={`${page.widgetKey} ${page.cardId} ${page.url}`} {...page} />;
}

/** Closes once, whoever wants it: the person, the phone's way back, or the page itself. */
function useClose(widgetId: string): () => void {
  const navigation = useNavigation();
  const isClosedByPage = useRef(false);
  const close = useCallback(() => {
    if (navigation.canGoBack()) navigation.goBack();
  }, [navigation]);
  useEventSubscription(
    Events.WIDGET_CLOSED,
    (news) => {
      if (getValue(news, 'sourceWidgetId') !== widgetId || getValue(news, 'source') !== EventSource.BRIDGE) return;
      isClosedByPage.current = true;
      close();
    },
    [widgetId, close],
  );
  useEffect(
    () => () => {
      const news = { sourceWidgetId: widgetId, widgetId, source: EventSource.USER };
      if (!isClosedByPage.current) globalEventEmitter.emit(Events.WIDGET_CLOSED, news, EMITTER);
    },
    [widgetId],
  );
  return close;
}

function AppletPage(params: AppletScreenParams) {
  const { url, title, cardId, widgetKey, bagName, homeUrl, hasBag, guest, headless, settings, searchConfig } = params;
  // Only a widget can let its page talk to the app; any other page is just a page.
  const [launch] = useState(() => consumeLaunch(params.launchId));
  const widgetId = launch?.widgetId ?? NOBODY;
  const [shown, setShown] = useState<{ readonly source: AppletSource; readonly run: number }>(() => ({
    source: launch?.source ?? { uri: url },
    run: 0,
  }));
  const page = useRef<AppletPageHandle>(null);
  const { canGoBack, follow } = usePageHistory();
  const [isScrollable, setScrollable] = useState(false);
  const [isSearching, setSearching] = useState(false);
  const { colors } = useTheme();
  const insets = useSafeAreaInsets();
  const { handleScroll } = useScrollBehavior({ bottomBarType: 'toolbar' });

  const close = useClose(widgetId);
  useDoNotDisturb({ isReading: true });
  const bag: PageBag | null = hasBag ? { cardId, bagName, guest } : null;
  const bagQuantity = useBagQuantity(bag);

  const reload = useCallback(() => page.current?.reload(), []);
  const { recoverFromFreshSSO } = params;
  const show = (source: AppletSource) => setShown(({ run }) => ({ source, run: run + 1 }));
  // From where it began: without the sign-on it may have led to the site's login.
  const restart = () => show(shown.source);
  const signOn = useFreshSSORecovery({ widgetId, recoverFromFreshSSO, address: url, reload: restart });
  const goBack = () => {
    if (isSearching) setSearching(false);
    else if (canGoBack) page.current?.goBack();
    else close();
  };
  useScreenBackHandler({ onBack: goBack });

  useTargetReady(widgetKey);

  const openBag = async () => {
    if (!bag) return;
    try {
      const { bagService: bags } = getPartyServices();
      await openPageBag(bag, { bags, bus: globalEventEmitter, sourceId: widgetId });
    } catch (cause) {
      log.warn('The bag did not open', {}, cause);
    }
  };

  const reachesTop = params.edgeToEdgeTop || headless;
  const room = useToolbarReach();
  return (
    <View
      style={[
        styles.page,
        !reachesTop && { paddingTop: insets.top },
        !headless && { backgroundColor: colors.background.primary },
      ]}
    >
      {params.hideStatusBar && <StatusBar hidden animated />}
      <AppletWebView
        key={shown.run}
        ref={page}
        source={shown.source}
        home={launch?.source.uri}
        widgetId={widgetId}
        title={title}
        avoidsKeyboard
        settings={{ swipesThroughHistory: true, ...settings }}
        // The page keeps its own buttons above the toolbar.
        layout={{
          edgeToEdgeTop: reachesTop,
          edgeToEdgeBottom: true,
          insets: headless ? insets : { ...insets, bottom: room },
        }}
        onRetry={async () => launch && show(await launch.renew())}
        onLoadStart={signOn.handleWebViewLoadStart}
        onLoad={signOn.handleWebViewLoad}
        onState={follow}
        onScroll={({ offset, contentHeight, viewHeight }) => {
          setScrollable(contentHeight > viewHeight);
          handleScroll(offset, contentHeight, viewHeight);
        }}
      />
      {isSearching && searchConfig && (
        <StorefrontSearch
          config={searchConfig}
          onFind={(found) => page.current?.navigateTo(found)}
          onClose={() => setSearching(false)}
        />
      )}
      {!headless && (
        <FloatingToolbar hidden={isSearching}>
          <AppletToolbar
            canGoBack={canGoBack}
            isScrollable={isScrollable}
            bagQuantity={bagQuantity}
            onBack={goBack}
            onClose={close}
            onHome={homeUrl ? () => show({ uri: homeUrl }) : undefined}
            onBagPress={hasBag ? openBag : undefined}
            onRefresh={reload}
            onSearch={searchConfig && (() => setSearching(true))}
            onHideToolbar={() => globalEventEmitter.emit(Events.UI_TOOLBAR_HIDE, undefined, EMITTER)}
          />
        </FloatingToolbar>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
