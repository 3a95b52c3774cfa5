/**
 * One web page inside the app, under a toolbar of the app's own: a browser, or terms that somebody
 * has to agree to. Whoever waits for an agreement gets an answer, however the page is left.
 */

import { useCallback, useEffect, useRef, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isRemoteUrl, originOf } from '@/core/util/url';
import { WebView } from '@/platform/webView';
import type { PageFailure, PageScroll, WebViewHandle } from '@/platform/webView/types';
import { useFreshSSORecovery } from '@/shared/signOn/useFreshSSORecovery';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { useScrollBehavior } from '@/shared/ui/scrolling/useScrollBehavior';
import { useToolbarReach } from '@/shared/ui/scrolling/useToolbarReach';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PageHost, usePageHosts } from './PageHost';
import { PageComing, PageFailed } from './PageStates';
import { PageToolbar } from './PageToolbar';
import { leadsOn } from './pageLinks';
import { readPageSettings } from './pageSettings';
import type { BrowserPage } from './types';
import { useDoNotDisturb } from './useDoNotDisturb';
import { useProductUserAgent } from './userAgent';
import { useWebViewProcessRecovery } from './useWebViewProcessRecovery';

const EMITTER = 'BrowserScreen';
const log = logger(EMITTER);
/** So near to its end a page counts as read. */
const END_ZONE = 20;
const PAGE_COLOR = '#FFFFFF';

const samePage = (one: string, other: string): boolean =>
  URL.canParse(one) && URL.canParse(other) ? new URL(one).href === new URL(other).href : one === other;

interface BrowserScreenContentProps extends BrowserPage {
  readonly brandMasterId?: string;
  readonly onClose: () => void;
  /** Told what the phone's way back does here: first through the page's history, then out. */
  readonly onBackChange?: (goBack: () => void) => void;
}

/** Answers once; an agreement that is left in another way counts as refused. */
function useAgreementAnswer(agreementId: string | undefined): (result: 'agree' | 'cancel') => void {
  const isAnswered = useRef(false);
  const answer = useCallback(
    (result: 'agree' | 'cancel') => {
      if (!agreementId || isAnswered.current) return;
      isAnswered.current = true;
      globalEventEmitter.emit(Events.AGREEMENT_RESULT, { agreementId, result, source: EventSource.USER }, EMITTER);
    },
    [agreementId],
  );
  useEffect(() => () => answer('cancel'), [answer]);
  return answer;
}

export function BrowserScreenContent(props: BrowserScreenContentProps) {
  const {
    url,
    title,
    namedBy,
    cardId,
    widgetKey,
    brandMasterId,
    options = {},
    style,
    toolbar = {},
    onClose,
    onBackChange,
  } = props;
  const widgetId = props.widgetId || props.sourceWidgetId;
  const { hideTabBar = false, hideBottomInset = true } = options;
  // The phone's own signs would lie over the line that says whose page it is.
  const hasWholeTop = !namedBy && options.hideTopInset;
  const isAgreement = toolbar.preset === 'agreement';
  const { mode, colors, spacing } = useTheme();
  const view = useRef<WebViewHandle>(null);
  const [isLost, setFailed] = useState(false);
  // Links and brands' pages open this screen, too: a file of the phone is no page for it.
  const hasFailed = isLost || !isRemoteUrl(url);
  const [isLoaded, setLoaded] = useState(false);
  const [canGoBack, setCanGoBack] = useState(false);
  const [isScrollable, setScrollable] = useState(false);
  const [isRead, setRead] = useState(false);
  const userAgent = useProductUserAgent();
  const { handleScroll } = useScrollBehavior({ bottomBarType: 'toolbar' });
  const toolbarReach = useToolbarReach();
  const about = { url: originOf(url), cardId, widgetKey, cardMasterId: brandMasterId };
  const shown = useRef<string>(url);
  const { hosts, leave, arrive } = usePageHosts(url);

  useDoNotDisturb({ isReading: true });
  const answer = useAgreementAnswer(isAgreement ? toolbar.agreementId : undefined);

  useTargetReady(widgetKey || 'browser');

  useEffect(() => {
    if (!widgetId) return;
    return () => globalEventEmitter.emit(Events.WIDGET_CLOSED, { widgetId, source: EventSource.USER }, EMITTER);
  }, [widgetId]);

  const goBack = useCallback(() => {
    if (canGoBack) view.current?.goBack();
    else onClose();
  }, [canGoBack, onClose]);
  useEffect(() => onBackChange?.(goBack), [onBackChange, goBack]);

  const reload = useCallback(() => view.current?.reload(), []);
  const { recoverFromFreshSSO } = props;
  const signOn = useFreshSSORecovery({ widgetId, recoverFromFreshSSO, address: url, reload });
  const recover = useWebViewProcessRecovery({
    webViewRef: view,
    onRecover: useCallback(() => setFailed(false), []),
    onTerminated: (reason) => log.warn('WebView content process terminated, reloading', { ...about, reason }),
  });

  const fail = ({ url: failed, code, description }: PageFailure) => {
    // A frame or a part of the page; the rest of it can be read. Before it is there, a redirection may have led elsewhere.
    if (isLoaded && failed && !samePage(failed, url)) return;
    log.error('WebView load failed', { ...about, code, description });
    setFailed(true);
    if (!widgetId) return;
    const metadata = { operation: 'webview_load', error: description || 'WebView load error', ...about };
    globalEventEmitter.emit(Events.WIDGET_ERROR, { widgetId, metadata, source: EventSource.SYSTEM }, EMITTER);
  };

  const follow = ({ offset, contentHeight, viewHeight }: PageScroll) => {
    setScrollable(contentHeight > viewHeight);
    // Nobody has read a page in a view that has no height yet.
    if (viewHeight > 0 && contentHeight - viewHeight - offset <= END_ZONE) setRead(true);
    if (!isAgreement) handleScroll(offset, contentHeight, viewHeight);
  };

  const retry = () => {
    setLoaded(false);
    setFailed(false);
  };
  const decide = (result: 'agree' | 'cancel') => {
    answer(result);
    onClose();
  };

  const edges = [
    'left' as const,
    'right' as const,
    ...(hasWholeTop ? [] : ['top' as const]),
    ...(hideBottomInset ? [] : ['bottom' as const]),
  ];
  const pageStyle = [
    styles.page,
    { backgroundColor: style?.[mode]?.background ?? PAGE_COLOR },
    // This toolbar never goes, and the last words count as much as the first.
    isAgreement && !hideTabBar && { marginBottom: toolbarReach + spacing.md },
  ];
  return (
    <SafeAreaView edges={edges} style={[styles.page, { backgroundColor: colors.background.primary }]}>
      {options.hideStatusBar && <StatusBar hidden animated />}
      {namedBy && <PageHost hosts={hosts} />}
      {hasFailed ? (
        <PageFailed title={title} onRetry={retry} />
      ) : userAgent === null ? (
        <View style={pageStyle} />
      ) : (
        <WebView
          ref={view}
          uri={url}
          userAgent={userAgent}
          swipesThroughHistory
          refusesErrorPages={isAgreement}
          accessibilityLabel={title}
          {...readPageSettings(options.webviewProps)}
          avoidsKeyboard
          staysInPlace={namedBy !== undefined}
          shouldLoad={(next) => leadsOn(next, { page: { address: shown.current, cardId, masterId: brandMasterId } })}
          onLoadStart={(next) => {
            shown.current = next;
            leave(next);
            signOn.handleWebViewLoadStart();
          }}
          onLoad={(loaded) => {
            shown.current = loaded;
            arrive(loaded);
            if (!loaded.startsWith('about:')) setLoaded(true);
            signOn.handleWebViewLoad(loaded);
          }}
          onError={fail}
          onState={(state) => setCanGoBack(state.canGoBack)}
          onScroll={hideTabBar ? undefined : follow}
          onProcessGone={recover}
          style={pageStyle}
        />
      )}
      {!hasFailed && !isLoaded && <PageComing />}
      {!hideTabBar && (
        <PageToolbar
          {...{ url, title, toolbar, canGoBack, isScrollable, onClose }}
          canAgree={isLoaded && !hasFailed && (isRead || !toolbar.mustRead)}
          onBack={goBack}
          onRefresh={hasFailed ? retry : reload}
          onDecide={decide}
        />
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
});
