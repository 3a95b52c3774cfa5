/** JSON Schema as forms use it: the standard's keywords by name, and a few of the app's own. */
export interface JsonSchema {
  readonly type?: string | readonly string[];
  /** The field's label. */
  readonly title?: string;
  readonly default?: unknown;
  readonly enum?: readonly unknown[];
  /** The label of each value of `enum`, by its text. */
  readonly titleMap?: Readonly<Record<string, string>>;
  readonly const?: unknown;
  readonly format?: string;
  readonly minLength?: number;
  readonly maxLength?: number;
  readonly pattern?: string;
  readonly properties?: Readonly<Record<string, JsonSchema>>;
  readonly required?: readonly string[];
  readonly items?: JsonSchema;
  /** The age that a birth date must give, in years. */
  readonly birthDate?: { readonly minAge?: number; readonly maxAge?: number };
  /** A later day than that of the field which a relative JSON pointer names; `label` is its label. */
  readonly dateAfter?: { readonly $data: string; readonly label?: string };
  readonly [keyword: string]: unknown;
}
