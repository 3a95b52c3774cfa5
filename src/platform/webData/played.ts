/**
 * What the browser's web views keep: cookies and page storage, for as long as the app is open.
 *
 * The cookies are played. A page of the app can't read or set those of
 * other hosts, and an embedded page gets none, so the development backend tells and hears them in
 * headers of their own.
 */

export const COOKIE_HEADER = 'x-played-cookie';
export const SET_COOKIE_HEADER = 'x-played-set-cookie';

const jars = new Map<string, Map<string, string>>();

const hostOf = (url: string): string => (URL.canParse(url) ? new URL(url).host : url);

export function keepCookie(url: string, cookie: string): void {
  const [pair = ''] = cookie.split(';');
  const at = pair.indexOf('=');
  if (at < 1) return;
  const host = hostOf(url);
  const jar = jars.get(host) ?? new Map<string, string>();
  jar.set(pair.slice(0, at).trim(), pair.slice(at + 1).trim());
  jars.set(host, jar);
}

export function cookiesFor(url: string): string {
  return [...(jars.get(hostOf(url)) ?? [])].map((pair) => pair.join('=')).join('; ');
}

/** By site, like a browser's own. */
const storage = new Map<string, Readonly<Record<string, string>>>();
const siteOf = (url: string): string => (URL.canParse(url) ? new URL(url).origin : url);

export const storedBy = (url: string): Readonly<Record<string, string>> => storage.get(siteOf(url)) ?? {};

export const keepStorage = (url: string, items: Readonly<Record<string, string>>): void =>
  void storage.set(siteOf(url), items);

export function clearPlayed(): void {
  jars.clear();
  storage.clear();
}
