import { Bag } from './bag';
import type { BagRecord, ChoiceValue } from './bagRecord';
import { fromAmount, fromBag, fromHold, fromItems, toCheckoutPayload } from './orders';
import { resolveThrough, type Through } from './through';

const about = { masterId: 'm', personId: 'p', cardId: 'c', currency: 'SGD' };
const seven = [{ rate: 0.07 }];

describe('an order of plain items', () => {
  it.each<[string, Partial<Parameters<typeof fromItems>[0]>, object]>([
    ['counts none as one', { items: [{ title: 'a', unitPrice: 10, quantity: 0 }] }, { items: [{ price: 10 }] }],
    ['rounds to the currency', { items: [{ title: 'a', unitPrice: 1.1, quantity: 3 }] }, { subtotalPrice: 3.3 }],
    ['puts taxes on top', { taxes: seven }, { totalTax: 7, totalPrice: 107 }],
    ['finds them in the price', { taxes: seven, taxIncluded: true }, { totalTax: 6.54, totalPrice: 100 }],
    ['takes taxes as given', { taxes: seven, totalTaxOverride: 5 }, { totalTax: 5, totalPrice: 105 }],
    ['adds the delivery', { fulfillment: { type: 'deliver', price: 4 } }, { totalPrice: 104 }],
    [
      'never costs less than nothing',
      { discounts: [{ offerId: 'o', name: 'Much off', amount: 150 }] },
      { totalDiscounts: 150, totalPrice: 0 },
    ],
  ])('%s', (_case, fields, expected) => {
    expect(fromItems({ ...about, items: [{ title: 'a', unitPrice: 100 }], ...fields })).toMatchObject(expected);
  });

  it('can be one sum', () => {
    const order = fromAmount({ ...about, title: 'Bill', amount: 20, taxes: seven });
    expect(order).toMatchObject({ items: [{ title: 'Bill', quantity: 1, price: 20 }], totalPrice: 21.4 });
  });

  it('has no meaning without a currency', () => {
    expect(() => fromItems({ ...about, currency: undefined, items: [] })).toThrow('currency is missing');
    expect(() => fromHold({ ...about, currency: '', amount: 5 })).toThrow('currency is missing');
  });
});

describe('an order of a bag', () => {
  const bagOf = (item: Partial<BagRecord['items'][number]>, record: Partial<BagRecord> = {}): BagRecord => {
    const bag = new Bag({ masterId: 'm', currency: { code: 'SGD', precision: 2 }, ...record });
    bag.addItem({ id: 'menu', title: 'Menu', unitPrice: 2.5, quantity: 2, ...item });
    return bag.toJSON();
  };
  const order = (bag: BagRecord, guest = false) => fromBag({ bag, cardId: 'c', personId: 'p', guest });
  const group = (...values: ChoiceValue[]) => ({ title: 'Choice', values });

  it('says what was chosen, and what one piece costs with it', () => {
    const large = { title: 'Large', price: 0.5, selected: true };
    const options = [
      group(large, { title: 'Small', price: 0, selected: false, quantity: 1 }),
      group({ title: 'None' }),
    ];
    const soda = { sku: 'soda', title: 'Soda', price: 1, quantity: 1 };
    const bundles = [group(soda), group({ ...soda, quantity: 2 }, { ...soda, options: [group(large)] })];
    const [line] = order(bagOf({ options, bundles })).items;
    expect(line).toMatchObject({ unitPrice: 7.5, price: 15, kind: 'product' });
    expect(line?.options).toEqual([{ title: 'Choice', values: [{ title: 'Large', price: 0.5 }] }]);
    expect(line?.bundles).toMatchObject([
      { sku: 'soda', quantity: 3 },
      { sku: 'soda', quantity: 1, options: [{}] },
    ]);
  });

  it('names the way with what is left to pay of it, and the things that go with the bag', () => {
    const discount = { amount: 8, allocations: [] };
    const fulfillment = {
      type: 'deliver',
      price: 5,
      discount,
      destination: { type: 'private', placeId: 's' },
    } as const;
    const addon = { price: 1, items: [{ variantId: 'cup', title: 'Cup', quantity: 1, unitPrice: 1, price: 1 }] };
    const made = order(bagOf({}, { fulfillment, addon }), true);
    expect(made.fulfillment).toMatchObject({
      title: 'Delivery',
      unitPrice: 5,
      price: 0,
      status: 'pending',
      options: [],
    });
    expect(made).toMatchObject({ storeId: 's', items: [{}, { id: 'cup', tags: ['addon'], options: [] }] });
    expect(made).not.toHaveProperty('cardId');
  });

  it('books what is booked', () => {
    const metadata = { slotId: 's1', bookingStart: '2026-05-01T09:00:00Z', duration: 60 };
    const [line] = order(bagOf({ kind: 'booking', metadata })).items;
    expect(line?.custom).toEqual({ id: 's1', start: metadata.bookingStart, duration: 60 });
  });
});

it('makes a payload with a key of its own, and only the options that were given', () => {
  const order = fromHold({ ...about, amount: 20 });
  const [one, other] = [toCheckoutPayload({ order }), toCheckoutPayload({ order, capture: false })];
  expect(one).toMatchObject({ personId: 'p', type: 'product', options: {} });
  expect(other.options).toEqual({ capture: false });
  expect(one.idempotencyKey).not.toBe(other.idempotencyKey);
  expect(toCheckoutPayload({ order, idempotencyKey: 'k' }).idempotencyKey).toBe('k');
});

it.each<[string, Parameters<typeof resolveThrough>[0], Through | undefined]>([
  ['nobody', {}, undefined],
  ['the program', { commerceAttributedTo: { id: 'x' } }, { type: 'orvik', format: 'shop', attributedTo: { id: 'x' } }],
  [
    'a widget before its program',
    { widgetKey: 'menu', widgetAttributedTo: { id: 'w' }, commerceAttributedTo: { id: 'x' } },
    { type: 'orvik', format: 'menu', attributedTo: { id: 'w', type: 'menu' } },
  ],
  [
    'whom the caller was told, in its own words',
    { explicitThrough: { format: 'link', attributedTo: { type: 'staff' } }, base: { format: 'bag' } },
    { format: 'bag', attributedTo: { type: 'staff' } },
  ],
])('credits %s with an order', (_case, sources, through) => {
  expect(resolveThrough(sources)).toEqual(through);
});
