/** A sheet with a form that a brand has defined. */
import { useRef } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { applyLocalizedTemplate } from '@/forms/definition/localizedForm';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';

/** The person wants to have what the form is about taken away. */
export const REMOVED = Symbol('removed');

interface FormSheetProps extends Asking<PlainObject | typeof REMOVED> {
  readonly title: string;
  readonly definition: FormDefinition;
  readonly defaultValues?: PlainObject;
  readonly submitText: string;
  readonly canRemove: boolean;
}

/** Fields that a brand has written without a section around them stand in one, as in all forms. */
function inSections(definition: FormDefinition): FormDefinition {
  const { elements = [] } = definition.view ?? {};
  if (elements.some((element) => isObject(element) && Array.isArray(element.elements))) return definition;
  return { ...definition, view: { ...definition.view, elements: [{ renderType: 'section', elements }] } };
}

function FormSheet(props: FormSheetProps) {
  const { title, definition, defaultValues, submitText, canRemove, onAnswer, onClose, safeAreaBottomInset } = props;
  const { t } = useTranslation();
  const form = useRef<FormHandle>(null);
  const submit = async () => {
    const result = await form.current?.submit();
    if (result?.success) onAnswer(result.data);
  };
  return (
    <SheetContent {...{ title, onClose, safeAreaBottomInset }}>
      <Form
        formRef={form}
        definition={inSections(definition)}
        defaultValues={defaultValues}
        validationPlacement="inline"
      />
      <OrvikButton size="lg" title={submitText} onPress={submit} />
      {canRemove ? (
        <OrvikButton variant="clear" color="error" title={t('buttons.delete')} onPress={() => onAnswer(REMOVED)} />
      ) : null}
    </SheetContent>
  );
}

interface FormQuestion {
  readonly title: string;
  readonly submitText: string;
  readonly defaultValues?: PlainObject;
  readonly canRemove?: boolean;
}

export const isForm = (form: unknown): form is FormDefinition => isObject(form) && isObject(form.view);

export const localized = (form: FormDefinition): FormDefinition => applyLocalizedTemplate(form, getLanguage());

/** Null when the person closes it. */
export const askByForm = (definition: FormDefinition, { canRemove = false, ...question }: FormQuestion) =>
  askInSheet(FormSheet, { definition, canRemove, ...question }, { title: question.title, contentScroll: true });
