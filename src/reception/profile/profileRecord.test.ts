import { saveProfile } from './profileRecord';

const personService = { getPerson: jest.fn(), createPerson: jest.fn(), updatePerson: jest.fn() };
const ANSWERS = {
  givenName: ' Mia ',
  familyName: '',
  email: ' ',
  gender: null,
  birth: { year: 1990, month: 4, day: 2 },
};
const save = (phone: Parameters<typeof saveProfile>[2]) =>
  saveProfile(personService as unknown as Parameters<typeof saveProfile>[0], 'mia', phone, ANSWERS);

it.each([
  ['the chosen country', { phoneCountryCode: '1', phoneRegionCode: 'CA' }, '16135550123', ['1', '6135550123', 'CA']],
  ['the number, when no country was stored', {}, '6591234567', ['65', '91234567', 'SG']],
])('makes a person whom the phone does not hold yet, with a phone of %s', async (_, facts, phoneNumber, phone) => {
  personService.getPerson.mockReturnValue(null);
  await save({ phoneNumber, ...facts });
  const [person] = personService.createPerson.mock.lastCall ?? [];
  const [{ countryCode, number, regionCode }] = person.phoneList;
  expect([countryCode, number, regionCode]).toEqual(phone);
  expect(person).toMatchObject({ brands: { recommend: [] }, products: { viewed: [] } });
  expect(person).toMatchObject({
    id: 'mia',
    givenName: 'Mia',
    emailList: [],
    dateList: [{ name: 'birth', year: 1990 }],
  });
  expect(Object.keys(person)).not.toEqual(expect.arrayContaining(['familyName', 'gender']));
});

it('takes away a family name that was there', async () => {
  personService.getPerson.mockReturnValue({ id: 'mia', familyName: 'Old' });
  await save({ phoneNumber: '6591234567' });
  expect(personService.updatePerson).toHaveBeenCalledWith('mia', expect.objectContaining({ familyName: null }));
});
