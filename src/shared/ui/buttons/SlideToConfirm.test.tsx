import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { State } from 'react-native-gesture-handler';
import { fireGestureHandler, getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { draw } from '@/shared/ui/testing/draw';
import { SlideButton, type SlideButtonHandle, type SlideButtonProps } from './SlideToConfirm';

/** With a thumb of 48 and an inset of 8 the button is 64 high, so the thumb travels 200. */
const WIDTH = 264;
const TRAVEL = 200;
const SETTLED = 3000;

/** The gesture's settings follow the drawing by a turn of the real event loop. */
const applyGesture = () =>
  act(() => new Promise<void>((resolve) => jest.requireActual('node:timers').setImmediate(resolve)));

async function show(props: SlideButtonProps) {
  const tree = (more: SlideButtonProps = {}) => <SlideButton title="Redeem" {...props} {...more} />;
  const { rerender, unmount } = draw(tree(), { mode: 'dark' });
  fireEvent(screen.getByRole('button'), 'layout', { nativeEvent: { layout: { width: WIDTH } } });
  await applyGesture();
  const update = (more: SlideButtonProps) => {
    rerender(tree(more));
    return applyGesture();
  };
  return { update, unmount };
}

function slide(distance: number, end: State = State.END): void {
  act(() => {
    fireGestureHandler(getByGestureTestId('slide-thumb'), [
      { state: State.BEGAN, translationX: 0 },
      { state: State.ACTIVE, translationX: 0 },
      { state: State.ACTIVE, translationX: distance },
      { state: end, translationX: distance },
    ]);
    // The steps cross from the UI thread to this one.
    jest.advanceTimersByTime(0);
  });
}

const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it.each([
  { share: 0.59, isConfirmed: false },
  { share: 0.6, isConfirmed: true },
])('let go at $share of the way it confirms: $isConfirmed', async ({ share, isConfirmed }) => {
  const onConfirm = jest.fn();
  const onSlideEnd = jest.fn();
  await show({ onConfirm, onSlideEnd });
  slide(TRAVEL * share);
  expect(onSlideEnd).toHaveBeenCalledWith(isConfirmed);
  expect(onConfirm).not.toHaveBeenCalled();
  wait(SETTLED);
  expect(onConfirm).toHaveBeenCalledTimes(isConfirmed ? 1 : 0);
  expect(screen.queryAllByRole('button', { busy: true })).toHaveLength(isConfirmed ? 1 : 0);
});

it('confirms once for whoever can only tap, however often they do', async () => {
  const onConfirm = jest.fn();
  await show({ onConfirm });
  const tap = () =>
    act(() => {
      fireGestureHandler(getByGestureTestId('slide-tap'), [{ state: State.BEGAN }, { state: State.END }]);
      jest.advanceTimersByTime(0);
    });
  tap();
  tap();
  wait(SETTLED);
  expect(onConfirm).toHaveBeenCalledTimes(1);
});

it('does not confirm when the system takes the touch away', async () => {
  const onConfirm = jest.fn();
  const onSlideEnd = jest.fn();
  await show({ onConfirm, onSlideEnd });
  slide(TRAVEL, State.CANCELLED);
  wait(SETTLED);
  expect(onSlideEnd).toHaveBeenCalledWith(false);
  expect(onConfirm).not.toHaveBeenCalled();
});

it.each(['reset', 'unmount'] as const)('does not confirm after a %s while the thumb is on its way', async (end) => {
  const onConfirm = jest.fn();
  const ref = createRef<SlideButtonHandle>();
  const { unmount } = await show({ onConfirm, ref });
  slide(TRAVEL * 0.7);
  wait(32);
  if (end === 'reset') act(() => ref.current?.reset());
  else unmount();
  wait(SETTLED);
  expect(onConfirm).not.toHaveBeenCalled();
});

it('is free again when the caller is done', async () => {
  const onConfirm = jest.fn();
  const { update } = await show({ onConfirm });
  slide(TRAVEL);
  wait(SETTLED);
  await update({ proceeding: true });
  slide(TRAVEL);
  wait(SETTLED);
  expect(onConfirm).toHaveBeenCalledTimes(1);
  await update({ proceeding: false });
  wait(SETTLED);
  slide(TRAVEL);
  wait(SETTLED);
  expect(onConfirm).toHaveBeenCalledTimes(2);
});

it('does nothing while disabled, and confirms for a screen reader', async () => {
  const onConfirm = jest.fn();
  const { update } = await show({ onConfirm, disabled: true });
  slide(TRAVEL);
  wait(SETTLED);
  expect(onConfirm).not.toHaveBeenCalled();
  await update({ disabled: false });
  fireEvent(screen.getByRole('button', { name: 'Redeem' }), 'accessibilityAction', {
    nativeEvent: { actionName: 'activate' },
  });
  wait(SETTLED);
  expect(onConfirm).toHaveBeenCalledTimes(1);
});
