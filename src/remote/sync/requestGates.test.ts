import { atMostEvery, firstAndLast } from './requestGates';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** When a gate lets work through, in seconds, for requests at the given seconds. */
function runsOf(gate: (work: () => void) => () => void, requests: readonly number[]): number[] {
  const begin = performance.now();
  const now = () => Math.round((performance.now() - begin) / 1000);
  const runs: number[] = [];
  const request = gate(() => runs.push(now()));
  for (const at of requests) {
    jest.advanceTimersByTime((at - now()) * 1000);
    request();
  }
  jest.runAllTimers();
  return runs;
}

it('runs at once and drops what follows too closely', () => {
  expect(runsOf((work) => atMostEvery(15_000, work), [0, 10, 16, 30, 31])).toEqual([0, 16, 31]);
});

it.each([
  { requests: [0], runs: [0] },
  { requests: [0, 1, 3], runs: [0, 8] },
  { requests: [0, 1, 3, 20], runs: [0, 8, 20] },
  { requests: [0, 4, 8, 12], runs: [0, 17] },
])('runs the first and the last of a burst: $requests', ({ requests, runs }) => {
  expect(runsOf((work) => firstAndLast(5000, work), requests)).toEqual(runs);
});

it('forgets what waits when it is cancelled', () => {
  const work = jest.fn();
  const request = firstAndLast(5000, work);
  request();
  request();
  request.cancel();
  jest.runAllTimers();
  expect(work).toHaveBeenCalledTimes(1);
  request();
  expect(work).toHaveBeenCalledTimes(2);
});
