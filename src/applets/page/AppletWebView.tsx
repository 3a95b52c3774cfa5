/**
 * A brand's page with its connection to the app. The page belongs to a widget, or to the sheet that
 * shows it, whose bridge it finds by the widget's id: the bridge is open exactly as long as the page is
 * there, so that turning the phone or a covering screen cuts nothing off.
 */
import { type Ref, useContext, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { APPLET } from '@/core/errors/codes';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { originOf } from '@/core/util/url';
import { isOnOwnSite } from '@/data/repositories/brandHosts';
import { WebView } from '@/platform/webView';
import type { PageFailure, PageScroll, PageState, WebViewHandle } from '@/platform/webView/types';
import { PageComing, PageFailed } from '@/shared/ui/browser/PageStates';
import { isLocal, leadsOn } from '@/shared/ui/browser/pageLinks';
import type { PageSettings } from '@/shared/ui/browser/pageSettings';
import { useWebViewProcessRecovery } from '@/shared/ui/browser/useWebViewProcessRecovery';
import { SpeakerContext } from '@/shared/ui/primitives/Speaker';
import type { AppBridge } from '../bridge/appBridge';
import type { PageView } from '../bridge/pageScope';
import { isTooLong, parsePageText } from '../bridge/protocol';
import { getAppBridge } from '../bridge/registry';
import type { PageLayout } from '../constants/deviceConstants';
import { PageReports } from './pageReports';
import { leadTo, REASSERT_SCRIPT, scriptBeforeContent } from './pageScripts';

const EMITTER = 'AppletWebView';
const log = logger(EMITTER);

export interface AppletSource {
  readonly uri: string;
  /** The folder of the page's files, for a page that is kept on the phone. */
  readonly readsFilesIn?: string;
  /** The applet whose page has opened without all of its files. */
  readonly lacksFilesOf?: string;
}

export interface AppletPageHandle {
  reload(): void;
  goBack(): void;
  goForward(): void;
  injectJavaScript(code: string): void;
  navigateTo(url: string): void;
}

interface AppletWebViewProps {
  readonly ref?: Ref<AppletPageHandle>;
  readonly source: AppletSource;
  /** The page whose site speaks for the widget, where another one of its pages shows first. */
  readonly home?: string;
  readonly widgetId: string;
  readonly title?: string;
  readonly settings?: PageSettings;
  readonly layout?: PageLayout;
  readonly style?: StyleProp<ViewStyle>;
  readonly avoidsKeyboard?: boolean;
  readonly isDebuggable?: boolean;
  /** Runs before a page that failed is loaded again, and when files have come that it lacks: shows it anew. */
  readonly onRetry?: () => Promise<unknown>;
  readonly onLoadStart?: () => void;
  /** Redirections may have led to another address. */
  readonly onLoad?: (reached: string) => void;
  readonly onState?: (state: PageState) => void;
  readonly onScroll?: (scroll: PageScroll) => void;
  /** Hears what the page's widget hears. */
  readonly onMessage?: (message: PlainObject) => void;
  /** Takes what a script of the host has fetched in the page, which nobody else hears of. */
  readonly onInjectedFetchResponse?: (message: PlainObject) => void;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** A page has spoken, or the app has something for the page of another widget. */
    [Events.WIDGET_MESSAGE]: { id?: string; message?: PlainObject; targetWidgetId?: string; payload?: unknown };
    [Events.WIDGET_INJECT_JAVASCRIPT]: { id: string; code: string };
    [Events.WIDGET_RESIZE]: { sourceWidgetId: string; height: number };
  }
}

export function AppletWebView(props: AppletWebViewProps) {
  const {
    ref,
    source,
    home = source.uri,
    widgetId,
    title,
    settings,
    layout,
    style,
    avoidsKeyboard,
    isDebuggable,
  } = props;
  const { onRetry, onLoadStart, onLoad, onState, onScroll, onMessage, onInjectedFetchResponse } = props;
  const view = useRef<WebViewHandle>(null);
  const insets = useSafeAreaInsets();
  const isSpoken = useContext(SpeakerContext) !== undefined;
  const [failure, setFailure] = useState<string | null>(null);
  const [isLoaded, setLoaded] = useState(false);
  const reports = useMemo(() => new PageReports({ widgetId, sourceUri: originOf(source.uri) }), [widgetId, source.uri]);
  const hasFailed = failure !== null;

  /** What shows, and the last of the widget's own pages. */
  const place = useRef({ shown: source.uri, own: home });
  // Links lead to other sites, too. Those neither speak for the widget nor hear what it is told. Whoever puts several
  // brands on one origin answers for them: pages there can script each other, and give themselves any path.
  const isOwn = (address: string) => {
    // A page that speaks much isn't looked up each time.
    if (address === place.current.own) return true;
    return isLocal(address) ? isLocal(home) : isOnOwnSite(address, getAppBridge(widgetId)?.cardMaster, home);
  };
  const arrive = (address: string) => {
    place.current = { shown: address, own: isOwn(address) ? address : place.current.own };
  };

  // The web view's own handle changes with each drawing; the bridge tells its pages apart by this one.
  const page = useMemo<PageView>(
    () => ({
      runScript: (code) => view.current?.runScript(code, place.current.own),
      reload: () => view.current?.reload(),
      stopLoading: () => view.current?.stopLoading(),
    }),
    [],
  );
  const latestLayout = useRef<PageLayout>({});
  latestLayout.current = { insets, ...layout };

  // The widget may be built anew meanwhile; the page stays with the bridge that it has begun with.
  const bridge = useRef<AppBridge>(undefined);
  useEffect(() => {
    const own = hasFailed ? undefined : getAppBridge(widgetId);
    bridge.current = own;
    own?.open(page, latestLayout.current);
    return () => {
      if (own?.isCurrentWebView(page)) own.close();
    };
  }, [widgetId, page, hasFailed]);

  useImperativeHandle(
    ref,
    () => ({
      reload: page.reload,
      goBack: () => view.current?.goBack(),
      goForward: () => view.current?.goForward(),
      injectJavaScript: page.runScript,
      navigateTo: (url) => view.current?.runScript(leadTo(url)),
    }),
    [page],
  );

  useEventSubscription(
    Events.WIDGET_INJECT_JAVASCRIPT,
    ({ id, code }) => {
      if (id === widgetId && code) page.runScript(code);
    },
    [widgetId, page],
  );

  // Without its styles a page is hard to use; they may come while it shows.
  useEventSubscription(
    Events.APPLET_RESOURCES_READY,
    ({ appletKey, language }) => {
      if (hasFailed || appletKey !== source.lacksFilesOf || language !== globalI18nManager.getCurrentLanguage()) return;
      onRetry?.().catch((cause: unknown) => log.warn('A page stays without its files', { widgetId }, cause));
    },
    [source, hasFailed, onRetry],
  );

  const recover = useWebViewProcessRecovery({
    webViewRef: view,
    onRecover: () => setFailure(null),
    onTerminated: (reason) => {
      log.warn('[AppletWebView] content process terminated, reloading', {
        widgetId,
        url: originOf(source.uri),
        reason,
      });
      // What the lost page had opened is nobody's any more.
      if (!bridge.current?.isCurrentWebView(page)) return;
      bridge.current.close();
      bridge.current.open(page, latestLayout.current);
    },
  });

  const fail = ({ description }: PageFailure) => {
    const message = description || 'Failed to load content';
    const url = originOf(source.uri);
    log.error('applet.webview.error', {
      code: APPLET.APPLET_LOAD_FAILED,
      kind: 'load',
      widgetId,
      sourceUri: url,
      message,
    });
    setFailure(message);
    const metadata = { operation: 'webview_load', error: message, url };
    globalEventEmitter.emit(Events.WIDGET_ERROR, { widgetId, metadata, source: EventSource.SYSTEM }, EMITTER);
  };

  const take = (text: string, speaker: string) => {
    if (!isOwn(speaker)) return log.warn('A strange page speaks', { widgetId, site: originOf(speaker) });
    place.current = { ...place.current, own: speaker };
    if (isTooLong(text)) return bridge.current?.refuse(text);
    const message = parsePageText(text);
    if (!message) return;
    // Whatever else it still loads.
    setLoaded(true);
    if (message.__appletError === true) return reports.take(message);
    // A page is heard in one way only: for the widget that it belongs to, while that is there.
    if (!bridge.current?.isCurrentWebView(page)) {
      return log.warn('A page speaks, and nobody of its widget is there', { widgetId });
    }
    if (message.__orvikInjectedFetch === true) return onInjectedFetchResponse?.(message);
    const news = { id: widgetId, message, source: EventSource.EXTERNAL };
    globalEventEmitter.emit(Events.WIDGET_MESSAGE, news, EMITTER);
    void bridge.current.handleWebViewMessage(message);
    onMessage?.(message);
  };

  /** A page of another site is nobody's. */
  const openerOf = (address: string) => (isOwn(address) && bridge.current?.speaker) || { page: '' };

  if (hasFailed) {
    const retry = async () => {
      await onRetry?.();
      setLoaded(false);
      setFailure(null);
    };
    return <PageFailed style={style} onRetry={retry} />;
  }
  return (
    <View style={[styles.page, style]}>
      <WebView
        ref={view}
        uri={source.uri}
        readsFilesIn={isLocal(source.uri) ? source.readsFilesIn : undefined}
        allowsUnsafeParts={isLocal(source.uri)}
        scriptBeforeContent={scriptBeforeContent(isLocal(source.uri))}
        applicationName="Orvik"
        accessibilityLabel={title}
        {...settings}
        avoidsKeyboard={avoidsKeyboard}
        staysInPlace={isSpoken}
        isDebuggable={isDebuggable}
        shouldLoad={(url) => leadsOn(url, { asker: openerOf(place.current.shown) }, isLocal(source.uri))}
        onLoadStart={(next) => {
          arrive(next);
          view.current?.runScript(REASSERT_SCRIPT);
          onLoadStart?.();
        }}
        onLoad={(reached) => {
          setLoaded(true);
          arrive(reached);
          view.current?.runScript(REASSERT_SCRIPT);
          bridge.current?.syncData();
          onLoad?.(reached);
        }}
        onError={fail}
        onState={onState}
        onMessage={take}
        onScroll={onScroll}
        onProcessGone={recover}
        style={styles.page}
      />
      {!isLoaded && <PageComing />}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: 'transparent' },
});
