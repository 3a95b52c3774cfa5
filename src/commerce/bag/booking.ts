import { parseValueToDate } from '@/core/time/dateValues';
import type { BagItem, BookingSummary } from '../bagRecord';

const MINUTE = 60_000;

/** When the first of the booked things begins, and how long that one takes. */
export function bookingSummaryOf(items: readonly BagItem[]): BookingSummary | undefined {
  const booked = items.filter(({ kind, metadata }) => kind === 'booking' && metadata?.bookingStart);
  const starts = booked.flatMap(({ metadata }) => {
    const start = parseValueToDate(metadata?.bookingStart)?.getTime();
    const end = parseValueToDate(metadata?.bookingEnd)?.getTime();
    return start === undefined ? [] : { start, end: end ?? start };
  });
  const [first, ...others] = starts;
  if (!first) return undefined;
  const { start, end } = others.reduce((earliest, slot) => (slot.start < earliest.start ? slot : earliest), first);
  return {
    productIds: booked.flatMap(({ productId }) => productId ?? []),
    from: new Date(start).toISOString(),
    duration: Math.round((end - start) / MINUTE),
  };
}
