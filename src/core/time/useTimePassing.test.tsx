import { act, renderHook } from '@testing-library/react-native';
import { useTimePassing } from './useTimePassing';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('moves on with a moment, also when the clock is set back before it comes', () => {
  const start = Date.now();
  const moment = new Date(start + 1000);
  const { result } = renderHook(() => useTimePassing([moment, null]));
  const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
  pass(900);
  expect(result.current < moment).toBe(true);
  jest.setSystemTime(start);
  pass(200);
  expect(result.current < moment).toBe(true);
  pass(900);
  expect(result.current > moment).toBe(true);
});
