import { useEffect, useState } from 'react';
import type { Offer } from '@/data/records/offers/offer';
import { appState } from '@/platform/appState';

/** What ends within these is "ending soon". */
const SOON_MS = 72 * 3_600_000;
/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;

type Timed = Pick<Offer, 'activeTime' | 'startTime' | 'endTime' | 'checkin'>;

function timesOf({ activeTime, startTime, endTime, checkin }: Timed): number[] {
  const times = [activeTime, startTime, endTime, endTime && endTime.getTime() - SOON_MS];
  return [...times, checkin?.startTime, checkin?.endTime].flatMap((time) => (time ? new Date(time).getTime() : []));
}

/**
 * The time as far as the offers care. It moves on when one of them begins, ends or opens its doors, so
 * that whoever waits in front of the screen sees it change, and when the person comes back to the app.
 */
export function useMoment(offers: readonly Timed[]): Date {
  const [now, setNow] = useState(() => new Date());
  const next = Math.min(...offers.flatMap(timesOf).filter((time) => time > now.getTime()));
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
  }, [next]);
  return now;
}
