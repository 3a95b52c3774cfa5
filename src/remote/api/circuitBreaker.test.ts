import { CircuitBreaker } from './circuitBreaker';

const RECOVERY_MS = 60_000;

let breaker: CircuitBreaker;
/** Runs calls that succeed or fail, and says of each whether it was let through. */
async function run(...outcomes: boolean[]): Promise<boolean[]> {
  const letThrough: boolean[] = [];
  for (const succeeds of outcomes) {
    const call = jest.fn(() => (succeeds ? Promise.resolve() : Promise.reject(new Error('down'))));
    await breaker.execute(call).catch(() => undefined);
    letThrough.push(call.mock.calls.length === 1);
  }
  return letThrough;
}

beforeEach(async () => {
  jest.useFakeTimers();
  breaker = new CircuitBreaker({ failureThreshold: 5, recoveryTimeout: RECOVERY_MS, successThreshold: 3 });
  await run(false, false, false, false, false);
});
afterEach(() => jest.useRealTimers());

it('opens again at the first failure after the recovery time', async () => {
  jest.advanceTimersByTime(RECOVERY_MS - 1);
  expect(await run(true)).toEqual([false]);
  jest.advanceTimersByTime(1);
  expect(await run(false, true)).toEqual([true, false]);
  expect(breaker.getState()).toBe('open');
});

it('takes five more failures once a call has succeeded', async () => {
  jest.advanceTimersByTime(RECOVERY_MS);
  expect(await run(true, false, false, false, false, false, true)).toEqual([true, true, true, true, true, true, false]);
});

it('is not moved by a jump of the clock', async () => {
  jest.setSystemTime(Date.now() + 2 * RECOVERY_MS);
  expect(await run(true)).toEqual([false]);
});
