import { useMemo } from 'react';
import { useTimePassing } from '@/core/time/useTimePassing';
import type { Offer } from '@/data/records/offers/offer';

/** What ends within these is "ending soon". */
const SOON_MS = 72 * 3_600_000;

type Timed = Pick<Offer, 'activeTime' | 'startTime' | 'endTime' | 'checkin'>;

function momentsOf({ activeTime, startTime, endTime, checkin }: Timed): Array<Date | null> {
  const soon = endTime && new Date(endTime.getTime() - SOON_MS);
  const doors = [checkin?.startTime, checkin?.endTime].flatMap((time) => (time ? new Date(time) : []));
  return [activeTime, startTime, endTime, soon, ...doors];
}

/** The time as far as the offers care: it moves on when one of them begins, ends or opens its doors. */
export const useMoment = (offers: readonly Timed[]): Date =>
  useTimePassing(useMemo(() => offers.flatMap(momentsOf), [offers]));
