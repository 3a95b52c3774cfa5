/** Asks a shop for suggestions once the person pauses; what it suggested before stays until the next answer. */

import { useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { addressOf } from '@/platform/address';
import { sendHttp } from '@/platform/http';
import {
  getSuggestAddress,
  hasSuggestions,
  NO_SUGGESTIONS,
  readSuggestions,
  type SuggestionState,
} from './suggestions';

const log = logger('AppletSearch');
const PAUSE_MS = 320;

interface ShopAnswer {
  readonly ok: boolean;
  readonly status: number;
  readonly body: string;
  /** Prices are then written as the person's language writes them. */
  readonly currency?: string;
}
type Fetcher = (url: string, signal: AbortSignal) => Promise<ShopAnswer>;

export const nativeFetcher: Fetcher = async (url, signal) => {
  const headers = { 'X-Requested-With': 'XMLHttpRequest', 'Accept-Language': '*' };
  const { status, text } = await sendHttp({ method: 'GET', url: addressOf(url), headers, signal });
  return { ok: status >= 200 && status < 300, status, body: text };
};

/** `config` and `fetcher` have to stay the same as long as the question does. */
export function useAppletPredictiveSearch(
  query: string,
  config: PlainObject | undefined,
  fetcher: Fetcher = nativeFetcher,
): SuggestionState {
  const [state, setState] = useState(NO_SUGGESTIONS);
  useEffect(() => {
    const address = getSuggestAddress(config, query);
    if (!config || !address) return setState(NO_SUGGESTIONS);
    const { url, origin } = address;
    const request = new AbortController();
    setState((before) => ({ ...before, status: hasSuggestions(before) ? 'refreshing' : 'loading-first' }));
    const timer = setTimeout(async () => {
      try {
        const { ok, status, body, currency } = await fetcher(url, request.signal);
        if (!ok) throw new Error(`suggest ${status}`);
        const found = readSuggestions(body, config, origin);
        if (request.signal.aborted) return;
        setState({ ...found, status: hasSuggestions(found) ? 'ready' : 'empty', currency });
      } catch (cause) {
        if (request.signal.aborted) return;
        log.warn('[suggest] fetch failed', { site: origin }, cause);
        setState((before) => ({ ...before, status: 'error' }));
      }
    }, PAUSE_MS);
    return () => {
      clearTimeout(timer);
      request.abort();
    };
  }, [query, config, fetcher]);
  return state;
}
