import { useImperativeHandle, useRef } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { WebView as SystemWebView } from 'react-native-webview';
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
  const hasFailed = useRef(false);
  const isErrorPage = useRef(false);
  useImperativeHandle(ref, () => ({
    runScript: (code) => view.current?.injectJavaScript(code),
    reload: () => view.current?.reload(),
    goBack: () => view.current?.goBack(),
    goForward: () => view.current?.goForward(),
    stopLoading: () => view.current?.stopLoading(),
  }));
  const readsFiles = readsFilesIn !== undefined;
  const page = (
    <SystemWebView
      ref={view}
      source={{ uri }}
      allowFileAccess={readsFiles}
      allowFileAccessFromFileURLs={readsFiles}
      allowUniversalAccessFromFileURLs={readsFiles}
      allowingReadAccessToURL={readsFilesIn}
      injectedJavaScriptBeforeContentLoaded={scriptBeforeContent}
      userAgent={userAgent || undefined}
      applicationNameForUserAgent={applicationName}
      cacheEnabled={!ignoresCache}
      mixedContentMode={allowsUnsafeParts ? 'always' : 'compatibility'}
      webviewDebuggingEnabled={isDebuggable}
      allowsBackForwardNavigationGestures={swipesThroughHistory}
      // An address that is not listed here would go to other apps before anybody is asked.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url }) => shouldLoad?.(url) ?? true}
      javaScriptEnabled
      domStorageEnabled
      sharedCookiesEnabled
      thirdPartyCookiesEnabled
      allowsInlineMediaPlayback
      mediaPlaybackRequiresUserAction={!playsByItself}
      allowsFullscreenVideo
      enableApplePay={!scriptBeforeContent}
      textZoom={100}
      onLoadStart={({ nativeEvent }) => {
        hasFailed.current = false;
        isErrorPage.current = false;
        onLoadStart?.(nativeEvent.url);
      }}
      // Comes after a failed load, too.
      onLoadEnd={({ nativeEvent }) => {
        if (hasFailed.current) return;
        onLoad?.(nativeEvent.url, isErrorPage.current);
        if (onScroll) view.current?.injectJavaScript(TELL_SIZE);
      }}
      onError={({ nativeEvent: { url, code, description } }) => {
        hasFailed.current = true;
        onError?.({ url, code, description });
      }}
      onHttpError={({ nativeEvent: { url, statusCode, description } }) => {
        isErrorPage.current = true;
        if (!refusesErrorPages) return;
        hasFailed.current = true;
        onError?.({ url, code: statusCode, description });
      }}
      onNavigationStateChange={({ url, loading, canGoBack, canGoForward }) =>
        onState?.({ url, isLoading: loading, canGoBack, canGoForward })
      }
      onMessage={({ nativeEvent: { data } }) => {
        const scroll = data.startsWith(SIZE) ? parseScroll(data.slice(SIZE.length)) : null;
        if (scroll) onScroll?.(scroll);
        else onMessage?.(data);
      }}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) =>
        onScroll?.({
          offset: contentOffset.y,
          contentHeight: contentSize.height,
          viewHeight: layoutMeasurement.height,
        })
      }
      onRenderProcessGone={({ nativeEvent }) => onProcessGone?.(nativeEvent)}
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

const styles = StyleSheet.create({ room: { flex: 1 } });
