/**
 * Moments as seen in a place's own time zone. A zone that the platform doesn't know is answered
 * in local time: opening hours that are a little off beat none at all.
 */
import { logger } from '@/core/log/logger';
import { type DateTime, formatDateTime } from './formatDateTime';

const log = logger('Timezone');

/** By the number of the day: 0 is Sunday. */
export const DAY_NAMES = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
type DayName = (typeof DAY_NAMES)[number];

function onClockOf(date: Date, zone: string, keepClockTime = false): DateTime | null {
  try {
    return formatDateTime(date).tz(zone, keepClockTime);
  } catch (cause) {
    log.warn(`Invalid timezone '${zone}', falling back to local time`, undefined, cause);
    return null;
  }
}

type GivenZone = string | null | undefined;

/** What the clock of a place shows at a moment; without a zone, the clock of the device. So do all below. */
export const readClock = (date: Date, zone?: GivenZone): DateTime =>
  (zone && onClockOf(date, zone)) || formatDateTime(date);

/** A date whose local fields are what the zone's clock shows. */
export function convertToTimezone(date: Date, zone?: GivenZone): Date {
  const at = zone && onClockOf(date, zone);
  if (!at) return date;
  return new Date(at.year(), at.month(), at.date(), at.hour(), at.minute(), at.second(), at.millisecond());
}

/** The moment at which the zone's clock shows the local fields of the date. */
export const reinterpretWallClockAsTz = (date: Date, zone?: GivenZone): Date =>
  (zone && onClockOf(date, zone, true)?.toDate()) || date;

/** 0 is Sunday. */
export const getDayOfWeekInTz = (date: Date, zone?: GivenZone): number => readClock(date, zone).day();

export const getDayNameInTimezone = (date: Date, zone?: GivenZone): DayName =>
  DAY_NAMES[getDayOfWeekInTz(date, zone)] ?? 'sunday';

export const getTimeInTimezone = (date: Date, zone?: GivenZone): string => readClock(date, zone).format('HHmm');

export const toYYYYMMDDInTz = (date: Date, zone?: GivenZone): string => readClock(date, zone).format('YYYY-MM-DD');

export const getStartOfDayInTz = (date: Date, zone?: GivenZone): Date => readClock(date, zone).startOf('day').toDate();

export const addDaysInTz = (date: Date, days: number, zone?: GivenZone): Date =>
  readClock(date, zone).add(days, 'day').toDate();

/** The moment at which the zone's clock shows a time on the date's day; hours from 24 on run into the days after. */
export const getWallClockInstantInTz = (date: Date, hours: number, minutes: number, zone?: GivenZone): Date =>
  readClock(date, zone)
    .startOf('day')
    .add(Math.floor(hours / 24), 'day')
    .hour(hours % 24)
    .minute(minutes)
    .toDate();

export function isValidTimezone(zone: string): boolean {
  try {
    formatDateTime('2024-01-01T12:00:00Z').tz(zone);
    return true;
  } catch {
    return false;
  }
}
