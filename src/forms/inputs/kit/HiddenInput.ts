import { useImperativeHandle } from 'react';
import { DEFAULT_VALIDATE_RESULT, type InputProps } from './contract';

const nothing = () => undefined;

/** Shows nothing of its value and leaves it as it is. */
export function HiddenInput({ ref, value }: InputProps) {
  useImperativeHandle(ref, () => ({
    focus: nothing,
    blur: nothing,
    isFocused: () => false,
    clear: nothing,
    validate: () => DEFAULT_VALIDATE_RESULT,
    format: () => ({ formattedValue: '' }),
    getValue: () => value ?? null,
  }));
  return null;
}
