/**
 * A page that opens while its sign-on still runs is loaded again once that has succeeded, and only
 * once. One that has not begun to load needs nothing: it brings the cookie with it.
 */
import { useCallback, useEffect, useRef } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

export interface FreshSignOn {
  widgetId?: string;
  recoverFromFreshSSO?: boolean;
  reload: () => void;
}

export function useFreshSSORecovery({ widgetId, recoverFromFreshSSO, reload }: FreshSignOn): {
  handleWebViewLoadStart: () => void;
  handleWebViewLoad: () => void;
} {
  const page = useRef({ hasStarted: false, hasLoaded: false, isSignedIn: false, isDone: false });
  const latestReload = useRef(reload);
  latestReload.current = reload;
  const frame = useRef(0);
  const isWatching = recoverFromFreshSSO === true && Boolean(widgetId);

  const tryReload = useCallback(() => {
    const { hasLoaded, isSignedIn, isDone } = page.current;
    if (isDone || !hasLoaded || !isSignedIn) return;
    page.current.isDone = true;
    frame.current = requestAnimationFrame(() => latestReload.current());
  }, []);

  useEffect(() => {
    if (!isWatching) return;
    const release = globalEventEmitter.on(Events.WIDGET_SSO_SUCCESS, (answer) => {
      if (answer.widgetId !== widgetId) return;
      if (page.current.hasStarted) page.current.isSignedIn = true;
      else page.current.isDone = true;
      tryReload();
    });
    return () => {
      release();
      cancelAnimationFrame(frame.current);
    };
  }, [isWatching, widgetId, tryReload]);

  const handleWebViewLoadStart = useCallback(() => {
    page.current.hasStarted = true;
  }, []);
  const handleWebViewLoad = useCallback(() => {
    page.current.hasLoaded = true;
    if (isWatching) tryReload();
  }, [isWatching, tryReload]);
  return { handleWebViewLoadStart, handleWebViewLoad };
}
