/**
 * Ties an input to the field around it: the field hears of the focus and reaches the input, and
 * outside forms the input is checked when it is left, or when nobody has typed for a moment.
 */

import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { isGiven } from '@/core/util/objects';
import { plainText } from '@/forms/values/formatValue';
import { DEFAULT_VALIDATE_RESULT, type InputHandle } from './contract';
import { useFieldContext } from './fieldContext';

const TYPING_PAUSE_MS = 300;

interface FieldConnection {
  /** What the owner of the input holds; the same object for the input's life. */
  readonly handle: InputHandle;
  readonly handleFocusEvent: () => void;
  readonly handleBlurEvent: () => void;
}

export function useFieldConnection(value: unknown, input: RefObject<InputHandle | null>): FieldConnection {
  const field = useFieldContext();
  const latest = useRef({ field, value });
  useLayoutEffect(() => {
    latest.current = { field, value };
  });

  const connection = useMemo<FieldConnection>(() => {
    const setIsFocused = (isFocused: boolean) => latest.current.field?.setIsFocused(isFocused);
    const handle: InputHandle = {
      focus: () => {
        setIsFocused(true);
        input.current?.focus();
      },
      blur: () => {
        setIsFocused(false);
        input.current?.blur();
      },
      isFocused: () => latest.current.field?.isFocused ?? input.current?.isFocused() ?? false,
      clear: () => {
        latest.current.field?.setShowValidation(false);
        input.current?.clear();
      },
      validate: () => {
        const result = input.current?.validate() ?? DEFAULT_VALIDATE_RESULT;
        latest.current.field?.setValidationResult(result);
        latest.current.field?.setShowValidation(true);
        return result;
      },
      format: () => input.current?.format() ?? { formattedValue: plainText(latest.current.value) },
      getValue: () => input.current?.getValue() ?? null,
      isClearable: () => input.current?.isClearable?.() ?? true,
    };
    return {
      handle,
      handleFocusEvent: () => setIsFocused(true),
      handleBlurEvent: () => {
        setIsFocused(false);
        const isChecked = latest.current.field?.validationMode === 'onBlur' && isGiven(latest.current.value);
        if (isChecked) handle.validate();
      },
    };
  }, [input]);

  const { handle } = connection;
  const { registerInput, unregisterInput, validationMode } = field ?? {};
  useEffect(() => {
    registerInput?.(handle);
    return () => unregisterInput?.(handle);
  }, [handle, registerInput, unregisterInput]);

  const checked = useRef(value);
  useEffect(() => {
    if (checked.current === value) return;
    checked.current = value;
    if (validationMode !== 'onChange' || !isGiven(value)) return;
    const timer = setTimeout(handle.validate, TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [value, validationMode, handle]);

  return connection;
}
