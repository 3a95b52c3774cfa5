import { type DateTimeInput, formatDateTime } from './formatDateTime';
import { currentDateLocale } from './locales/registry';

/**
 * A short text for the time from `start` to `end` as seen from `now`: "Aug 17 - Aug 19" or, with
 * times of day, "Tomorrow, 9am - 5pm". Today needs no name when the times say enough.
 */
export function getHumanePeriod(
  start: DateTimeInput,
  end: DateTimeInput,
  now: DateTimeInput = Date.now(),
  withTimes = false,
): string {
  const { calendar, period } = currentDateLocale();
  const from = formatDateTime(start);
  const to = formatDateTime(end);
  const isOneDay = from.isSame(to, 'day');

  const fullPatterns = () => {
    if (isOneDay) return from.hour() < 12 === to.hour() < 12 ? period.sameMeridiem : period.sameDay;
    if (from.isSame(to, 'month')) return period.sameMonth;
    return from.isSame(to, 'year') ? period.sameYear : period.others;
  };
  const patterns = fullPatterns();
  let startPattern = withTimes ? patterns.startTime : patterns.startDate;
  const endPattern = withTimes ? patterns.endTime : patterns.endDate;

  const daysAhead = from.daysFrom(now);
  if (isOneDay && Math.abs(daysAhead) <= period.daysToCalendar) {
    const day = [calendar.lastDay, calendar.sameDay, calendar.nextDay][daysAhead + 1] ?? calendar.sameElse;
    const isNameNeeded = !withTimes || daysAhead !== 0 || period.showSameDayToday;
    const dayAndTime = isNameNeeded ? calendar.timeFormat.replace('%c', day) : 'LTX';
    startPattern = withTimes ? dayAndTime : day;
  }
  const startText = from.format(startPattern);
  return endPattern ? patterns.format.replace('%ds', startText).replace('%de', to.format(endPattern)) : startText;
}
