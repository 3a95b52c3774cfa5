import { withQuery, withValidity } from './webAddress';

it.each([
  ['https://x.test/p?x=1', 'https://x.test/p?x=1&y=a%20b'],
  ['https://x.test/p', 'https://x.test/p/?y=a%20b'],
  ['https://x.test/p/', 'https://x.test/p/?y=a%20b'],
  ['https://x.test/p?', 'https://x.test/p?y=a%20b'],
  ['https://x.test/p?y=1', 'https://x.test/p?y=1'],
  ['', ''],
])('adds a query to %j', (address, whole) => {
  expect(withQuery(address, { y: 'a b', z: null })).toBe(whole);
});

it.each([
  [null, 'valid'],
  [new Date(2), 'valid'],
  [new Date(1), 'valid'],
  [new Date(0), 'expired'],
])('of a card that ends at %p the page is the one for %s', (endTime, uri) => {
  const param = { uri: 'always', valid: { uri: 'valid' }, expired: { uri: 'expired' } };
  expect(withValidity(param, endTime, new Date(1)).uri).toBe(uri);
});
