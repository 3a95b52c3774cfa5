/** What a brand's page has shown on its screen. */
import { useCallback, useRef, useState } from 'react';
import type { PageState } from '@/platform/webView/types';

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

/** A way back that ends at the page in front is none, though the web view has gone a step. */
export function usePageHistory() {
  const seen = useRef(new Set<string>());
  const [canGoBack, setCanGoBack] = useState(false);
  const follow = useCallback((state: Pick<PageState, 'url' | 'canGoBack'>) => {
    seen.current.add(normalizeHistoryUrl(state.url));
    setCanGoBack(state.canGoBack && seen.current.size > 1);
  }, []);
  return { canGoBack, follow };
}
