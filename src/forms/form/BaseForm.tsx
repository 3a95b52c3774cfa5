/**
 * What every form is built on: it holds the values, judges them by the schema, and hands down to
 * its fields how they look and what they belong to. A key typed into one field draws that field.
 */
import { type ComponentType, type Ref, useImperativeHandle, useMemo, useState } from 'react';
import { type FieldErrors, FormProvider, set, type UseFormProps, type UseFormReturn, useForm } from 'react-hook-form';
import { View, type ViewProps } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { extractSchemaDefaults } from '@/forms/definition/schemaDefaults';
import { resolveThemeStyles } from '@/forms/definition/themeReferences';
import type { SoftValidators } from '@/forms/inputs/kit/contract';
import { validateForm } from '@/forms/validation/validateForm';
import { hasFormValueChanges, WARNINGS_KEY } from '@/forms/values/formValues';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FormErrorBoundary } from './FormErrorBoundary';
import { FormValidation } from './FormValidation';
import { FormScopeProvider } from './formScope';
import {
  DEFAULT_FORM_MODE,
  DEFAULT_FORM_VALIDATION_PLACEMENT,
  FormSettingsProvider,
  type FormSettingsProviderProps,
  type SubmitResult,
} from './formSettings';
import { useFormSubmit } from './useFormSubmit';

type Form = UseFormReturn<PlainObject>;

/** What the screen around a form works with. */
export interface FormHandle extends Omit<Form, 'formState'> {
  submit(): Promise<SubmitResult>;
  /** Whether the person sees the field, or the one that the value is a part of. */
  isDrawn(name: string): boolean;
  /** As it is when it is read. */
  readonly formState: { readonly isDirty: boolean; readonly errors: FieldErrors<PlainObject> };
}

export interface BaseFormProps extends Omit<FormSettingsProviderProps, 'submit'>, Omit<ViewProps, 'children'> {
  readonly schema?: JsonSchema;
  /** They win over the schema's own, which a function or a promise replaces. */
  readonly defaultValues?: PlainObject | (() => Promise<PlainObject>) | Promise<PlainObject>;
  readonly softValidators?: Readonly<Record<string, SoftValidators>>;
  /** For the form library: `mode` and `reValidateMode` say when a field is checked. */
  readonly formOptions?: Pick<UseFormProps<PlainObject>, 'mode' | 'reValidateMode' | 'shouldUnregister'>;
  readonly formRef?: Ref<FormHandle>;
  readonly ViewComponent?: ComponentType<ViewProps>;
}

const isProducer = (
  values: BaseFormProps['defaultValues'],
): values is (() => Promise<PlainObject>) | Promise<PlainObject> =>
  typeof values === 'function' || values instanceof Promise;

function useDefaultValues(schema: JsonSchema | undefined, given: BaseFormProps['defaultValues']) {
  return useMemo(() => {
    if (isProducer(given)) return typeof given === 'function' ? given : () => given;
    return { ...extractSchemaDefaults(schema), ...given };
  }, [schema, given]);
}

/** Warnings travel among the values, where the screen finds them after a submit. */
function keepWarnings(form: Form, warnings: PlainObject | undefined): void {
  if (!isSameValue(form.getValues(WARNINGS_KEY), warnings)) form.setValue(WARNINGS_KEY, warnings);
}

export function BaseForm({
  schema,
  defaultValues,
  softValidators,
  mode = DEFAULT_FORM_MODE,
  variant,
  validationPlacement = DEFAULT_FORM_VALIDATION_PLACEMENT,
  styles,
  formOptions,
  formRef,
  ViewComponent = View,
  reattachTick,
  style,
  children,
  ...viewProps
}: BaseFormProps) {
  const theme = useTheme();
  const formStyles = useMemo(() => resolveThemeStyles(styles, theme), [styles, theme]);

  const form: Form = useForm<PlainObject>({
    defaultValues: useDefaultValues(schema, defaultValues),
    resolver: schema && ((values) => judge(values, schema)),
    mode: mode === 'view' ? 'onSubmit' : 'onTouched',
    ...formOptions,
  });
  const judge = (values: PlainObject, by: JsonSchema) => {
    const { valid, errors, hasWarnings, warnings } = validateForm(by, values, softValidators);
    if (valid || !hasWarnings) keepWarnings(form, hasWarnings ? warnings : undefined);
    if (valid) return { values, errors: {} };
    const nested = {};
    for (const [name, { message }] of Object.entries(errors))
      set(nested, name, { type: message || 'validation', message });
    return { values: {}, errors: nested };
  };

  const { agreementRegistry, submit } = useFormSubmit(form, schema);
  const [drawnFields] = useState(() => new Set<string>());
  useImperativeHandle(
    formRef,
    () => ({
      ...form,
      submit,
      isDrawn: (name) => [...drawnFields].some((drawn) => name === drawn || name.startsWith(`${drawn}.`)),
      formState: {
        get isDirty() {
          return hasFormValueChanges(form.getValues(), form.formState.defaultValues);
        },
        get errors() {
          return form.getErrors();
        },
      },
    }),
    [form, submit, drawnFields],
  );
  const scope = useMemo(
    () => ({ form, schema, agreementRegistry, drawnFields }),
    [form, schema, agreementRegistry, drawnFields],
  );

  return (
    <FormErrorBoundary>
      <FormProvider {...form}>
        <FormScopeProvider value={scope}>
          <FormSettingsProvider
            styles={formStyles}
            variant={variant}
            validationPlacement={validationPlacement}
            mode={mode}
            submit={submit}
            reattachTick={reattachTick}
          >
            <ViewComponent {...viewProps} style={[formStyles?.form, style]}>
              {validationPlacement === 'form' ? <FormValidation /> : null}
              {children}
            </ViewComponent>
          </FormSettingsProvider>
        </FormScopeProvider>
      </FormProvider>
    </FormErrorBoundary>
  );
}
