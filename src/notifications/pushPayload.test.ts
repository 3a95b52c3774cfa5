import { findMessageId, isSilent, readPayload } from './pushPayload';

const payload = {
  id: 'n1',
  fetch: [{ model: 'Offer', ids: ['o1'] }],
  nav: { route: [{ card: { id: 'c1' } }, { offer: { id: 'o1' } }] },
  options: { banner: true, sync: 'all' },
  action: { object: 'app', action: 'sync' },
};
const text = JSON.stringify(payload);
const read = { fetch: payload.fetch, nav: payload.nav, action: payload.action, options: payload.options };

it.each([
  ['under "payload"', { payload: text }],
  ['under "payload", before "d"', { payload: text, d: '{"id":"other"}' }],
  ['under "d"', { d: text }],
  ['under "d", beside other data', { d: text, data: { campaign: 'spring' } }],
  ['member by member', Object.fromEntries(Object.entries(payload).map(([key, part]) => [key, JSON.stringify(part)]))],
  ['in a notification of the app', { id: 'o1', cardId: 'c1', data: text }],
  ['as an object', { data: { payload } }],
])('finds what a notification wants %s', (_where, data) => {
  expect(readPayload(data)).toEqual(expect.objectContaining(read));
});

it.each([
  [{}],
  [{ campaign: 'spring' }],
  [{ payload: 'not JSON', d: text }],
  [{ data: 'not JSON', payload: text }],
  [{ d: '[]' }],
])('finds nothing in %j', (data) => {
  expect(readPayload(data)).toBeUndefined();
});

it('leaves out what it can make nothing of', () => {
  const fetch = [null, { model: 'Card' }, { model: 'Card', ids: [7, ''] }, { model: 'Card', ids: ['c1', null] }];
  expect(readPayload({ fetch, nav: 'home', options: { banner: 'maybe' } })).toEqual({
    fetch: [{ model: 'Card', ids: ['c1'] }],
    options: {},
  });
});

it.each([
  [{ payload: '{"options":{"sound":"SILENT"}}' }, true],
  [{ payload: '{"options":{"banner":false}}' }, true],
  [{ 'content-available': ' YES ' }, true],
  [{ silent: '0', payload: '{"options":{"sound":"cash"}}' }, false],
  [{}, false],
])('knows whether %j comes for the app alone', (data, expected) => {
  expect(isSilent(data, readPayload(data))).toBe(expected);
});

it.each([
  [[{ card: { id: 'c1' } }, { message: { id: 'm1' } }], 'm1'],
  [[{ receipt: { id: 'r1' } }], 'r1'],
  [['MessageScreen', { messageId: 'm2' }], 'm2'],
  [[{ card: { id: 'c1' } }, { offer: { id: 'o1' } }], undefined],
  [undefined, undefined],
])('reads the message in the route %j', (route, expected) => {
  expect(findMessageId({ route })).toBe(expected);
});
