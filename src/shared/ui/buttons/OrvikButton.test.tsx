import { act, fireEvent, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { OrvikButton } from './OrvikButton';

const show = (button: ReactElement, mode: ColorMode = 'light') => draw(button, { mode });
const styleOf = (element: { props: { style?: StyleProp<TextStyle> } }): TextStyle =>
  StyleSheet.flatten(element.props.style);

beforeEach(() => {
  jest.useFakeTimers();
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

it('runs its handler once for a double tap, and again later', () => {
  const onPress = jest.fn();
  show(<OrvikButton title="Pay" onPress={onPress} />);
  const button = screen.getByRole('button', { name: 'Pay' });
  fireEvent.press(button);
  fireEvent.press(button);
  expect(onPress).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(300);
  fireEvent.press(button);
  expect(onPress).toHaveBeenCalledTimes(2);
});

it('lets quick taps through on demand, but never into work that still runs', async () => {
  let finish: () => void = () => undefined;
  const work = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const onPress = jest.fn<unknown, []>(() => undefined);
  show(<OrvikButton title="Add" allowConcurrent onPress={onPress} />);
  const button = screen.getByRole('button');
  fireEvent.press(button);
  onPress.mockReturnValue(work);
  fireEvent.press(button);
  fireEvent.press(button);
  expect(onPress).toHaveBeenCalledTimes(2);
  await act(async () => finish());
  fireEvent.press(button);
  expect(onPress).toHaveBeenCalledTimes(3);
});

it('takes no presses and asks for no haptic while disabled or loading', () => {
  const onPress = jest.fn();
  const onHaptic = jest.fn();
  const subscription = onSystemEvent(Events.UI_HAPTIC_FEEDBACK, onHaptic);
  show(
    <>
      <OrvikButton title="Off" disabled onPress={onPress} />
      <OrvikButton title="Busy" loading={{}} onPress={onPress} />
      <OrvikButton title="On" />
    </>,
  );
  for (const name of ['Off', 'Busy', 'On']) {
    const button = screen.getByRole('button', { name });
    fireEvent(button, 'pressIn');
    fireEvent.press(button);
  }
  offSystemEvent(subscription);
  expect(onPress).not.toHaveBeenCalled();
  expect(onHaptic).toHaveBeenCalledTimes(1);
  expect(screen.getByRole('button', { name: 'Off' })).toBeDisabled();
  expect(screen.getByRole('button', { name: 'Busy' }).props.accessibilityState).toEqual({
    disabled: false,
    busy: true,
  });
  // The title keeps its place under the ring, so that the button keeps its size.
  expect(styleOf(screen.getByText('Busy')).opacity).toBe(0);
  expect(screen.getByRole('progressbar')).toBeBusy();
});

it.each([
  ['solid', { backgroundColor: '#ffb300' }, '#000000'],
  ['outline', { backgroundColor: 'transparent' }, expect.not.stringMatching(/#e9a300/i)],
] as const)('draws %s with a text that can be read', (variant, box, text) => {
  show(<OrvikButton variant={variant} title="Pay" />);
  expect(styleOf(screen.getByRole('button'))).toMatchObject(box);
  expect(styleOf(screen.getByText('Pay')).color).toEqual(text);
});

it("gives the title the contrast of the caller's own background", () => {
  show(<OrvikButton title="Pay" style={{ backgroundColor: '#101060' }} />);
  expect(styleOf(screen.getByText('Pay')).color).toBe('#FFFFFF');
});

it('greys its colours while disabled, unless told not to', () => {
  show(
    <>
      <OrvikButton title="Grey" disabled />
      <OrvikButton title="Kept" disabled disableAutoDisabledStyle />
    </>,
    'dark',
  );
  expect(styleOf(screen.getByRole('button', { name: 'Grey' })).backgroundColor).toMatch(/, 0\.4\)$/);
  expect(styleOf(screen.getByRole('button', { name: 'Kept' })).backgroundColor).toBe('#ffb300');
});
