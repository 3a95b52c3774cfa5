import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, type ReactElement, useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import type { FieldProps } from '@/forms/fields/fieldProps';
import { OrvikField } from '@/forms/fields/OrvikField';
import { draw } from '@/shared/ui/testing/draw';
import type { InputHandle } from './kit/contract';
import { OrvikInput } from './OrvikInput';

beforeAll(() => globalI18nManager.init());
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const show = (element: ReactElement) => draw(element);

/** An owner that passes each value back. */
function Owned(props: FieldProps) {
  const [value, setValue] = useState(props.value);
  return <OrvikField label="City" {...props} value={value} onChange={setValue} />;
}
const city = () => screen.getByLabelText('City');
const clear = () => screen.queryByRole('button', { name: 'Clear, City' });

it('offers to empty a text while it is being typed, and goes on with it', () => {
  show(<Owned value="Rome" />);
  expect(clear()).toBeNull();
  fireEvent(city(), 'focus');
  const button = clear();
  if (!button) throw new Error('No button');
  fireEvent.press(button);
  expect(city().props.value).toBe('');
  expect(clear()).toBeNull();
});

it.each([
  ['a search', { type: 'search', value: 'a' }, { clear: true, lock: false }],
  ['a text at rest', { value: 'a' }, { clear: false, lock: false }],
  ['a value that only shows', { value: 'a', readOnly: true }, { clear: false, lock: true }],
  ['a disabled one', { value: 'a', readOnly: true, editable: false }, { clear: false, lock: false }],
] as const)('marks %s', (_, props, marks) => {
  show(<OrvikInput testID="it" {...props} />);
  expect({
    clear: screen.queryByTestId('it-clear') !== null,
    lock: screen.queryByTestId('it-lock') !== null,
  }).toEqual(marks);
});

it('checks a field of its own when it is left, unless nothing was ever entered', () => {
  show(<Owned required />);
  fireEvent(city(), 'blur');
  expect(screen.queryByText('Please fill this in')).toBeNull();
  fireEvent.changeText(city(), '');
  fireEvent(city(), 'blur');
  expect(screen.getByText('Please fill this in')).toBeTruthy();
});

it('checks while typing only when the typing has paused', () => {
  const validate = jest.fn(() => null);
  show(<Owned validate={validate} validationMode="onChange" />);
  fireEvent.changeText(city(), 'R');
  act(() => jest.advanceTimersByTime(200));
  fireEvent.changeText(city(), 'Ro');
  act(() => jest.advanceTimersByTime(299));
  expect(validate).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(1));
  expect(validate).toHaveBeenCalledTimes(1);
});

it('answers its owner through the field', () => {
  const field = createRef<InputHandle>();
  show(<OrvikField ref={field} label="City" value={12} />);
  expect(field.current?.getValue()).toBe(12);
  expect(field.current?.format()).toEqual({ formattedValue: '12', originalValue: 12 });
});

it('counts the characters inside the entry on demand', () => {
  show(<OrvikInput mergeLimit value="Hello" maxLength={40} minLength={2} placeholder="Message" />);
  expect(screen.getByText('5 / 40')).toBeTruthy();
  expect(screen.getByPlaceholderText('Message, up to 40 characters, at least 2 characters')).toBeTruthy();
});
