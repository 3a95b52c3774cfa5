import { globalI18nManager } from '@/core/i18n/manager';
import { translateFromData } from '@/core/i18n/translate';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { flattenFormElements, processFormDefinition } from '@/forms/definition/processFormDefinition';
import { getViewFieldName } from '@/forms/definition/viewElements';
import { labelTranslatorOf } from '@/forms/labels/useLabelTranslator';
import { extractAgreementElements } from './agreementElements';
import { applyServerFormErrors } from './serverErrors';
import { composeRegistrationForm } from './useRegistrationForm';

beforeAll(() => globalI18nManager.init());

const MIA = {
  givenName: 'Mia',
  familyName: 'Tan',
  gender: 'f',
  dateList: [{ name: 'birth', year: 1994, month: 5, day: 17 }],
  phoneList: [{ type: 'mobile', fullNumber: '6581234567' }],
  emailList: [{ type: 'home', address: 'mia@mail.test' }],
} as unknown as Person;

function compose(formTemplate: object, person: Person | null = MIA) {
  const master = { formTemplate } as unknown as CardMaster;
  const sources = { master, person, card: null, mode: 'add', language: 'en' } as const;
  const { definition, sharedFields } = composeRegistrationForm(sources, labelTranslatorOf(translateFromData));
  const asked = definition ? flattenFormElements(processFormDefinition(definition).view.elements) : [];
  return { asked: asked.map(({ name }) => name), shared: sharedFields.map(({ label, value }) => `${label}: ${value}`) };
}

it('tells what the profile answers, and asks for the rest', () => {
  expect(compose({ name: 'contact' })).toEqual({
    asked: ['policy'],
    shared: ['Name: Mia Tan', 'Mobile number: +65 8123 4567', 'Email: mia@mail.test'],
  });
  expect(compose({ name: 'contact' }, null)).toEqual({
    asked: ['familyName', 'givenName', 'mobile', 'email', 'policy'],
    shared: [],
  });
});

it('asks for what this brand would not take from the profile', () => {
  const elders = { name: 'profile', fields: [{ name: 'birth', schema: { birthDate: { minAge: 60 } } }] };
  expect(compose(elders).asked).toContain('birth');
});

it('puts the terms last, and drops a section that held nothing else', () => {
  const terms = { renderType: 'section', elements: ['policy'] };
  const { inputElements, agreementElements } = extractAgreementElements([terms, 'email', { name: 'agreement' }]);
  expect(inputElements).toEqual(['email']);
  expect(agreementElements.map(getViewFieldName)).toEqual(['policy', 'agreement']);
});

it.each([
  [{ keyword: 'required', instancePath: '', params: { missingProperty: 'email' } }, 'email', 'Please fill this in.'],
  [{ keyword: 'pattern', instancePath: '/address/postalCode' }, 'address.postalCode', 'Please check this entry.'],
  [
    { keyword: 'birthDate', instancePath: '/birth', params: { schema: 'minAge', value: 18 } },
    'birth',
    'You need to be at least 18 years old',
  ],
  [{ keyword: 'format', instancePath: '' }, undefined, undefined],
])('finds the field of %j', (error, field, message) => {
  const setError = jest.fn();
  expect(applyServerFormErrors({ setError }, [error])).toEqual(field ? [field] : []);
  expect(setError.mock.calls).toEqual(field ? [[field, { type: 'server', message }, { shouldFocus: true }]] : []);
});
