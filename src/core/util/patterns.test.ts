import { canRunAway, readPattern } from './patterns';

it.each([
  String.raw`^(\d+)+$`,
  String.raw`^(\d+-?)+$`,
  String.raw`^(\w+\s?)*$`,
  '^(a*)*$',
  '(a|a)*$',
  '(a|ab|b)*$',
  '^(?:abcdefghijkl|abcdefghijkl)*$',
  '^a(b|(x+x+)+y)?',
  '(?=(a+)+$)b',
  String.raw`^(\u0e01|[\u0e00-\u0e7f])*$`,
  // Each loop multiplies the ways of the others, and so does each round.
  String.raw`^\d*\d*\d*\d*$`,
  '^(.*a){20}$',
  '^(a?){30}a{30}$',
  `^${'a?'.repeat(30)}b$`,
  '^((a|a){6}){6}$',
  '('.repeat(20_000),
])('refuses %.40s', (source) => {
  expect(canRunAway(source)).toBe(true);
});

it.each([
  String.raw`\d{8}`,
  String.raw`^\d{6,19}$`,
  String.raw`^(\d{4}[- ]?)+$`,
  String.raw`^(\d)\1{3}\d{4}$`,
  String.raw`^(?:4\d{12}(?:\d{3})?|5[1-5]\d{14}|3[47]\d{13}|6(?:011|5\d{2})\d{12})$`,
  String.raw`^[A-Z]{1,2}\d[A-Z\d]? ?\d[A-Z]{2}$`,
  String.raw`^(\/([0-9A-Z.+-]{7})|([A-Z]{1}[A-Z0-9]{1}\d{14})|(\d{8})|([\w.%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,}))$`,
  String.raw`^([\w-]+\.)*[\w-]+$`,
  String.raw`^(\d{1,3}\.){3}\d{1,3}$`,
  String.raw`^(?=.*[A-Z])(?=.*\d)(?=.*[^\w]).{8,}$`,
  String.raw`^.*id=(\d+).*$`,
  String.raw`https?://[^/]+/.*[?&]id=(\w+)`,
  String.raw`.*(\d{16}).*`,
  '^(08|16|18)',
])('takes %s', (source) => {
  expect(readPattern(source)).toEqual(new RegExp(source));
});
