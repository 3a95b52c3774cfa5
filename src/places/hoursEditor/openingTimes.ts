/** The hours of a day in words. */
import { formatDateTime } from '@/core/time/formatDateTime';
import { hhmmToHourMin, normalizeTimeInput } from '@/core/time/hourMinute';
import type { OpeningHours } from '@/data/records/places/place';

interface OpeningTimes {
  /** Four digits; "2400" is the midnight that closes a day. */
  readonly opens: string;
  readonly closes: string;
}

const MIDNIGHT = '2400';

export function toOpeningTimes(open: number | string, close: number | string | undefined): OpeningTimes {
  const closes = normalizeTimeInput(close);
  return { opens: normalizeTimeInput(open), closes: closes === '0000' ? MIDNIGHT : closes };
}

/** The usual hours of a weekday, in the order in which the place notes them. */
export const getOpeningTimes = ({ periods }: OpeningHours, weekday: number): OpeningTimes[] =>
  (periods ?? [])
    .filter(({ open }) => open && open.day % 7 === weekday % 7)
    .map(({ open, close }) => toOpeningTimes(open.time, close?.time));

/** "9am - 5:30pm", in the language of the app. Written on a day that skips no hour, whatever the clocks do today. */
export function formatOpeningTimes({ opens, closes }: OpeningTimes): string {
  const at = (time: string, day: number) => {
    const { hour, min } = hhmmToHourMin(time);
    return formatDateTime(new Date(2024, 0, day, hour, min));
  };
  return formatDateTime.getTimePeriod(at(opens, 1), at(closes, closes < opens ? 2 : 1));
}
