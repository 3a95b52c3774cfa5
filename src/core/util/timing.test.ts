import { createTimeoutSignal, debounce } from './timing';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('calls once with the latest arguments after the calls have paused', () => {
  const work = jest.fn();
  const debounced = debounce(work, 200);
  debounced('a');
  jest.advanceTimersByTime(199);
  debounced('b');
  jest.advanceTimersByTime(199);
  expect(work).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(work.mock.calls).toEqual([['b']]);
  debounced('c');
  debounced.cancel();
  jest.runAllTimers();
  expect(work).toHaveBeenCalledTimes(1);
});

it('aborts by itself, as an AbortError', () => {
  const signal = createTimeoutSignal(5000);
  expect(signal.aborted).toBe(false);
  jest.advanceTimersByTime(5000);
  expect(signal.reason).toMatchObject({ name: 'AbortError' });
});
