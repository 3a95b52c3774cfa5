/**
 * The times that can be booked within opening hours, seen on the clock of the place.
 *
 * Opening hours come from places, schedules and brands' pages: weekly periods, and single days that
 * replace them. Whatever can't be read offers nothing.
 */
import { isValidDate, parseSlotValue, parseValueToDate, type Slot } from '@/core/time/dateValues';
import type { DateTime } from '@/core/time/formatDateTime';
import { parseTimeToMinutes } from '@/core/time/hourMinute';
import { getStartOfDayInTz, getWallClockInstantInTz, readClock } from '@/core/time/timeZone';
import { getField, getValue, isObject, listOf } from '@/core/util/objects';

export interface SlotRules {
  /** { periods, specific } */
  readonly availability: unknown;
  /** `slotDuration` and `leadTime` in minutes; no slot begins before `earliest`. */
  readonly config?: unknown;
  /** Days or slots that are taken. */
  readonly disabled?: unknown;
  /** The place's zone; none is the phone's. */
  readonly timeZone?: string;
}

export interface SlotDay {
  readonly date: Date;
  readonly isAvailable: boolean;
}

const DEFAULT_SLOT_MINUTES = 30;
const MINUTE = 60_000;
const MINUTES_A_DAY = 24 * 60;

/** A single day is written as text or as a record. */
function isDay(date: unknown, day: DateTime): boolean {
  if (typeof date === 'string') return date.slice(0, 10) === day.format('YYYY-MM-DD');
  if (isValidDate(date)) return day.isSame(date, 'day');
  return (
    isObject(date) && date.year === day.year() && date.month === day.month() + 1 && Number(date.day) === day.date()
  );
}

function periodsOf(availability: unknown, day: DateTime): readonly unknown[] {
  const single = listOf(getValue(availability, 'specific')).find((entry) => isDay(getValue(entry, 'date'), day));
  if (single) return listOf(getValue(single, 'periods'));
  const weekly = listOf(getValue(availability, 'periods'));
  return weekly.filter((period) => getValue(period, 'open.day') === day.day());
}

const minutesOf = (time: unknown): number | null =>
  typeof time === 'string' || typeof time === 'number' ? parseTimeToMinutes(time) : null;

/** From the opening to the closing minute of the day; past midnight it runs on. */
function spanOf(period: unknown): readonly [number, number] | null {
  const [open, close] = [minutesOf(getValue(period, 'open.time')), minutesOf(getValue(period, 'close.time'))];
  if (open === null || close === null) return null;
  return [open, close > open ? close : close + MINUTES_A_DAY];
}

function isTaken(slot: Slot, disabled: unknown, day: DateTime): boolean {
  return listOf(disabled).some((entry) => {
    const taken = parseSlotValue(entry);
    return taken ? slot.startTime < taken.endTime && slot.endTime > taken.startTime : isDay(entry, day);
  });
}

const positive = (source: unknown, name: string): number => Math.max(getField(source, name, 'number') ?? 0, 0);

export function generateSlotsForDay(
  { availability, config, disabled, timeZone }: SlotRules,
  date: Date,
): readonly Slot[] {
  const day = readClock(date, timeZone).startOf('day');
  const length = (positive(config, 'slotDuration') || DEFAULT_SLOT_MINUTES) * MINUTE;
  const soonest = Date.now() + positive(config, 'leadTime') * MINUTE;
  const earliest = parseValueToDate(getValue(config, 'earliest'))?.getTime() ?? 0;
  const from = Math.max(soonest, earliest);

  const slots = new Map<number, Slot>();
  for (const period of periodsOf(availability, day)) {
    const span = spanOf(period);
    if (!span) continue;
    // By the clock on the wall: a day on which clocks change has 23 or 25 hours.
    const [opens, closes] = span.map((minutes) =>
      getWallClockInstantInTz(date, Math.floor(minutes / 60), minutes % 60, timeZone).getTime(),
    );
    if (opens === undefined || closes === undefined) continue;
    for (let start = opens; start + length <= closes; start += length) {
      const slot = { startTime: new Date(start), endTime: new Date(start + length) };
      if (start >= from && !isTaken(slot, disabled, day)) slots.set(start, slot);
    }
  }
  return [...slots.values()].sort((one, other) => one.startTime.getTime() - other.startTime.getTime());
}

export function getDays(rules: SlotRules, maxDays: number): readonly SlotDay[] {
  const today = readClock(new Date(), rules.timeZone).startOf('day');
  return Array.from({ length: Math.max(maxDays, 1) }, (_, index) => {
    const date = today.add(index, 'day').toDate();
    return { date, isAvailable: generateSlotsForDay(rules, date).length > 0 };
  });
}

/** The day of the earlier choice, else the wished one, else the first on which anything is free. */
export function getInitialDate(
  available: readonly Date[],
  wished: { readonly initialDate?: unknown; readonly value?: unknown; readonly timeZone?: string },
): Date {
  const { initialDate, value, timeZone } = wished;
  const wishes = [parseSlotValue(value)?.startTime, parseValueToDate(initialDate)];
  for (const wish of wishes) {
    const day = wish && available.find((date) => readClock(date, timeZone).isSame(wish, 'day'));
    if (day) return day;
  }
  return available[0] ?? getStartOfDayInTz(new Date(), timeZone);
}
