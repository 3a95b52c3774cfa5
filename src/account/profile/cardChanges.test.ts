import type { CardFormMaster } from '@/cards/cardForm';
import type { PlainObject } from '@/core/util/objects';
import { cardChangesFor } from './cardChanges';

const HOME = { type: 'home', house: '12', street: 'Tidal Walk', city: 'Singapore', formatted: '12 Tidal Walk' };
const MOVED = { ...HOME, house: '9', street: 'Harbour Road', formatted: '9 Harbour Road' };
const MIRA = {
  displayName: 'Mira Tan',
  givenName: 'Mira',
  familyName: 'Tan',
  email: 'mira@x.example',
  mobile: '6581234567',
  birth: { year: 1994, month: 5, day: 17 },
  address: HOME,
};

const formOf = (fields: readonly string[], more: PlainObject = {}, required: readonly string[] = []): CardFormMaster =>
  ({
    forms: [{ name: 'edit', schema: { properties: Object.fromEntries(fields.map((name) => [name, {}])), required } }],
    ...more,
  }) as unknown as CardFormMaster;

const FIELDS = ['displayName', 'givenName', 'familyName', 'email', 'mobile', 'birth', 'address'];

it.each([
  {
    what: 'a name, on the card and in its form',
    held: { displayName: 'Mira Tan', givenName: 'Mira', familyName: 'Tan' },
    change: { givenName: 'Myra', displayName: 'Myra Tan' },
    expected: { displayName: 'Myra Tan', values: { displayName: 'Myra Tan', givenName: 'Myra' } },
  },
  {
    what: 'no name on a card that is held for somebody else',
    name: 'Leo',
    held: { givenName: 'Leo', familyName: 'Tan', email: MIRA.email },
    change: { familyName: 'Lim', email: 'new@x.example' },
    expected: { values: { email: 'new@x.example' } },
  },
  {
    what: 'a number as cards write it',
    held: { mobile: '+6581234567' },
    change: { mobile: '6591112222' },
    expected: { values: { mobile: '6591112222' } },
  },
  {
    what: 'a birthday, in whatever order its parts are stored',
    held: { birth: { day: 17, month: 5, year: 1994 } },
    change: { birth: { year: 1995, month: 5, day: 17 } },
    expected: { values: { birth: { year: 1995, month: 5, day: 17 } } },
  },
  {
    what: 'an address, also where it is only a text',
    held: { address: '12 Tidal Walk' },
    change: { address: MOVED },
    expected: { values: { address: '9 Harbour Road' } },
  },
  {
    what: 'an address whose unit is written otherwise',
    held: { address: { ...HOME, unit: '7' } },
    change: { address: MOVED },
    expected: { values: { address: MOVED } },
  },
  {
    what: 'no address that was typed on the card when the profile gets its first',
    before: { address: undefined },
    held: { address: 'Pier 4, ask for Jo' },
    change: { address: MOVED },
    expected: null,
  },
  {
    what: 'nothing that says something else',
    held: { email: 'own@x.example' },
    change: { email: 'new@x.example' },
    expected: null,
  },
  {
    what: 'a removed address, unless the brand needs it',
    held: { address: HOME, email: MIRA.email },
    required: ['address'],
    change: { address: undefined, email: undefined },
    expected: { values: { email: '' } },
  },
  {
    what: 'a removed address that the card has as a text',
    held: { address: '12 Tidal Walk' },
    change: { address: undefined },
    expected: { values: { address: '' } },
  },
  {
    what: 'nothing where the brand wants its cards left alone',
    master: { formTemplate: { config: { followProfile: false } } },
    held: { email: MIRA.email },
    change: { email: 'new@x.example' },
    expected: null,
  },
])('takes over $what', ({ name = 'Mira Tan', before = {}, held, required, change, master, expected }) => {
  const card = { displayName: 'displayName' in held ? held.displayName : name, formData: held };
  const old = { ...MIRA, ...before };
  expect(cardChangesFor(card, formOf(FIELDS, master, required), old, { ...old, ...change })).toEqual(expected);
});

it('changes the name of a card whose brand is not known here, however its blanks are set', () => {
  const [before, after] = [{ displayName: '王小明' }, { displayName: '王大明' }];
  expect(cardChangesFor({ displayName: '王 小明' }, null, before, after)).toEqual({
    displayName: '王大明',
    values: {},
  });
});
