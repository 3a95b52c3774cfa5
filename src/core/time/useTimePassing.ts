import { useEffect, useState } from 'react';
import { appState } from '@/platform/appState';

/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;

/**
 * The time as far as the given moments go. It moves on with each of them, so that whoever waits in front of the
 * screen sees it change, and when the person comes back to the app.
 */
export function useTimePassing(moments: ReadonlyArray<Date | null | undefined>): Date {
  const [now, setNow] = useState(() => new Date());
  const next = Math.min(...moments.flatMap((time) => time?.getTime() ?? []).filter((time) => time > now.getTime()));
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
