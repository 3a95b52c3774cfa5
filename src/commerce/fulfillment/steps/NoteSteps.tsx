/** What is said to whoever prepares the order, and who gets it. */
import { type ReactNode, useCallback, useEffect, useRef } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumber, stripMobilePlus } from '@/core/phone/digits';
import { asText, type PlainObject } from '@/core/util/objects';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { FormHandle } from '@/forms/form/BaseForm';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { FormSection } from '@/forms/layout/FormSection';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { StepFrame, type StepProps } from './StepFrame';

const CHECKS = { mode: 'onBlur' } as const;
const LONGEST_NOTE = 64;

interface FormStepProps extends StepProps<never> {
  readonly defaultValues: PlainObject;
  readonly onValues: (values: PlainObject) => void;
  /** While they are typed. */
  readonly onChange?: (values: PlainObject) => void;
  readonly children: ReactNode;
}

function FormStep({ defaultValues, onValues, onChange, children, ...step }: FormStepProps) {
  const { t } = useTranslation();
  const form = useRef<FormHandle>(null);
  useEffect(
    () =>
      onChange && form.current?.subscribe({ formState: { values: true }, callback: ({ values }) => onChange(values) }),
    [onChange],
  );
  const submit = async () => {
    const result = await form.current?.submit();
    if (result?.success) onValues(result.data);
  };
  return (
    <StepFrame {...step} submit={{ title: t('buttons.continue'), onPress: submit }}>
      <Form formRef={form} defaultValues={defaultValues} formOptions={CHECKS} validationPlacement="inline">
        {children}
      </Form>
    </StepFrame>
  );
}

interface NoteStepProps extends StepProps<string> {
  readonly note?: string;
}

export function NoteStep({ note = '', onAnswer, ...step }: NoteStepProps) {
  const { t } = useTranslation();
  return (
    <FormStep
      {...step}
      onAnswer={onAnswer}
      defaultValues={{ note }}
      onValues={(values) => onAnswer(asText(values.note)?.trim() ?? '')}
    >
      <OrvikText color="secondary">{t('bag.notesSubtitle')}</OrvikText>
      <FormSection>
        <OrvikField
          name="note"
          type={InputType.TEXTAREA}
          label="i18n:form.note"
          maxLength={LONGEST_NOTE}
          autoCapitalize="sentences"
        />
      </FormSection>
    </FormStep>
  );
}

export interface Recipient extends PlainObject {
  readonly name?: string;
  /** With the country's code, without a plus. */
  readonly phone?: string;
  readonly email?: string;
}

interface Entry {
  readonly recipient: Recipient;
  readonly note?: string;
}

function entryOf(values: PlainObject): Entry {
  const textOf = (field: string) => asText(values[field])?.trim() || undefined;
  return {
    recipient: {
      name: textOf('name'),
      phone: stripMobilePlus(textOf('phone')) || undefined,
      ...(textOf('email') && { email: textOf('email') }),
    },
    note: textOf('note'),
  };
}

interface RecipientStepProps extends StepProps<Entry> {
  readonly recipient?: Recipient;
  readonly note?: string;
  /** Also of what is not finished. */
  readonly onEntry: (entry: Entry) => void;
}

export function RecipientStep({ recipient = {}, note = '', onEntry, onAnswer, ...step }: RecipientStepProps) {
  const { name = '', phone = '', email = '' } = recipient;
  const change = useCallback((values: PlainObject) => onEntry(entryOf(values)), [onEntry]);
  return (
    <FormStep
      {...step}
      onAnswer={onAnswer}
      defaultValues={{ name, phone: formatMobileNumber(phone), email, note }}
      onValues={(values) => onAnswer(entryOf(values))}
      onChange={change}
    >
      <FormSection>
        <OrvikField name="name" type={InputType.TEXT} label="i18n:form.name" required autoCapitalize="words" />
        <OrvikField name="phone" type={InputType.TEL} label="i18n:form.phone" required />
        <OrvikField name="email" type={InputType.EMAIL} label="i18n:form.email" autoCapitalize="none" />
      </FormSection>
      <FormSection>
        <OrvikField
          name="note"
          type={InputType.TEXTAREA}
          label="i18n:bag.recipientSpecialInstructions"
          autoCapitalize="sentences"
        />
      </FormSection>
    </FormStep>
  );
}
