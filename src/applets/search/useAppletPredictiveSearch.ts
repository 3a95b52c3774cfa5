/** Asks a shop for suggestions once the person pauses; what it suggested before stays until the next answer. */
import { useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { sendHttp } from '@/platform/http';
import { getSuggestAddress, NO_SUGGESTIONS, readSuggestions, type Suggestions } from './suggestions';

const log = logger('AppletSearch');
const PAUSE_MS = 320;

async function ask(url: string, signal: AbortSignal): Promise<string> {
  const headers = { 'X-Requested-With': 'XMLHttpRequest', 'Accept-Language': '*' };
  const { status, text } = await sendHttp({ method: 'GET', url, headers, signal });
  if (status < 200 || status >= 300) throw new Error(`suggest ${status}`);
  return text;
}

export function useAppletPredictiveSearch(query: string, config: PlainObject | undefined): Suggestions {
  const [suggestions, setSuggestions] = useState(NO_SUGGESTIONS);
  useEffect(() => {
    const address = getSuggestAddress(config, query);
    if (!config || !address) return setSuggestions(NO_SUGGESTIONS);
    const { url, origin } = address;
    const request = new AbortController();
    const timer = setTimeout(async () => {
      try {
        const found = readSuggestions(await ask(url, request.signal), config, origin);
        if (!request.signal.aborted) setSuggestions(found);
      } catch (cause) {
        if (!request.signal.aborted) log.warn('[suggest] fetch failed', { url }, cause);
      }
    }, PAUSE_MS);
    return () => {
      clearTimeout(timer);
      request.abort();
    };
  }, [query, config]);
  return suggestions;
}
