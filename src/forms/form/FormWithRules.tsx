import type { UISchema } from '@/forms/rules/rule';
import { UIRulesProvider } from '@/forms/rules/UIRulesProvider';
import { BaseForm, type BaseFormProps } from './BaseForm';

export interface FormWithRulesProps extends BaseFormProps {
  readonly uiSchema: UISchema;
}

/** A form that shows and enables fields by its own values. */
export const FormWithRules = ({ uiSchema, children, ...rest }: FormWithRulesProps) => (
  <BaseForm {...rest}>
    <UIRulesProvider uiSchema={uiSchema}>{children}</UIRulesProvider>
  </BaseForm>
);
