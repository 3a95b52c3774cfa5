import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import type { PlaceOpeningHoursPeriod, PlaceOpeningHoursSpecific } from '@/data/records/places/place';
import { getOpeningStatus } from '../openingHours';
import {
  ALL_DAY,
  findFaults,
  groupPeriodsBySchedule,
  saveSpecial,
  saveWeekly,
  writeDate,
  writeDays,
  writeSchedule,
} from './schedule';

beforeAll(() => globalI18nManager.init());

const on = (days: readonly number[], open: number, close: number, busy?: number): PlaceOpeningHoursPeriod[] =>
  days.map((day) => ({
    open: { day, time: open },
    close: { day, time: close },
    ...(busy && { busy: { day, time: busy } }),
  }));
const OFFICE = { open: 900, close: 1800 };

it('groups days that are alike, also closed ones, a Sunday that is 0 and times that are texts', () => {
  const sunday = { open: { day: 0, time: '10:00' }, close: { day: 0, time: '1400' } };
  const groups = groupPeriodsBySchedule([
    ...on([1, 2, 3], 900, 1800, 1200),
    ...on([4], 900, 1800),
    ...on([6], 1000, 1400),
    sunday,
  ]);
  expect(groups.map(({ days }) => days)).toEqual([[1, 2, 3], [4], [5], [6, 7]]);
  expect(groupPeriodsBySchedule([])).toEqual([]);
});

it.each([
  { why: 'takes a day out', former: [1, 2], days: [1], left: ['1 900', '6 1000', '0 1000'] },
  {
    why: 'replaces what a day had, whichever way its Sunday is written',
    former: [],
    days: [7],
    left: ['1 900', '2 900', '6 1000', '7 900'],
  },
  { why: 'removes all', former: [1, 2], days: [], left: ['6 1000', '0 1000'] },
])('$why', ({ former, days, left }) => {
  const week = [...on([1, 2], 900, 1700), ...on([6, 0], 1000, 1400)];
  const saved = saveWeekly(week, former, { days, schedule: [OFFICE] });
  expect(saved.map(({ open }) => `${open.day} ${open.time}`)).toEqual(left);
});

it('keeps the break of a period that is saved again', () => {
  const [group] = groupPeriodsBySchedule(on([1], 900, 1800, 1200));
  expect(group && saveWeekly([], [], { ...group, days: [2] })[0]?.busy).toEqual({ day: 2, time: 1200 });
});

it('lets a new special day count, whatever was there before', () => {
  const christmas = { year: 0, month: 12, day: 24 };
  const day = { year: 2026, month: 12, day: 24 };
  const old: PlaceOpeningHoursSpecific[] = [
    { date: christmas, periods: [] },
    { date: { ...day }, periods: [] },
  ];
  const saved = saveSpecial(old, undefined, day, [OFFICE]);
  expect(saved.map(({ date }) => date)).toEqual([day, christmas]);
  const checkDate = new Date(2026, 11, 24, 12);
  expect(getOpeningStatus({ specific: saved }, { checkDate }).isOpen).toBe(true);
  expect(saveSpecial(saved, saved[0], { ...day, day: 25 }, []).map(({ date }) => date.day)).toEqual([25, 24]);
});

it.each([
  { schedule: [OFFICE], faults: 0 },
  { schedule: [OFFICE, { open: 1800, close: 200 }], faults: 0 },
  { schedule: [OFFICE, { open: 1730, close: 2000 }], faults: 1 },
  { schedule: [{ open: 900, close: 900 }], faults: 1 },
  { schedule: [ALL_DAY], faults: 0 },
])('finds $faults faults in $schedule', ({ schedule, faults }) => {
  expect(findFaults(schedule, translate)).toHaveLength(faults);
});

it('writes days, dates and hours as people say them', () => {
  expect(
    [
      [1, 2, 3, 4, 5],
      [6, 7],
      [1, 3],
      [7, 6, 5, 4, 3, 2, 1],
    ].map((days) => writeDays(days, translate)),
  ).toEqual(['Mon-Fri', 'Sat, Sun', 'Mon, Wed', 'Every day']);
  const dates = [
    { year: 2026, month: 12, day: 24 },
    { year: 0, month: 12, day: 24 },
    { year: 0, month: 0, day: 1 },
    { year: 2026, month: 6, day: 0 },
  ];
  expect(dates.map((date) => writeDate(date, translate))).toEqual([
    'Dec 24, 2026',
    'Dec 24, every year',
    'Day 1 of every month',
    'June 2026',
  ]);
  expect(
    [[OFFICE], [], [{ open: 0, close: 0 }], [{ open: 2200, close: 200 }]].map((one) => writeSchedule(one, translate)),
  ).toEqual(['9am - 6pm', 'Closed', 'Open 24 hours', '10pm - 2am (next day)']);
});

afterEach(() => jest.useRealTimers());

it('writes the usual hours on the night that skips one of them, too', () => {
  jest.useFakeTimers({ now: new Date(2027, 2, 28) });
  expect(writeSchedule([{ open: 200, close: 300 }], translate)).toBe('2am - 3am');
});
