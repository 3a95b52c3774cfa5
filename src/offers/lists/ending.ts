/** The last days of an offer: it stands first in its list, and then says how long it can still be used. */
import type { Offer } from '@/data/records/offers/offer';

type Ending = Pick<Offer, 'endTime'>;

const HOUR_MS = 3_600_000;
const SOON_MS = 72 * HOUR_MS;
const URGENT_MS = 48 * HOUR_MS;

const endsWithin =
  (span: number) =>
  ({ endTime }: Ending, now: Date): boolean => {
    const left = endTime ? endTime.getTime() - now.getTime() : 0;
    return left > 0 && left <= span;
  };
export const isEndingSoon = endsWithin(SOON_MS);
export const isUrgent = endsWithin(URGENT_MS);

/** When it looks another way. */
export const endingMoments = ({ endTime }: Ending): Date[] =>
  endTime ? [SOON_MS, URGENT_MS, 0].map((left) => new Date(endTime.getTime() - left)) : [];
