import { act, render, screen } from '@testing-library/react-native';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { type RecycledRow, useDeletionSlide } from './useDeletionSlide';

const tellOut = jest.fn();

function Row(props: Partial<RecycledRow>) {
  const slide = useDeletionSlide({
    cardId: 'one',
    reset: () => undefined,
    onDeleteAnimationComplete: tellOut,
    ...props,
  });
  return <Animated.View testID="row" style={slide} />;
}

const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));
const isInPlace = () => {
  const [move] = getAnimatedStyle(screen.getByTestId('row')).transform as Array<{ translateX: number }>;
  return move?.translateX === 0;
};

beforeEach(() => {
  jest.useFakeTimers();
  tellOut.mockClear();
});
afterEach(() => jest.useRealTimers());

it('is back in its place for a card that could not be deleted, and not a moment earlier', () => {
  render(<Row isDeleting />);
  wait(400);
  expect([isInPlace(), tellOut.mock.calls.length]).toEqual([false, 1]);
  screen.rerender(<Row />);
  wait(50);
  expect(isInPlace()).toBe(false);
  screen.rerender(<Row returns={1} />);
  wait(50);
  expect(isInPlace()).toBe(true);
});

it('is in place at once for the card that a sliding row is given next', () => {
  render(<Row isDeleting />);
  wait(100);
  screen.rerender(<Row cardId="other" />);
  wait(400);
  expect([isInPlace(), tellOut.mock.calls.length]).toEqual([true, 0]);
});
