/** The one document that a form is made from, and what becomes of it. */
import type { FormMode } from '@/forms/fields/fieldProps';
import type { FormStyles } from '@/forms/form/formStyles';
import type { JsonSchema } from './jsonSchema';
import type { ViewElement } from './viewElements';

export interface FormDefinition {
  readonly name?: string;
  /** For the screen around the form; the form itself shows neither. */
  readonly title?: string;
  readonly description?: string;
  readonly tip?: string;
  readonly schema?: JsonSchema;
  readonly view?: { readonly elements?: readonly ViewElement[] };
  readonly mode?: FormMode;
  /** A text "$theme.colors.text.secondary" takes the value from the theme. */
  readonly styles?: FormStyles;
}
