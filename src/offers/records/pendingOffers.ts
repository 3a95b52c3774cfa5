import { DatabaseManager } from '@/data/database/manager';
import type { Offer } from '@/data/records/offers/offer';
import { OfferState } from '@/data/records/offers/offerVocabulary';

/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;

/**
 * Offers can come before their time. Calls `onDue` for each that was brought too late, and whenever the time
 * of one comes while the app is open.
 */
export function followPending(onDue: () => void): () => void {
  const pending = DatabaseManager.getInstance().objects<Offer>('Offer').filtered('state == $0', OfferState.PENDING);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const plan = (): void => {
    clearTimeout(timer);
    const now = Date.now();
    const times = [...pending].flatMap(({ startTime, activeTime }) =>
      [startTime, activeTime].flatMap((time) => time?.getTime() ?? []),
    );
    if (times.some((time) => time <= now)) onDue();
    const ahead = Math.min(...times.filter((time) => time > now));
    if (Number.isFinite(ahead)) timer = setTimeout(plan, Math.min(ahead - now, LONGEST_WAIT_MS));
  };
  pending.addListener(plan);
  return () => {
    clearTimeout(timer);
    pending.removeListener(plan);
  };
}
