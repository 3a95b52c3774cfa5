import { toAndroidEvent } from './androidEvent';

const day = (date: number, hour = 0) => new Date(2026, 11, date, hour);

it.each([
  { why: 'one day', startDate: day(24), endDate: day(24), last: 25 },
  { why: 'until midnight', startDate: day(24), endDate: day(25), last: 25 },
  { why: 'two days', startDate: day(24, 9), endDate: day(25, 18), last: 26 },
])('keeps whole days on their dates: $why', ({ startDate, endDate, last }) => {
  expect(toAndroidEvent({ title: 'Fair', startDate, endDate, allDay: true })).toMatchObject({
    startDate: new Date(Date.UTC(2026, 11, 24)),
    endDate: new Date(Date.UTC(2026, 11, last)),
    timeZone: 'UTC',
  });
});

it('leaves times alone, and puts the link into the notes', () => {
  const times = { title: 'Fair', startDate: day(24, 9), endDate: day(24, 18) };
  expect(toAndroidEvent({ ...times, notes: 'Gate 2', url: 'https://fair.example' })).toEqual({
    ...times,
    notes: 'Gate 2\nhttps://fair.example',
  });
});
