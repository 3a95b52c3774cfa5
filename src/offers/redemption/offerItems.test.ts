import { completeOfferItems, matchOfferItems } from './offerItems';

it.each([
  { items: null, offered: [{ id: 'a' }], matches: true, why: 'nothing is asked for' },
  { items: [{ id: 'a' }], offered: [{ id: 'a', sku: 'x' }], matches: true, why: 'the id will do' },
  { items: [{ id: 'a', sku: 'y' }], offered: [{ id: 'a', sku: 'x' }], matches: false, why: 'the sku is more exact' },
  { items: [{ sku: 's' }], offered: [{ id: 's' }], matches: false, why: 'an id is no sku' },
  { items: [{ id: 'a' }, { id: 'b' }], offered: [{ id: 'a' }], matches: false, why: 'each has to match' },
])('answers $matches: $why', ({ items, offered, matches }) => {
  expect(matchOfferItems(items, offered)).toBe(matches);
});

it('completes what is known of an item, and keeps the others', () => {
  const items = [{ id: 'a', quantity: 2 }, { id: 'b' }];
  expect(completeOfferItems(items, [{ id: 'a', price: 5, quantity: 1 }])).toEqual([
    { id: 'a', price: 5, quantity: 2 },
    { id: 'b' },
  ]);
});
