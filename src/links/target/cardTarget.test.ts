import { extractCardDetailParams } from './cardTarget';

it.each([
  {
    input: { nav: [{ card: 'a' }, { offer: { id: 'b' } }] },
    found: { cardId: 'a', widgetKey: 'offer', entityId: 'b', navParam: { id: 'b' } },
  },
  {
    input: { nav: [{ card: { id: 'a', masterId: 'm' } }, { bag: {} }] },
    found: { cardId: 'a', widgetKey: 'bag', masterId: 'm' },
  },
  { input: { nav: [{ card: { masterId: 'm' } }], to: 'bag' }, found: { cardId: '', widgetKey: 'bag', masterId: 'm' } },
  { input: { nav: [{ offer: {} }] }, found: undefined },
  {
    input: { screen: 'Wallet', params: { screen: 'CardDetail', params: { cardId: 'a', morphOnBack: 'backward' } } },
    found: { cardId: 'a', morphOnBack: true },
  },
  {
    input: { cardId: 'a', rewardSetId: 'r', widgetKey: 'reward', animation: 'none', cardMasterId: 'm' },
    found: { cardId: 'a', entityId: 'r', widgetKey: 'reward', masterId: 'm', options: { animation: 'none' } },
  },
  { input: { entityId: 'o', widgetKind: 'offer' }, found: { cardId: '', entityId: 'o', widgetKind: 'offer' } },
  { input: { cardId: 'a', params: { masterId: 'm' } }, found: { cardId: 'a' } },
  { input: { cardId: '' }, found: undefined },
  { input: 'a', found: undefined },
])('finds $found', ({ input, found }) => {
  expect(extractCardDetailParams(input)).toEqual(found);
});
