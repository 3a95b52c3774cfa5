/**
 * Dates and times as forms store them, and their texts: a date is ISO text or
 * { year, month, day }, a time four digits of the local clock, a moment ISO text, and a slot has
 * a `startTime` and an `endTime`. Stored values come from other versions and from the server, so
 * whatever cannot be read counts as none.
 */
import { isObject } from '@/core/util/objects';
import { type DateTime, formatDateTime } from './formatDateTime';
import { hhmmToHourMin, isValidHHMM } from './hourMinute';

export type DateValueType = 'date' | 'time' | 'datetime';

/** `month` is 1 to 12. */
interface DateDetail {
  readonly year: number;
  readonly month: number;
  readonly day: number;
}

export interface Slot {
  readonly startTime: Date;
  readonly endTime: Date;
}

interface FormattedDate {
  readonly formattedValue: string;
  readonly originalValue?: unknown;
}

/** The day with its year, the time, or both; in the language of the app. */
const DISPLAY_PATTERNS: Readonly<Record<DateValueType, string>> = { date: 'll', time: 'LT', datetime: 'LL' };

export const isValidDate = (value: unknown): value is Date => value instanceof Date && !Number.isNaN(value.getTime());

export const toDateDetail = (date: Date): DateDetail => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
});

function dateOfDetail({ year, month, day }: Readonly<Record<string, unknown>>): Date | null {
  const [y, m, d] = [year, month, day].map(Number);
  if (!y || !m || !d) return null;
  const date = new Date(y, m - 1, d);
  // The thirtieth of February is no day, though the platform makes one of it.
  return date.getMonth() === m - 1 && date.getDate() === d ? date : null;
}

/** The platforms make dates of far more texts, each of others. */
const ISO_TEXT = /^\d{4}-\d{2}-\d{2}/;

function dateOfText(text: string): Date | null {
  if (ISO_TEXT.test(text)) return formatDateTime(text).toDate();
  if (!isValidHHMM(text)) return null;
  const { hour, min } = hhmmToHourMin(text);
  return formatDateTime().startOf('day').hour(hour).minute(min).toDate();
}

/** A time of day is read as that time today. */
export function parseValueToDate(value: unknown): Date | null {
  const date = typeof value === 'string' ? dateOfText(value) : isObject(value) ? dateOfDetail(value) : value;
  return isValidDate(date) ? date : null;
}

export function parseSlotValue(value: unknown): Slot | null {
  if (!isObject(value)) return null;
  const [startTime, endTime] = [value.startTime, value.endTime].map(parseValueToDate);
  return startTime && endTime ? { startTime, endTime } : null;
}

export function formatDateTimeDisplay(
  value: unknown,
  type: DateValueType,
  { placeholder = '', displayFormat }: { placeholder?: string; displayFormat?: string } = {},
): string {
  const date = parseValueToDate(value);
  return date ? formatDateTime(date).format(displayFormat || DISPLAY_PATTERNS[type]) : placeholder;
}

export const formatDateTimeValue = (
  value: unknown,
  config: { readonly displayFormat?: string } | undefined,
  type: DateValueType,
): FormattedDate => ({
  formattedValue: formatDateTimeDisplay(value, type, { displayFormat: config?.displayFormat }),
  originalValue: value ?? undefined,
});

const timesOf = (start: DateTime, end: DateTime, isRange: boolean): string =>
  isRange ? formatDateTime.getTimePeriod(start, end) : start.format('LTX');

export function formatSlotValue(
  value: unknown,
  { view = 'datetime', showTimeRange = true }: { view?: DateValueType; showTimeRange?: boolean } = {},
): FormattedDate {
  const slot = parseSlotValue(value);
  if (!slot) return { formattedValue: '', originalValue: value ?? undefined };
  const [start, end] = [formatDateTime(slot.startTime), formatDateTime(slot.endTime)];
  const times = timesOf(start, end, showTimeRange);
  const texts: Readonly<Record<DateValueType, () => string>> = {
    date: () => start.format('lyx'),
    time: () => times,
    // The language says how a day and a time go together; the one time becomes the two.
    datetime: () => start.format('LYX').replace(start.format('LTX'), times),
  };
  return { formattedValue: texts[view](), originalValue: value };
}
