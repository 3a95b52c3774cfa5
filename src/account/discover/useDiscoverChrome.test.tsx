import { act, render, screen } from '@testing-library/react-native';
import Animated, { getAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useDiscoverChrome } from './useDiscoverChrome';

let chrome: ReturnType<typeof useDiscoverChrome>;
let scrollTo: (y: number) => void;

function Header() {
  const scrollY = useSharedValue(0);
  const isUserGesture = useSharedValue(true);
  chrome = useDiscoverChrome({ scrollY, isUserGesture });
  scrollTo = (y) => {
    scrollY.value = y;
  };
  return <Animated.View testID="header" style={chrome.header} />;
}

function presenceAfter(change: () => void): unknown {
  act(change);
  for (let frame = 0; frame < 25; frame += 1) act(() => jest.advanceTimersByTime(16));
  return getAnimatedStyle(screen.getByTestId('header')).opacity;
}

it('hides and shows the header by order, and leaves the rest to who scrolls', () => {
  jest.useFakeTimers();
  render(<Header />);
  expect(presenceAfter(() => scrollTo(21))).toBe(0.5);
  expect(presenceAfter(chrome.hide)).toBe(0);
  expect(presenceAfter(() => scrollTo(10))).toBe(0);
  expect(presenceAfter(chrome.show)).toBe(1);
  expect(presenceAfter(() => scrollTo(200))).toBe(0);
  expect(presenceAfter(chrome.show)).toBe(1);
  expect(presenceAfter(() => scrollTo(221))).toBe(0.5);
  expect(presenceAfter(chrome.hide)).toBe(0);
  act(chrome.resetToScroll);
  expect(presenceAfter(() => scrollTo(200))).toBe(0.5);
  jest.useRealTimers();
});
