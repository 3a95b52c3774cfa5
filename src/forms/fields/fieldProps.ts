/** What a field of a form may be given, by a form definition or by a screen. */
import type { ReactElement } from 'react';
import type { InputComponent, InputProps, StylePart, StyleParts, ValidationResult } from '@/forms/inputs/kit/contract';
import type { ValidationMode } from '@/forms/inputs/kit/fieldContext';
import type { FormVariant, LabelLayout } from '@/forms/labels/labelLayout';
import type { ValidationMessages } from '@/forms/validation/messages';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';

/** "view" shows values and lets nobody change them. */
export type FormMode = 'edit' | 'view';

/** Where messages stand: under their field, under its section, or at the top of the form. */
export type ValidationPlacement = 'inline' | 'section' | 'form';

type FieldPart =
  | 'wrapper'
  | 'container'
  | 'labelContainer'
  | 'label'
  | 'labelTip'
  | 'hint'
  | 'validation'
  | 'displayContainer'
  | 'displayValue'
  | 'accordionWrapper'
  | 'accordionWrapperCompleted'
  | 'accordionHeader'
  | 'accordionContentContainer'
  | 'accordionLabelContainer'
  | 'accordionSummary'
  | 'accordionStatusIcon';

/** Laid over the look that the form gives its fields. */
export type FieldStyles = Readonly<Partial<Record<FieldPart, StylePart>>> & { readonly inputStyles?: StyleParts };

/** What a field's look depends on. */
export interface FieldStyleState {
  readonly isFocused: boolean;
  readonly isDisabled: boolean;
  readonly isInvalid: boolean;
  readonly hasValue: boolean;
  readonly isExpanded: boolean;
  readonly severity: ValidationResult['severity'];
  readonly showValidation: boolean;
}

/** Labels, hints and messages are labels of the form's own syntax: text, or "i18n:" and a key. */
export interface FieldProps extends Omit<InputProps, 'ref' | 'styles'> {
  /** Or a function of the value. */
  readonly label?: string | ((value: unknown) => string | undefined);
  /** Said beside the label. */
  readonly labelTip?: string | readonly string[];
  readonly labelLayout?: LabelLayout;
  /** Stands under the field, as it is. */
  readonly hint?: string;
  readonly icon?: IconDescription | ((value: unknown) => IconDescription | undefined);
  readonly variant?: FormVariant;
  readonly mode?: FormMode;
  /** Draws the value where nothing is edited. */
  readonly renderView?: (value: unknown) => string | ReactElement;
  readonly validationPlacement?: ValidationPlacement;
  readonly validationMessages?: ValidationMessages;
  /** When a field outside a form is checked. */
  readonly validationMode?: ValidationMode;
  /** Takes the place of the input's own. */
  readonly externalValidationResult?: ValidationResult;
  readonly styles?: FieldStyles | ((state: FieldStyleState) => FieldStyles);
  readonly inputComponent?: InputComponent;
  /** Folds the field to its label and a summary; by itself a list of options in an accordion section does. */
  readonly collapsible?: boolean;
  /** False: stays open after a complete choice. */
  readonly autoCollapse?: boolean;
  readonly defaultExpanded?: boolean;
  /** Folded and filled, the field shows little more than its summary. */
  readonly compactWhenValid?: boolean;
  readonly bounce?: boolean;
}
