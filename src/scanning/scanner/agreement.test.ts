import { createAgreement } from './agreement';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const TYPES = ['CODE_39'];
const X = { type: 'CODE39', value: 'X' } as const;
const Y = { type: 'CODE39', value: 'Y' } as const;

it.each([
  { times: 2, readings: [X, X], after: 500, counts: [false, true] },
  { times: 2, readings: [X, X], after: 1500, counts: [false, false] },
  { times: 2, readings: [X, Y, X], after: 100, counts: [false, false, true] },
  { times: 5, readings: [X, Y, X, Y, X], after: 100, counts: [false, false, false, false, true] },
  { times: 1, readings: [X], after: 100, counts: [true] },
  { times: 5, readings: [{ type: 'QRCODE', value: 'X' } as const], after: 100, counts: [true] },
])('lets a doubtful code count once $times pictures agree, $after ms apart', ({ times, readings, after, counts }) => {
  const agrees = createAgreement({ times, types: TYPES });
  const answers = readings.map((reading) => {
    jest.advanceTimersByTime(after);
    return agrees(reading);
  });
  expect(answers).toEqual(counts);
});
