import { readTime } from './readTime';

const parse = Date.parse;
const MONTHS_OR_YEAR = /^(\d{4})-(\d{2})-(\d{2})$|^(\d{5,6})\d*$/;
beforeEach(() => {
  // The phone's script engine reads these kinds only, counts on behind the last month, and takes any number for a year.
  const isRead = (text: string) => /^\d{4}-\d{2}-\d{2}(T|$)|GMT/.test(text);
  jest.spyOn(Date, 'parse').mockImplementation((text) => {
    const [, year, month, day, manyYears] = MONTHS_OR_YEAR.exec(text) ?? [];
    if (manyYears) return Date.UTC(Number(manyYears), 0);
    if (year) return Date.UTC(Number(year), Number(month) - 1, Number(day));
    return isRead(text) ? parse(text) : Number.NaN;
  });
});
afterEach(() => jest.restoreAllMocks());

const local = (...[month, day, hour = 0, minute = 0]: number[]) => new Date(2026, (month ?? 1) - 1, day, hour, minute);

it.each([
  { given: '2026-12-24T10:30:00.000Z', time: new Date(Date.UTC(2026, 11, 24, 10, 30)) },
  { given: 'Thu, 24 Dec 2026 10:30:00 GMT', time: new Date(Date.UTC(2026, 11, 24, 10, 30)) },
  { given: '2026-12-24', time: new Date(Date.UTC(2026, 11, 24)) },
  { given: '2026-12-24 10:30:00+08:00', time: new Date(Date.UTC(2026, 11, 24, 2, 30)) },
  { given: '2026-12-24 10:30', time: local(12, 24, 10, 30) },
  { given: '12/24/2026', time: local(12, 24) },
  { given: '2026/2/4', time: local(2, 4) },
  { given: '12/24/2026, 12:30 AM', time: local(12, 24, 0, 30) },
  { given: '12/24/2026 1:30:00 pm', time: local(12, 24, 13, 30) },
  { given: local(12, 24), time: local(12, 24) },
  { given: local(12, 24).getTime(), time: local(12, 24) },
  { given: String(local(12, 24).getTime()), time: local(12, 24) },
])('reads $given', ({ given, time }) => {
  expect(new Date(readTime(given))).toEqual(time);
});

const NO_DAYS = ['20260105', '2026-13-01', '2026-02-30', '2026-13-01T10:30:00Z', '24/12/2026', '2/30/2026'];
it.each([...NO_DAYS, '', 'soon', '12/24/2026 late', null, undefined, true, {}])('%p is no time', (given) => {
  expect(readTime(given)).toBeNaN();
});
