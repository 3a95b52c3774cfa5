import type { Events } from '@/core/events/catalogue';

/** What a widget wants before its page opens: a hidden web view signs the person in at the brand's site. */
export interface SignOnRequest {
  widgetId: string;
  /** The login page; the script runs on pages at this address. */
  uri: string;
  /** May be empty. */
  injectJS: string;
  /** Reaching it means signed in; without it the first page that loads does. */
  successUri?: string;
  /** False lets the web view use its cache. */
  incognito?: boolean;
  /** Milliseconds for the whole sign-on. */
  timeout?: number;
  /** Milliseconds for which the site then counts as signed in. */
  ttl?: number;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.WIDGET_SSO_WEBVIEW_OPEN]: SignOnRequest;
    /** A widget's page led elsewhere: the site no longer knows the person whom it was to know. */
    [Events.WIDGET_SSO_LAPSED]: { widgetId: string };
    [Events.WIDGET_SSO_SUCCESS]: { widgetId: string };
    [Events.WIDGET_SSO_TIMEOUT]: { widgetId: string };
    [Events.WIDGET_SSO_ERROR]: { widgetId: string; error?: unknown };
  }
}
