/** When something can be had, in minutes from now. */

import { parseTimeToMinutes, toIsoDay } from '@/core/time/hourMinute';
import { isGiven } from '@/core/util/objects';
import type { WeeklyPeriod } from '../policy/bagPolicy';

const MINUTE = 60_000;
const DAY = 1440;
const WEEK = 7 * DAY;

interface TimeWindow {
  readonly minTime?: number;
  readonly maxTime?: number;
}

const moved = (minutes: number | undefined, by: number): number | undefined =>
  isGiven(minutes) ? minutes + by : undefined;

/** Null without either. */
export function toScheduledTime(min?: number | null, max?: number | null): { minTime?: Date; maxTime?: Date } | null {
  if (!isGiven(min) && !isGiven(max)) return null;
  const [minTime, maxTime] = [min, max].map((minutes) =>
    isGiven(minutes) ? new Date(Date.now() + minutes * MINUTE) : undefined,
  );
  return { minTime, maxTime };
}

const minuteOfWeek = (day: number, minutes: number): number => (day - 1) * DAY + minutes;

/** The minutes until that day at this time; 0 for one that has passed. */
function minutesUntil(date: Date, now: Date): number {
  const then = new Date(date);
  then.setHours(now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds());
  return Math.max(0, Math.round((then.getTime() - now.getTime()) / MINUTE));
}

/**
 * The first window in which a place is open, as long as the one that is asked for. Who comes when it opens waits
 * until it is ready. An estimate for whoever has nothing but weekly hours, on the phone's clock: the times that people
 * can choose come from `generateSlotsForDay`, which also knows the place's clock and its special days.
 */
export function calculateTimeWindow(
  periods: readonly WeeklyPeriod[] | null | undefined,
  minTime: number | undefined,
  maxTime: number | undefined,
  leadTime = 0,
  date?: Date,
): TimeWindow {
  const now = new Date();
  const offset = date ? minutesUntil(date, now) : 0;
  const wanted = { minTime: moved(minTime, offset), maxTime: moved(maxTime, offset) };
  if (!periods?.length) return wanted;
  const [from, to] = [wanted.minTime, wanted.maxTime].map((minutes) => Math.max(minutes ?? 0, leadTime)) as [
    number,
    number,
  ];
  const present = minuteOfWeek(toIsoDay(now.getDay()), now.getHours() * 60 + now.getMinutes());
  const openings = periods.map(({ open, close }) => {
    const [opening, closing] = [open.time, close.time].map(parseTimeToMinutes) as [number, number];
    const opens = minuteOfWeek(open.day, opening) - present;
    const days = (close.day - open.day + 7) % 7;
    const length = days * DAY + closing - opening;
    const closes = opens + (length > 0 ? length : length + DAY);
    // The next that isn't over by then.
    return opens + Math.ceil(Math.max(0, from - closes + 1) / WEEK) * WEEK;
  });
  const opens = Math.min(...openings);
  const start = opens <= from ? from : opens + leadTime;
  return {
    minTime: isGiven(minTime) ? start : undefined,
    maxTime: isGiven(maxTime) ? start + to - from : undefined,
  };
}
