import { currentDateLocale } from './locales/registry';
import type { UnitTexts } from './locales/types';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const MONTH = (365.25 / 12) * DAY;
const YEAR = 365.25 * DAY;

type Texts = Omit<UnitTexts, 'ss'>;

/** Up to which rounded amount a unit is used. Relative texts tell seconds without a count. */
const UNITS: ReadonlyArray<{ one: keyof Texts; many: keyof Texts; length: number; upTo: number }> = [
  { one: 's', many: 's', length: SECOND, upTo: 44 },
  { one: 'm', many: 'mm', length: MINUTE, upTo: 44 },
  { one: 'h', many: 'hh', length: HOUR, upTo: 21 },
  { one: 'd', many: 'dd', length: DAY, upTo: 25 },
  { one: 'M', many: 'MM', length: MONTH, upTo: 10 },
  { one: 'y', many: 'yy', length: YEAR, upTo: Number.POSITIVE_INFINITY },
];
const UNITS_FROM_MINUTES = UNITS.slice(1);

function amountText(texts: Texts, distance: number, units = UNITS): string {
  for (const { one, many, length, upTo } of units) {
    const amount = Math.max(1, Math.round(distance / length));
    if (amount <= upTo) return texts[amount === 1 ? one : many].replace('%d', String(amount));
  }
  return '';
}

/** The time between now and a moment: "in 5 minutes", "2 days ago". */
export function relativeText(milliseconds: number): string {
  const { relativeTime } = currentDateLocale();
  const frame = milliseconds > 0 ? relativeTime.future : relativeTime.past;
  return frame.replace('%s', amountText(relativeTime, Math.abs(milliseconds)));
}

/** The same for a moment of the same day, counted in minutes and hours; what is about now has words of its own. */
export function closeMomentText(milliseconds: number): string {
  const { humane, relativeTime } = currentDateLocale();
  const isAhead = milliseconds > 0;
  if (Math.abs(milliseconds) < humane.startFrom.value * SECOND) {
    return isAhead ? humane.soon.replace('%u', humane.ss.replace('%d', '').trim()) : humane.justnow;
  }
  const frame = isAhead ? relativeTime.future : relativeTime.past;
  return frame.replace('%s', amountText(humane, Math.abs(milliseconds), UNITS_FROM_MINUTES));
}
