import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { WebView as SystemWebView } from 'react-native-webview';
import { PageLoad } from './pageLoad';
import { PageVoice } from './pageVoice';
import { parseScroll } from './sizes';
import type { WebViewProps } from './types';

/** Marks our own message among those of the page. */
const SIZE = 'orvik-size ';
const TELL_SIZE = `(() => {
  const tell = () => window.ReactNativeWebView.postMessage('${SIZE}' + JSON.stringify({
    offset: scrollY, contentHeight: document.documentElement.scrollHeight, viewHeight: innerHeight }));
  addEventListener('resize', tell);
  new ResizeObserver(tell).observe(document.documentElement);
})(); true;`;

/** Asked in the page that the script has come to; no page can change what it says of its own address. */
const onlyIn = (page: string, code: string): string => {
  const isThere = page.startsWith('file:')
    ? "location.protocol === 'file:'"
    : `location.origin === ${JSON.stringify(new URL(page).origin)}`;
  return `if (${isThere}) { ${code} } true;`;
};

/** An iPhone also asks for the frames in a page. */
const PART_OF_PAGE = /^(?:https?|about|blob|data):/i;

export function WebView({
  ref,
  uri,
  readsFilesIn,
  scriptBeforeContent,
  userAgent,
  applicationName,
  ignoresCache = false,
  allowsUnsafeParts,
  isDebuggable = false,
  swipesThroughHistory,
  playsByItself = false,
  refusesErrorPages = false,
  staysInPlace = false,
  avoidsKeyboard = false,
  shouldLoad,
  onLoadStart,
  onLoad,
  onError,
  onState,
  onMessage,
  onScroll,
  onProcessGone,
  style,
  testID,
  accessibilityLabel,
}: WebViewProps) {
  const view = useRef<SystemWebView>(null);
  const tellLoaded: typeof onLoad = (...page) => {
    onLoad?.(...page);
    if (onScroll) view.current?.injectJavaScript(TELL_SIZE);
  };
  const heard = { refusesErrorPages, onError, onLoad: tellLoaded };
  const latest = useRef(heard);
  useEffect(() => {
    latest.current = heard;
  });
  const [load] = useState(() => new PageLoad(() => latest.current));
  useEffect(() => load.end, [load]);
  // A view whose process Android has ended is dead for good: another one takes its place.
  const [place, setPlace] = useState(0);
  const isDead = useRef(false);
  const [voice] = useState(() => new PageVoice(uri));
  useImperativeHandle(ref, () => ({
    runScript: (code, only) => view.current?.injectJavaScript(only === undefined ? code : onlyIn(only, code)),
    reload: () => {
      if (!isDead.current) return view.current?.reload();
      isDead.current = false;
      setPlace(place + 1);
    },
    goBack: () => view.current?.goBack(),
    goForward: () => view.current?.goForward(),
    stopLoading: () => view.current?.stopLoading(),
  }));
  const readsFiles = readsFilesIn !== undefined;
  // Beyond its folder an iPhone lets a page read nothing anyway.
  const scriptsReadFiles = readsFiles && Platform.OS === 'ios';
  const page = (
    <SystemWebView
      key={place}
      ref={view}
      source={{ uri }}
      allowFileAccess={readsFiles}
      allowFileAccessFromFileURLs={scriptsReadFiles}
      allowUniversalAccessFromFileURLs={scriptsReadFiles}
      allowingReadAccessToURL={readsFilesIn}
      injectedJavaScriptBeforeContentLoaded={`${voice.script}\n${scriptBeforeContent ?? 'true;'}`}
      // Android can miss the moment before.
      injectedJavaScript={voice.script}
      userAgent={userAgent || undefined}
      applicationNameForUserAgent={applicationName}
      cacheEnabled={!ignoresCache}
      mixedContentMode={allowsUnsafeParts ? 'always' : 'compatibility'}
      webviewDebuggingEnabled={isDebuggable}
      allowsBackForwardNavigationGestures={swipesThroughHistory}
      // An address that is not listed here would go to other apps before anybody is asked.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url, isTopFrame }) =>
        (isTopFrame === false && PART_OF_PAGE.test(url)) || (shouldLoad?.(url) ?? true)
      }
      javaScriptEnabled
      domStorageEnabled
      sharedCookiesEnabled
      thirdPartyCookiesEnabled
      allowsInlineMediaPlayback
      mediaPlaybackRequiresUserAction={!playsByItself}
      allowsFullscreenVideo={!staysInPlace}
      // Pages ask the app where the person is; Android would tell any of them.
      geolocationEnabled={false}
      // An iPhone would make telephone links of the numbers of cards and tickets.
      dataDetectorTypes="none"
      textZoom={100}
      // What a page wants in a window of its own would open in another app, which doesn't know the person.
      setSupportMultipleWindows={false}
      onLoadStart={({ nativeEvent }) => {
        load.tell();
        voice.begin(nativeEvent.url);
        view.current?.injectJavaScript(voice.script);
        onLoadStart?.(nativeEvent.url);
      }}
      onLoad={({ nativeEvent }) => load.finish(nativeEvent.url)}
      onError={({ nativeEvent: { url, code, description } }) => load.fail({ url, code, description })}
      onHttpError={({ nativeEvent: { url, statusCode: code, description } }) => load.refuse({ url, code, description })}
      // The library's own sheets would cover the page.
      renderLoading={drawNothing}
      renderError={drawNothing}
      onNavigationStateChange={({ url, canGoBack }) => onState?.({ url, canGoBack })}
      onMessage={({ nativeEvent }) => {
        for (const { text, speaker } of voice.hear(nativeEvent.data, nativeEvent.url)) {
          const scroll = text.startsWith(SIZE) ? parseScroll(text.slice(SIZE.length)) : null;
          if (scroll) onScroll?.(scroll);
          else onMessage?.(text, speaker);
        }
      }}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) =>
        onScroll?.({
          offset: contentOffset.y,
          contentHeight: contentSize.height,
          viewHeight: layoutMeasurement.height,
        })
      }
      onRenderProcessGone={({ nativeEvent }) => {
        isDead.current = true;
        onProcessGone?.(nativeEvent);
      }}
      onContentProcessDidTerminate={({ nativeEvent }) => onProcessGone?.(nativeEvent)}
      style={style}
      testID={testID}
      accessibilityLabel={accessibilityLabel}
    />
  );
  // Android resizes no window while the keyboard is followed; on iOS web views scroll by themselves.
  if (!avoidsKeyboard || Platform.OS !== 'android') return page;
  return (
    <KeyboardAvoidingView behavior="padding" automaticOffset style={styles.room}>
      {page}
    </KeyboardAvoidingView>
  );
}

const drawNothing = () => <></>;

const styles = StyleSheet.create({ room: { flex: 1 } });
