import {
  formatDateTimeDisplay,
  formatDateTimeValue,
  formatSlotValue,
  parseSlotValue,
  parseValueToDate,
  toDateDetail,
} from './dateValues';

beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 2, 5, 12) }));
afterEach(() => jest.useRealTimers());

it.each([
  ['0930', new Date(2026, 2, 5, 9, 30)],
  ['2026-03-05', new Date(2026, 2, 5)],
  ['2026-03-05T01:02:03.000Z', new Date(Date.UTC(2026, 2, 5, 1, 2, 3))],
  [{ year: 1990, month: 12, day: 31 }, new Date(1990, 11, 31)],
  [{ year: 1990, month: 2, day: 30 }, null],
  [{ year: 1990, month: 2 }, null],
  ['2575', null],
  ['table 5', null],
  [new Date(Number.NaN), null],
  [930, null],
  [null, null],
])('reads %p as %p', (value, date) => {
  expect(parseValueToDate(value)).toEqual(date);
});

it('gives a day back as it was stored', () => {
  const day = { year: 2024, month: 2, day: 29 };
  expect(toDateDetail(parseValueToDate(day) ?? new Date())).toEqual(day);
});

it('writes dates and times, and the placeholder for what is none', () => {
  expect(formatDateTimeDisplay({ year: 1990, month: 12, day: 31 }, 'date')).toBe('Dec 31, 1990');
  expect(formatDateTimeDisplay('0930', 'time')).toBe('9:30am');
  expect(formatDateTimeDisplay('0930', 'time', { displayFormat: 'HH:mm' })).toBe('09:30');
  expect(formatDateTimeDisplay('soon', 'datetime', { placeholder: 'When?' })).toBe('When?');
  expect(formatDateTimeValue(null, undefined, 'date')).toEqual({ formattedValue: '' });
});

it('writes a slot with its day, its times or both, also one that was stored as text', () => {
  const slot = { startTime: new Date(2026, 2, 6, 9), endTime: new Date(2026, 2, 6, 9, 30) };
  expect(formatSlotValue(slot).formattedValue).toBe('Mar 6, 9am - 9:30am');
  expect(formatSlotValue(slot, { view: 'date' }).formattedValue).toBe('Mar 6');
  expect(formatSlotValue(slot, { view: 'time', showTimeRange: false }).formattedValue).toBe('9am');
  const stored: unknown = JSON.parse(JSON.stringify(slot));
  expect(parseSlotValue(stored)).toEqual(slot);
  expect(formatSlotValue({ startTime: 'now' }).formattedValue).toBe('');
});
