import { setLogOutput } from '@/core/log/logger';
import {
  addDaysInTz,
  convertToTimezone,
  getDayNameInTimezone,
  getStartOfDayInTz,
  getTimeInTimezone,
  getWallClockInstantInTz,
  isValidTimezone,
  reinterpretWallClockAsTz,
  toYYYYMMDDInTz,
} from './timeZone';

const TOKYO = 'Asia/Tokyo';
const evening = new Date('2025-08-17T18:30:00Z');

const warnings = jest.fn();
beforeEach(() => setLogOutput((_level, service, message) => warnings(service, message)));
afterEach(() => {
  setLogOutput(null);
  warnings.mockClear();
});

it('sees a moment in the zone', () => {
  expect(getTimeInTimezone(evening, TOKYO)).toBe('0330');
  expect(getDayNameInTimezone(evening, TOKYO)).toBe('monday');
  expect(toYYYYMMDDInTz(evening, TOKYO)).toBe('2025-08-18');
  expect(getStartOfDayInTz(evening, TOKYO).toISOString()).toBe('2025-08-17T15:00:00.000Z');
  expect(addDaysInTz(evening, 2, TOKYO).toISOString()).toBe('2025-08-19T18:30:00.000Z');
});

it('turns the zone clock into local fields and back', () => {
  const local = convertToTimezone(evening, TOKYO);
  expect([local.getDate(), local.getHours(), local.getMinutes()]).toEqual([18, 3, 30]);
  expect(reinterpretWallClockAsTz(local, TOKYO)).toEqual(evening);
});

it.each([
  { hours: 9, minutes: 0, instant: '2025-08-18T00:00:00.000Z' },
  { hours: 24, minutes: 0, instant: '2025-08-18T15:00:00.000Z' },
  { hours: 25, minutes: 30, instant: '2025-08-18T16:30:00.000Z' },
])('finds $hours:$minutes on the zone clock', ({ hours, minutes, instant }) => {
  expect(getWallClockInstantInTz(evening, hours, minutes, TOKYO).toISOString()).toBe(instant);
});

it('answers an unknown zone in local time and says so', () => {
  const noon = new Date(2025, 7, 17, 12, 15);
  expect(getTimeInTimezone(noon, 'Mars/Olympus')).toBe('1215');
  expect(convertToTimezone(noon, 'Mars/Olympus')).toBe(noon);
  expect(warnings).toHaveBeenCalledWith('Timezone', "Invalid timezone 'Mars/Olympus', falling back to local time");
});

it('checks a zone silently', () => {
  expect([isValidTimezone(TOKYO), isValidTimezone('Mars/Olympus')]).toEqual([true, false]);
  expect(warnings).not.toHaveBeenCalled();
});
