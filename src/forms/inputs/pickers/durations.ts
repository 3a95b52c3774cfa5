/** The lengths of time that somebody can choose from a start on, in minutes. */

import { isValidDate, parseValueToDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { parseTimeToMinutes } from '@/core/time/hourMinute';
import { getField, getText, isObject } from '@/core/util/objects';

export const DEFAULT_DURATION = 30;
const LONGEST = 8 * 60;
const MINUTES_A_DAY = 24 * 60;

const minutesOf = (value: unknown): number => parseTimeToMinutes(typeof value === 'number' ? value : String(value));

/** How long the place stays open after a start, by the schedule's entry of that day. */
function minutesUntilClosing(schedule: readonly unknown[], start: Date): number {
  const day = schedule.find((entry) => {
    const date = isObject(entry) ? parseValueToDate(entry.date) : null;
    return date !== null && formatDateTime(date).isSame(start, 'day');
  });
  const periods = isObject(day) && Array.isArray(day.open) ? day.open : [];
  const at = start.getHours() * 60 + start.getMinutes();
  for (const period of periods) {
    const [from, to] = [minutesOf(getText(period, 'start') ?? ''), minutesOf(getText(period, 'end') ?? '')];
    // What closes past midnight closes tomorrow.
    const closes = to > from ? to : to + MINUTES_A_DAY;
    if (at >= from && at < closes) return closes - at;
  }
  return 0;
}

/** In steps of the usual length, from the shortest to the longest, and not past closing time. */
export function generateDurationValues(schedule: unknown, time?: unknown, config?: unknown): readonly number[] {
  const given = (name: string): number | undefined => {
    const minutes = getField(config, name, 'number');
    return minutes !== undefined && minutes > 0 ? minutes : undefined;
  };
  const step = given('duration') ?? given('min') ?? DEFAULT_DURATION;
  const shortest = given('min') ?? step;
  const start = isValidDate(time) ? time : new Date();
  const isBound = Array.isArray(schedule) && schedule.length > 0;
  const longest = Math.min(
    given('max') ?? Math.max(LONGEST, shortest),
    isBound ? minutesUntilClosing(schedule, start) : Number.POSITIVE_INFINITY,
  );
  const count = Math.max(Math.floor((longest - shortest) / step) + 1, 0);
  return Array.from({ length: count }, (_, index) => shortest + index * step);
}
