/** The way to every form: from a definition, with rules, or around fields that a screen places itself. */
import { BaseForm, type BaseFormProps } from './form/BaseForm';
import { DynamicForm, type DynamicFormProps } from './form/DynamicForm';
import { FormWithRules, type FormWithRulesProps } from './form/FormWithRules';

export interface FormProps
  extends Omit<BaseFormProps, 'children'>,
    Pick<DynamicFormProps, 'definition' | 'arrayHandlers'>,
    Partial<Pick<FormWithRulesProps, 'uiSchema' | 'children'>> {}

export function Form({ definition, uiSchema = [], arrayHandlers, children, ...rest }: FormProps) {
  if (definition) return <DynamicForm {...rest} definition={definition} arrayHandlers={arrayHandlers} />;
  if (uiSchema.length === 0) return <BaseForm {...rest}>{children}</BaseForm>;
  return (
    <FormWithRules {...rest} uiSchema={uiSchema}>
      {children}
    </FormWithRules>
  );
}
