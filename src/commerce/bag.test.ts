import { Service } from '@/core/errors/codes';
import { Bag, type NewBagItem } from './bag';
import type { BagItem, BagRecord } from './bagRecord';
import type { BagPolicy } from './policy/bagPolicy';

type Limits = NonNullable<BagPolicy['limit']>;

const currency = { code: 'SGD', precision: 2 };
const TWO_SUGARS = { selected: true, price: 0.5, quantity: 2 };

const item = (fields: Partial<BagItem> = {}): NewBagItem => ({
  id: 'tea',
  title: 'Tea',
  variantId: 'tea',
  quantity: 1,
  unitPrice: 10,
  ...fields,
});
const bagOf = (items: readonly NewBagItem[], record: Partial<BagRecord> = {}): Bag => {
  const bag = new Bag({ name: 'default', currency, taxIncluded: true, ...record });
  for (const one of items) bag.addItem(one);
  return bag;
};
const shareOf = (amount: number) => ({ amount, allocations: [{ discountId: 'd', amount, index: 0 }] });
const refusal = (message: string) => expect.objectContaining({ code: Service.ORDER.ORDER_INVALID, message });

it('keeps what is added to the whole of it to the cent', () => {
  const bag = bagOf([item()]);
  const price = 3 * 0.1;
  bag.setAddon({ price, items: [{ variantId: 'wrap', unitPrice: 0.1, quantity: 3, price }] });
  expect(bag.toJSON().addon).toMatchObject({ price: 0.3, items: [{ price: 0.3 }] });
});

describe('the price of a line', () => {
  it.each<[string, Partial<BagItem>, number]>([
    [
      'counts units and chosen options',
      { unitPrice: 2.5, quantity: 3, units: 2, options: [{ values: [TWO_SUGARS] }] },
      21,
    ],
    ['leaves out what was not chosen', { options: [{ values: [{ price: 3, selected: false, quantity: 1 }] }] }, 10],
    ['takes a number for a choice', { options: [{ values: [{ price: 3, quantity: 2 }, { price: 9 }] }] }, 16],
    ['is never less than nothing', { options: [{ values: [{ price: -30, selected: true }] }] }, 0],
    ['survives lists that are null', { options: [{ values: null }], bundles: null }, 10],
    [
      'charges for what is chosen inside a bundle',
      { bundles: [{ values: [{ selected: true, price: 4, options: [{ values: [{ selected: true, price: 1 }] }] }] }] },
      15,
    ],
  ])('%s', (_case, fields, price) => {
    const { items, totalPrice } = bagOf([item(fields)]);
    expect([items[0]?.price, totalPrice]).toEqual([price, price]);
  });
});

describe('totals', () => {
  const seven = [{ rate: 0.07 }];

  it.each<[string, Partial<BagRecord>, Partial<BagRecord>]>([
    ['hold the tax', { taxes: seven }, { totalTax: 7, totalPrice: 107 }],
    ['take the tax on top', { taxes: seven, taxIncluded: false }, { totalTax: 7.49, totalPrice: 114.49 }],
    [
      'take two taxes of the same amount',
      { taxes: [...seven, { rate: 0.1 }], taxIncluded: false },
      { totalTax: 18.19 },
    ],
    ['round taxes to the currency', { taxes: seven, currency: { code: 'JPY', precision: 0 } }, { totalTax: 7 }],
  ])('%s', (_case, record, totals) => {
    expect(bagOf([item({ unitPrice: 107 })], record)).toMatchObject(totals);
  });

  it.each([
    ['a part of what is ordered', { type: 'percentage', value: 0.1 }, 4.56],
    ['a fixed sum', { type: 'fixed', value: 2 }, 2],
  ])('charge %s for the table', (_case, fee, price) => {
    const fulfillment = { type: 'dinein', price: 0, fee } as const;
    const bag = bagOf([item({ unitPrice: 45.55 })], { fulfillment });
    expect(bag).toMatchObject({ fulfillment: { price }, totalPrice: 45.55 + price });
  });

  it('take a line’s discount off before the tax, and one on the delivery after it', () => {
    const record = { taxIncluded: false, taxes: [{ rate: 0.1 }], fulfillment: { type: 'deliver', price: 5 } } as const;
    const discountsApplied = [
      { offerId: 'o', amount: 5, name: 'Five off' },
      { offerId: 'p', amount: 3, name: 'Cheaper delivery' },
    ];
    const bag = bagOf([item({ unitPrice: 30, discount: shareOf(5) })], { ...record, discountsApplied });
    expect(bag).toMatchObject({ subtotalPrice: 25, totalDiscounts: 8, totalTax: 3, totalPrice: 30 });
  });

  it('leave out a sold-out line with its discount, and never fall below zero', () => {
    const discountsApplied = [{ offerId: 'o', amount: 4, name: 'Four off' }];
    const gone = item({ id: 'cake', status: { soldout: true }, discount: shareOf(4) });
    expect(bagOf([item(), gone], { discountsApplied }).totalPrice).toBe(10);
    const generous = [{ offerId: 'o', amount: 40, name: 'Forty off' }];
    expect(bagOf([item()], { discountsApplied: generous }).totalPrice).toBe(0);
  });
});

describe('limits', () => {
  const ruled = (variants: Limits['variants'], clusters: Limits['clusters'] = []) => ({
    policy: { limit: { variants, clusters } },
  });
  const [tea, cake] = [item({ quantity: 3 }), item({ id: 'cake', variantId: 'cake', quantity: 2 })];

  it('refuses too much, too little and odd numbers, and leaves the line as it was', () => {
    const bag = bagOf([tea], ruled({ tea: { min: 2, max: 4, increment: 0 }, cake: { increment: 6 } }));
    expect(() => bag.addItem(item({ quantity: 2 }))).toThrow(refusal('Maximum quantity 4 allowed for this item'));
    expect(() => bag.updateItemQuantity('tea', 1)).toThrow(refusal('Minimum quantity 2 required for this item'));
    expect(() => bag.addItem({ ...cake, quantity: 4 })).toThrow(refusal('Quantity must be in multiples of 6'));
    expect(bag.items).toMatchObject([{ quantity: 3 }]);
    // One more of what is there is judged by what there will be.
    bag.addItem(item());
    expect(bag.itemCount).toBe(4);
  });

  it('counts variants together, but never refuses less of one', () => {
    const bag = bagOf(
      [tea, cake],
      ruled({}, [
        { variants: ['tea', 'cake'], max: 5 },
        { variants: null, max: 1 },
      ]),
    );
    const full = refusal('Maximum 5 items allowed across variants: tea, cake');
    expect(() => bag.addItem({ ...cake, quantity: 1 })).toThrow(full);
    bag.updateItemQuantity('tea', 1);
    expect(bag.itemCount).toBe(3);
  });

  it('refuses what is no item and what is not there', () => {
    const bag = bagOf([tea]);
    const isMissing = expect.objectContaining({ code: Service.ORDER.ITEM_NOT_FOUND });
    expect(() => bag.addItem(item({ quantity: 0 }))).toThrow(refusal('Invalid item data'));
    expect(() => bag.updateItemQuantity('tea', -1)).toThrow(refusal('Quantity cannot be negative'));
    expect(() => bag.removeItem('cake')).toThrow(isMissing);
    expect(() => bag.updateItem('cake', { quantity: 2 })).toThrow(isMissing);
    expect(() => bag.updateItem('tea', { quantity: -2 })).toThrow(refusal('Invalid item data'));
    for (const endless of [Number.POSITIVE_INFINITY, 1e300])
      expect(() => bag.updateItemQuantity('tea', endless)).toThrow();
    expect(() => bagOf([item({ unitPrice: undefined })])).toThrow('unitPrice is missing');
  });
});

it('counts the same thing up, and keeps one of another price apart', () => {
  const bag = bagOf([item({ unitPrice: 5 }), item({ unitPrice: 5 }), item({ unitPrice: 20 }), item({ unitPrice: 20 })]);
  expect([bag.items.map(({ quantity, price }) => [quantity, price]), bag.totalPrice]).toEqual([
    [
      [2, 10],
      [2, 40],
    ],
    50,
  ]);
});

it('lives from its first line on, also when it was emptied line by line', () => {
  jest.useFakeTimers({ now: new Date('2026-03-01T00:00:00Z') });
  const bag = bagOf([item()], { policy: { options: { itemsTTL: 2 } } });
  jest.setSystemTime(new Date('2026-03-02T00:00:00Z'));
  bag.addItem(item({ id: 'cake' }));
  expect(bag.endTime).toBe('2026-03-03T00:00:00.000Z');
  bag.removeItem('cake');
  bag.removeItem('tea');
  bag.addItem(item());
  expect(bag.endTime).toBe('2026-03-04T00:00:00.000Z');
  jest.setSystemTime(new Date('2026-03-05T00:00:00Z'));
  expect([bag.isExpired, bag.isValid()]).toEqual([true, false]);
  jest.useRealTimers();
});

it('forgets how it was to be handed over with its last line', () => {
  const discountsApplied = [{ offerId: 'o', amount: 1, name: 'One off' }];
  const bag = bagOf([item()], { fulfillment: { type: 'store', price: 3 }, discountsApplied });
  bag.removeItem('tea');
  expect(bag).toMatchObject({ fulfillment: undefined, discountsApplied: [], totalPrice: 0 });
});

it('finds a line by what the caller knows of it', () => {
  const bag = bagOf([item({ sku: 'T1' }), item({ id: 'large', sku: 'T2' })]);
  const found = [{ id: 'x', sku: 'T2' }, { variantId: 'tea' }, { sku: 'x' }].map((reference) =>
    bag.resolveItemId(reference),
  );
  expect(found).toEqual(['large', 'tea', undefined]);
});

it('writes what is left to pay of a line, and reads the full price back', () => {
  const record = bagOf([
    item({ unitPrice: 1.1, quantity: 3, discount: shareOf(0.5), configurations: { a: 1 } }),
  ]).toJSON();
  expect(record.items[0]).toMatchObject({ price: 2.8, images: [], tags: [] });
  expect(record.items[0]).not.toHaveProperty('configurations');
  expect(new Bag(JSON.parse(JSON.stringify(record))).items[0]?.price).toBe(3.3);
});

it('takes out what discounts have put in, and leaves the person what they added to it', () => {
  const gift = item({ injected: true, quantity: 3 });
  const bag = bagOf([gift, item({ id: 'cake', variantId: 'cake' })], {
    injectedItems: [{ variantId: 'tea', quantity: 1 }],
  });
  bag.removeInjectedItems();
  bag.removeInjectedItems();
  expect(bag.items.map(({ id, quantity }) => [id, quantity])).toEqual([
    ['tea', 2],
    ['cake', 1],
  ]);
  const copy = bag.clone();
  for (let round = 0; round < 3; round += 1) {
    copy.removeInjectedItems();
    copy.restoreInjectedItems();
    copy.restoreInjectedItems();
  }
  expect(
    [copy, bag].map(({ itemCount, hasDiscounts, hasFulfillmentCost }) => [
      ...[itemCount, hasDiscounts, hasFulfillmentCost],
    ]),
  ).toEqual([
    [4, false, false],
    [3, false, false],
  ]);
});

describe('the ways to hand it over', () => {
  const shop = { deliver: {}, pickup: [{ type: 'store' }, { type: 'cstore' }] } as const;
  const withWays = (...fulfillments: (readonly string[] | null | undefined)[]) =>
    fulfillments.map((ways, at) => item({ id: String(at), fulfillments: ways }));

  it.each<[string, readonly NewBagItem[], object | null, string, readonly unknown[]]>([
    ['only what suits everything', withWays(['storepickup']), shop, 'select', ['store']],
    ['nothing that suits everything', withWays(['storepickup'], ['deliver']), shop, 'nomatch', []],
    ['any way for what names none', withWays([], undefined), shop, 'select', [undefined, 'store', 'cstore']],
    ['nothing to hand over', [item({ kind: 'ticket' }), ...withWays(null)], shop, 'none', []],
    ['no way at all', withWays([]), null, 'none', []],
    ['what comes by itself', withWays([]), { digital: {}, deliver: null }, 'implicit', []],
  ])('offers %s', (_case, items, fulfillments, mode, places) => {
    const bag = bagOf(items, { policy: { fulfillments } });
    expect(bag.fulfillmentMode).toBe(mode);
    expect(bag.fulfillments.map(({ pickupType }) => pickupType)).toEqual(places);
  });

  it('names what the chosen way can’t serve', () => {
    const fulfillment = { type: 'pickup', price: 0, destination: { type: 'cstore' } } as const;
    const bag = bagOf(withWays(['storepickup'], ['pickup'], null), { fulfillment, policy: { fulfillments: shop } });
    expect([bag.fulfillmentMismatchedItemIds, bag.canShip]).toEqual([['0'], false]);
  });
});

it('says when the first booked thing begins', () => {
  const booked = (id: string, bookingStart: string, bookingEnd?: string) =>
    item({ id, productId: id, kind: 'booking', metadata: { bookingStart, bookingEnd } });
  const bag = bagOf([
    booked('late', '2026-05-01T10:00:00Z'),
    booked('early', '2026-05-01T09:00:00Z', '2026-05-01T10:30:00Z'),
    booked('unknown', 'soon'),
  ]);
  const from = '2026-05-01T09:00:00.000Z';
  expect(bag.toJSON().booking).toEqual({ productIds: ['late', 'early', 'unknown'], from, duration: 90 });
});

it('takes orders only in its checkout window', () => {
  const [past, ahead] = ['2020-01-01T00:00:00Z', '2999-01-01T00:00:00Z'];
  const stateOf = (checkout: object) => new Bag({ currency, policy: { checkout } }).getBagCheckoutState();
  const states = [{ startTime: ahead }, { startTime: past, endTime: past }, { startTime: past, endTime: ahead }, {}];
  expect(states.map(stateOf)).toEqual(['notStarted', 'ended', 'active', 'active']);
});
