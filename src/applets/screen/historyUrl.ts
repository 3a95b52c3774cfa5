function decode(url: string): string {
  try {
    return decodeURI(url);
  } catch {
    return url;
  }
}

/** An address as a page's history compares it: shops repeat their own parameters with each step. */
export function normalizeHistoryUrl(url: string): string {
  const [, page = '', query, fragment = ''] = /^([^?]*)(?:\?([^#]*)(#.*)?)?$/s.exec(decode(url)) ?? [];
  const parts = [...new Set(query?.split('&'))].filter(Boolean);
  return page + (parts.length > 0 ? `?${parts.join('&')}` : '') + fragment;
}
