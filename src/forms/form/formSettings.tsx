/**
 * What a form hands down to everything inside it. Outside any form there are only the defaults,
 * so whoever uses more asks first whether it is there.
 */
import { createContext, type ReactNode, useContext, useMemo, useRef } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import type { PlainObject } from '@/core/util/objects';
import type { FormMode, ValidationPlacement } from '@/forms/fields/fieldProps';
import type { InputType } from '@/forms/inputs/kit/inputTypes';
import type { FormVariant } from '@/forms/labels/labelLayout';
import type { FormStyles } from './formStyles';

export const DEFAULT_FORM_VARIANT: FormVariant = 'material';
export const DEFAULT_FORM_VALIDATION_PLACEMENT: ValidationPlacement = 'section';
export const DEFAULT_FORM_MODE: FormMode = 'edit';

export type SubmitResult =
  | { readonly success: true; readonly data: PlainObject }
  /** Told apart, because whoever refuses an agreement made no mistake. */
  | { readonly success: false; readonly data?: undefined; readonly cancelledAgreement?: true };

export type SubmitHandler = (data: PlainObject) => unknown;

interface FieldMetadata {
  /** Absent when the label depends on the value. */
  readonly label?: string;
  readonly required: boolean;
  readonly type: InputType;
}

/** The fields that are placed in the form, also those that a rule hides. */
interface FieldRegistry {
  readonly register: (name: string, metadata: FieldMetadata) => void;
  readonly unregister: (name: string) => void;
  readonly get: (name: string) => FieldMetadata | undefined;
  /** Itself, not a copy: it goes on changing. */
  readonly getAll: () => ReadonlyMap<string, FieldMetadata>;
}

interface FormSettings {
  readonly variant: FormVariant;
  readonly validationPlacement: ValidationPlacement;
  readonly mode: FormMode;
  readonly styles?: FormStyles;
  /** Validates, asks for agreements and answers the values. */
  readonly submit?: () => Promise<SubmitResult>;
  /** One slot: what the form's own button does with the values, for inputs that submit by themselves. */
  readonly registerSubmitHandler?: (handler: SubmitHandler | null) => void;
  readonly getSubmitHandler?: () => SubmitHandler | null;
  readonly fieldMetadata?: FieldRegistry;
  /** Counts up when the screen comes back: moved labels are put in their place again. */
  readonly reattachTick?: SharedValue<number>;
}

const DEFAULT_FORM_SETTINGS: FormSettings = {
  variant: DEFAULT_FORM_VARIANT,
  validationPlacement: DEFAULT_FORM_VALIDATION_PLACEMENT,
  mode: DEFAULT_FORM_MODE,
};

const FormSettingsContext = createContext<FormSettings>(DEFAULT_FORM_SETTINGS);

export const useFormSettings = (): FormSettings => useContext(FormSettingsContext);

function createRegistry(): Pick<FormSettings, 'registerSubmitHandler' | 'getSubmitHandler' | 'fieldMetadata'> {
  const fields = new Map<string, FieldMetadata>();
  let submitHandler: SubmitHandler | null = null;
  return {
    registerSubmitHandler: (handler) => {
      submitHandler = handler;
    },
    getSubmitHandler: () => submitHandler,
    fieldMetadata: {
      register: (name, metadata) => void fields.set(name, metadata),
      unregister: (name) => void fields.delete(name),
      get: (name) => fields.get(name),
      getAll: () => fields,
    },
  };
}

export interface FormSettingsProviderProps
  extends Partial<
    Pick<FormSettings, 'styles' | 'variant' | 'validationPlacement' | 'mode' | 'submit' | 'reattachTick'>
  > {
  readonly children: ReactNode;
}

export function FormSettingsProvider({
  styles,
  variant = DEFAULT_FORM_VARIANT,
  validationPlacement = DEFAULT_FORM_VALIDATION_PLACEMENT,
  mode = DEFAULT_FORM_MODE,
  submit,
  reattachTick,
  children,
}: FormSettingsProviderProps) {
  const kept = useRef<ReturnType<typeof createRegistry>>(null);
  kept.current ??= createRegistry();
  const registry = kept.current;
  const settings = useMemo(
    () => ({ ...registry, styles, variant, validationPlacement, mode, submit, reattachTick }),
    [registry, styles, variant, validationPlacement, mode, submit, reattachTick],
  );
  return <FormSettingsContext.Provider value={settings}>{children}</FormSettingsContext.Provider>;
}
