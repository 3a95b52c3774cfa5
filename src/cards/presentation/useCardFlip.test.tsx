import { act, renderHook } from '@testing-library/react-native';
import { CardMode } from './cardModes';
import { type CardFlipOptions, useCardFlip } from './useCardFlip';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const draw = (options: Partial<CardFlipOptions> = {}) =>
  renderHook(() => useCardFlip({ mode: CardMode.FULL, containerWidth: 300, ...options })).result;
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

it('turns once at a time and tells each who asked', () => {
  const card = draw();
  const [first, second] = [jest.fn(), jest.fn()];
  act(() => card.current.flipCard(undefined, { onComplete: first }));
  act(() => card.current.flipCard(undefined, { onComplete: second }));
  expect(second).toHaveBeenCalledTimes(1);
  expect(first).not.toHaveBeenCalled();
  pass(600);
  expect(first).toHaveBeenCalledTimes(1);
  expect(card.current.isFlipped).toBe(true);
});

it('turns back from the middle of a turn for whoever can not wait', () => {
  const card = draw();
  const [first, second] = [jest.fn(), jest.fn()];
  act(() => card.current.flipCard(undefined, { onComplete: first }));
  pass(200);
  act(() => card.current.flipCard(undefined, { onComplete: second, isInterrupting: true }));
  expect(first).toHaveBeenCalledTimes(1);
  expect(second).not.toHaveBeenCalled();
  pass(600);
  expect(second).toHaveBeenCalledTimes(1);
  expect(card.current.isFlipped).toBe(false);
});

it('forgets a request that waits when a newer one comes', () => {
  const card = draw();
  const late = jest.fn();
  act(() => card.current.flipCard(undefined, { delay: 300, onComplete: late }));
  pass(100);
  act(() => card.current.flipCard());
  pass(1000);
  expect(late).not.toHaveBeenCalled();
  expect(card.current.isFlipped).toBe(true);
});

it('does not turn a card that must stay, but says that it is done', () => {
  const card = draw({ interactable: false });
  const done = jest.fn();
  act(() => card.current.flipCard(undefined, { onComplete: done }));
  expect(done).toHaveBeenCalledTimes(1);
  expect(card.current.isFlipped).toBe(false);
});
