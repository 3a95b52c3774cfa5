/** Opening hours as they are edited: days that have the same hours together, each special day for itself. */
import { listTexts, type Translate } from '@/core/i18n/translate';
import { formatDateTime } from '@/core/time/formatDateTime';
import { normalizeTimeInput, parseTimeToMinutes } from '@/core/time/hourMinute';
import type { OpeningHours, PlaceOpeningHoursPeriod, PlaceOpeningHoursSpecific } from '@/data/records/places/place';
import { formatOpeningTimes, toOpeningTimes } from './openingTimes';

/** Without its day, which belongs to the card around it. */
export interface EditedPeriod {
  readonly open: number;
  /** 0 ends the day. */
  readonly close: number;
  readonly busy?: PlaceOpeningHoursPeriod['busy'];
}
export type Schedule = readonly EditedPeriod[];
type CalendarDate = PlaceOpeningHoursSpecific['date'];

/** Monday to Sunday, as records write them that were edited here. */
export const WEEK = [1, 2, 3, 4, 5, 6, 7] as const;
const SUNDAY = 7;
const END_OF_DAY = 2400;
const DAY = 1440;

export const ALL_DAY: EditedPeriod = { open: 0, close: END_OF_DAY };
export const USUAL_HOURS: EditedPeriod = { open: 900, close: 1800 };

const minutesOf = (time: number): number => parseTimeToMinutes(time);
const sameDay = (one: number, other: number): boolean => one % SUNDAY === other % SUNDAY;

export const isAllDay = (schedule: Schedule): boolean =>
  schedule.length === 1 && schedule[0]?.open === 0 && [0, END_OF_DAY].includes(schedule[0].close);

export function toSchedule(periods: readonly PlaceOpeningHoursPeriod[] | null | undefined): Schedule {
  return (periods ?? [])
    .filter(({ open }) => open)
    .map(({ open, close, busy }) => ({
      open: Number(normalizeTimeInput(open.time)),
      close: Number(normalizeTimeInput(close?.time ?? END_OF_DAY)),
      ...(busy && { busy }),
    }));
}

const toPeriods = (schedule: Schedule, day: number): PlaceOpeningHoursPeriod[] =>
  schedule.map(({ open, close, busy }) => ({
    open: { day, time: open },
    close: { day, time: close },
    ...(busy && { busy: { ...busy, day } }),
  }));

export interface WeeklyGroup {
  readonly days: readonly number[];
  readonly schedule: Schedule;
}

/** Days without hours are closed, unless none has any: then nobody has said anything yet. */
export function groupPeriodsBySchedule(periods: readonly PlaceOpeningHoursPeriod[]): WeeklyGroup[] {
  const groups = new Map<string, { days: number[]; schedule: Schedule }>();
  if (toSchedule(periods).length === 0) return [];
  for (const day of WEEK) {
    const schedule = toSchedule(periods.filter(({ open }) => open && sameDay(open.day, day)));
    // A break also names its day, which differs.
    const key = JSON.stringify(schedule.map(({ open, close, busy }) => [open, close, busy?.time]));
    const group = groups.get(key) ?? { days: [], schedule };
    group.days.push(day);
    groups.set(key, group);
  }
  return [...groups.values()];
}

/** Days that were taken out of a group lose their hours, days that were added lose those they had elsewhere. */
export function saveWeekly(
  periods: readonly PlaceOpeningHoursPeriod[],
  formerDays: readonly number[],
  { days, schedule }: WeeklyGroup,
): PlaceOpeningHoursPeriod[] {
  const touched = [...formerDays, ...days];
  const kept = periods.filter(({ open }) => open && !touched.some((day) => sameDay(open.day, day)));
  const timeOf = ({ open }: PlaceOpeningHoursPeriod): number => Number(normalizeTimeInput(open.time));
  const dayOf = ({ open }: PlaceOpeningHoursPeriod): number => open.day % SUNDAY || SUNDAY;
  return [...kept, ...days.flatMap((day) => toPeriods(schedule, day))].sort(
    (one, other) => dayOf(one) - dayOf(other) || timeOf(one) - timeOf(other),
  );
}

/** Brands send special days without a date, too. They mean no day. */
export const datedDays = (hours: OpeningHours | null | undefined): PlaceOpeningHoursSpecific[] =>
  (hours?.specific ?? []).filter(({ date }) => date);

const isSameDate = (one: CalendarDate, other: CalendarDate): boolean =>
  one.year === other.year && one.month === other.month && one.day === other.day;
const isFullDate = ({ year, month, day }: CalendarDate): boolean => year > 0 && month > 0 && day > 0;

/** The first entry that fits a day decides: a date has one entry, and single days stand before those that repeat. */
export function saveSpecial(
  entries: readonly PlaceOpeningHoursSpecific[],
  former: PlaceOpeningHoursSpecific | undefined,
  date: CalendarDate,
  schedule: Schedule,
): PlaceOpeningHoursSpecific[] {
  const next = { date, periods: toPeriods(schedule, 0) };
  const at = former ? entries.indexOf(former) : -1;
  const placed = at < 0 ? [...entries, next] : entries.map((entry, index) => (index === at ? next : entry));
  const others = placed.filter((entry) => entry === next || !isSameDate(entry.date, date));
  return [...others.filter((entry) => isFullDate(entry.date)), ...others.filter((entry) => !isFullDate(entry.date))];
}

const writeTime = (minutes: number): string => formatDateTime(new Date(2024, 0, 1, 0, minutes)).format('LT');

/** What is wrong with hours, in words; nothing when they can be kept. */
export function findFaults(schedule: Schedule, t: Translate): string[] {
  const spans = schedule.map((period) => {
    const [from, to] = [minutesOf(period.open), minutesOf(period.close) || DAY];
    return { period, from, to: to < from ? to + DAY : to };
  });
  const same = spans
    .filter(({ from, to }) => from === to)
    .map(({ from }) => t('places.openingHours.sameTimes', { time: writeTime(from) }));
  const sorted = [...spans].sort((one, other) => one.from - other.from);
  const overlaps = sorted.flatMap((span, index) => {
    const next = sorted[index + 1];
    if (!next || next.from >= span.to) return [];
    const [first, second] = [span, next].map(({ period }) => writeSchedule([period], t));
    return t('places.openingHours.overlap', { first, second });
  });
  return [...same, ...overlaps];
}

export const sortSchedule = (schedule: Schedule): Schedule => [...schedule].sort((one, other) => one.open - other.open);

export function writeSchedule(schedule: Schedule, t: Translate): string {
  if (schedule.length === 0) return t('places.openingHours.closed');
  if (isAllDay(schedule)) return t('places.detail.open24Hours');
  return listTexts(...schedule.map(({ open, close }) => formatOpeningTimes(toOpeningTimes(open, close))));
}

/** 1 January 2024 was a Monday. */
export const nameOfDay = (day: number): string => formatDateTime(new Date(2024, 0, day)).format('ddd');

/** Days in a row as "Mon-Fri". */
export function writeDays(days: readonly number[], t: Translate): string {
  if (days.length === WEEK.length) return t('places.openingHours.everyDay');
  const runs: Array<[number, number]> = [];
  for (const day of [...days].sort((one, other) => one - other)) {
    const last = runs.at(-1);
    if (last?.[1] === day - 1) last[1] = day;
    else runs.push([day, day]);
  }
  const names = runs.flatMap(([from, to]) => {
    if (from === to) return nameOfDay(from);
    // Two days in a row are no range yet.
    return to === from + 1 ? [nameOfDay(from), nameOfDay(to)] : `${nameOfDay(from)}-${nameOfDay(to)}`;
  });
  return listTexts(...names);
}

/** The next day that a date means, which may leave out its year, month or day. */
export function toDate({ year, month, day }: CalendarDate): Date {
  const today = new Date();
  return new Date(year || today.getFullYear(), (month || today.getMonth() + 1) - 1, day || 1);
}

export function writeDate(date: CalendarDate, t: Translate): string {
  const { year, month, day } = date;
  const at = formatDateTime(toDate(date));
  if (!month) return day ? t('places.openingHours.monthly', { day }) : t('places.openingHours.everyDay');
  const text = at.format(day ? (year ? 'll' : 'l') : year ? 'MMMM YYYY' : 'MMMM');
  return year ? text : t('places.openingHours.yearly', { date: text });
}
