import { DEFAULT_CARD_FORM } from '@/forms/catalogue/cardForms';
import type { CardFormDefinition } from '../cardForm';
import {
  composeEditFormState,
  composeRegisterFormState,
  getProfilePrefillData,
  getScopedProfilePrefill,
} from '../cardFormState';

const HOME = { type: 'home', formatted: '1 Orchard Road', short: 'Orchard' };
const MIRA = {
  givenName: 'Mira',
  familyName: 'Tan',
  dateList: [{ name: 'birth', year: 1990, month: 5, day: 1 }],
  phoneList: [
    { type: 'home', fullNumber: '+6561234567' },
    { type: 'mobile', fullNumber: '+6591234567' },
  ],
  emailList: [{ type: 'work', address: 'mira@example.com' }],
  addressList: [{ type: 'store', short: 'Shop' }, HOME],
};

const definition: CardFormDefinition = {
  schema: { properties: { givenName: {}, mobile: {}, birth: {}, address: {}, homeAddress: { type: 'object' } } },
  view: {
    elements: [
      { renderType: 'section', elements: ['givenName', 'mobile', { name: 'birth', profileBind: false }] },
      'note',
    ],
  },
};
const register = (existingFormData: object | null, form = definition) =>
  composeRegisterFormState({ definition: form, profileSnapshot: MIRA, existingFormData: { ...existingFormData } });

it('knows what of a profile fields can start with', () => {
  expect(getProfilePrefillData(MIRA)).toEqual({
    displayName: 'Mira Tan',
    givenName: 'Mira',
    familyName: 'Tan',
    birth: { year: 1990, month: 5, day: 1 },
    mobile: '6591234567',
    email: 'mira@example.com',
    address: HOME,
    homeAddress: HOME,
    otherAddress: { type: 'store', short: 'Shop' },
  });
  expect(getProfilePrefillData({ phoneList: [{}], dateList: [{ name: 'birth', year: 1990 }] })).toEqual({});
});

it('offers a form only what it asks for', () => {
  expect(getScopedProfilePrefill(MIRA, { schema: { properties: { givenName: {}, note: {} } } })).toEqual({
    givenName: 'Mira',
  });
  expect(getScopedProfilePrefill(MIRA, {})).toEqual(getProfilePrefillData(MIRA));
});

it('starts with the profile, and asks only for what it does not know', () => {
  const state = register(null);
  expect(state.initialValues).toEqual({
    givenName: 'Mira',
    mobile: '6591234567',
    address: '1 Orchard Road',
    homeAddress: HOME,
  });
  expect(state.viewElementsForForm).toEqual([
    { renderType: 'section', elements: [{ name: 'birth', profileBind: false }] },
    'note',
  ]);
});

it('prefers what the card holds, and asks for it where it differs from the profile', () => {
  const state = register({ givenName: 'Mimi', mobile: '+6591234567', birth: '', note: 'Rings twice' });
  expect(state.initialValues).toMatchObject({ givenName: 'Mimi', mobile: '6591234567', note: 'Rings twice' });
  expect([...state.profileBoundKeys]).toEqual(['address', 'homeAddress']);
  expect([...register({ givenName: 'Mira' }).profileBoundKeys]).toContain('givenName');
});

it('leaves the profile alone where the brand wants it so', () => {
  const state = register(null, { ...definition, config: { followProfile: false } });
  expect(state.initialValues).toEqual({});
  expect(state.viewElementsForForm).toBe(state.viewElementsFull);
});

it('gives back everything that the form shows, also a note that no schema knows', () => {
  const existingFormData = { note: 'Rings twice', displayName: null, other: 'unseen' };
  const { initialValues } = composeEditFormState({ definition: DEFAULT_CARD_FORM, existingFormData });
  expect(initialValues).toEqual({ note: 'Rings twice', displayName: null });
});
