import { act, render, screen } from '@testing-library/react-native';
import { AppLogo } from './AppLogo';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it.each([
  ['white', 1],
  ['dark', 0],
] as const)('opens in %s and says so: %i', (variant, times) => {
  const onAnimationComplete = jest.fn();
  render(<AppLogo variant={variant} animated onAnimationComplete={onAnimationComplete} />);
  expect(screen.getByTestId('app-logo')).toBeTruthy();
  act(() => jest.advanceTimersByTime(2200));
  expect(onAnimationComplete).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(300));
  expect(onAnimationComplete).toHaveBeenCalledTimes(times);
});

it('reports nothing after it went away', () => {
  const onAnimationComplete = jest.fn();
  const { unmount } = render(<AppLogo animated onAnimationComplete={onAnimationComplete} />);
  act(() => jest.advanceTimersByTime(1000));
  unmount();
  act(() => jest.advanceTimersByTime(3000));
  expect(onAnimationComplete).not.toHaveBeenCalled();
});
