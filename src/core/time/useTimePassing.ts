import { useEffect, useMemo, useState } from 'react';
import { appState } from '@/platform/appState';

/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;

/** A card's offers have thousands of moments. */
function firstAfter(now: Date, moments: ReadonlyArray<Date | null | undefined>): number {
  let first = Number.POSITIVE_INFINITY;
  for (const moment of moments) {
    const time = moment?.getTime() ?? 0;
    if (time > now.getTime() && time < first) first = time;
  }
  return first;
}

/**
 * The time as far as the given moments go. It moves on with each of them, so that whoever waits in front of the
 * screen sees it change, and when the person comes back to the app.
 */
export function useTimePassing(moments: ReadonlyArray<Date | null | undefined>): Date {
  const [now, setNow] = useState(() => new Date());
  const next = useMemo(() => firstAfter(now, moments), [now, moments]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a clock that was set back is still before the moment when the timer ends, and needs another one
  useEffect(() => {
    const move = () => setNow(new Date());
    // Both ends of a window still count: a moment later it is over.
    const wait = Math.min(Math.max(next - Date.now() + 1, 0), LONGEST_WAIT_MS);
    const timer = Number.isFinite(next) ? setTimeout(move, wait) : undefined;
    const stop = appState.watch((phase) => {
      if (phase === 'active') move();
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [next, now]);
  return now;
}
