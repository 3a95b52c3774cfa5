const ABSOLUTE_URL = /^[a-z][a-z\d+.-]*:\/\/[^\s/?#]+(?:\/([^\s/?#]*)[^\s?#]*)?(?:\?([^\s#]*))?(?:#\S*)?$/i;
const DOMAIN = /^(?:[a-z\d\u00A1-\uFFFF-]+\.)+[a-z\u00A1-\uFFFF][a-z\d\u00A1-\uFFFF-]+(?::\d+)?$/i;

export function isRemoteUrl(text: string): boolean {
  return /^https?:\/\//i.test(text);
}

/** True for a web address, with or without its scheme. */
export function isUrl(text: string): boolean {
  const match = /^(https?:\/\/)?([^\s/?#]+)(?:[/?#]\S*)?$/i.exec(text);
  return match !== null && (match[1] !== undefined || DOMAIN.test(match[2] ?? ''));
}

export function hasUriScheme(text: string): boolean {
  return /^[a-z][\w+.-]*:/i.test(text);
}

interface ParsedUrl {
  /** First path segment, empty when there is none. */
  readonly id: string;
  readonly params: Readonly<Record<string, string>>;
}

/** What is escaped wrongly stays as it is. */
export function decodeEscapes(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/**
 * Reads a link. Not by `URLSearchParams`: that turns "+" into a blank, and the payloads of
 * own-code links are Base64.
 */
export function parseURL(text: string): ParsedUrl | null {
  const match = ABSOLUTE_URL.exec(text.trim());
  if (!match) return null;
  const pairs = (match[2] ?? '').split('&').filter(Boolean);
  const params = pairs.map((pair) => {
    const end = pair.includes('=') ? pair.indexOf('=') : pair.length;
    return [decodeEscapes(pair.slice(0, end)), decodeEscapes(pair.slice(end + 1))] as const;
  });
  return { id: match[1] ?? '', params: Object.fromEntries(params) };
}

/** For records and logs: a path or a query can carry numbers of cards, and whatever lets somebody in. */
export function originOf(address: string): string {
  const [, scheme = '', host = ''] = /^([^:]*:)(?:\/\/(?:[^/?#@]*@)?([^/?#]*))?/.exec(address) ?? [];
  return host ? `${scheme}//${host}` : scheme;
}

/** For logs, which are uploaded: the rest of an address may hold tokens, codes and numbers of payments. */
export const withoutQuery = (address: string): string => address.replace(/[?#].*$/s, '');
