/**
 * The link between a field and the input inside it: the input tells of its focus and its checks,
 * the field reaches the input through the handle that was registered.
 */
import { createContext, useContext } from 'react';
import type { InputHandle, ValidationResult } from './contract';

/** When an input checks its value by itself; in a form that is the form's affair. */
export type ValidationMode = 'onBlur' | 'onChange' | 'manual';

export const DEFAULT_VALIDATE_MODE: ValidationMode = 'onBlur';

export interface FieldContextValue {
  /** As people read it; also the name of the input for screen readers. */
  readonly label?: string;
  readonly validationMode: ValidationMode;
  readonly isDisabled: boolean;
  readonly isReadOnly: boolean;
  readonly isFocused: boolean;
  readonly validationResult: ValidationResult | null;
  readonly showValidation: boolean;
  readonly setIsFocused: (isFocused: boolean) => void;
  readonly setValidationResult: (result: ValidationResult) => void;
  readonly setShowValidation: (isShown: boolean) => void;
  readonly registerInput: (handle: InputHandle) => void;
  readonly unregisterInput: (handle: InputHandle) => void;
  readonly focusInput: () => void;
}

export const FieldContext = createContext<FieldContextValue | null>(null);
export const FieldProvider = FieldContext.Provider;

/** Null outside any field. */
export const useFieldContext = (): FieldContextValue | null => useContext(FieldContext);
