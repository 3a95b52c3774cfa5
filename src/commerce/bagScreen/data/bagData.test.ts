import { AppError } from '@/core/errors/appError';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { Bag } from '../../bag';
import { findObstacle } from '../../policy/obstacles';
import { startTestShop, type TestShop } from '../../testing/testShop';
import { offeredMethods } from '../order/offeredMethods';
import { findAffectedValues, findShortages, markShortages, mostOf } from './availability';
import { BagEditor, type RemovedItem, type Wanted } from './bagEditor';

// Shows a sheet, which plain Node can't.
jest.mock('../../configurator/configureProduct', () => ({ configureProduct: jest.fn() }));

const BEFORE = '2025-01-01T00:00:00.000Z';
const REPORTED = '2025-01-02T00:00:00.000Z';
const AFTER = '2025-01-03T00:00:00.000Z';

const line = (id: string, quantity: number, modifiedAt = BEFORE, more: PlainObject = {}) => ({
  ...{ id, sku: 'bun', title: id, unitPrice: 2, price: 2 * quantity, quantity, modifiedAt },
  ...more,
});
const bagWith = (items: readonly PlainObject[], more: PlainObject = {}) =>
  new Bag({ name: 'default', currency: { code: 'SGD' }, items, ...more });
const shortOf = (supply: number) => ({ inventory: { bun: { supply, setAt: REPORTED } } });

it.each([
  ['one line that wants too much', [line('a', 3)], 2, { a: 2 }],
  ['nobody who has seen it', [line('a', 2, AFTER)], 2, {}],
  ['whoever comes after one who has seen it', [line('a', 1, AFTER), line('b', 1)], 1, { b: 0 }],
  [
    'a part of each of several menus',
    [line('m', 3, BEFORE, { sku: 'menu', bundles: [{ values: [{ sku: 'bun', selected: true, quantity: 2 }] }] })],
    5,
    { 'm:bun': 5 },
  ],
])('tells %s what is left', (_, items, supply, expected) => {
  const shortages = findShortages(bagWith(items, shortOf(supply)));
  expect(Object.fromEntries([...shortages].map(([key, { remaining }]) => [key, remaining]))).toEqual(expected);
});

it('marks a line that is gone, and leaves the others as they are', () => {
  const bag = bagWith([line('a', 1), line('b', 1, BEFORE, { sku: 'tea' })], shortOf(0));
  const [gone, there] = bag.items;
  if (!gone || !there) throw new Error('Two lines');
  expect(markShortages(gone, findShortages(bag)).status).toEqual({ soldout: true, inventory: 0 });
  expect(markShortages(there, findShortages(bag))).toBe(there);
  expect([mostOf(bag, gone), mostOf(bag, there)]).toEqual([0, undefined]);
});

it('marks what is short in a menu, also when it was chosen twice', () => {
  const tea = { sku: 'bun', selected: true, quantity: 1, inventory: 500 };
  const water = { ...tea, sku: 'water' };
  const bag = bagWith([line('m', 1, BEFORE, { sku: 'menu', bundles: [{ values: [tea, tea, water] }] })], shortOf(1));
  const [menu] = bag.items;
  if (!menu) throw new Error('A menu');
  expect(findAffectedValues(menu)).toEqual({ soldOut: [], low: [] });
  expect(findAffectedValues(markShortages(menu, findShortages(bag)))).toEqual({ soldOut: [], low: ['bun'] });
});

it('leaves a line what the others leave of their common limit', () => {
  const clusters = [{ variants: ['bun', 'cookie'], max: 12 }];
  const bakery = [line('a', 3, BEFORE, { variantId: 'bun' }), line('b', 5, BEFORE, { variantId: 'cookie' })];
  const bag = bagWith([...bakery, line('c', 1, BEFORE, { variantId: 'tea' })], { policy: { limit: { clusters } } });
  expect(bag.items.map((item) => mostOf(bag, item))).toEqual([7, 9, undefined]);
});

const limits = (limit: PlainObject) => ({ policy: { limit } });
const sidesFrom = (min: number) => ({ bundles: [{ min, values: [{ selected: true }, { selected: true }] }] });
const PICKUP = { policy: { fulfillments: { pickup: [{ type: 'store' }] } } };
const slot = (minutes: number, leadTime: number) => ({
  fulfillment: {
    type: 'pickup',
    price: 0,
    scheduled: { leadTime, minTime: new Date(Date.now() + minutes * 60_000).toISOString() },
  },
});
it.each([
  ['nothing', [line('a', 5)], limits({ quantity: { min: 5, max: 5 } }), undefined],
  ['too few', [line('a', 4)], limits({ quantity: { min: 5 } }), 'quantity'],
  [
    'a price before its discounts',
    [line('a', 1)],
    { totalPrice: 15, totalDiscounts: 5, ...limits({ totalPrice: { min: 20 } }) },
    undefined,
  ],
  ['too little money', [line('a', 1)], { totalPrice: 15, ...limits({ totalPrice: { min: 20 } }) }, 'total'],
  ['a side that is missing', [line('a', 1, BEFORE, sidesFrom(3))], {}, 'choices'],
  ['sides without a count', [line('a', 1, BEFORE, sidesFrom(2))], {}, undefined],
  ['no way to get it', [line('a', 1)], PICKUP, 'fulfillment'],
  [
    'a thing that can’t come that way',
    [line('a', 1, BEFORE, { fulfillments: ['pickup'] }), line('b', 1)],
    {
      policy: { fulfillments: { ...PICKUP.policy.fulfillments, deliver: {} } },
      fulfillment: { type: 'deliver', price: 0 },
    },
    'mismatch',
  ],
  ['a slot that has passed', [line('a', 1)], { ...PICKUP, ...slot(-1, 0) }, 'expired'],
  ['a slot for which it can’t be ready', [line('a', 1)], { ...PICKUP, ...slot(20, 30) }, 'tooSoon'],
  ['a slot that can', [line('a', 1)], { ...PICKUP, ...slot(20, 10) }, undefined],
])('finds in the way of an order: %s', (_, items, more, reason) => {
  expect(findObstacle(bagWith(items, more), false)?.reason).toBe(reason);
});

it('offers what pays for a bag: not the offers in it, and only the types that are wanted, if there are any', () => {
  const methods = [
    { key: 'five-off', type: 'voucher' },
    { key: 'visa', type: 'card' },
    { key: 'purse', type: 'storedvalue' },
  ] as const;
  const bag = bagWith([], { discountsApplied: [{ offerId: 'five-off', amount: 5 }] });
  const keysFor = (...types: string[]) => offeredMethods(methods, bag, types).map(({ key }) => key);
  expect([keysFor(), keysFor('card', 'grabpay'), keysFor('grabpay')]).toEqual([
    ['visa', 'purse'],
    ['visa'],
    ['visa', 'purse'],
  ]);
});

describe('an open bag', () => {
  let shop: TestShop;
  let wanted: Wanted;
  let removed: RemovedItem | undefined;
  let editor: BagEditor;
  const lines = async () =>
    (await shop.bags.getBagByName(shop.cardId, 'default'))?.items.map(({ id, quantity }) => [id, quantity]);

  beforeEach(async () => {
    shop = await startTestShop();
    wanted = new Map();
    const screen = {
      refresh: async () => undefined,
      onWanted: (next: Wanted) => {
        wanted = next;
      },
      onRemoved: (next: RemovedItem | undefined) => {
        removed = next;
      },
    };
    editor = new BagEditor(shop.bags, shop.cardId, 'default', screen);
    for (const id of ['a', 'b'])
      await shop.bags.addItem(shop.cardId, 'default', { id, sku: 'espresso', title: id, unitPrice: 3.6 });
  });

  it('counts each tap, on two lines at once, and forgets what is written', async () => {
    for (let tap = 2; tap <= 11; tap += 1) editor.setQuantity('a', tap);
    editor.setQuantity('b', 2);
    expect([...wanted]).toEqual([
      ['a', 11],
      ['b', 2],
    ]);
    await editor.settled();
    expect(await lines()).toEqual([
      ['a', 11],
      ['b', 2],
    ]);
    await until(() => wanted.size === 0);
  });

  it('puts a line back where it stood, with the way to the person if it was the last', async () => {
    const choice = { type: 'deliver', address: 'Joo Chiat Road 5' } as const;
    await shop.bags.updateFulfillment(shop.cardId, 'default', choice);
    editor.setQuantity('a', 3);
    for (const id of ['b', 'a']) await editor.remove(id);
    expect(await lines()).toEqual([]);
    if (removed) await editor.putBack(removed);
    expect(removed).toBeUndefined();
    expect(await lines()).toEqual([['a', 3]]);
    const bag = await shop.bags.getBagByName(shop.cardId, 'default');
    expect(bag?.fulfillment?.destination?.formatted).toBe(choice.address);
  });

  it('falls back where a checkout holds the bag, and lets a swiped line come back', async () => {
    const bag = await shop.bags.getBagByName(shop.cardId, 'default');
    if (!bag) throw new Error('A bag');
    const request = { cardId: shop.cardId, bagData: bag.toJSON(), mode: 'orderpay', userId: shop.personId } as const;
    await shop.bags.prepareCheckout(request);
    editor.setQuantity('a', 5);
    await expect(editor.remove('b')).rejects.toThrow(AppError);
    await editor.settled();
    expect(wanted.size).toBe(0);
    expect(await lines()).toEqual([
      ['a', 1],
      ['b', 1],
    ]);
  });
});
