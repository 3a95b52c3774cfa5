import { guessAddressType } from './addressType';

it.each([
  ['Beach House', 'home'],
  ['My Office', 'work'],
  ['爺爺的家', 'home'],
  ['会社', 'work'],
  ['株式会社オアシス', undefined],
  ['Gym', undefined],
  ['', undefined],
])('reads %p as %p', (label, type) => {
  expect(guessAddressType(label)).toBe(type);
});
