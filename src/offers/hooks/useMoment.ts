import { useMemo } from 'react';
import { readTime } from '@/core/time/readTime';
import { useTimePassing } from '@/core/time/useTimePassing';
import type { Offer } from '@/data/records/offers/offer';
import { endingMoments } from '../lists/ending';

/** For so long a code can be shown again whose reader has failed. */
const AGAIN_MS = 15 * 60_000;

type Timed = Pick<Offer, 'activeTime' | 'startTime' | 'endTime' | 'checkin' | 'when'>;

const againUntil = ({ when }: Pick<Offer, 'when'>): Date | null =>
  when?.redeemed ? new Date(when.redeemed.getTime() + AGAIN_MS) : null;

/** Its code may be wanted once more. */
export function isJustUsed(offer: Pick<Offer, 'when'>, now: Date): boolean {
  const until = againUntil(offer);
  return until !== null && now < until;
}

function momentsOf(offer: Timed): Array<Date | null> {
  const { activeTime, startTime, checkin } = offer;
  const doors = [checkin?.startTime, checkin?.endTime].flatMap((time) => (time ? new Date(readTime(time)) : []));
  return [activeTime, startTime, ...endingMoments(offer), againUntil(offer), ...doors];
}

/** The time as far as the offers care: it moves on when one of them begins, ends or opens its doors. */
export const useMoment = (offers: readonly Timed[]): Date =>
  useTimePassing(useMemo(() => offers.flatMap(momentsOf), [offers]));
