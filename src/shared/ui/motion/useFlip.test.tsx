import { act, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { type FlipOptions, useFlip } from './useFlip';

const mockIsReduced = jest.fn(() => false);
jest.mock('./reducedMotion', () => ({ isMotionReduced: () => mockIsReduced() }));

let card: ReturnType<typeof useFlip>;

function Card(options: FlipOptions) {
  card = useFlip(options);
  return (
    <>
      <Animated.View testID="front" {...card.frontProps} style={card.frontAnimatedStyle} />
      <Animated.View testID="back" {...card.backProps} style={card.backAnimatedStyle} />
    </>
  );
}

/** An owner who keeps the face that he is told. */
function OwnedCard({ onAnimationComplete }: FlipOptions) {
  const [isFlipped, setFlipped] = useState(false);
  return <Card isFlipped={isFlipped} onFlip={setFlipped} onAnimationComplete={onAnimationComplete} />;
}

const opacityOf = (testID: string) => {
  const face = screen.getByTestId(testID, { includeHiddenElements: true });
  return getAnimatedStyle(face).opacity;
};
const shown = () => (['front', 'back'] as const).filter((face) => opacityOf(face) === 1).join();
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('turns to the back and tells when it begins and when it is there', () => {
  const [onFlip, onAnimationComplete] = [jest.fn(), jest.fn()];
  render(<Card onFlip={onFlip} onAnimationComplete={onAnimationComplete} />);
  act(() => card.flip());
  expect(onFlip.mock.calls).toEqual([[true]]);
  expect([card.backProps['aria-hidden'], card.frontProps.pointerEvents]).toEqual([false, 'none']);
  wait(100);
  expect(shown()).toBe('front');
  expect(onAnimationComplete).not.toHaveBeenCalled();
  wait(400);
  expect(shown()).toBe('back');
  expect(onAnimationComplete).toHaveBeenCalledTimes(1);
});

it('follows the wish for less motion as it is now, not as it was at the start', () => {
  render(<Card />);
  mockIsReduced.mockReturnValue(true);
  act(() => card.flip());
  wait(20);
  expect(shown()).toBe('back');
  mockIsReduced.mockReturnValue(false);
  act(() => card.flip());
  wait(100);
  expect(shown()).toBe('back');
});

it('lets a second turn take over the first, and only that one reports its end', () => {
  const onAnimationComplete = jest.fn();
  render(<Card onAnimationComplete={onAnimationComplete} />);
  act(() => card.flip());
  wait(300);
  act(() => card.flip());
  wait(500);
  expect(shown()).toBe('front');
  expect(onAnimationComplete).toHaveBeenCalledTimes(1);
});

it('shows the front at once when another thing is shown in the same view', () => {
  const { rerender } = render(<Card resetKey="one" />);
  act(() => card.flip());
  wait(500);
  rerender(<Card resetKey="two" />);
  expect([shown(), card.isFlipped]).toEqual(['front', false]);
});

it('runs to its end under an owner who keeps the face he is told', () => {
  const onAnimationComplete = jest.fn();
  render(<OwnedCard onAnimationComplete={onAnimationComplete} />);
  act(() => card.flip());
  wait(100);
  expect(shown()).toBe('front');
  wait(400);
  expect([shown(), onAnimationComplete.mock.calls.length]).toEqual(['back', 1]);
});

it('jumps to the face that its owner chooses', () => {
  const { rerender } = render(<Card isFlipped={false} />);
  rerender(<Card isFlipped />);
  wait(20);
  expect(shown()).toBe('back');
});

it.each([
  { turn: () => card.flipToBack(), face: 'back', told: [[true]] },
  { turn: () => undefined, face: 'front', told: [] },
])('turns on from its edge to its $face, and in half the time', ({ turn, face, told }) => {
  const onFlip = jest.fn();
  const { rerender } = render(<Card isOnEdge onFlip={onFlip} />);
  const angle = () => {
    const view = screen.getByTestId('front', { includeHiddenElements: true });
    return JSON.stringify(getAnimatedStyle(view).transform);
  };
  wait(500);
  expect(angle()).toContain('270deg');
  rerender(<Card onFlip={onFlip} />);
  act(turn);
  wait(320);
  expect(shown()).toBe(face);
  expect(angle()).toMatch(/"(?:180|360)deg/);
  expect(onFlip.mock.calls).toEqual(told);
});
