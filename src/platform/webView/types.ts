import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PageFailure {
  url: string;
  code: number;
  description: string;
}

export interface PageState {
  url: string;
  canGoBack: boolean;
}

export interface PageScroll {
  offset: number;
  contentHeight: number;
  viewHeight: number;
}

export interface WebViewHandle {
  /** Given the address of a page, the script runs only while one of the same origin shows, whatever has come since. */
  runScript(code: string, page?: string): void;
  reload(): void;
  goBack(): void;
  goForward(): void;
  stopLoading(): void;
}

/**
 * One page inside the app. All web views share their cookies and what pages store; none is ever
 * private, because on Android a private one empties the cookies of all others.
 */
export interface WebViewProps {
  ref?: Ref<WebViewHandle>;
  /** An address of the network, or of a file of the app ("file://…"). */
  uri: string;
  /**
   * The folder that the page's own files lie in, for pages that come from a file. Its scripts, styles, fonts and
   * pictures load from there. Android can't be held to that folder, so scripts read no files there.
   */
  readsFilesIn?: string;
  /** Runs in each document, before its content where the system manages that. */
  scriptBeforeContent?: string;
  /** Replaces the system's whole name for itself; an empty text leaves it. */
  userAgent?: string;
  /** Added to the system's name for itself. */
  applicationName?: string;
  /** Fetches everything anew; cookies stay, other than in the system's private mode. */
  ignoresCache?: boolean;
  /** Lets a page that came safely load parts that did not. */
  allowsUnsafeParts?: boolean;
  isDebuggable?: boolean;
  /** Swipes go back and forward in the page's history, where the system knows that. */
  swipesThroughHistory?: boolean;
  /** Films and sounds of the page begin without a touch. */
  playsByItself?: boolean;
  /** A server's error page counts as a failure, not as the page that was asked for. */
  refusesErrorPages?: boolean;
  /** What the app says beside the page has to stay in sight, such as whose it is: no film covers it. */
  staysInPlace?: boolean;
  /** Shrinks above the phone's keyboard, which covers what lies low on a page. Not for a sheet: that rises itself. */
  avoidsKeyboard?: boolean;
  /** Asked before each navigation; an address that is refused is not loaded. */
  shouldLoad?: (url: string) => boolean;
  onLoadStart?: (url: string) => void;
  /** Only for a page that has loaded, never after a failure. A server may also have sent a page that tells of an error. */
  onLoad?: (url: string, isErrorPage: boolean) => void;
  onError?: (failure: PageFailure) => void;
  onState?: (state: PageState) => void;
  /**
   * `speaker` is the address of the document that speaks, which may be a frame or a page that the first one has led
   * to; some systems tell no more than its origin. Empty for one that belongs to no site.
   */
  onMessage?: (text: string, speaker: string) => void;
  /** Also when a page has loaded or changes its length, since one that fits the view never scrolls. */
  onScroll?: (scroll: PageScroll) => void;
  /** The system has ended the page's process; the view stays empty until it is reloaded. */
  onProcessGone?: (reason: unknown) => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  accessibilityLabel?: string;
}
