/** Draws a whole form from its definition. */
import { useMemo } from 'react';
import { mergeObject } from '@/core/util/objects';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import {
  isArrayElement,
  isFieldElement,
  isGroupElement,
  processFormDefinition,
} from '@/forms/definition/processFormDefinition';
import { type ArrayHandlers, FormElements } from '@/forms/layout/FormElements';
import type { UIRule } from '@/forms/rules/rule';
import { BaseForm, type BaseFormProps } from './BaseForm';
import { FormWithRules } from './FormWithRules';

export interface DynamicFormProps extends Omit<BaseFormProps, 'schema' | 'children'> {
  readonly definition?: FormDefinition | null;
  /** What the add buttons of lists do, by the name of the list. */
  readonly arrayHandlers?: ArrayHandlers;
}

const collectRules = (elements: readonly unknown[], array?: string): UIRule[] =>
  elements.flatMap((element) => {
    if (isFieldElement(element)) {
      const { name, rule } = element;
      return rule ? [{ scope: `#/properties/${name}`, array, rule }] : [];
    }
    if (isArrayElement(element)) return collectRules(element.elements, element.name);
    return isGroupElement(element) ? collectRules(element.elements, array) : [];
  });

export function DynamicForm({ definition, arrayHandlers, mode, styles, ...rest }: DynamicFormProps) {
  const form = useMemo(() => (definition ? processFormDefinition(definition) : null), [definition]);
  const rules = useMemo(() => collectRules(form?.view.elements ?? []), [form]);
  const merged = useMemo(
    () => (form?.styles && styles ? mergeObject(form.styles, styles) : (styles ?? form?.styles)),
    [form, styles],
  );
  const content = useMemo(
    () => (form ? <FormElements elements={form.view.elements} arrayHandlers={arrayHandlers} /> : null),
    [form, arrayHandlers],
  );
  if (!form) return null;

  const given = { ...rest, mode: mode ?? form.mode, styles: merged, schema: form.schema };
  if (rules.length === 0) return <BaseForm {...given}>{content}</BaseForm>;
  return (
    <FormWithRules {...given} uiSchema={rules}>
      {content}
    </FormWithRules>
  );
}
