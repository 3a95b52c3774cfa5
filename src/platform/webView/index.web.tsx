import { createElement, useCallback, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { keepStorage, storedBy } from '../webData/played';
import { type FromPage, PAGE_CHANNEL } from './channel';
import { preparePage } from './document';
import { type Destination, fetchPage } from './fetchPage';
import { readScroll } from './sizes';
import type { WebViewProps } from './types';

interface Page {
  readonly url: string;
  readonly html: string | null;
  readonly isErrorPage: boolean;
  readonly run: number;
  readonly key: string;
}

/** The page's history and what is shown of it. A later navigation makes an earlier, slower one void. */
function usePage(props: WebViewProps) {
  const latest = useRef(props);
  latest.current = props;
  const history = useRef({ entries: [] as string[], at: -1, run: 0 });
  /** The browser lets nobody ask for an address anew while an earlier request for it hangs. */
  const request = useRef(new AbortController());
  const [page, setPage] = useState<Page | null>(null);

  const tellState = useCallback((url: string) => {
    latest.current.onState?.({ url, canGoBack: history.current.at > 0 });
  }, []);

  const stop = useCallback(() => {
    history.current.run += 1;
    request.current.abort();
  }, []);

  const show = useCallback(
    async (destination: Destination) => {
      stop();
      const { run } = history.current;
      request.current = new AbortController();
      const { url } = destination;
      latest.current.onLoadStart?.(url);
      tellState(url);
      try {
        const { refusesErrorPages } = latest.current;
        const loaded = await fetchPage(destination, request.current.signal, refusesErrorPages);
        const { url: reached, text, isErrorPage } = loaded;
        if (run !== history.current.run) return;
        history.current.entries[history.current.at] = reached;
        const script = latest.current.scriptBeforeContent;
        const key = crypto.getRandomValues(new Uint32Array(4)).join();
        const html = text === null ? null : preparePage(text, reached, { key, stored: storedBy(reached), script });
        setPage({ url: reached, html, isErrorPage, run, key });
      } catch (cause) {
        if (run !== history.current.run) return;
        const description = cause instanceof Error ? cause.message : String(cause);
        latest.current.onError?.({ url, code: -1, description });
        tellState(url);
      }
    },
    [tellState, stop],
  );

  const goTo = useCallback(
    (destination: Destination) => {
      if (latest.current.shouldLoad?.(destination.url) === false) return;
      const { entries, at } = history.current;
      history.current.entries = [...entries.slice(0, at + 1), destination.url];
      history.current.at = at + 1;
      void show(destination);
    },
    [show],
  );

  const travel = useCallback(
    (by: number) => {
      const url = history.current.entries[history.current.at + by];
      if (!url) return;
      history.current.at += by;
      void show({ url });
    },
    [show],
  );

  return { page, latest, goTo, travel, stop, tellState };
}

const withQuery = (url: string, fields: FromPage['query']): string => {
  if (!fields) return url;
  const target = new URL(url);
  target.search = new URLSearchParams(fields).toString();
  return target.href;
};

const originOf = (url = ''): string =>
  url.startsWith('file:') ? 'file:' : URL.canParse(url) ? new URL(url).origin : '';

const hostOf = (url: string): string => (URL.canParse(url) && new URL(url).host) || url;

/** Keys that are pressed in a frame stay there. Only one that has the focus can have had the press. */
function escapeFrom(frame: HTMLElement | null): void {
  if (!frame || document.activeElement !== frame) return;
  for (const type of ['keydown', 'keyup']) {
    frame.dispatchEvent(new KeyboardEvent(type, { key: 'Escape', bubbles: true, cancelable: true }));
  }
}

export function WebView(props: WebViewProps) {
  const { ref, uri, playsByItself, style, testID, accessibilityLabel } = props;
  const frame = useRef<HTMLIFrameElement>(null);
  const { page, latest, goTo, travel, stop, tellState } = usePage(props);

  const port = useRef<MessagePort | null>(null);
  useImperativeHandle(ref, () => ({
    runScript: (code, only) => {
      if (only === undefined || originOf(only) === originOf(page?.url)) port.current?.postMessage(code);
    },
    reload: () => travel(0),
    goBack: () => travel(-1),
    goForward: () => travel(1),
    stopLoading: stop,
  }));

  useEffect(() => {
    goTo({ url: uri });
    return stop;
  }, [uri, goTo, stop]);

  const { url, key } = page ?? {};
  // Listens before the frame's first script runs: Safari is quicker than an effect after painting, and the page speaks once.
  useLayoutEffect(() => {
    if (!url || !key) return;
    const hear = ({ data: news }: MessageEvent<FromPage>) => {
      if (typeof news !== 'object' || news === null) return;
      if (typeof news.message === 'string') latest.current.onMessage?.(news.message, url);
      if (news.escapes === true) escapeFrom(frame.current);
      if (news.title && frame.current && !latest.current.accessibilityLabel) frame.current.title = news.title;
      const scroll = readScroll(news.scroll);
      if (scroll) latest.current.onScroll?.(scroll);
      if (news.store) keepStorage(url, news.store);
      if (typeof news.goTo === 'string') goTo({ url: withQuery(news.goTo, news.query), post: news.post });
    };
    const connect = ({ source, data, ports: [handed] }: MessageEvent) => {
      if (!handed || !source || source !== frame.current?.contentWindow || data?.[PAGE_CHANNEL] !== key) return;
      port.current = handed;
      handed.onmessage = hear;
    };
    window.addEventListener('message', connect);
    return () => {
      window.removeEventListener('message', connect);
      port.current?.close();
      port.current = null;
    };
  }, [latest, goTo, url, key]);

  return (
    <View style={style} testID={testID}>
      {page &&
        createElement('iframe', {
          key: page.run,
          ref: frame,
          // Until the page tells its own.
          title: accessibilityLabel || hostOf(page.url),
          // Scripts run, but in a frame that has no part in the app's own address and storage.
          ...(playsByItself && { allow: 'autoplay' }),
          sandbox: 'allow-scripts allow-forms allow-modals allow-popups',
          ...(page.html === null ? { src: page.url } : { srcDoc: page.html }),
          onLoad: () => {
            latest.current.onLoad?.(page.url, page.isErrorPage);
            tellState(page.url);
          },
          style: StyleSheet.flatten([StyleSheet.absoluteFill, styles.frame]),
        })}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { width: '100%', height: '100%', borderWidth: 0 } });
