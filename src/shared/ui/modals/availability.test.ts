import { convertScheduleToAvailability } from './availability';

it.each([
  { date: '2024-05-01', timeZone: undefined, day: '2024-05-01', why: 'a calendar day stays as it is' },
  { date: '2024-05-01T20:00:00Z', timeZone: 'Asia/Tokyo', day: '2024-05-02', why: 'a moment counts in its zone' },
])('$why', ({ date, timeZone, day }) => {
  const open = [{ start: '09:00', end: '24:00' }];
  expect(convertScheduleToAvailability([{ date, open }, { date }], timeZone)).toEqual({
    periods: [],
    specific: [
      { date: day, periods: [{ open: { day: 0, time: 900 }, close: { day: 0, time: 2400 } }] },
      { date: day, periods: [] },
    ],
  });
});

it('knows no opening times without a schedule', () => {
  expect(convertScheduleToAvailability('daily')).toEqual({ periods: [] });
});
