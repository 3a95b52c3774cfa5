import { useCallback, useMemo, useRef, useState } from 'react';
import type { InputHandle, ValidationResult } from '@/forms/inputs/kit/contract';
import type { FieldContextValue } from '@/forms/inputs/kit/fieldContext';

interface FieldLink {
  /** For everything drawn inside the field. */
  readonly context: FieldContextValue;
  /** Null while no input is drawn. */
  readonly getInput: () => InputHandle | null;
}

/** Makes the link between a field and its input, and keeps what the input tells. */
export function useFieldLink({
  label,
  isDisabled,
  isReadOnly,
  validationMode,
}: Pick<FieldContextValue, 'label' | 'isDisabled' | 'isReadOnly' | 'validationMode'>): FieldLink {
  const input = useRef<InputHandle>(null);
  const [isFocused, setIsFocused] = useState(false);
  const [validationResult, setValidationResult] = useState<ValidationResult | null>(null);
  const [showValidation, setShowValidation] = useState(false);

  const registerInput = useCallback((handle: InputHandle) => {
    input.current = handle;
  }, []);
  const unregisterInput = useCallback((handle: InputHandle) => {
    if (input.current === handle) input.current = null;
  }, []);
  const getInput = useCallback(() => input.current, []);
  const focusInput = useCallback(() => input.current?.focus(), []);

  const context = useMemo(
    () => ({
      label,
      isDisabled,
      isReadOnly,
      validationMode,
      isFocused,
      validationResult,
      showValidation,
      setIsFocused,
      setValidationResult,
      setShowValidation,
      registerInput,
      unregisterInput,
      focusInput,
    }),
    [
      label,
      isDisabled,
      isReadOnly,
      validationMode,
      isFocused,
      validationResult,
      showValidation,
      registerInput,
      unregisterInput,
      focusInput,
    ],
  );
  return { context, getInput };
}
