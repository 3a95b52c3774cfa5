/**
 * A page that opens while its sign-on still runs is loaded again once that has succeeded, and only
 * once. One that has not begun to load needs nothing: it brings the cookie with it.
 *
 * Sites forget people earlier than they say, and phones lose cookies. A page that then leads to another
 * one, mostly to a login, asks its widget for a new sign-on and waits for it in the same way.
 */
import { useCallback, useEffect, useRef } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isRemoteUrl } from '@/core/util/url';

interface FreshSignOn {
  widgetId?: string;
  recoverFromFreshSSO?: boolean;
  /** The page that the widget wants to show. */
  address?: string;
  reload: () => void;
}

/** Pages that the phone keeps have none. */
const placeOf = (url: string): string | null => {
  if (!isRemoteUrl(url) || !URL.canParse(url)) return null;
  const { host, pathname } = new URL(url);
  return `${host}${pathname.replace(/\/+$/, '')}`;
};

/** The page itself and those below it are where the widget wanted to go. */
function leadsElsewhere(reached: string, address: string): boolean {
  const [place, wanted] = [placeOf(reached), placeOf(address)];
  return place !== null && wanted !== null && place !== wanted && !place.startsWith(`${wanted}/`);
}

export function useFreshSSORecovery({ widgetId, recoverFromFreshSSO, address, reload }: FreshSignOn): {
  handleWebViewLoadStart: () => void;
  handleWebViewLoad: (reached: string) => void;
} {
  const page = useRef({
    isWaiting: recoverFromFreshSSO === true,
    hasStarted: false,
    hasLoaded: false,
    isSignedIn: false,
    isDone: false,
  });
  const latestReload = useRef(reload);
  latestReload.current = reload;
  const frame = useRef(0);

  const tryReload = useCallback(() => {
    const { hasLoaded, isSignedIn, isDone } = page.current;
    if (isDone || !hasLoaded || !isSignedIn) return;
    page.current.isDone = true;
    frame.current = requestAnimationFrame(() => latestReload.current());
  }, []);

  useEffect(() => {
    if (!widgetId) return;
    const release = globalEventEmitter.on(Events.WIDGET_SSO_SUCCESS, (answer) => {
      if (answer.widgetId !== widgetId || !page.current.isWaiting) return;
      if (page.current.hasStarted) page.current.isSignedIn = true;
      else page.current.isDone = true;
      tryReload();
    });
    return () => {
      release();
      cancelAnimationFrame(frame.current);
    };
  }, [widgetId, tryReload]);

  const handleWebViewLoadStart = useCallback(() => {
    page.current.hasStarted = true;
  }, []);
  const handleWebViewLoad = useCallback(
    (reached: string) => {
      const { hasLoaded, isWaiting } = page.current;
      page.current.hasLoaded = true;
      if (!hasLoaded && !isWaiting && widgetId && address && leadsElsewhere(reached, address)) {
        page.current.isWaiting = true;
        globalEventEmitter.emit(Events.WIDGET_SSO_LAPSED, { widgetId }, 'useFreshSSORecovery');
      }
      tryReload();
    },
    [widgetId, address, tryReload],
  );
  return { handleWebViewLoadStart, handleWebViewLoad };
}
