import { hasUriScheme, isRemoteUrl, isUrl, parseURL } from './url';

it.each([
  ['https://example.com/a?b=1', true],
  ['http://127.0.0.1:4600/x', true],
  ['example.com/menu', true],
  ['shop.example.co.uk', true],
  ['4006381333931', false],
  ['12.50', false],
  ['a@example.com', false],
  ['two words.com', false],
  ['mailto:a@example.com', false],
])('takes %s for a web address: %s', (text, expected) => {
  expect(isUrl(text)).toBe(expected);
});

it('tells schemes apart', () => {
  expect([isRemoteUrl('HTTPS://a.b'), isRemoteUrl('orvik://a'), isRemoteUrl('a.b')]).toEqual([true, false, false]);
  expect([hasUriScheme('file:///a'), hasUriScheme('/a:b'), hasUriScheme('a')]).toEqual([true, false, false]);
});

it.each([
  ['https://code.example.com/abc/more?q=YWJj+/8=&o=1#x', { id: 'abc', params: { q: 'YWJj+/8=', o: '1' } }],
  ['https://code.example.com/?p=iv%3Acipher', { id: '', params: { p: 'iv:cipher' } }],
  ['https://code.example.com?p=100%', { id: '', params: { p: '100%' } }],
  ['orvik://card/open?id=1', { id: 'open', params: { id: '1' } }],
  ['code.example.com/abc', null],
  ['just text', null],
])('reads the link %s', (text, expected) => {
  expect(parseURL(text)).toEqual(expected);
});
