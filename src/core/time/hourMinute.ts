/**
 * Times of day as four digits, "0930" in text and 930 as a number. "2400" is the midnight that
 * closes a day.
 */
const VALID = /^(?:[01]\d|2[0-3])[0-5]\d$/;

const fourDigits = (value: unknown): string => String(value).padStart(4, '0');

export const isValidHHMM = (text: string): boolean => VALID.test(text);

export const addZero = (value: number): string => (value < 10 ? `0${value}` : String(value));

export const hhmm = (hour = 0, minute = 0): string => addZero(hour) + addZero(minute);

export const dateToHhmm = (date: Date): string => hhmm(date.getHours(), date.getMinutes());

export const dateToHhmmWithColon = (date: Date): string => `${addZero(date.getHours())}:${addZero(date.getMinutes())}`;

/** A valid four-digit time or "2400" from whatever a form or a record holds; "0000" when it is no time. */
export function normalizeTimeInput(value: unknown): string {
  if (value instanceof Date) return dateToHhmm(value);
  const text = typeof value === 'number' ? String(Math.trunc(value)) : value;
  if (typeof text !== 'string') return '0000';
  const digits = fourDigits(text.replace(/\D/g, '')).slice(-4);
  return isValidHHMM(digits) || digits === '2400' ? digits : '0000';
}

export const formatTimeNumber = (value: number): string => fourDigits(value);

/** "0930" as "09:30". */
export function formatTimeForDisplay(value: string | number): string {
  const digits = fourDigits(value);
  return `${digits.slice(0, 2)}:${digits.slice(2, 4)}`;
}

export const hhmmToHourMin = (text: string): { hour: number; min: number } => ({
  hour: Number(text.slice(0, -2)),
  min: Number(text.slice(-2)),
});

export const numberToHhmmString = formatTimeNumber;

/** Without a four-character text the fallback, nine in the morning unless given. */
export const hhmmStringToNumber = (text: string | null | undefined, fallback = 900): number =>
  text?.length === 4 ? Number.parseInt(text.slice(0, 2), 10) * 100 + Number.parseInt(text.slice(2), 10) : fallback;

/** Moves a time. The hour runs on past 24, so that the caller can tell the next day. */
export function calculateHhmm(text: string, hours: number, minutes: number): string {
  const { hour, min } = hhmmToHourMin(text);
  const total = min + (minutes || 0);
  return hhmm(hour + Math.floor(total / 60) + (hours || 0), total - Math.floor(total / 60) * 60);
}

/** Minutes between two times, in either order. */
export const hhmmDiff = (a: string, b: string): number => Math.abs(parseTimeToMinutes(a) - parseTimeToMinutes(b));

export const parseDuration = (totalMinutes: number): { hours: number; minutes: number; totalMinutes: number } => ({
  hours: Math.floor(totalMinutes / 60),
  minutes: totalMinutes % 60,
  totalMinutes,
});

export function parseTime(value: string | number): { hours: number; minutes: number } {
  if (typeof value === 'number') return { hours: Math.floor(value / 100), minutes: value % 100 };
  const digits = value.length === 4 && !value.includes(':') ? value : normalizeTimeInput(value);
  return { hours: Number.parseInt(digits.slice(0, 2), 10), minutes: Number.parseInt(digits.slice(2), 10) };
}

export function parseTimeToMinutes(value: string | number): number {
  const { hours, minutes } = parseTime(value);
  return hours * 60 + minutes;
}

/** Sunday is 7 there; a day that is none counts as Sunday. */
export const toIsoDay = (weekday: number): number => weekday || 7;
