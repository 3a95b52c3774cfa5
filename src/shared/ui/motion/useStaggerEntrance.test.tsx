import { act, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { standIns } from '@/platform/standIns';
import { type StaggerOptions, useSectionStyle, useStaggerEntrance } from './useStaggerEntrance';

let entrance: ReturnType<typeof useStaggerEntrance>;

function Screen(options: Partial<StaggerOptions>) {
  entrance = useStaggerEntrance({ sections: 2, hero: true, ...options });
  return (
    <>
      <Animated.View testID="hero" style={entrance.heroStyle} />
      <Animated.View testID="first" style={useSectionStyle(entrance, 0)} />
      <Animated.View testID="second" style={useSectionStyle(entrance, 1)} />
    </>
  );
}

/** At rest the parts have plain styles, which the UI thread cannot lose. */
const styleOf = (part: string) => {
  const view = screen.getByTestId(part);
  return entrance.isAtRest ? StyleSheet.flatten(view.props.style) : getAnimatedStyle(view);
};
const visible = () => ['hero', 'first', 'second'].filter((part) => Number(styleOf(part).opacity) > 0);
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));
const everything = ['hero', 'first', 'second'];

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  standIns.reset();
  jest.useRealTimers();
});

it('lets the parts arrive one after the other, once', () => {
  render(<Screen />);
  expect(visible()).toEqual([]);
  act(() => entrance.enter());
  wait(250);
  expect(visible()).toEqual(['hero']);
  wait(100);
  expect(visible()).toEqual(['hero', 'first']);
  wait(100);
  expect(visible()).toEqual(everything);
  expect(entrance.isAtRest).toBe(false);
  wait(1200);
  expect(entrance.isAtRest).toBe(true);
});

it.each([
  { event: 'the screen gains the focus again', happen: () => entrance.enter() },
  {
    event: 'the app comes back',
    happen: () => {
      standIns.sendToBackground();
      standIns.bringToForeground();
    },
  },
])('shows everything at once when $event', ({ happen }) => {
  render(<Screen />);
  act(() => entrance.enter());
  act(happen);
  expect(visible()).toEqual(everything);
});

it('shows everything from the start without motion', () => {
  render(<Screen skipAnimation />);
  expect(visible()).toEqual(everything);
});

it('plays again from the beginning, or waits hidden or whole for the next time', () => {
  render(<Screen />);
  act(() => entrance.enter());
  wait(2000);
  act(() => entrance.replay());
  expect(visible()).toEqual([]);
  wait(450);
  expect(visible()).toEqual(everything);
  act(() => entrance.reset());
  wait(2000);
  expect(visible()).toEqual([]);
  act(() => entrance.reset(true));
  expect(visible()).toEqual(everything);
  act(() => entrance.enter());
  expect(visible()).toEqual([]);
});
