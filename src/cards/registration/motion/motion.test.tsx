import { act, renderHook } from '@testing-library/react-native';
import { useCardAnimation } from './useCardAnimation';
import { useExpansionAnimation } from './useExpansionAnimation';

const pass = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it.each(['enter', 'sinkUp', 'beginExpansion', 'fadeOut', 'fadeOutFull'] as const)('tells when %s has ended', (what) => {
  const onComplete = jest.fn();
  const { current } = renderHook(() => useExpansionAnimation()).result;
  act(() => current[what](onComplete));
  pass(5000);
  expect(onComplete).toHaveBeenCalledTimes(1);
});

it('tells nothing of a movement that was called off, and stands as at first', () => {
  const onComplete = jest.fn();
  const { current } = renderHook(() => useExpansionAnimation()).result;
  act(() => current.beginExpansion(onComplete));
  pass(100);
  act(() => current.reset());
  pass(5000);
  expect([onComplete.mock.calls.length, current.expansion.value, current.contentOpacity.value]).toEqual([0, 0, 1]);
});

it('lets a card get smaller, and be as it was', () => {
  const onSettled = jest.fn();
  const { current } = renderHook(() => useCardAnimation(1, 0.8, onSettled)).result;
  act(() => current.scaleDown());
  pass(5000);
  expect([current.scale.value, onSettled.mock.calls.length]).toEqual([0.8, 1]);
  act(() => current.reset());
  expect(current.scale.value).toBe(1);
});
