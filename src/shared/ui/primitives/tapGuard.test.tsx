import { renderHook } from '@testing-library/react-native';
import {
  getGlobalThrottleMs,
  resetGlobalThrottle,
  setGlobalThrottleMs,
  type TapGuardOptions,
  useGuardedCallback,
} from './tapGuard';

const guard = (handler: (...args: number[]) => unknown, options?: TapGuardOptions) =>
  renderHook(() => useGuardedCallback(handler, options)).result.current;

beforeEach(() => {
  jest.useFakeTimers({ now: 1_000_000 });
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

it('accepts a tap one window after the last accepted one, anywhere in the app', () => {
  const runs: string[] = [];
  const first = guard(() => runs.push(`first ${Date.now() - 1_000_000}`));
  const second = guard(() => runs.push(`second ${Date.now() - 1_000_000}`));
  for (const tap of [first, second, first, second, second]) {
    tap();
    jest.advanceTimersByTime(150);
  }
  expect(runs).toEqual(['first 0', 'first 300', 'second 600']);
});

it.each([
  ['component', { throttleMode: 'component' }, 1],
  ['none', { throttleMode: 'none' }, 2],
  ['bypass', { bypassThrottle: true }, 2],
  ['no window', { throttleMs: 0 }, 2],
  ['disabled', { disabled: true }, 0],
] as const)('counts two quick taps after one elsewhere: %s', (_, options, runs) => {
  guard(jest.fn())();
  const handler = jest.fn();
  const tap = guard(handler, options);
  tap();
  tap();
  expect(handler).toHaveBeenCalledTimes(runs);
});

it.each([
  ['back', 350, -250, 2],
  ['far back', 350, -500_000, 2],
  ['on', 50, 500_000, 1],
])('counts the time between two taps, however far the clock steps %s meanwhile', (_, passed, step, runs) => {
  const handler = jest.fn();
  const tap = guard(handler);
  tap();
  jest.advanceTimersByTime(passed);
  jest.setSystemTime(Date.now() + step);
  tap();
  expect(handler).toHaveBeenCalledTimes(runs);
});

it('passes arguments and results, and is free again after a failure', async () => {
  const handler = jest.fn((value: number): unknown => value * 2);
  const tap = guard(handler, { throttleMode: 'none' });
  expect(tap(21)).toBe(42);
  handler.mockImplementationOnce(() => {
    throw new Error('broken');
  });
  expect(() => tap(1)).toThrow('broken');
  handler.mockImplementationOnce(() => Promise.reject(new Error('offline')));
  const refused = tap(1);
  expect(tap(1)).toBeUndefined();
  await expect(refused).rejects.toThrow('offline');
  expect(tap(2)).toBe(4);
});

it.each([-1, Number.NaN, '5'])('ignores a window of %p', (throttleMs) => {
  setGlobalThrottleMs(throttleMs as number);
  expect(getGlobalThrottleMs()).toBe(300);
});
