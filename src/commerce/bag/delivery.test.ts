import { resolveFeeConfig } from './fees';
import { calculateTimeWindow, toScheduledTime } from './timeWindow';
import { validateZones } from './zones';

const onDay = (day: number, from: number, to: number, closeDay = day) => ({
  open: { day, time: from },
  close: { day: closeDay, time: to },
});
const HOUR = 60;
const DAY = 24 * HOUR;

// A Wednesday, noon.
beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 2, 4, 12) }));
afterEach(() => jest.useRealTimers());

it.each([
  ['at once where it is open', [onDay(3, 900, 1800)], [0, 30], 0, [0, 30]],
  ['once it is ready', [onDay(3, 900, 1800)], [0, 30], 45, [45, 45]],
  ['when it opens, and what is ordered is ready', [onDay(3, 1400, 1800)], [0, 30], 20, [2 * HOUR + 20, 2 * HOUR + 30]],
  ['on the next day that it is open', [onDay(3, 900, 1100), onDay(5, 900, 1800)], [0, 60], 0, [45 * HOUR, 46 * HOUR]],
  ['in the night in which it stays open', [onDay(2, 2200, 1400, 3)], [30, 60], 0, [30, 60]],
  [
    'a week later, where today is over by then',
    [onDay(3, 900, 1230)],
    [60, 90],
    0,
    [7 * DAY - 3 * HOUR, 7 * DAY - 2.5 * HOUR],
  ],
])('finds the first time: %s', (_case, periods, [min, max], leadTime, [minTime, maxTime]) => {
  expect(calculateTimeWindow(periods, min, max, leadTime)).toEqual({ minTime, maxTime });
});

it.each([
  ['in the evening on which the night begins', [6, 23, 30], 5],
  ['in its small hours', [7, 1, 59], 5],
  ['when it is over', [7, 2, 0], undefined],
  ['in the small hours before it', [6, 1, 0], undefined],
  ['in the last minute of a day', [8, 23, 59], 3],
  ['in the small hours of a Monday', [9, 1, 0], 4],
])('takes the fee of a night %s', (_case, [day, hour, minute], value) => {
  const periods = [
    { periods: [onDay(5, 2200, 200, 6)], fee: { value: 5 } },
    { periods: [onDay(7, 2330, 2400)], fee: { value: 3 } },
    { periods: [onDay(7, 2000, 200, 1)], fee: { value: 4 } },
  ];
  expect(resolveFeeConfig({ periods }, new Date(2026, 2, day, hour, minute))?.value).toBe(value);
});

it('counts from the day that is wanted, and leaves out what nobody asks for', () => {
  const tomorrow = new Date(2026, 2, 5);
  expect(calculateTimeWindow([], 10, undefined, 0, tomorrow)).toEqual({ minTime: DAY + 10 });
  expect([toScheduledTime(), toScheduledTime(30)]).toEqual([null, { minTime: new Date(2026, 2, 4, 12, 30) }]);
});

it.each([
  ['anywhere, where no zone is named', {}, [], true],
  ['in a zone', { postCode: '160055' }, [{ qualifier: '{"postCode":{"$regex":"^16"}}' }], true],
  ['outside of all', { postCode: '440011' }, [{ qualifier: { postCode: { $regex: '^16' } } }], false],
  ['as long as nobody has said where', { city: 'Singapore' }, [{ qualifier: { postCode: { $regex: '^16' } } }], true],
])('delivers %s', (_case, address, zones, isOpen) => {
  expect(validateZones(address, zones)).toBe(isOpen);
});
