import { act, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import Animated, { getAnimatedStyle, makeMutable } from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { type TouchFeedbackOptions, useTouchFeedback } from './useTouchFeedback';

let row: ReturnType<typeof useTouchFeedback>;

function Row(options: TouchFeedbackOptions) {
  row = useTouchFeedback(options);
  return (
    <View ref={row.ref}>
      <Animated.View testID="row" style={row.animatedStyle} />
    </View>
  );
}

const scale = () => Number(getValue(getAnimatedStyle(screen.getByTestId('row')), 'transform.0.scale') ?? 1);
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));
/** The largest size that the row reaches from now on. */
function largest(): number {
  let most = 0;
  for (let frame = 0; frame < 60; frame += 1) {
    wait(16);
    most = Math.max(most, scale());
  }
  return most;
}

beforeEach(() => {
  jest.useFakeTimers();
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

it('sinks under the finger, stays down, and springs past its size when the tap counts', () => {
  const onPress = jest.fn();
  render(<Row onPress={onPress} enableFrameMeasurement={false} />);
  act(() => row.handlePressIn());
  wait(1000);
  expect(scale()).toBeCloseTo(0.96);
  act(() => {
    row.handlePressOut();
    row.handlePress();
  });
  expect(onPress.mock.calls).toEqual([[undefined]]);
  expect(largest()).toBeGreaterThan(1.01);
  wait(3000);
  expect(scale()).toBeCloseTo(1);
});

it('is simply back when the finger slides away', () => {
  const onPress = jest.fn();
  render(<Row onPress={onPress} enableFrameMeasurement={false} />);
  act(() => row.handlePressIn());
  wait(400);
  act(() => row.handlePressOut());
  expect(largest()).toBe(1);
  expect(onPress).not.toHaveBeenCalled();
});

it('tells the place of this touch, and never sinks once the finger has left', () => {
  const onPress = jest.fn();
  render(<Row onPress={onPress} />);
  const place = [10, 20, 300, 80] as const;
  const measure = jest.spyOn(row.ref.current as View, 'measureInWindow').mockImplementation((tell) => tell(...place));
  act(() => row.handlePressIn());
  act(() => row.handlePress());
  expect(onPress).toHaveBeenLastCalledWith({ x: 10, y: 20, width: 300, height: 80 });

  let answer: (() => void) | undefined;
  measure.mockImplementation((tell) => {
    answer = () => tell(...place);
  });
  act(() => row.handlePressIn());
  act(() => row.handlePressOut());
  act(() => answer?.());
  wait(1000);
  expect(scale()).toBe(1);
});

it('does nothing while it is disabled', () => {
  const [onPress, onHaptic] = [jest.fn(), jest.fn()];
  const stop = globalEventEmitter.on(Events.UI_HAPTIC_FEEDBACK, onHaptic);
  const disabled = makeMutable(true);
  render(<Row onPress={onPress} disabled={disabled} enableFrameMeasurement={false} />);
  act(() => {
    row.handlePressIn();
    row.handlePress();
  });
  wait(500);
  expect([scale(), onPress.mock.calls.length, onHaptic.mock.calls.length]).toEqual([1, 0, 0]);
  disabled.value = false;
  act(() => row.handlePressIn());
  expect(onHaptic).toHaveBeenCalledWith({ type: 'selection' });
  stop();
});
