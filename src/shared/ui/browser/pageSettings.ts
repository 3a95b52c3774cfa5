/**
 * What a brand may set for the web view of its page. Settings come from the server under the names of
 * the phone's web view; whatever else they name stays as the app has it.
 */
import { getText, isObject } from '@/core/util/objects';
import type { WebViewProps } from '@/platform/webView/types';

export type PageSettings = Pick<
  WebViewProps,
  'userAgent' | 'applicationName' | 'ignoresCache' | 'swipesThroughHistory'
>;

export function readPageSettings(given: unknown): PageSettings {
  if (!isObject(given)) return {};
  const { allowsBackForwardNavigationGestures: swipes, cacheEnabled, incognito } = given;
  const userAgent = getText(given, 'userAgent');
  const applicationName = getText(given, 'applicationNameForUserAgent');
  return {
    ...(userAgent && { userAgent }),
    ...(applicationName && { applicationName }),
    ...(typeof swipes === 'boolean' && { swipesThroughHistory: swipes }),
    // A private page would sign the person out of all others.
    ...((cacheEnabled === false || incognito === true) && { ignoresCache: true }),
  };
}
