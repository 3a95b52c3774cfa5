/** Fetches a page for the browser's web view. */
import { isOffline } from '../network/index.web';
import { COOKIE_HEADER, cookiesFor, keepCookie, SET_COOKIE_HEADER } from '../webData/played';
import type { FromPage } from './channel';
import { readFilePage } from './document';

export interface Destination {
  url: string;
  post?: FromPage['post'];
}

interface Loaded {
  /** Where redirects led to. */
  url: string;
  /** Null for a page that the app's own page may not read: the browser shows it by itself. */
  text: string | null;
  isErrorPage: boolean;
}

export async function fetchPage(
  { url, post }: Destination,
  signal: AbortSignal,
  refusesErrors = false,
): Promise<Loaded> {
  if (url.startsWith('file:')) return { url, text: await readFilePage(url), isErrorPage: false };
  if (isOffline()) throw new Error('No network');
  const cookies = cookiesFor(url);
  const request = post && { method: 'POST', body: new URLSearchParams(post) };
  let response: Response;
  try {
    response = await fetch(url, { ...request, signal, headers: cookies ? { [COOKIE_HEADER]: cookies } : {} });
  } catch {
    // Fails as well when nobody answers: then the browser would show a page of its own, without a way on.
    await fetch(url, { signal, mode: 'no-cors' });
    return { url, text: null, isErrorPage: false };
  }
  for (const cookie of response.headers.get(SET_COOKIE_HEADER)?.split('\n') ?? []) keepCookie(url, cookie);
  const text = await response.text();
  if (!response.ok && (refusesErrors || !text.includes('<'))) throw new Error(`HTTP ${response.status}`);
  return { url: response.url || url, text, isErrorPage: !response.ok };
}
