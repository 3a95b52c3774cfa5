import { formatDateTime } from '@/core/time/formatDateTime';
import { currentDateLocale } from '@/core/time/locales/registry';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const WEEK = 7 * DAY;

const ENGLISH_WEEKS = ['1 week', '%d weeks'] as const;
const TRADITIONAL_WEEKS = ['1 週', '%d 週'] as const;

/** Languages that count in weeks, by their date locale. The others go on in days. */
const WEEKS: Readonly<Partial<Record<string, readonly [string, string]>>> = {
  en: ENGLISH_WEEKS,
  'en-gb': ENGLISH_WEEKS,
  'zh-tw': TRADITIONAL_WEEKS,
  'zh-hk': TRADITIONAL_WEEKS,
  'zh-cn': ['1 周', '%d 周'],
};

/** How long ago somebody wrote, as letters are dated: full units up to weeks, then the day. */
export function formatRelativeDate(date: Date | null | undefined): string {
  if (!date) return '';
  const { name, humane, relativeTime } = currentDateLocale();
  const ago = Date.now() - date.getTime();
  if (ago < MINUTE) return humane.justnow;
  if (ago >= 4 * WEEK) return formatDateTime(date).format('lyx');
  const past = (length: number, [one, many]: readonly [string, string]): string => {
    const count = Math.floor(ago / length);
    return relativeTime.past.replace('%s', count === 1 ? one : many.replace('%d', String(count)));
  };
  if (ago < HOUR) return past(MINUTE, [humane.m, humane.mm]);
  if (ago < DAY) return past(HOUR, [humane.h, humane.hh]);
  const weeks = ago < WEEK ? undefined : WEEKS[name];
  return weeks ? past(WEEK, weeks) : past(DAY, [humane.d, humane.dd]);
}
