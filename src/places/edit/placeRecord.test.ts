import type { Place } from '@/data/records/places/place';
import { buildAddress, type KnownAddress, placeToFormData, toPlaceRecord } from './placeRecord';

const ADDRESS = {
  id: 'a1',
  type: 'store',
  label: 'Noodles',
  house: '12',
  street: 'Tiong Bahru Walk',
  city: 'Singapore',
  country: 'SG',
  level: '3',
  unit: '01',
  postCode: '160055',
  formatted: '12 Tiong Bahru Walk #03-01, Singapore 160055',
  short: '12 Tiong Bahru Walk, Singapore',
};
const PLACE = {
  id: 'p1',
  type: 'restaurant',
  name: 'Noodles',
  cardId: 'c1',
  custom: true,
  addressList: [ADDRESS],
  phoneList: [
    { id: 'n1', fullNumber: '6561234567' },
    { id: 'n2', fullNumber: '6567654321' },
  ],
} as unknown as Place;

const values = placeToFormData(PLACE);
const stored: KnownAddress = { text: values.address ?? '', parts: ADDRESS, level: '3', unit: '01' };
const save = (changes: object, known: KnownAddress | null = stored) =>
  toPlaceRecord({ values: { ...values, ...changes }, known, position: null, place: PLACE });

it('leaves of an edited place what nobody has touched, which another phone may have changed', () => {
  const [name, phone] = ['Noodles & more', '6591234567'];
  expect(save({ addressName: name })).toEqual({ name, addressList: [{ ...ADDRESS, label: name }] });
  expect(save({ phone })).toEqual({ phoneList: [expect.objectContaining({ fullNumber: phone })] });
});

it('gives a new place the hours that it was opened with, and leaves those of another alone', () => {
  const openingHours = { periods: [{ open: { day: 1, time: 900 } }] };
  const hours = { ...values, openingHours };
  expect(toPlaceRecord({ values: hours, known: null, position: null, place: null })).toMatchObject({ openingHours });
  expect(save({ openingHours })).not.toHaveProperty('openingHours');
});

it('writes the lines of an address anew when its floor changes', () => {
  const [address] = [save({ level: '5' }).addressList].flat() as Array<typeof ADDRESS>;
  expect(address).toMatchObject({ id: 'a1', level: '5', street: 'Tiong Bahru Walk', city: 'Singapore' });
  expect(address?.formatted).not.toContain('03');
});

it('keeps nothing of the old address in one that was typed', () => {
  const [address] = [save({ address: '5 Hill Street', house: null, street: null }).addressList].flat();
  expect(address).toMatchObject({ id: 'a1', street: '5 Hill Street', country: 'SG' });
  expect(address).not.toHaveProperty('city');
  expect(address).not.toHaveProperty('short');
});

it('takes the parts of an address that was written into the form, but its country from the person', () => {
  const parts = { house: '1', street: 'Lantern Street', city: 'Johor Bahru', country: 'MY', postCode: '80000' };
  const known = { text: '1 Lantern Street', parts };
  const built = buildAddress({ address: '1 Lantern Street', country: 'SG', postCode: '' }, known);
  expect(built).toMatchObject({ ...parts, country: 'SG' });
  expect(built.short).toContain('Lantern Street');
});

it.each([
  { phone: '', phones: 0 },
  { phone: '6591234567', phones: 1 },
])('replaces the numbers by $phones for "$phone"', ({ phone, phones }) => {
  expect(save({ phone }).phoneList).toHaveLength(phones);
});
