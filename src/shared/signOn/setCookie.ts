import { webData } from '@/platform/webData';

/** The first of several cookies: a comma ends it only where the next one's name follows, not within a date. */
const firstCookie = (header: string): string => header.split(/,(?=\s*[^\s;,=]+=)/)[0] ?? '';

const KEPT = new Set(['domain', 'path', 'expires']);

/** Gives the web views a cookie that an answer has set, for safe connections only and out of scripts' reach. */
export async function setCookie(url: string, header: string): Promise<void> {
  const [pair = '', ...attributes] = firstCookie(header)
    .split(';')
    .map((part) => part.trim());
  const kept = attributes.filter((attribute) => KEPT.has(attribute.split('=')[0]?.toLowerCase() ?? ''));
  const hasPath = kept.some((attribute) => /^path=./i.test(attribute));
  const cookie = [pair, ...kept, ...(hasPath ? [] : ['Path=/']), 'Secure', 'HttpOnly'].join('; ');
  await webData.setCookie(url.startsWith('http') ? url : `https://${url}`, cookie);
}
