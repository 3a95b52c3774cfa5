/**
 * What every input of a form is given and what it answers, so that fields, forms and screens
 * treat a text, a date and a list of products alike.
 *
 * Values come from stored cards and from the server, too: an input gets whatever is there and
 * reads it with care. It reports values, never events, and shows what its owner passes back.
 */
import type { ComponentType, ReactElement, Ref } from 'react';
import type { StyleProp, TextInputProps, TextStyle } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import type { FormatResult } from './formatResult';
import type { InputConfigs } from './inputConfigs';
import type { InputType } from './inputTypes';

export interface ValidationResult {
  readonly isValid: boolean;
  /** A label; empty when there is nothing to say. */
  readonly message: string;
  /** A valid result may warn: it is shown and blocks nothing. */
  readonly severity: 'error' | 'warning';
}

export const DEFAULT_VALIDATE_RESULT: ValidationResult = { isValid: true, message: '', severity: 'error' };

/** Gives a label that warns, or nothing; `values` are those of the whole form where there is one. */
export type SoftValidator = (value: unknown, values?: PlainObject) => string | null | undefined;
export type SoftValidators = SoftValidator | readonly SoftValidator[];

/** What a field's own check answers; "success" says no more than `isValid`. */
interface CheckResult {
  readonly isValid: boolean;
  readonly message?: string;
  readonly severity?: 'error' | 'warning' | 'success';
}

/** A field's own check, told what the standard ones found. Nothing means that theirs stands. */
export type CustomCheck = (value: unknown, standard: ValidationResult) => CheckResult | null | undefined;

/** What a value is judged by. */
export interface InputRules {
  readonly type?: InputType;
  /** The key among the form's values, "phones.2.number" inside a list. */
  readonly name?: string;
  readonly required?: boolean;
  /** Characters of a text, entries of a list. */
  readonly minLength?: number;
  readonly maxLength?: number;
  readonly min?: number;
  readonly max?: number;
  readonly pattern?: string | RegExp;
  readonly schema?: JsonSchema;
  readonly softValidators?: SoftValidators;
  readonly validate?: CustomCheck;
  readonly inputConfigs?: InputConfigs;
}

/** What the owner of an input may ask of it. */
export interface InputHandle {
  focus(): void;
  blur(): void;
  /** False also when the input cannot tell. */
  isFocused(): boolean;
  /** Empties the value through `onChange`. */
  clear(): void;
  validate(): ValidationResult;
  format(): FormatResult;
  /** Null when there is none. */
  getValue(): unknown;
  /** A picker answers false to refuse the clear button. */
  isClearable?(): boolean;
}

/** Stands before or after the entry. */
export type Addon = string | number | ReactElement | IconDescription;

export type StylePart = StyleProp<TextStyle>;
/** Styles by the part that they are for. */
export type StyleParts = Readonly<Partial<Record<string, StylePart>>>;

/** Parts that every input knows; any further one goes to the input that draws it. */
export interface InputStyles extends StyleParts {
  readonly layoutWrapper?: StylePart;
  readonly layoutContainer?: StylePart;
  readonly inputWrapper?: StylePart;
  readonly addonPrefix?: StylePart;
  readonly addonSuffix?: StylePart;
  readonly clearButton?: StylePart;
  readonly lockMark?: StylePart;
  readonly inputContainer?: StylePart;
  readonly inputText?: StylePart;
  readonly label?: StylePart;
}

type TextEntryProps = Omit<
  TextInputProps,
  | keyof FrameProps
  | 'value'
  | 'defaultValue'
  | 'onChange'
  | 'onFocus'
  | 'onBlur'
  | 'style'
  | 'editable'
  | 'readOnly'
  | 'maxLength'
  | 'ref'
>;

/** What the frame around an entry shows; inputs that draw their own frame are given it, too. */
export interface FrameProps {
  readonly prefix?: Addon;
  readonly suffix?: Addon;
  readonly suffixPosition?: 'after-clear' | 'before-clear';
  readonly clearable?: boolean;
  readonly testID?: string;
}

/** What a field tells screen readers of its entry, besides the name. */
interface SaidProps {
  readonly 'aria-required'?: boolean;
  readonly 'aria-invalid'?: boolean;
  /** Of the text that says what is wrong. */
  readonly 'aria-describedby'?: string;
}

/**
 * Whatever a text entry takes (`placeholder`, `keyboardType` …) may be given besides. Entries need
 * nothing special in a bottom sheet: the sheet makes room for whatever has the focus.
 */
export interface InputProps extends InputRules, FrameProps, SaidProps, TextEntryProps {
  readonly ref?: Ref<InputHandle>;
  readonly value?: unknown;
  readonly onChange?: (value: unknown) => void;
  /** Pickers have no event to tell of. */
  readonly onFocus?: (event?: unknown) => void;
  readonly onBlur?: (event?: unknown) => void;
  /** False: disabled. */
  readonly editable?: boolean;
  /** The value is shown and cannot be changed. */
  readonly readOnly?: boolean;
  readonly styles?: InputStyles;
  /** Counts the characters inside a text entry, and tells its limits while it is empty. */
  readonly mergeLimit?: boolean;
  /** For inputs that draw their own frame: whether the host wants its clear button there. */
  readonly showClearButton?: boolean;
  readonly onClear?: () => void;
}

export type InputComponent = ComponentType<InputProps>;
