/** The order in which card forms show their fields, and the form of a card whose brand defines none. */
import type { FormDefinition } from '@/forms/definition/formDefinition';
import type { LayoutElement } from '@/forms/definition/viewElements';

const section = (name: string, ...elements: readonly string[]): LayoutElement => ({
  renderType: 'section',
  name,
  elements,
});

/** Fields of a form template are placed into this one. */
export const MASTER_BLUEPRINT_VIEW = {
  elements: [
    section('cardDetails', 'cardName', 'cardNumber'),
    section('profile', 'familyName', 'givenName', 'displayName', 'gender', 'birth'),
    section('company', 'companyName', 'jobTitle', 'taxId'),
    section('cardDates', 'startTime', 'endTime'),
    section(
      'communication',
      'mobile',
      'mobileOptIn',
      'phone',
      'phoneOptIn',
      'email',
      'emailOptIn',
      'address',
      'postalOptIn',
    ),
    section('note', 'note'),
    section('terms', 'policy', 'agreement'),
  ],
} as const satisfies FormDefinition['view'];

/** What is not said here about a field, the catalogue says. */
export const DEFAULT_CARD_FORM: FormDefinition = {
  name: 'default',
  schema: { type: 'object', properties: { cardNumber: {}, displayName: {}, startTime: {}, endTime: {} } },
  view: {
    elements: [
      section('cardNumber', 'cardNumber'),
      section('displayName', 'displayName'),
      section('validity', 'startTime', 'endTime'),
      section('note', 'note'),
    ],
  },
};
