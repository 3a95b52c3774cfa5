import type { DateLocale } from './types';

const SINGLE_DAY = { startDate: 'lyx', endDate: '', startTime: 'LYX', endTime: 'LTX', format: '%ds - %de' };

/** Ranges as most languages write them; `firstDay` is how the first day of a range within one month is written. */
export const periodPatterns = (firstDay: string): DateLocale['period'] => ({
  daysToCalendar: 1,
  showSameDayToday: false,
  sameYear: { startDate: 'l', endDate: 'lyx', startTime: 'LYX', endTime: 'LYX', format: '%ds - %de' },
  sameMonth: { startDate: firstDay, endDate: 'lyx', startTime: 'LYX', endTime: 'LYX', format: '%ds - %de' },
  sameDay: SINGLE_DAY,
  sameMeridiem: SINGLE_DAY,
  others: { startDate: 'll', endDate: 'll', startTime: 'LL', endTime: 'LL', format: '%ds - %de' },
});

const OPENING = { startTime: 'LTX', endTime: 'LTX', format: '%ds - %de' };

export const openingPatterns = (words: {
  nextDay: string;
  open24Hours: string;
  closed: string;
}): DateLocale['timePeriod'] => ({
  ...words,
  sameDay: OPENING,
  sameMeridiem: OPENING,
  crossDay: { ...OPENING, format: '%ds - %de (%nextDay)' },
});

/** From when a moment is told in units, in calendar words, or as a date. */
export const HUMANE_LIMITS = {
  daysToRelative: 0,
  daysToCalendar: 1,
  skipFromUnit: 'second',
  startFrom: { value: 30, unit: 'second' },
} as const;
