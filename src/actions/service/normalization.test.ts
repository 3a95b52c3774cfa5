import { normalizeActionCommand } from './normalization';

const detail = (params: object) => ({ screen: 'Wallet', params: { screen: 'CardDetail', params } });

it.each([
  [
    'a widget of a card',
    { object: 'widget', action: 'to', data: { cardId: 'c1', wkey: 'bag' } },
    { cardId: 'c1', widgetKey: 'bag' },
  ],
  [
    'an older path to an offer',
    { object: 'card', action: 'To', data: { nav: [{ card: { id: 'c1', masterId: 'm' } }, { offers: {} }] } },
    { cardId: 'c1', masterId: 'm', widgetKey: 'offers' },
  ],
  [
    'an older path with the id alone',
    { object: 'card', action: 'to', data: { nav: [{ card: 'c1' }] } },
    { cardId: 'c1' },
  ],
])('leads to the card for %s', (_name, command, params) => {
  expect(normalizeActionCommand(command)).toMatchObject({
    object: 'app',
    action: 'navto',
    data: { route: 'MainApp', params: detail(params) },
  });
});

it.each([
  [
    'keeps the data and names the widget',
    { id: 'o1', key: 'offers' },
    { id: 'o1', key: 'offers', widgetKey: 'offers' },
  ],
  ['takes the program from a path', { nav: [{ card: { id: 'c', masterId: 'm' } }] }, { cardMasterId: 'm' }],
  ['leaves a program that is named', { masterId: 'm' }, { masterId: 'm' }],
])('%s', (_name, data, expected) => {
  const command = normalizeActionCommand({ object: 'offer', action: 'Request', data });
  expect(command).toMatchObject({ object: 'offer', action: 'request', data: expected });
});

it('takes from a context only what can be an id', () => {
  const context = { cardId: 'c', personId: null, placeId: 7, through: { type: 'push' } };
  const command = normalizeActionCommand({ object: 'offer', action: 'request', data: {}, context });
  expect(command?.context).toEqual({ cardId: 'c', through: { type: 'push' } });
});

it.each([
  ['nothing', {}],
  ['an empty chain', { actions: [] }],
  ['data that are no record', { object: 'offer', action: 'request', data: 'x' }],
  ['a card that nobody names', { object: 'card', action: 'to', data: {} }],
])('refuses %s', (_name, command) => {
  expect(normalizeActionCommand(command)).toBeNull();
});
