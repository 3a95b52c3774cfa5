import { PersonModel } from '@/data/records/person/person';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { sortAddressesByType } from './addressTypes';
import { profileOf } from './profile';

it('puts a profile together from the record, in copies', async () => {
  const database = await openTestDatabase();
  const person = database.write(() =>
    PersonModel.create(database, {
      id: 'p1',
      givenName: 'Mira',
      familyName: 'Tan',
      emailList: [
        { address: 'office@x.example', type: 'work' },
        { address: 'mira@x.example', type: 'home' },
      ],
      phoneList: [{ fullNumber: '6561234567', type: 'work' }],
      dateList: [{ name: 'birth', year: 1994 }],
      addressList: [
        { type: 'work', house: '9', street: 'Harbour Road', postCode: '018989', country: 'SG' },
        { type: 'home', formatted: '12 Tidal Walk', short: 'Tidal Walk' },
      ],
    }),
  );
  const profile = profileOf(person);
  database.write(() => database.delete(person));
  expect(profile).toMatchObject({
    displayName: 'Mira Tan',
    age: new Date().getFullYear() - 1994,
    isComplete: true,
    emailList: [{ isPrimary: false }, { address: 'mira@x.example', isPrimary: true }],
    phoneList: [{ fullNumber: '6561234567', isPrimary: true }],
    addressList: [
      { formatted: '12 Tidal Walk', short: 'Tidal Walk' },
      { formatted: '9 Harbour Road, Singapore 018989', short: '9 Harbour Road' },
    ],
  });
});

it('lists addresses by their type or, without a known one, by their label', () => {
  const list = [{ type: 'billing' }, { type: 'HOME' }, { label: 'work' }, { type: 'garage' }];
  expect(sortAddressesByType(list)).toEqual([list[1], list[2], list[0], list[3]]);
});
