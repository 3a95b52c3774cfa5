/** The gallery's page of forms: everyday fields, a form with rules and a list, and every look with its messages. */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { FormVariant } from '@/forms/labels/labelLayout';
import { FormButtons } from '@/forms/layout/FormButtons';
import { FormRow } from '@/forms/layout/FormRow';
import { FormSection } from '@/forms/layout/FormSection';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Section } from '@/shared/ui/gallery/parts';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';

export default function Forms() {
  return (
    <>
      <Section title="Everyday">
        <Everyday />
      </Section>
      <Section title="Rules and a list">
        <Form
          definition={CONTACT}
          defaultValues={{ phones: [{ type: 'main', number: '6123 4567' }, { type: 'home' }] }}
        />
      </Section>
      <Section title="Longer than its screen">
        <LongForm />
      </Section>
      <Section title="Choices that fold">
        <Form defaultValues={{ size: 'l' }}>
          <FormSection accordion>
            {CHOICES.map((choice) => (
              <OrvikField key={choice.name} compactWhenValid {...choice} />
            ))}
          </FormSection>
        </Form>
      </Section>
      {(['material', 'traditional', 'compact'] as const).map((variant) => (
        <Section key={variant} title={variant}>
          <Look variant={variant} />
        </Section>
      ))}
      <Section title="View">
        <Form
          definition={{ ...CONTACT, mode: 'view' }}
          defaultValues={{ ...MIRA, phones: [{ number: '6123 4567' }] }}
        />
      </Section>
    </>
  );
}

const MIRA = { givenName: 'Mira', familyName: 'Tan', email: 'mira@example.com', note: 'Rings twice' };

function Everyday() {
  const [sent, setSent] = useState('');
  return (
    <Form
      defaultValues={{ givenName: 'Mira' }}
      schema={{ required: ['familyName'], properties: { email: { format: 'email' } } }}
    >
      <FormSection title="About you" description="As it stands in your passport.">
        <FormRow>
          <OrvikField name="givenName" label="i18n:form.givenName" />
          <OrvikField name="familyName" label="i18n:form.familyName" />
        </FormRow>
        <OrvikField name="email" type={InputType.EMAIL} label="i18n:form.email" hint="We write once a month at most." />
        <OrvikField name="password" type={InputType.PASSWORD} label="i18n:form.password" />
        <OrvikField name="note" type={InputType.TEXTAREA} label="i18n:form.note" maxLength={128} />
      </FormSection>
      <FormButtons onSubmit={(data) => setSent(JSON.stringify(data))} onCancel={() => setSent('')} />
      {sent ? <OrvikText size="caption1">{sent}</OrvikText> : null}
    </Form>
  );
}

const CONTACT: FormDefinition = {
  schema: {
    required: ['givenName', 'email'],
    properties: {
      givenName: {},
      familyName: {},
      nickname: { title: 'Nickname, once there is a name' },
      email: {},
      phones: { items: { properties: { number: { minLength: 4 } } } },
      note: {},
    },
  },
  view: {
    elements: [
      {
        renderType: 'section',
        title: 'i18n:form.name',
        elements: [
          'givenName',
          'familyName',
          {
            name: 'nickname',
            rule: {
              effect: 'SHOW',
              condition: { type: 'SCHEMA', scope: 'givenName', schema: { type: 'string', minLength: 1 } },
            },
          },
        ],
      },
      {
        renderType: 'section',
        title: 'i18n:form.phone',
        elements: [
          {
            renderType: 'array',
            name: 'phones',
            arrayConfig: { maxItems: 3, addButtonLabel: 'Add number', canDelete: { key: 'type', notIn: ['main'] } },
            elements: [{ name: 'number', label: 'i18n:form.phone', keyboardType: 'phone-pad' }],
          },
        ],
      },
      { renderType: 'section', elements: ['email', 'note'] },
    ],
  },
};

const CHOICES = [
  { name: 'size', type: InputType.RADIO_LIST, label: 'Size', required: true, inputConfigs: choose('Small', 'Large') },
  { name: 'milk', type: InputType.RADIO_LIST, label: 'Milk', labelTip: 'choose 1', inputConfigs: choose('Oat', 'Soy') },
  { name: 'more', type: InputType.CHECKBOX_LIST, label: 'Extras', inputConfigs: choose('Cinnamon', 'Syrup') },
] as const;

function choose(...labels: string[]) {
  return { optionsConfig: { options: labels.map((label) => ({ label, value: label.charAt(0).toLowerCase() })) } };
}

const LONG: FormDefinition = {
  schema: { required: ['packaging'], properties: { packaging: { enum: ['Paper', 'Box'] } } },
  view: {
    elements: [
      { renderType: 'section', elements: ['packaging', 'familyName', 'givenName', 'alias', 'email', 'companyName'] },
      { renderType: 'section', elements: ['jobTitle', 'giftMessage', 'specialInstruction', 'note'] },
    ],
  },
};

/** What is missing comes into view. */
function LongForm() {
  const form = useRef<FormHandle>(null);
  return (
    <>
      <Form definition={LONG} formRef={form} ViewComponent={FormScrollView} style={styles.screen} />
      <OrvikButton title="Check" onPress={() => form.current?.submit()} />
    </>
  );
}

/** Empty, filled, wrong, disabled and read-only. */
function Look({ variant }: { readonly variant: FormVariant }) {
  const form = useRef<FormHandle>(null);
  useEffect(
    () => form.current?.setError('wrong', { type: 'taken', message: 'This card number belongs to another card' }),
    [],
  );
  return (
    <Form formRef={form} variant={variant} validationPlacement="inline" defaultValues={STATES}>
      <FormSection>
        <OrvikField name="empty" label="i18n:card.name" placeholder="As you call it" />
        <OrvikField name="filled" label="i18n:form.jobTitle" labelTip="if you like" />
        <OrvikField name="wrong" label="i18n:card.number" required />
        <OrvikField name="disabled" label="i18n:form.companyName" editable={false} />
        <OrvikField name="readOnly" label="i18n:form.country" readOnly />
        <OrvikField name="amount" label="Weight" suffix="kg" type={InputType.NUMBER} />
      </FormSection>
    </Form>
  );
}

const STATES = {
  filled: 'Head of the Department for Extraordinarily Long Titles',
  wrong: '1234',
  disabled: 'Orvik',
  readOnly: 'Singapore',
  amount: 12,
};

const styles = StyleSheet.create({ screen: { height: 320 } });
