import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { StepperControls, type StepperControlsProps } from './StepperControls';

beforeAll(() => globalI18nManager.init());

let reported: Array<number | null>;

function Stepper(props: Partial<StepperControlsProps>) {
  const [value, setValue] = useState<number | null>(props.value ?? 0);
  const change = (next: number | null) => {
    reported.push(next);
    setValue(next);
  };
  const step = (by: number) => () => setValue((before) => (before ?? 0) + by);
  return (
    <StepperControls
      {...props}
      value={value}
      editable
      onValueChange={change}
      onIncrement={step(5)}
      onDecrement={step(-5)}
    />
  );
}

const entry = () => screen.getByLabelText(/^Enter value/);
/** Key after key, as a number pad writes behind what stands there. */
const press = (keys: string) => {
  for (const key of keys) {
    const before: string = entry().props.value;
    fireEvent.changeText(entry(), key === '<' ? before.slice(0, -1) : before + key);
  }
};
const begin = (props: Partial<StepperControlsProps>) => {
  reported = [];
  draw(<Stepper {...props} />);
  fireEvent.press(entry());
};

it.each([
  [0, '1150', 11.5],
  [0, '125', 1.25],
  [0, '7,5', 7.5],
  [0, '7.50<', 7.5],
  [12.5, '<', 1.25],
  [1.15, '0', 11.5],
  [99_999, '9', 99_999],
  [0.05, '<<', null],
])('makes of %d and the keys %s an amount of %s', (value, keys, expected) => {
  begin({ value, currency: 'SGD' });
  press(keys);
  expect(reported.at(-1)).toBe(expected);
});

it('types a plain number, and lets the buttons change what is typed', () => {
  begin({ value: 3 });
  fireEvent.changeText(entry(), 'abc');
  fireEvent.changeText(entry(), '');
  expect(reported).toEqual([null]);
  fireEvent.press(screen.getByLabelText('Increase value'));
  fireEvent.press(screen.getByLabelText('Decrease value'));
  fireEvent.press(screen.getByLabelText('Decrease value'));
  expect(reported).toEqual([null, 1, 0, 0]);
  act(() => fireEvent(entry(), 'blur'));
  fireEvent.press(screen.getByLabelText('Increase value'));
  expect(screen.getByText('5')).toBeTruthy();
});
