import type { PhoneContact } from '@/platform/contacts/types';
import { searchContacts, toContacts, typedContact } from './contacts';

const person = (givenName: string, ...numbers: string[]): PhoneContact => ({
  id: givenName,
  givenName,
  familyName: '',
  phones: numbers.map((number) => ({ label: 'mobile', number })),
});

it.each([
  { why: 'of the person’s own country', typed: ['9123 4567'], known: ['+6591234567'] },
  { why: 'with a country', typed: ['+81 90-1234-5678'], known: ['+819012345678'] },
  { why: 'as it is dialled from abroad', typed: ['0060 12-345 6789'], known: ['+60123456789'] },
  { why: 'beside a landline', typed: ['6332 3255', '9123 4567'], known: ['+6591234567'] },
  { why: 'written down twice', typed: ['91234567', '+65 9123 4567'], known: ['+6591234567'] },
  { why: 'that nobody can classify, where it is the only one', typed: ['12 34'], known: ['1234'] },
  { why: 'that is a landline', typed: ['6332 3255'], known: undefined },
  { why: 'without digits', typed: ['-'], known: undefined },
])('knows a number $why', ({ typed, known }) => {
  expect(toContacts([person('Mira', ...typed)], 'SG')[0]?.numbers.map(({ number }) => number)).toEqual(known);
});

it('lists people by name, and each number once', () => {
  const people = [
    person('émile', '+4915123456789'),
    person('Zoe', '91234567'),
    person('Anna', '+6591234567'),
    person('Eva', '81234567'),
    { ...person('Sora', '+821020000000'), familyName: 'Sora' },
    { ...person('', '+6590000001'), familyName: 'Grandma' },
    person('', '+6590000002'),
  ];
  expect(toContacts(people, 'SG', 'en').map(({ name }) => name)).toEqual(['Anna', 'émile', 'Eva', 'Grandma', 'Sora']);
});

it.each([
  { query: 'AT', found: ['Mira Tan'] },
  { query: 'mira tan', found: ['Mira Tan'] },
  { query: '8123 45', found: ['Mira Tan'] },
  { query: '+65 8123', found: ['Mira Tan'] },
  { query: '090-1234', found: ['Kenji'] },
  { query: ' ', found: ['Kenji', 'Mira Tan'] },
  { query: '555', found: [] },
])('finds $found by "$query"', ({ query, found }) => {
  const people = [{ ...person('Mira', '81234567'), familyName: 'Tan' }, person('Kenji', '+819012345678')];
  expect(searchContacts(toContacts(people, 'SG'), query, 'SG').map(({ name }) => name)).toEqual(found);
});

it.each([
  { typed: '9123 4567', number: '+6591234567' },
  { typed: '+60 12 345 6789', number: '+60123456789' },
  { typed: '+999 12345', number: '+99912345' },
  { typed: '1234', number: undefined },
  { typed: '123456', number: undefined },
  { typed: 'Kenji', number: undefined },
])('takes "$typed" for the number $number', ({ typed, number }) => {
  expect(typedContact(typed, 'SG')?.numbers[0]?.number).toBe(number);
});
