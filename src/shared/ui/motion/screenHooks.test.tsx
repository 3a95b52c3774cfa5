import { createStaticNavigation, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, renderHook, screen } from '@testing-library/react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';
import type { SharedValue } from 'react-native-reanimated';
import { standIns } from '@/platform/standIns';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { draw, surroundings } from '@/shared/ui/testing/draw';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useBottomSheetKeyboardRestore } from './useBottomSheetKeyboardRestore';
import { useImmersiveScreen } from './useImmersiveScreen';
import { useLoading } from './useLoading';
import { useReattachOnFocusAndResume } from './useReattach';
import { useScreenBackHandler } from './useScreenBackHandler';
import { useSharedElementTransition } from './useSharedElementTransition';

let navigation: { navigate: (name: string) => void };
let tick: SharedValue<number>;

function List() {
  navigation = useNavigation();
  tick = useReattachOnFocusAndResume();
  useScreenBackHandler();
  return <OrvikText>list</OrvikText>;
}

const onBack = jest.fn();

function Editor() {
  useScreenBackHandler({ onBack });
  return <OrvikText>editor</OrvikText>;
}

function Detail() {
  useScreenBackHandler();
  return <OrvikText>detail</OrvikText>;
}

const Navigation = createStaticNavigation(createNativeStackNavigator({ screens: { List, Detail, Editor } }));
const press = () => act(() => void expect(standIns.pressBack()).toBe(true));
const open = (name: string) => act(() => navigation.navigate(name));

afterEach(() => standIns.reset());

it('goes back one screen, stays on the last, and lets a screen decide for itself', () => {
  draw(<Navigation />);
  expect(tick.value).toBe(1);
  open('Detail');
  press();
  expect(screen.queryByText('detail')).toBeNull();
  expect(tick.value).toBe(2);
  press();
  expect(screen.getByText('list')).toBeTruthy();

  open('Editor');
  press();
  expect(screen.getByText('editor')).toBeTruthy();
  expect(onBack).toHaveBeenCalledTimes(1);

  act(() => {
    standIns.sendToBackground();
    standIns.bringToForeground();
  });
  expect(tick.value).toBe(3);
});

it('shows the outcome of one piece of work before the next one ends', () => {
  jest.useFakeTimers();
  const onEnd = jest.fn();
  const { result } = renderHook(() => useLoading<string>());
  const doing = (work: (loading: typeof result.current) => void) => {
    act(() => work(result.current));
    const { isActive, loading } = result.current;
    return isActive ? 'active' : (loading?.result ?? 'none');
  };
  const seen = [
    doing(({ endLoadingWithDelay }) => endLoadingWithDelay('early', onEnd)),
    doing(({ startLoading }) => startLoading('Sending')),
    doing(({ startLoading }) => startLoading('Again')),
    doing(({ endLoadingWithDelay }) => endLoadingWithDelay('sent', onEnd)),
    doing(({ endLoadingWithDelay }) => endLoadingWithDelay('twice', onEnd)),
    doing(() => jest.advanceTimersByTime(1400)),
    doing(({ startLoading }) => startLoading()),
    doing(() => jest.advanceTimersByTime(200)),
  ];
  expect(seen).toEqual(['none', 'active', 'active', 'sent', 'sent', 'sent', 'active', 'active']);
  expect(onEnd).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});

it('follows something that goes from one screen to another, where that is wanted', () => {
  const told: string[] = [];
  const callbacks = { onStart: () => told.push('start'), onComplete: () => told.push('complete') };
  const { result, rerender } = renderHook(
    (enabled: boolean) => useSharedElementTransition({ tag: 'card', enabled, ...callbacks }),
    { initialProps: true },
  );
  act(() => result.current.start());
  expect([result.current.isTransitioning, result.current.sharedTransitionTag]).toEqual([true, 'card']);
  act(() => result.current.complete());
  rerender(false);
  act(() => result.current.start());
  expect([result.current.isTransitioning, result.current.sharedTransitionTag, told]).toEqual([
    false,
    '',
    ['start', 'complete'],
  ]);
});

it('puts a sheet back when the keyboard has gone', () => {
  const snapToIndex = jest.fn();
  renderHook(() => useBottomSheetKeyboardRestore({ current: { snapToIndex } }, { snapIndex: 1 }));
  const [, tell] = jest.mocked(KeyboardEvents.addListener).mock.lastCall ?? [];
  act(() => tell?.({} as Parameters<typeof tell>[0]));
  expect(snapToIndex).toHaveBeenCalledWith(1);
});

it('keeps the content of a full screen below its header', () => {
  const { result } = renderHook(() => useImmersiveScreen(useTheme()), { wrapper: surroundings() });
  expect(result.current.styles.content.paddingTop).toBe(result.current.safeArea.top + 60);
});
