/**
 * Keeps a press handler from running twice: for taps in quick succession, anywhere in the
 * app by default, and for taps while its last run is still under way.
 */

import { createContext, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { logger } from '@/core/log/logger';
import { isThenable } from '@/core/util/objects';
import { clock } from '@/platform/clock';

const log = logger('useGuardedCallback');

/**
 * The last accepted tap of the whole app. The wall clock can't tell how long ago that was: it is set
 * by the server's, at the first synchronisation for example, and a tap would count as a second one.
 */
const appTaps = { lastTapTime: Number.NEGATIVE_INFINITY, throttleMs: 300 };

type ThrottleMode = 'global' | 'component' | 'none';

export interface TapGuardOptions {
  readonly disabled?: boolean;
  /** The window after an accepted tap in which others are ignored. */
  readonly throttleMs?: number;
  /** Whose last tap counts: the app's, this handler's own, or nobody's. */
  readonly throttleMode?: ThrottleMode;
  readonly bypassThrottle?: boolean;
}

export function getGlobalThrottleMs(): number {
  return appTaps.throttleMs;
}

export function setGlobalThrottleMs(throttleMs: number): void {
  if (typeof throttleMs !== 'number' || !(throttleMs >= 0)) return;
  appTaps.throttleMs = throttleMs;
  log.debug('Global throttle duration updated', { throttleMs });
}

/** The next guarded tap is accepted, however soon it comes. */
export function resetGlobalThrottle(): void {
  appTaps.lastTapTime = Number.NEGATIVE_INFINITY;
  log.debug('Reset global tap timestamp');
}

/**
 * For a screen whose button stands where the last screen's stood. While it is mounted nothing else
 * runs, so a second tap on the old button arrives late, and would count for the new one.
 */
export function ignoreLateTaps(): void {
  appTaps.lastTapTime = clock.monotonic();
}

const READING_MS = 700;

/** False for what lies under another dialog or sheet, the loading overlay or others' toasts. */
export const InSightContext = createContext(true);

/**
 * For a yes to what others want. False until people can have read the question: its button may stand where they have
 * just tapped another one. Others could lay something over it meanwhile, so only the time counts for which it is seen.
 */
export function useReadingTime(isNeeded: boolean): boolean {
  const isInSight = useContext(InSightContext);
  const [isRead, setIsRead] = useState(!isNeeded);
  useEffect(() => {
    if (!isNeeded) return;
    if (!isInSight) return setIsRead(false);
    const timer = setTimeout(() => setIsRead(true), READING_MS);
    return () => clearTimeout(timer);
  }, [isNeeded, isInSight]);
  return isRead;
}

export function useGuardedCallback<Args extends readonly unknown[], Result>(
  handler: ((...args: Args) => Result) | null | undefined,
  { disabled = false, throttleMs, throttleMode = 'global', bypassThrottle = false }: TapGuardOptions = {},
): (...args: Args) => Result | undefined {
  const ownTaps = useRef({ lastTapTime: Number.NEGATIVE_INFINITY });
  const isRunning = useRef(false);
  const threshold = throttleMs ?? appTaps.throttleMs;

  return useMemo(() => {
    const taps = { global: appTaps, component: ownTaps.current, none: null }[bypassThrottle ? 'none' : throttleMode];

    return (...args: Args) => {
      if (disabled || !handler) return undefined;

      if (taps) {
        const now = clock.monotonic();
        const timeSinceLastTap = now - taps.lastTapTime;
        if (timeSinceLastTap < threshold) {
          log.debug(`Blocked rapid tap (${throttleMode})`, { timeSinceLastTap, threshold });
          return undefined;
        }
        taps.lastTapTime = now;
      }
      log.debug('Allowed tap');

      if (isRunning.current) {
        log.debug('Blocked concurrent execution (callback still running)');
        return undefined;
      }
      isRunning.current = true;
      const release = () => {
        isRunning.current = false;
      };
      let result: Result;
      try {
        result = handler(...args);
      } catch (cause) {
        release();
        throw cause;
      }
      // The promise that also frees the handler is the one returned: a failure that the caller
      // leaves alone still counts as one that nobody handled, and is reported.
      if (isThenable(result)) return Promise.resolve(result).finally(release) as Result;
      release();
      return result;
    };
  }, [handler, disabled, threshold, throttleMode, bypassThrottle]);
}
