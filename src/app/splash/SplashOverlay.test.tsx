import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SplashOverlay } from './SplashOverlay';
import { StartSplash } from './StartSplash';

const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, left: 0, right: 0, bottom: 0 } };
const cover = () => screen.queryByTestId('splash-overlay');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('fades out, then reports to whom it may concern by now, and never comes back', () => {
  const [early, late] = [jest.fn(), jest.fn()];
  const { rerender } = render(<SplashOverlay onHideComplete={early} />);
  rerender(<SplashOverlay visible={false} onHideComplete={early} />);
  act(() => jest.advanceTimersByTime(150));
  expect(cover()).toBeTruthy();
  rerender(<SplashOverlay visible={false} onHideComplete={late} />);
  act(() => jest.advanceTimersByTime(300));
  expect(cover()).toBeNull();
  expect(early).not.toHaveBeenCalled();
  expect(late).toHaveBeenCalledTimes(1);
  rerender(<SplashOverlay visible onHideComplete={late} />);
  expect(cover()).toBeNull();
});

it('is gone at once without a fade', () => {
  const onHideComplete = jest.fn();
  render(<SplashOverlay visible={false} fadeDuration={0} onHideComplete={onHideComplete} />);
  expect(cover()).toBeNull();
  expect(onHideComplete).toHaveBeenCalledTimes(1);
});

it('reports nothing when it is taken away in the middle of its fade', () => {
  const onHideComplete = jest.fn();
  const { unmount } = render(<SplashOverlay visible={false} onHideComplete={onHideComplete} />);
  act(() => jest.advanceTimersByTime(100));
  unmount();
  act(() => jest.advanceTimersByTime(1000));
  expect(onHideComplete).not.toHaveBeenCalled();
});

it('goes on opening its logo when another cover takes over, and opens it afresh for the next wait', () => {
  const pose = () => {
    const [, leftPiece] = screen.getByTestId('splash-overlay-logo').findAll(({ type }) => typeof type === 'string');
    return StyleSheet.flatten(leftPiece?.props.style).transform;
  };
  const splash = (name: string, visible = true) => (
    <View>
      <SplashOverlay key={name} visible={visible} />
    </View>
  );
  const { rerender } = render(splash('start'));
  const closed = pose();
  act(() => jest.advanceTimersByTime(900));
  rerender(splash('sign-out'));
  expect(pose()).not.toEqual(closed);
  rerender(splash('sign-out', false));
  rerender(splash('link'));
  expect(pose()).toEqual(closed);
});

it('offers a new try over the splash of a start that failed, and stays covered meanwhile', () => {
  const onRetry = jest.fn();
  const splash = (hasFailed: boolean) => (
    <SafeAreaProvider initialMetrics={METRICS}>
      <StartSplash hasFailed={hasFailed} onRetry={onRetry} />
    </SafeAreaProvider>
  );
  const { rerender } = render(splash(false));
  expect(screen.queryByRole('button')).toBeNull();
  rerender(splash(true));
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(onRetry).toHaveBeenCalledTimes(1);
  expect(cover()).toBeTruthy();
});
