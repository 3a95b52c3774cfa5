import type { OpeningHours, Place, PlaceOpeningHoursPeriod } from '@/data/records/places/place';
import {
  formatTime,
  getDayName,
  getMinutesToClose,
  getOpeningStatus,
  getOpeningStatusText,
  getOpeningStatusTextWithDay,
  getPeriodsForDate,
  isLateNightPeriod,
  isTimeInRange,
  parseTimeToDate,
  selectFulfillmentHours,
  toHoursFulfillmentType,
} from './openingHours';

type Time = number | string;
const period = (day: number, opens: Time, closes?: Time): PlaceOpeningHoursPeriod => ({
  open: { day, time: opens },
  ...(closes !== undefined && { close: { day, time: closes } }),
});
const weekly = (...periods: PlaceOpeningHoursPeriod[]): OpeningHours => ({ periods });

const [MON, FRI, SAT, SUN] = [1, 5, 6, 7];
/** 8 June 2026 is a Monday. */
const at = (weekday: number, time: string): Date => new Date(`2026-06-${String(7 + weekday).padStart(2, '0')}T${time}`);
const clockOf = (date: Date | undefined): string | undefined =>
  date && `${date.getMonth() + 1}/${date.getDate()} ${date.toTimeString().slice(0, 5)}`;

function read(hours: OpeningHours, checkDate: Date, options = {}): string {
  const { status, nextCloseTime, nextOpenTime, currentPeriod } = getOpeningStatus(hours, { checkDate, ...options });
  return [status, currentPeriod?.is24Hours ? 'all day' : clockOf(nextCloseTime ?? nextOpenTime)]
    .filter(Boolean)
    .join(' ');
}

const office = weekly(period(MON, 900, 1700));
const halves = weekly(period(MON, 1400, 1800), period(MON, 900, 1200));
const bar = weekly(period(FRI, 2000, 200));
const barAndShop = weekly(period(FRI, 2000, 200), period(SAT, 900, 1700));
const closedOn = (day: number, hours: OpeningHours): OpeningHours => ({
  ...hours,
  specific: [{ date: { year: 2026, month: 6, day }, periods: [] }],
});

it.each([
  { why: 'before it opens', hours: office, when: at(MON, '08:59'), answer: 'closed 6/8 09:00' },
  { why: 'in the middle of the day', hours: office, when: at(MON, '16:29'), answer: 'open 6/8 17:00' },
  { why: 'half an hour before the end', hours: office, when: at(MON, '16:30'), answer: 'closing_soon 6/8 17:00' },
  { why: 'at the end', hours: office, when: at(MON, '17:00'), answer: 'closed 6/15 09:00' },
  { why: 'between two openings', hours: halves, when: at(MON, '13:00'), answer: 'closed 6/8 14:00' },
  { why: 'before the first, which is listed last', hours: halves, when: at(MON, '08:00'), answer: 'closed 6/8 09:00' },
  {
    why: 'with two openings that meet',
    hours: weekly(period(MON, 900, 1200), period(MON, 1200, 1800)),
    when: at(MON, '11:50'),
    answer: 'open 6/8 18:00',
  },
  { why: 'without a close', hours: weekly(period(MON, 900)), when: at(MON, '23:45'), answer: 'closing_soon 6/9 00:00' },
  {
    why: 'with a close at midnight in text',
    hours: weekly(period(MON, '09:00', '00:00')),
    when: at(MON, '21:00'),
    answer: 'open 6/9 00:00',
  },
  {
    why: 'until half past midnight, in text',
    hours: weekly(period(MON, '09:00', '00:30')),
    when: at(MON, '23:00'),
    answer: 'open 6/9 00:30',
  },
  { why: 'all day', hours: weekly(period(MON, '0000', 0)), when: at(MON, '12:00'), answer: 'open all day' },
  { why: 'long before a late night', hours: bar, when: at(FRI, '01:00'), answer: 'closed 6/12 20:00' },
  { why: 'in a late night', hours: bar, when: at(FRI, '23:00'), answer: 'open 6/13 02:00' },
  { why: 'after its midnight', hours: bar, when: at(SAT, '01:45'), answer: 'closing_soon 6/13 02:00' },
  { why: 'the evening after', hours: bar, when: at(SAT, '21:00'), answer: 'closed 6/19 20:00' },
  {
    why: 'after midnight before a day of its own',
    hours: barAndShop,
    when: at(SAT, '01:00'),
    answer: 'open 6/13 02:00',
  },
  { why: 'on that day', hours: barAndShop, when: at(SAT, '10:00'), answer: 'open 6/13 17:00' },
  { why: 'after a night that fell out', hours: closedOn(12, bar), when: at(SAT, '01:00'), answer: 'closed 6/19 20:00' },
  { why: 'before a special day', hours: closedOn(13, bar), when: at(FRI, '23:00'), answer: 'open 6/13 00:00' },
  {
    why: 'after a special night',
    hours: { specific: [{ date: { year: 0, month: 6, day: 12 }, periods: [period(0, 2000, 200)] }] },
    when: at(SAT, '01:00'),
    answer: 'open 6/13 02:00',
  },
  {
    why: 'on a day that is closed for once',
    hours: closedOn(8, office),
    when: at(MON, '08:00'),
    answer: 'closed 6/15 09:00',
  },
  {
    why: 'when the next opening is too far off',
    hours: { specific: [{ date: { year: 2026, month: 6, day: 18 }, periods: [period(0, 900, 1700)] }] },
    when: at(MON, '08:00'),
    answer: 'closed',
  },
  {
    why: 'on a Sunday, which is 0 and 7',
    hours: weekly(period(SUN, 900, 1700), period(0, 1800, 2000)),
    when: at(SUN, '17:30'),
    answer: 'closed 6/14 18:00',
  },
  { why: 'without hours', hours: { periods: [], specific: null }, when: at(MON, '12:00'), answer: 'unknown' },
])('knows a place $why', ({ hours, when, answer }) => {
  expect(read(hours, when)).toBe(answer);
});

it('counts a break as closed for who asks', () => {
  const busy = weekly({ ...period(MON, 900, 1800), busy: { time: '1230' } });
  const answers = ['12:29', '12:30', '13:29', '13:30'].map((time) =>
    read(busy, at(MON, time), { includeBreaks: true }),
  );
  expect(answers).toEqual(['open 6/8 18:00', 'closed', 'closed', 'open 6/8 18:00']);
  expect(read(busy, at(MON, '12:30'))).toBe('open 6/8 18:00');
});

it("goes by the place's own clock", () => {
  const tokyo = { openingHours: office, locale: { timeZone: 'Asia/Tokyo' } } as Place;
  const status = (time: string) => getOpeningStatus(tokyo, { checkDate: new Date(`2026-06-${time}:00Z`) });
  expect(status('08T01:00')).toMatchObject({ isOpen: true });
  expect(clockOf(status('07T23:00').nextOpenTime)).toBe('6/8 09:00');
  expect(getPeriodsForDate(tokyo, new Date('2026-06-07T16:00:00Z'))).toEqual(office.periods);
});

it('has hours for each service', () => {
  const pickup = { hours: weekly(period(MON, 1000)) };
  const place = { openingHours: office, pickup, deliver: {} } as Place;
  expect(selectFulfillmentHours(place, toHoursFulfillmentType('pickup'))?.periods?.[0]?.close?.time).toBe(2400);
  expect(selectFulfillmentHours(place, toHoursFulfillmentType('deliver'))).toBe(office);
  expect(selectFulfillmentHours(place, toHoursFulfillmentType('vending'))).toBe(office);
  const closed = { openingHours: closedOn(8, office) } as Place;
  expect([getPeriodsForDate(closed, at(MON, '12:00')), getPeriodsForDate(closed, at(SUN, '12:00'))]).toEqual([[], []]);
});

it('finds words, with the weekday when it is another day', () => {
  const saturday = getOpeningStatus(office, { checkDate: at(SAT, '20:00') });
  expect(getOpeningStatusText(saturday)).toEqual({ key: 'places.detail.opensAt', params: { time: '9am' } });
  const withDay = { key: 'places.detail.opensOn', params: { day: 'Monday', time: '9am' } };
  expect(getOpeningStatusTextWithDay(saturday)).toEqual(withDay);
  const morning = getOpeningStatus(office, { checkDate: at(MON, '08:00') });
  expect(getOpeningStatusTextWithDay(morning)?.key).toBe('places.detail.opensAt');
  expect(getOpeningStatusText(getOpeningStatus(null))).toBeUndefined();
});

it.each([
  ['2000', '0200', true],
  ['20:00', '00:30', true],
  [900, 0, false],
  [900, 2400, false],
])('knows whether %p to %p passes midnight', (open, close, isLate) => {
  expect(isLateNightPeriod(open, close)).toBe(isLate);
});

/**
 * The same hours, read as plainly as can be: a minute is open when a period of its day covers it, or
 * one of the evening before that goes on. Random weeks are compared with it minute by minute.
 */
describe('against a plain reading of the same hours', () => {
  const seed = Number(process.env.SEED) || Math.floor(Math.random() * 2 ** 31);
  let state = seed;
  const random = (count: number): number => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
    return Math.floor((state / 2 ** 32) * count);
  };

  const ZONES = ['Asia/Singapore', 'America/New_York', 'Europe/Berlin', 'Australia/Lord_Howe', 'Asia/Kathmandu'];
  /** Clocks change in each of these weeks somewhere. */
  const WEEKS = ['2026-03-06', '2026-03-27', '2026-04-03', '2026-10-02', '2026-10-23', '2026-10-30', '2026-12-29'];

  const write = (minutes: number): Time => {
    const [hours, rest] = [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0'));
    return [`${hours}:${rest}`, `${hours}${rest}`, Number(`${hours}${rest}`)][random(3)] ?? 0;
  };
  const randomPeriod = (): PlaceOpeningHoursPeriod => {
    const [opens, closes] = [random(96) * 15, random(97) * 15];
    return period(random(8), write(opens), random(8) === 0 ? undefined : write(closes));
  };
  const several = <T>(most: number, make: () => T): T[] => Array.from({ length: random(most + 1) }, make);
  const randomHours = (): OpeningHours => ({
    periods: several(10, randomPeriod),
    specific: several(3, () => ({
      date: { year: random(2) * 2026, month: [0, 3, 4, 10, 11, 12][random(6)] ?? 0, day: random(32) },
      periods: several(2, randomPeriod),
    })),
  });

  const plainMinutes = (time: Time): number => {
    const digits = String(time).replace(':', '').padStart(4, '0');
    return Number(digits.slice(0, 2)) * 60 + Number(digits.slice(2));
  };

  /** `wall` holds the fields of the place's clock as if they were UTC. */
  function isPlainlyOpen({ periods, specific }: OpeningHours, wall: Date): boolean {
    const periodsOf = (day: Date) => {
      const special = specific?.find(
        ({ date }) =>
          [0, day.getUTCFullYear()].includes(date.year) &&
          [0, day.getUTCMonth() + 1].includes(date.month) &&
          [0, day.getUTCDate()].includes(date.day),
      );
      const ofWeek = periods?.filter(({ open }) => open.day % 7 === day.getUTCDay());
      return { isSpecial: special !== undefined, all: (special ? special.periods : ofWeek) ?? [] };
    };
    const minutes = wall.getUTCHours() * 60 + wall.getUTCMinutes();
    const today = periodsOf(wall);
    const yesterday = periodsOf(new Date(wall.getTime() - 86_400_000));
    const read = ({ open, close }: PlaceOpeningHoursPeriod) => {
      const closes = close ? plainMinutes(close.time) || 1440 : 1440;
      return { opens: plainMinutes(open.time), closes };
    };
    const isWithin = today.all.map(read).some(({ opens, closes }) => {
      if (closes === opens) return false;
      return minutes >= opens && (closes < opens || minutes < closes);
    });
    const isLeftOver = yesterday.all.map(read).some(({ opens, closes }) => closes < opens && minutes < closes);
    return isWithin || (!today.isSpecial && isLeftOver);
  }

  function wallOf(instant: number, timeZone: string): Date {
    const text = new Date(instant).toLocaleString('sv-SE', { timeZone });
    return new Date(`${text.replace(' ', 'T')}Z`);
  }

  /** The first minute of the place's clock, from `wall` on, at which it is open or closed as wanted. */
  function findPlainChange(hours: OpeningHours, wall: Date, isOpen: boolean, lastDay: number): Date | undefined {
    const end = Math.floor(wall.getTime() / 86_400_000 + lastDay + 1) * 86_400_000;
    for (let next = wall.getTime(); next < end; next += 60_000) {
      if (isPlainlyOpen(hours, new Date(next)) === isOpen) return new Date(next);
    }
    return undefined;
  }
  /** Answers show the place's clock in the fields of the phone's, which may skip that hour. */
  const onPhone = (wall: Date | undefined) => wall && new Date(wall.toISOString().slice(0, 16));

  it(`agrees in random weeks (SEED=${seed})`, () => {
    for (let round = 0; round < 60; round += 1) {
      const hours = randomHours();
      const timeZone = ZONES[random(ZONES.length)] ?? '';
      const start = Date.parse(`${WEEKS[random(WEEKS.length)]}T00:00Z`);
      for (let sample = 0; sample < 12; sample += 1) {
        const instant = start + random(5 * 1440) * 60_000;
        const wall = wallOf(instant, timeZone);
        const status = getOpeningStatus(hours, { checkDate: new Date(instant), timeZone });
        const told = { hours, timeZone, wall: wall.toISOString().slice(0, 16) };
        const isKnown = Boolean(hours.periods?.length || hours.specific?.length);
        expect({ ...told, isOpen: status.isOpen }).toEqual({ ...told, isOpen: isKnown && isPlainlyOpen(hours, wall) });
        if (!isKnown || status.currentPeriod?.is24Hours || (status.isOpen && !status.nextCloseTime)) continue;
        const change = findPlainChange(hours, wall, !status.isOpen, status.isOpen ? 10 : 7);
        const answer = status.isOpen ? status.nextCloseTime : status.nextOpenTime;
        expect({ ...told, answer }).toEqual({ ...told, answer: onPhone(change) });
      }
    }
  });
});

it.each([
  { why: 'the opening', result: isTimeInRange('0900', 900, '17:00'), expected: true },
  { why: 'no close', result: isTimeInRange(1700, 900, 1700), expected: false },
  { why: 'the small hours of a late night', result: isTimeInRange(130, 2200, 200, true), expected: true },
  { why: 'the minutes to a close', result: getMinutesToClose(1630, 2400), expected: 450 },
  { why: 'the minutes to a close after midnight', result: getMinutesToClose('2300', '0100'), expected: 120 },
  {
    why: 'the end of a day',
    result: parseTimeToDate(2400, new Date(2026, 0, 31, 9, 5)),
    expected: new Date(2026, 1, 1),
  },
  { why: 'a time as it is written', result: formatTime(new Date(2026, 0, 4, 9, 5)), expected: '0905' },
  { why: 'a weekday', result: getDayName(new Date(2026, 0, 4)), expected: 'sunday' },
])('knows $why', ({ result, expected }) => {
  expect(result).toEqual(expected);
});
