/** 12/24/2026, 2026/12/24 or 2026-12-24, perhaps with a time. */
const DAY = /^(?:(\d{1,2})\/(\d{1,2})\/(\d{4})|(\d{4})[-/](\d{1,2})[-/](\d{1,2}))/;
/** Milliseconds that have become a text on their way through a code or a placeholder. */
const COUNTED = /^\d{12,}$/;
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

/**
 * Milliseconds since the epoch of a date that servers, brands or pages have written; not a number when it is none.
 * Browsers read far more than ISO texts by themselves, the phone's script engine doesn't.
 */
export function readTime(value: unknown): number {
  if (typeof value === 'number') return value;
  if (value instanceof Date) return value.getTime();
  if (typeof value !== 'string') return Number.NaN;
  if (COUNTED.test(value)) return Number(value);
  const time = Date.parse(value);
  return Number.isNaN(time) ? readLoosely(value.trim()) : time;
}
