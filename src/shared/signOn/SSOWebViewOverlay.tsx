/**
 * The hidden pages that sign the person in at brands' sites, one a host. They share their cookies
 * with the web views that people see, so a shop that opens afterwards knows who is there.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { WebView } from '@/platform/webView';
import type { WebViewHandle } from '@/platform/webView/types';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import type { SignOnRequest } from './events';
import { SSOManager, signOnHostOf, urlMatches } from './SSOManager';

/** A login can take several steps at one address; a site that refuses the person is not asked without end. */
const MOST_TRIES = 3;

const guarded = (script: string): string => `try { ${script}\n } catch (failure) {} true;`;

function SignOnPage({ request, manager }: { readonly request: SignOnRequest; readonly manager: SSOManager }) {
  const view = useRef<WebViewHandle>(null);
  const tries = useRef(0);
  const { widgetId, uri, successUri, injectJS, incognito } = request;
  return (
    <WebView
      ref={view}
      uri={successUri || uri}
      ignoresCache={incognito !== false}
      onLoad={(url, isErrorPage) => {
        if (injectJS && urlMatches(url, uri) && tries.current < MOST_TRIES) {
          tries.current += 1;
          // The page may lead on meanwhile, to where somebody else has signed the person on.
          view.current?.runScript(guarded(injectJS), url);
        }
        // Sites also send their login as the page of a refusal.
        if (!isErrorPage) manager.handleNavigationEvent(widgetId, url);
      }}
      style={styles.point}
    />
  );
}

export function SSOWebViewOverlay() {
  const [requests, setRequests] = useState<readonly SignOnRequest[]>([]);
  const [manager] = useState(() => new SSOManager());

  useEffect(() => {
    const open = (request: SignOnRequest) => {
      if (!manager.handleRequest(request)) return;
      const host = signOnHostOf(request);
      setRequests((shown) => (shown.some((other) => signOnHostOf(other) === host) ? shown : [...shown, request]));
    };
    const close = ({ widgetId }: { widgetId: string }) =>
      setRequests((shown) =>
        shown.some((request) => request.widgetId === widgetId)
          ? shown.filter((request) => request.widgetId !== widgetId)
          : shown,
      );
    const releases = [
      globalEventEmitter.on(Events.WIDGET_SSO_WEBVIEW_OPEN, open),
      globalEventEmitter.on(Events.WIDGET_SSO_SUCCESS, close),
      globalEventEmitter.on(Events.WIDGET_SSO_ERROR, close),
      globalEventEmitter.on(Events.WIDGET_SSO_TIMEOUT, close),
    ];
    return () => {
      for (const release of releases) release();
      manager.destroy();
    };
  }, [manager]);

  if (requests.length === 0) return null;
  return (
    <View
      style={[styles.point, styles.away]}
      pointerEvents="none"
      {...unreachable(true)}
      importantForAccessibility="no-hide-descendants"
    >
      {requests.map((request) => (
        <SignOnPage key={request.widgetId} request={request} manager={manager} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  point: { width: 1, height: 1, opacity: 0 },
  away: { position: 'absolute', top: -9999, left: -9999 },
});
