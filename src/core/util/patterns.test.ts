import { runInNewContext } from 'node:vm';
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

/** Each keeps the engine busy for hours over forty times the text. */
it.each([
  [String.raw`^(\t|\s)*$`, '', '\t'],
  [String.raw`^(\cA|\x01)*$`, '', '\x01'],
  [String.raw`^(\12|\n)*$`, '', '\n'],
  [String.raw`^(\p{2}|pp)*$`, '', 'pp'],
  [String.raw`^(\c1|\\c1)*$`, '', String.raw`\c1`],
  [String.raw`^([a\300-\310]|[b\302-\305])*$`, '', '\xc3'],
  [String.raw`^(\s|[^\x00-\x7f])*$`, '', '\u3000'],
  [String.raw`^(\S|[\u2028-\u202f])*(?!)`, '', '\u202b'],
  [String.raw`^([^\0-\u4e2d]|[^\u4e2f-\uffff])*(?!)`, '', '\u4e2e'],
  ['^([😀]|[\ud800-\udbff])*$', '', '\ud83d'],
  [String.raw`^(😀x|\u{1f600}x)*$`, 'u', '😀x'],
  [String.raw`^(\ud83d\ude00x|\u{1f600}x)*$`, 'u', '😀x'],
  [String.raw`^(\w|[\u0100-\u02ff])*$`, 'iu', '\u017f'],
  [String.raw`^([\u2c61-\u2c63]|[\u0266-\u026e])*$`, 'i', '\u2c62'],
  [String.raw`^(\p{L}|\p{Lu})*$`, 'u', 'A'],
  [String.raw`^([\p{Script=Greek}]|[\u0300-\u0500])*$`, 'u', '\u03b1'],
  [String.raw`^(\p{Script=Gothic}|[^\w])*(?!)`, 'u', '\u{10330}'],
  // What stands for a group is as long as the group, or empty.
  [String.raw`^(aac)b(\1b|aacb)*$`, '', 'aacb'],
  [String.raw`^(b?)(\1ac|ac)*$`, '', 'ac'],
  [String.raw`^(?:(b)|)(\1ac|ac)*$`, '', 'ac'],
  ['(a|a)*^b', 'm', 'a'],
  [String.raw`^[\q{a|aa}]*$`, 'v', 'a'],
])('refuses %s with the flags "%s"', (source, flags, text) => {
  const run = () =>
    runInNewContext(
      'pattern.test(text)',
      { pattern: new RegExp(source, flags), text: `${text.repeat(40)}!` },
      { timeout: 20 },
    );
  expect(run).toThrow('timed out');
  expect(canRunAway(source, flags)).toBe(true);
});

it.each([
  String.raw`^\p{L}+([ '’·-]\p{L}+)*$`,
  String.raw`^\p{L}+(\s\p{L}+)*$`,
  String.raw`^(\p{Script=Greek}|[一-龥]|[\uac00-\ud7a3])+$`,
  '^([一-龥]|[ぁ-ん]|[a-z])+$',
])('takes %s', (source) => {
  expect(canRunAway(source, 'u')).toBe(false);
});

it.each([
  String.raw`\d{8}`,
  String.raw`^\d{6,19}$`,
  String.raw`^(\d{4}[- ]?)+$`,
  String.raw`^(\d)\1{3}\d{4}$`,
  String.raw`^(?!(\d)\1{10}$)\d{11}$`,
  String.raw`^\d{2}([-/.])\d{2}\1\d{4}$`,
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
