/** 12/24/2026, 2026/12/24 or 2026-12-24, perhaps with a time. */
const DAY = /^(?:(\d{1,2})\/(\d{1,2})\/(\d{4})|(\d{4})[-/](\d{1,2})[-/](\d{1,2}))/;
/** Milliseconds that have become a text on their way through a code or a placeholder. */
const COUNTED = /^\d{12,}$/;
/** A whole day, perhaps with a time, also behind a space. */
const ISO = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}:?\d{2})?)?$/;
/** As HTTP writes it, and `Date` itself. */
const WRITTEN_OUT = /\bGMT\b/;
const TIME = /^,? (\d{1,2}):(\d{2})(?::(\d{2}))?(?: ?([ap])m)?$/i;

/** As browsers do, it takes them for local times. */
function readLoosely(text: string): number {
  const [all = '', month, day, year, yearFirst, monthAfter, dayAfter] = DAY.exec(text) ?? [];
  const rest = text.slice(all.length);
  const time = rest ? TIME.exec(rest) : [];
  if (!all || !time) return Number.NaN;
  const [, hour = 0, minute = 0, second = 0, half] = time;
  const hours = half ? (Number(hour) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hour);
  const [y, m, d] = [year ?? yearFirst, month ?? monthAfter, day ?? dayAfter].map(Number) as [number, number, number];
  const date = new Date(y, m - 1, d, hours, Number(minute), Number(second));
  return date.getMonth() === m - 1 ? date.getTime() : Number.NaN;
}

/** The phone's script engine takes a thirteenth month for the next year's first. */
function readIso(text: string): number {
  const day = text.slice(0, 10);
  const start = Date.parse(day);
  const isInCalendar = !Number.isNaN(start) && new Date(start).toISOString().startsWith(day);
  return isInCalendar ? Date.parse(text.replace(' ', 'T')) : Number.NaN;
}

/**
 * Milliseconds since the epoch of a date that servers, brands or pages have written; not a number when it is none.
 * Browsers read far more by themselves than the phone's script engine, and that takes a plain number for a year.
 */
export function readTime(value: unknown): number {
  if (typeof value === 'number') return value;
  if (value instanceof Date) return value.getTime();
  if (typeof value !== 'string') return Number.NaN;
  if (COUNTED.test(value)) return Number(value);
  const text = value.trim();
  if (ISO.test(text)) return readIso(text);
  return WRITTEN_OUT.test(text) ? Date.parse(text) : readLoosely(text);
}

/** The same as a date; nothing for what is neither a text nor a number. */
export const readDate = (value: unknown): Date | undefined =>
  typeof value === 'string' || typeof value === 'number' ? new Date(readTime(value)) : undefined;
