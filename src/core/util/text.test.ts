import {
  cleanName,
  cleanStringForRegex,
  detectLanguage,
  formatSnakeKebabToTitle,
  isEmail,
  toDisplayString,
  truncate,
} from './text';

it.each([
  ['Baker Street 221b', 'en'],
  ['Calçada do Ferragial, Ω', 'en'],
  ['東京都港区', 'zh-Hant'],
  ['東京タワー', 'ja'],
  ['서울특별시', 'ko'],
  ['𠮷野', 'zh-Hant'],
])('reads %s as %s', (text, language) => {
  expect(detectLanguage(text)).toBe(language);
});

it.each([
  ['a@b.co', true],
  ['first.last+tag@mail.example.com', true],
  ['a@b', false],
  ['a..b@c.de', false],
  ['a b@c.de', false],
  ['a@b.co, c@d.eu', false],
  ['@b.co', false],
])('takes %s for an e-mail address: %s', (text, valid) => {
  expect(isEmail(text)).toBe(valid);
});

it('leaves nothing in a search text that could break the pattern built from it', () => {
  expect(cleanStringForRegex('a.b*(c)[d]\\e 7-up')).toBe('abcde 7-up');
});

it('turns a tag into a title', () => {
  expect(formatSnakeKebabToTitle('health_and-beauty__care')).toBe('Health And Beauty Care');
});

it('shortens a text without splitting a character', () => {
  expect(truncate('short')).toBe('short');
  expect(truncate('abcdef', 5)).toBe('abcd…');
  expect(truncate('abc😀def', 5)).toBe('abc…');
});

it.each<[unknown, string]>([
  ['as it is', 'as it is'],
  [null, ''],
  [12, '12'],
  [{ a: [1] }, '{"a":[1]}'],
])('shows %j as a text', (value, text) => {
  expect(toDisplayString(value)).toBe(text);
});

it.each([
  ['Mira Tan', 'Mira Tan'],
  ["  Seán  O'Neill-Łuk (Jr.) ", "Seán O'Neill-Łuk (Jr.)"],
  ['\u0645\u06cc\u200c\u0631\u0627', '\u0645\u06cc\u200c\u0631\u0627'],
  ['+65 8123 4567', '+65 8123 4567'],
  ['Orvik Security\n\nYour balance is blocked. Call +65 8123 4567', 'Orvik Security'],
  ['Your balance is blocked. Call me', 'Your balance is blocked'],
  ['Prof. Muhammad Faiz bin Abdul Rahman bin Abdullah', 'Prof. Muhammad Faiz bin Abdul Rahman bi…'],
  ['Orvik / Your balance is blocked', 'Orvik'],
  ['Orvik call +6581234567', 'Orvik call'],
  ['\u202eknalB\u2066\u0007', 'knalB'],
])('takes %j for the name %j', (given, name) => {
  expect(cleanName(given)).toBe(name);
});
