import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef, type ReactElement } from 'react';
import { Pressable } from 'react-native';
import Swipeable from 'react-native-gesture-handler/ReanimatedSwipeable';
import { getAnimatedStyle } from 'react-native-reanimated';
import { globalI18nManager } from '@/core/i18n/manager';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';
import { type OpenRow, SwipeableListProvider } from './SwipeableList';
import { SwipeableRow, type SwipeableRowProps } from './SwipeableRow';

const row = (props: SwipeableRowProps) => (
  <SwipeableRow {...props}>
    <OrvikText>Message</OrvikText>
  </SwipeableRow>
);
function show(element: ReactElement): void {
  render(element, { wrapper: ({ children }) => <ThemeProvider initialMode="light">{children}</ThemeProvider> });
  fireEvent(screen.root, 'layout', { nativeEvent: { layout: { height: 80 } } });
}
const wait = (milliseconds: number) => act(async () => jest.advanceTimersByTime(milliseconds));
const pressDelete = () => act(async () => fireEvent.press(screen.getByRole('button', { name: 'Delete' })));
const shown = () => {
  const { height, opacity } = getAnimatedStyle(screen.root);
  return { height, opacity };
};

beforeEach(async () => {
  // The library's build for tests knows only some of its own callbacks as worklets, and says so.
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  await globalI18nManager.init();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  resetGlobalThrottle();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

it('shrinks away before its owner is told, once', async () => {
  const [onDelete, onDeleteStart] = [jest.fn(), jest.fn()];
  show(row({ onDelete, onDeleteStart }));
  await pressDelete();
  resetGlobalThrottle();
  await pressDelete();
  expect(onDeleteStart).toHaveBeenCalledTimes(1);
  await wait(200);
  expect(onDelete).not.toHaveBeenCalled();
  await wait(200);
  expect(onDelete).toHaveBeenCalledTimes(1);
});

it.each([
  {
    refusal: 'throws',
    onDelete: () => {
      throw new Error('offline');
    },
  },
  { refusal: 'is rejected', onDelete: () => Promise.reject(new Error('offline')) },
])('comes back when the deletion $refusal, and can be deleted then', async ({ onDelete }) => {
  const remove = jest.fn<unknown, []>(onDelete);
  show(row({ onDelete: remove }));
  await pressDelete();
  await wait(400);
  expect(remove).toHaveBeenCalledTimes(1);
  await wait(400);
  expect(shown()).toEqual({ height: 'auto', opacity: 1 });
  remove.mockImplementation(() => Promise.resolve());
  await pressDelete();
  await wait(400);
  expect(remove).toHaveBeenCalledTimes(2);
});

it('leaves the question to an owner who asks first, and collapses when told', async () => {
  const [onDelete, onCollapseComplete] = [jest.fn(), jest.fn()];
  const props = { onDelete, onCollapseComplete, collapseOnDelete: false };
  show(row(props));
  await pressDelete();
  expect(onDelete).toHaveBeenCalledTimes(1);
  screen.rerender(row({ ...props, collapsing: true }));
  await wait(400);
  expect([onDelete.mock.calls.length, onCollapseComplete.mock.calls.length]).toEqual([1, 1]);
});

it('closes the row that stood open when another one opens', async () => {
  const list = createRef<Pick<OpenRow, never> & { closeActive(): void }>();
  show(
    <SwipeableListProvider ref={list}>
      {row({ onDelete: jest.fn() })}
      {row({ onDelete: jest.fn() })}
    </SwipeableListProvider>,
  );
  const [first, second] = screen.UNSAFE_getAllByType(Swipeable);
  const closes = [first, second].map((swipeable) => jest.spyOn(swipeable?.props.ref.current, 'close'));
  const counts = () => closes.map((close) => close.mock.calls.length);
  act(() => first?.props.onSwipeableWillOpen('left'));
  expect(counts()).toEqual([0, 0]);
  act(() => second?.props.onSwipeableWillOpen('left'));
  expect(counts()).toEqual([1, 0]);
  act(() => list.current?.closeActive());
  expect(counts()).toEqual([1, 1]);
});

it('stands open only as long as the keyboard is at its button', () => {
  show(row({ onDelete: jest.fn() }));
  const swipeable = screen.UNSAFE_getByType(Swipeable).props.ref.current;
  const moves = [jest.spyOn(swipeable, 'openRight'), jest.spyOn(swipeable, 'close')];
  const counts = () => moves.map((move) => move.mock.calls.length);
  const button = screen.getByRole('button', { name: 'Delete' });
  fireEvent(button, 'focus');
  expect(counts()).toEqual([1, 0]);
  fireEvent(button, 'blur');
  expect(counts()).toEqual([1, 1]);
});

it('is read and reached before its button', () => {
  const content = <Pressable accessibilityRole="button" accessibilityLabel="Open" />;
  show(<SwipeableRow onDelete={jest.fn()}>{content}</SwipeableRow>);
  expect(screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel)).toEqual(['Open', 'Delete']);
});

it('is nothing but its content while it is not enabled', () => {
  show(row({ onDelete: jest.fn(), enabled: false }));
  expect(screen.getByText('Message')).toBeTruthy();
  expect(screen.queryByRole('button')).toBeNull();
});
