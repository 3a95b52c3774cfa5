import { setupLocaleChangeListener } from '@/core/locale/locale';
import { standIns } from '@/platform/standIns';
import { LOCALE_LANGUAGE, syncDateTimeWithI18n } from './dateTimeBridge';
import { formatDateTime } from './formatDateTime';
import { getHumanePeriod } from './humanePeriod';

beforeEach(() => {
  jest.useFakeTimers({ now: new Date('2025-08-17T12:00:00') });
  syncDateTimeWithI18n('en');
});
afterEach(() => jest.useRealTimers());

it.each([
  { pattern: 'll', text: 'Aug 17, 2025' },
  { pattern: 'lyx', text: 'Aug 17' },
  { pattern: 'LYX', text: 'Aug 17, 9am' },
  { pattern: 'LT', text: '9am' },
  { pattern: 'LTN', text: '9am' },
  { pattern: 'YYYY-MM-DD', text: '2025-08-17' },
  { pattern: 'ddd [at] h:mm a', text: 'Sun at 9:00 am' },
  { pattern: 'Do MMMM', text: '17th August' },
])('writes $pattern as $text', ({ pattern, text }) => {
  expect(formatDateTime('2025-08-17T09:00:00').format(pattern)).toBe(text);
});

it('names the year and the minutes only when they say something', () => {
  expect(formatDateTime('2026-01-05T09:30:00').format('lyx')).toBe('Jan 5, 2026');
  expect(formatDateTime('2025-01-05T09:30:00').format('LTX')).toBe('9:30am');
});

it.each([
  ['en', 'Sun, Aug 17', ', 9am'],
  ['ms', 'Ahd, 17 Ogo', ', 9am'],
  ['ja', '8月17日(日)', ' 9:00'],
  ['ko', '8월 17일 (일)', ' 오전 9:00'],
  ['zh-Hant', '8月17日週日', ' 上午9:00'],
])('puts the weekday and the time where %s has them', (language, day, time) => {
  syncDateTimeWithI18n(language);
  const morning = formatDateTime('2025-08-17T09:00:00');
  expect([morning.format('dlyx'), morning.format('DLYX')]).toEqual([day, day + time]);
});

it('takes a date without a time as that day on this clock', () => {
  expect(formatDateTime('1990-05-01').format('ll')).toBe('May 1, 1990');
});

it('writes nothing for a moment that is none', () => {
  expect(formatDateTime('soon').format('ll')).toBe('');
});

it.each([
  ['id', '17 Agt 2025'],
  ['ms', '17 Ogo 2025'],
  ['zh-Hans', '2025年8月17日'],
  ['zh-Hant-HK', '2025年8月17日'],
  ['ja', '2025年8月17日'],
  ['ko', '2025년 8월 17일'],
  ['fr', 'Aug 17, 2025'],
])('follows the app language %s', (language, text) => {
  syncDateTimeWithI18n(language);
  expect(formatDateTime('2025-08-17T09:00:00').format('ll')).toBe(text);
});

it.each([
  ['id', '19.30'],
  ['ms', '7:30pm'],
  ['ja', '19:30'],
  ['ko', '오후 7:30'],
])('tells the time of day as people do in %s', (language, text) => {
  syncDateTimeWithI18n(language);
  expect(formatDateTime('2025-08-17T19:30:00').format('LTX')).toBe(text);
});

it.each([
  ['en-GB', '17 Aug 2025'],
  ['de-DE', '17 Aug 2025'],
  ['en-US', 'Aug 17, 2025'],
])('writes English dates in the order of a phone set to %s', async (tag, text) => {
  standIns.setLocale({ languageTags: [tag] });
  setupLocaleChangeListener();
  standIns.sendToBackground();
  standIns.bringToForeground();
  syncDateTimeWithI18n('en');
  expect(formatDateTime('2025-08-17T09:00:00').format('ll')).toBe(text);
  standIns.reset();
});

it('has a complete locale for every app language', () => {
  for (const name of Object.values(LOCALE_LANGUAGE)) {
    const words = formatDateTime.Ls[name];
    expect(words?.name).toBe(name);
    expect([words?.weekdays, words?.weekdaysShort, words?.weekdaysMin].map((list) => list?.length)).toEqual([7, 7, 7]);
    expect([words?.months.length, words?.monthsShort.length]).toEqual([12, 12]);
  }
});

it('takes further languages, and speaks them only when asked to', () => {
  const { en } = formatDateTime.Ls;
  if (!en) throw new Error('English is always there');
  expect(formatDateTime.locale({ ...en, name: 'pirate', meridiem: ['dawn', 'dusk'] }, undefined, true)).toBe('en');
  expect(formatDateTime.locale('pirate')).toBe('pirate');
  expect(formatDateTime('2025-08-17T09:00:00').format('h a')).toBe('9 dawn');
  formatDateTime.locale('en');
});

it.each([
  { when: '2025-08-17T11:59:45', humane: 'just now', fromNow: 'a few seconds ago' },
  { when: '2025-08-17T12:00:10', humane: 'in a few seconds', fromNow: 'in a few seconds' },
  { when: '2025-08-17T11:59:20', humane: '1 minute ago', fromNow: 'a few seconds ago' },
  { when: '2025-08-17T11:15:00', humane: '1 hour ago', fromNow: 'an hour ago' },
  { when: '2025-08-17T17:00:00', humane: 'in 5 hours', fromNow: 'in 5 hours' },
  { when: '2025-08-16T23:00:00', humane: 'Yesterday, 11pm', fromNow: '13 hours ago' },
  { when: '2025-08-18T09:30:00', humane: 'Tomorrow, 9:30am', fromNow: 'in a day' },
  { when: '2025-08-27T12:00:00', humane: 'Aug 27, 12pm', fromNow: 'in 10 days' },
  { when: '2024-08-17T12:00:00', humane: 'Aug 17, 2024, 12pm', fromNow: 'a year ago' },
])('tells $when as "$humane" or "$fromNow"', ({ when, humane, fromNow }) => {
  expect(formatDateTime(when).humane()).toBe(humane);
  expect(formatDateTime(when).fromNow()).toBe(fromNow);
});

it.each([
  { open: '2025-08-17T09:00:00', close: '2025-08-17T17:30:00', text: '9am - 5:30pm' },
  { open: '2025-08-17T18:00:00', close: '2025-08-18T02:00:00', text: '6pm - 2am (next day)' },
  { open: '2025-08-17T18:00:00', close: '2025-08-18T00:00:00', text: '6pm - 12am' },
  { open: '2025-08-17T00:00:00', close: '2025-08-18T00:00:00', text: 'Open 24 hours' },
])('writes opening times: $text', ({ open, close, text }) => {
  expect(formatDateTime.getTimePeriod(formatDateTime(open), formatDateTime(close))).toBe(text);
});

it.each([
  { start: '2025-08-17T14:00:00', end: '2025-08-17T15:00:00', withTimes: true, text: '2pm - 3pm' },
  { start: '2025-08-18T14:00:00', end: '2025-08-18T15:00:00', withTimes: true, text: 'Tomorrow, 2pm - 3pm' },
  { start: '2025-08-18T14:00:00', end: '2025-08-18T15:00:00', withTimes: false, text: 'Tomorrow' },
  { start: '2025-08-20T14:00:00', end: '2025-08-20T15:00:00', withTimes: true, text: 'Aug 20, 2pm - 3pm' },
  { start: '2025-08-20T14:00:00', end: '2025-09-02T15:00:00', withTimes: false, text: 'Aug 20 - Sep 2' },
  { start: '2025-12-30T14:00:00', end: '2026-01-02T15:00:00', withTimes: false, text: 'Dec 30, 2025 - Jan 2, 2026' },
])('writes a period from now on: $text', ({ start, end, withTimes, text }) => {
  expect(getHumanePeriod(start, end, undefined, withTimes)).toBe(text);
});

describe('on the clock of a zone', () => {
  const noon = formatDateTime('2025-03-09T17:00:00Z');

  it('shows another clock or keeps the clock time', () => {
    expect(noon.tz('Asia/Tokyo').format('YYYY-MM-DD HH:mm Z')).toBe('2025-03-10 02:00 +09:00');
    const tokyo = noon.tz('UTC').tz('Asia/Tokyo', true);
    expect(tokyo.toDate().toISOString()).toBe('2025-03-09T08:00:00.000Z');
    expect(() => noon.tz('Mars/Olympus')).toThrow(RangeError);
  });

  // New York's clocks jump from 02:00 to 03:00 on March 9 and back from 02:00 to 01:00 on November 2.
  it.each([
    { from: '2025-03-08T15:00:00Z', days: 1, why: 'the day of the jump has 23 hours', to: '2025-03-09T14:00:00.000Z' },
    { from: '2025-03-08T07:30:00Z', days: 1, why: 'a skipped time moves on', to: '2025-03-09T07:30:00.000Z' },
    { from: '2025-11-01T05:30:00Z', days: 1, why: 'a repeated time is the first', to: '2025-11-02T05:30:00.000Z' },
    { from: '2025-11-02T15:00:00Z', days: -1, why: 'back over the long day', to: '2025-11-01T14:00:00.000Z' },
  ])('adds days at the same clock time: $why', ({ from, days, to }) => {
    expect(formatDateTime(from).tz('America/New_York').add(days, 'day').toDate().toISOString()).toBe(to);
  });

  it.each(['2025-03-09', '2025-11-02'])('writes that a place never closes also on %s', (day) => {
    const open = formatDateTime(`${day}T12:00:00Z`).tz('America/New_York').startOf('day');
    expect(formatDateTime.getTimePeriod(open, open.add(1, 'day'))).toBe('Open 24 hours');
  });

  it('finds weekdays and the start of the day there', () => {
    const tokyo = noon.tz('Asia/Tokyo');
    expect([tokyo.day(), tokyo.isoWeekday()]).toEqual([1, 1]);
    expect(tokyo.startOf('day').toDate().toISOString()).toBe('2025-03-09T15:00:00.000Z');
    expect(tokyo.isoWeekday(7).format('YYYY-MM-DD')).toBe('2025-03-16');
  });
});
