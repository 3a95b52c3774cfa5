/**
 * The unit of every form: one named value, its input, and what is said around it. In a form it is
 * bound to the form's values and follows its rules; outside it checks itself.
 */
import { memo, type Ref, useCallback, useEffect, useRef, useState } from 'react';
import { useController } from 'react-hook-form';
import { findFieldSchema } from '@/forms/definition/fieldSchema';
import { type FormScope, useFormScope } from '@/forms/form/formScope';
import { useFormSettings } from '@/forms/form/formSettings';
import { useSectionContext } from '@/forms/form/sectionContext';
import type { InputHandle, ValidationResult } from '@/forms/inputs/kit/contract';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { useFieldUIRules } from '@/forms/rules/UIRulesProvider';
import { validateInput } from '@/forms/validation/validateInput';
import { FieldView } from './FieldView';
import type { FieldProps } from './fieldProps';
import type { Revealed } from './useFieldHandles';

interface OrvikFieldProps extends FieldProps {
  readonly ref?: Ref<InputHandle>;
}

export const OrvikField = memo(function OrvikField(props: OrvikFieldProps) {
  const { name } = props;
  const scope = useFormScope();
  const { visible, enabled } = useFieldUIRules(name);
  useRegistration(props);
  if (!visible) return null;
  if (!scope || !name) return <FieldView {...props} />;
  return <BoundField {...props} name={name} scope={scope} editable={props.editable !== false && enabled} />;
});
OrvikField.displayName = 'OrvikField';

/** Section and form know of a field that a rule hides, too: what is wrong with it still holds the form up. */
function useRegistration({ name, label, required = false, type = InputType.TEXT }: FieldProps): void {
  const section = useSectionContext();
  const { fieldMetadata } = useFormSettings();
  useEffect(() => {
    if (!name || !section) return;
    section.registerField(name);
    return () => section.unregisterField(name);
  }, [name, section]);

  const text = typeof label === 'string' ? label : undefined;
  useEffect(() => {
    if (!name || !fieldMetadata) return;
    fieldMetadata.register(name, { label: text, required, type });
    return () => fieldMetadata.unregister(name);
  }, [name, fieldMetadata, text, required, type]);
}

interface BoundFieldProps extends OrvikFieldProps {
  readonly name: string;
  readonly scope: FormScope;
}

const WORDLESS = 'invalid';

function BoundField({ scope, ...props }: BoundFieldProps) {
  const { name, onChange: tellChange, onBlur: tellBlur } = props;
  const { schema, required: isRequired } = findFieldSchema(scope.schema, name);
  const required = props.required === true || isRequired;
  const [warning, setWarning] = useState<ValidationResult>();

  const validate = (value: unknown): true | string => {
    const result = validateInput(value, { ...props, required, schema: schema ?? props.schema });
    setWarning(result.isValid && result.message ? result : undefined);
    return result.isValid || result.message || WORDLESS;
  };
  const { field, fieldState } = useController({
    name,
    control: scope.form.control,
    // With a schema the form judges all of its values at once.
    rules: scope.schema ? undefined : { validate },
  });

  const { drawnFields } = scope;
  useEffect(() => {
    drawnFields.add(name);
    return () => void drawnFields.delete(name);
  }, [drawnFields, name]);

  const { onChange, onBlur, ref: keepRef } = field;
  const change = useCallback(
    (value: unknown) => {
      // Wrapped, because the library takes any object with a `target` for an event.
      onChange({ target: { value } });
      tellChange?.(value);
    },
    [onChange, tellChange],
  );
  const blur = useCallback(
    (event?: unknown) => {
      onBlur();
      tellBlur?.(event);
    },
    [onBlur, tellBlur],
  );
  const revealed = useRef<Revealed>(null);
  useEffect(() => keepRef({ focus: () => revealed.current?.focus() }), [keepRef]);

  const { error } = fieldState;
  return (
    <FieldView
      {...props}
      revealRef={revealed}
      value={field.value}
      onChange={change}
      onBlur={blur}
      required={required}
      schema={schema ?? props.schema}
      validationMode="manual"
      externalValidationResult={
        error ? { isValid: false, message: error.message || WORDLESS, severity: 'error' } : warning
      }
    />
  );
}
