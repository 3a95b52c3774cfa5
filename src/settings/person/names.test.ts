import { computeFullName, getInitials, isValidName } from './names';

it.each([
  ['Mei', true],
  ['Seán O’Brien-李', true],
  ['佐々木', true],
  ['𠮷', true],
  ['ณัฐ', true],
  ['Ali 2', true],
  ['123', false],
  ['--!', false],
  ['👩‍👧', false],
  ['❤️', false],
  ['李，明', false],
  ['小明。', false],
  ['', false],
])('takes "%s" for a name: %s', (name, valid) => {
  expect(isValidName(name)).toBe(valid);
});

it.each([
  { parts: ['Mei', 'Tan'], name: 'Mei Tan' },
  { parts: ['Mei', 'Tan', 'May', 'familygivenalias'], name: 'Tan Mei May' },
  { parts: ['Mei', 'Tan', 'May', 'aliasfamily'], name: 'May Tan' },
  { parts: ['Mei', 'Tan', null, 'familyName,givenName'], name: 'Tan Mei' },
  { parts: ['Mei', 'Tan', '', 'alias'], name: 'Mei Tan' },
  { parts: ['明', '李'], name: '李明' },
  { parts: ['明', '李', 'Ming', 'aliasfamily'], name: 'Ming 李' },
  { parts: ['', null, 'May'], name: 'May' },
  { parts: [], name: '' },
])('writes $parts as "$name"', ({ parts, name }) => {
  const [givenName, familyName, alias, displayAs] = parts;
  expect(computeFullName(givenName, familyName, alias, displayAs)).toBe(name);
});

it.each([
  ['Mei Ling Tan', 'MT'],
  ['  anna ', 'A'],
  ['王小明', '王'],
  ['Zoë (Zo) de Vries', 'ZV'],
  ['🎉 Party', 'P'],
  ['+49 1512 3456789', ''],
  ['', ''],
])('shortens "%s" to "%s"', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});
