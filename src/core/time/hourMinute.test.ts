import {
  calculateHhmm,
  formatTimeForDisplay,
  hhmmDiff,
  hhmmStringToNumber,
  isValidHHMM,
  normalizeTimeInput,
  numberToHhmmString,
  parseTime,
  toIsoDay,
} from './hourMinute';

it.each([
  { value: 930, time: '0930' },
  { value: '9:30', time: '0930' },
  { value: '24:00', time: '2400' },
  { value: '2401', time: '0000' },
  { value: '12:30:45', time: '0000' },
  { value: 12.7, time: '0012' },
  { value: new Date(2025, 0, 1, 7, 5), time: '0705' },
  { value: null, time: '0000' },
  { value: '  ', time: '0000' },
  { value: true, time: '0000' },
])('reads $value as $time', ({ value, time }) => {
  expect(normalizeTimeInput(value)).toBe(time);
});

it.each([
  { from: '0930', hours: 1, minutes: -45, to: '0945' },
  { from: '1000', hours: 0, minutes: 125, to: '1205' },
  { from: '2330', hours: 0, minutes: 60, to: '2430' },
  { from: '1000', hours: Number.NaN, minutes: -61, to: '0859' },
])('moves $from by $hours h $minutes min to $to', ({ from, hours, minutes, to }) => {
  expect(calculateHhmm(from, hours, minutes)).toBe(to);
});

it('measures to the end of the day and from midnight', () => {
  expect(hhmmDiff('2400', '1330')).toBe(630);
  expect(hhmmDiff('0930', '0000')).toBe(570);
});

it('keeps the closing midnight out of the valid times of day', () => {
  expect(isValidHHMM('2400')).toBe(false);
  expect(isValidHHMM('2359')).toBe(true);
  expect(formatTimeForDisplay(2400)).toBe('24:00');
  expect(formatTimeForDisplay(5)).toBe('00:05');
  expect(numberToHhmmString(2400)).toBe('2400');
  expect(parseTime('2400')).toEqual({ hours: 24, minutes: 0 });
});

it('falls back where there is no time or day', () => {
  expect(hhmmStringToNumber('930')).toBe(900);
  expect(parseTime('at noon')).toEqual({ hours: 0, minutes: 0 });
  expect([toIsoDay(0), toIsoDay(3), toIsoDay(Number.NaN)]).toEqual([7, 3, 7]);
});
