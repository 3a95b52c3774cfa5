/**
 * What the date and time wheels hold: the parts of a moment as the language orders them, and a
 * moment moved within its bounds and onto its steps.
 */

import { isValidDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { addZero } from '@/core/time/hourMinute';
import { currentDateLocale } from '@/core/time/locales/registry';
import { localeFacts } from '@/platform/localeFacts';
import type { WheelItem } from '../Wheel';

const MINUTE = 60_000;

/** Where `min` lies after `max`, the latter holds. */
export function clampDateToRange(date: unknown, min?: unknown, max?: unknown): Date {
  let time = isValidDate(date) ? date.getTime() : Date.now();
  if (isValidDate(min)) time = Math.max(time, min.getTime());
  if (isValidDate(max)) time = Math.min(time, max.getTime());
  return new Date(time);
}

/** Onto the nearest step of the hour, but not into the next day. */
export function adjustTimeToInterval(date: Date | null | undefined, interval = 1): Date {
  const start = isValidDate(date) ? date : new Date();
  const step = Math.min(Math.max(Math.floor(interval) || 1, 1), 60);
  const minute = start.getMinutes();
  if (minute % step === 0) return start;
  const adjusted = new Date(start.getTime() + (Math.round(minute / step) * step - minute) * MINUTE);
  return adjusted.getDate() === start.getDate() ? adjusted : new Date(start.getTime() - (minute % step) * MINUTE);
}

/** The same time of the clock, today: bounds of a time say nothing about days. */
export function normalizeToToday(date: unknown): Date | undefined {
  if (!isValidDate(date)) return undefined;
  const today = new Date();
  today.setHours(date.getHours(), date.getMinutes(), date.getSeconds(), date.getMilliseconds());
  return today;
}

/** Another day at the same time of the clock; the last of the month where that has no such day. */
export function withDay(time: Date, year: number, month: number, day: number): Date {
  const last = new Date(year, month + 1, 0).getDate();
  const date = new Date(time);
  date.setFullYear(year, month, Math.min(day, last));
  return date;
}

export type DatePart = 'D' | 'M' | 'Y';

/** As the language writes a date: day, month and year, or the other way round. */
export function orderOfParts(): readonly DatePart[] {
  const { ll } = currentDateLocale().formats;
  const parts: DatePart[] = ['D', 'M', 'Y'];
  return parts.sort((one, other) => ll.indexOf(one) - ll.indexOf(other));
}

const range = (from: number, to: number, step = 1): number[] =>
  Array.from({ length: Math.max(Math.floor((to - from) / step) + 1, 0) }, (_, index) => from + index * step);

export const monthItems = (): readonly WheelItem<number>[] =>
  currentDateLocale().months.map((label, value) => ({ value, label }));

export const dayItems = (year: number, month: number): readonly WheelItem<number>[] =>
  range(1, new Date(year, month + 1, 0).getDate()).map((value) => ({ value, label: String(value) }));

/** Years to either side of today that a wheel without bounds offers. */
const YEARS = { back: 120, ahead: 50 };

export function yearItems(shown: Date, min?: Date, max?: Date): readonly WheelItem<number>[] {
  const today = new Date().getFullYear();
  const from = min?.getFullYear() ?? Math.min(today - YEARS.back, shown.getFullYear());
  const to = max?.getFullYear() ?? Math.max(today + YEARS.ahead, shown.getFullYear());
  return range(from, Math.max(from, to)).map((value) => ({ value, label: String(value) }));
}

/** Up to 12 or up to 23: as the phone is set, whatever the language. */
export function hourItems(is24Hour = localeFacts.uses24HourClock()): readonly WheelItem<number>[] {
  // Languages with words of their own for before and after noon put them first.
  const halves = currentDateLocale().meridiem ? 'a h' : 'h a';
  return range(0, 23).map((value) => ({
    value,
    label: formatDateTime(new Date(2000, 0, 1, value)).format(is24Hour ? 'HH' : halves),
  }));
}

export const minuteItems = (interval = 1): readonly WheelItem<number>[] =>
  range(0, 59, Math.max(Math.floor(interval) || 1, 1)).map((value) => ({
    value,
    label: addZero(value),
  }));

/** Days around one, so that a wheel of days has no end but the bounds'. */
const DAYS_AROUND = 45;

export function nearbyDays(shown: Date, min?: Date, max?: Date): readonly WheelItem<number>[] {
  const dayAt = (distance: number) =>
    new Date(shown.getFullYear(), shown.getMonth(), shown.getDate() + distance).getTime();
  const [first, last] = [min, max].map((bound) => bound && new Date(bound).setHours(0, 0, 0, 0));
  return range(-DAYS_AROUND, DAYS_AROUND)
    .map(dayAt)
    .filter((day) => (first === undefined || day >= first) && (last === undefined || day <= last))
    .map((value) => ({ value, label: formatDateTime(value).format('ddd l') }));
}
