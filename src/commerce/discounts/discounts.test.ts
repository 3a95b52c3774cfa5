import { Bag } from '../bag';
import type { BagItem, BagRecord } from '../bagRecord';
import type { DiscountCandidate, OfferDiscountRules } from './discountRules';
import { applyDiscounts, bestDiscounts, buildQualificationContext, qualifyDiscounts } from './discounts';

type Product = readonly [name: string, unitPrice: number, quantity?: number];

const bagOf = (products: readonly Product[], record: Partial<BagRecord> = {}): BagRecord => {
  const bag = new Bag({ currency: { code: 'SGD', precision: 2 }, ...record });
  for (const [title, unitPrice, quantity = 1] of products)
    bag.addItem({ id: title, sku: title, title, unitPrice, quantity });
  return bag.toJSON();
};

let lastId = 0;
const offer = (discount: OfferDiscountRules, masterId?: string): DiscountCandidate => {
  lastId += 1;
  const id = `d${lastId}`;
  const rules = { id, kind: 'percentage', targetType: 'item', use: 'combine', allocation: { method: 'each' } };
  return { id: `offer-${id}`, masterId: masterId ?? `master-${id}`, discount: { ...rules, ...discount } };
};
const only = (...skus: string[]) => ({ sku: { $in: skus } });
const buyGet = (prerequisiteQuantity: number, entitledQuantity: number, fields: OfferDiscountRules = {}) =>
  offer({ value: 1, entitled: { prerequisiteQuantity, entitledQuantity }, ...fields });

function discounted(bag: BagRecord, offers: readonly DiscountCandidate[]) {
  const context = buildQualificationContext(bag);
  const qualified = qualifyDiscounts(null, context, offers);
  const applied = applyDiscounts(bestDiscounts(qualified), context);
  return { qualified, ...applied, off: applied.updatedItems.map(({ discount }) => discount?.amount) };
}

describe('what a discount takes off', () => {
  const cents: readonly Product[] = [
    ['a', 3.34],
    ['b', 3.33],
    ['c', 3.33],
  ];
  const drinks: readonly Product[] = [
    ['tea', 10, 2],
    ['coffee', 12],
  ];

  it.each<[string, readonly Product[], DiscountCandidate, readonly number[]]>([
    ['a share of each line', drinks, offer({ value: 0.1 }), [2, 1.2]],
    ['a share of all, to the cent', cents, offer({ value: 0.1, allocation: { method: 'across' } }), [0.33, 0.33, 0.34]],
    [
      'money off each line, as far as it goes',
      [
        ['a', 3],
        ['b', 20],
      ],
      offer({ kind: 'fixed', value: 5 }),
      [3, 5],
    ],
    [
      'money off all of them together',
      [
        ['a', 3],
        ['b', 20],
      ],
      offer({ kind: 'fixed', value: 5, allocation: { method: 'across' } }),
      [0.65, 4.35],
    ],
    [
      'a few cents off many things',
      [
        ['a', 1],
        ['b', 1],
        ['c', 1],
        ['d', 1],
      ],
      offer({ kind: 'fixed', value: 0.02, allocation: { method: 'across' } }),
      [0.01, 0.01, 0, 0],
    ],
    ['what it is for', drinks, offer({ value: 0.5, qualifiers: { entitled: only('coffee') } }), [0, 6]],
    ['the third of three', [['tea', 10, 3]], buyGet(2, 1), [10]],
    ['money off the third', [['tea', 10, 3]], buyGet(2, 1, { kind: 'fixed', value: 4 }), [4]],
    ['no more than the third costs', [['tea', 3, 3]], buyGet(2, 1, { kind: 'fixed', value: 4 }), [3]],
    ['two of six', [['tea', 10, 6]], buyGet(2, 1), [20]],
    ['one of five', [['tea', 10, 5]], buyGet(2, 1), [10]],
    ['two of six, but once only', [['tea', 10, 6]], buyGet(2, 1, { allocation: { method: 'each', limit: 1 } }), [10]],
    [
      'the cheapest of what was bought',
      [
        ['tea', 10],
        ['cake', 4],
        ['coffee', 12],
      ],
      buyGet(2, 1),
      [0, 4, 0],
    ],
    [
      'half of the second, whatever the method',
      [['tea', 10, 2]],
      buyGet(1, 1, { value: 0.5, allocation: { method: 'across' } }),
      [5],
    ],
    [
      'the third of three where the discount itself says how many',
      [['tea', 10, 3]],
      offer({ value: 1, prerequisiteQuantity: 2, entitledQuantity: 1 }),
      [10],
    ],
    ['nothing of a single one', [['tea', 10]], buyGet(1, 1), [0]],
    ['nothing of the two that would have to be bought', [['tea', 10, 2]], buyGet(1, 2), [0]],
    [
      'the cake that goes with two teas',
      [
        ['tea', 10, 2],
        ['cake', 4],
      ],
      buyGet(2, 1, { qualifiers: { prerequisite: only('tea'), entitled: only('cake') } }),
      [0, 4],
    ],
  ])('is %s', (_case, products, candidate, off) => {
    const result = discounted(bagOf(products), [candidate]);
    expect(result.off).toEqual(off);
    expect(result.totalDiscount).toBeCloseTo(
      off.reduce((sum, amount) => sum + amount, 0),
      6,
    );
    expect(result.discounts).toHaveLength(result.totalDiscount > 0 ? 1 : 0);
  });

  it('rounds to what can be paid in the currency', () => {
    const bag = (code: string, precision: number) => bagOf([['tea', 105]], { currency: { code, precision } });
    const ten = offer({ value: 0.1255 });
    const amounts = [bag('JPY', 0), bag('KWD', 3)].map((record) => discounted(record, [ten]).off[0]);
    expect(amounts).toEqual([13, 13.178]);
  });

  it('leaves sold-out things alone', () => {
    const { items, ...bag } = bagOf([
      ['tea', 10],
      ['cake', 4],
    ]);
    const soldOut = items.map((item): BagItem => (item.id === 'tea' ? { ...item, status: { soldout: true } } : item));
    expect(discounted({ ...bag, items: soldOut }, [offer({ value: 0.5 })]).off).toEqual([0, 2]);
  });
});

describe('gifts', () => {
  const items = [
    { variantId: 'tart', title: 'Tart', unitPrice: 6 },
    { sku: 'cookie', title: 'Cookie', unitPrice: 2 },
  ];
  const gift = (fields: OfferDiscountRules = {}) =>
    offer(
      { value: 1, entitled: { items }, qualifiers: { entitled: { title: { $in: ['Tart', 'Cookie'] } } }, ...fields },
      'm',
    );

  it('puts the cheapest into the bag, for nothing', () => {
    const { injectedItems, totalDiscount } = discounted(bagOf([['tea', 10]]), [gift()]);
    expect(injectedItems).toMatchObject([
      { id: 'gift-m-cookie', variantId: 'cookie', price: 2, discount: { amount: 2 } },
    ]);
    expect(totalDiscount).toBe(2);
  });

  it.each<[string, DiscountCandidate]>([
    ['half off something that nobody has ordered', gift({ value: 0.5 })],
    ['a gift that is neither in the bag nor in its list', gift({ entitled: { items: [] } })],
  ])('uses up nothing for %s', (_case, candidate) => {
    const { discounts, injectedItems } = discounted(bagOf([['tea', 10]]), [candidate]);
    expect([discounts, injectedItems]).toEqual([[], []]);
  });

  it('counts one that costs nothing anyway', () => {
    const sample = gift({ entitled: { items: [{ variantId: 'sample', title: 'Tart', unitPrice: 0 }] } });
    expect(discounted(bagOf([['tea', 10]]), [sample]).discounts).toMatchObject([{ calculatedAmount: 0 }]);
  });
});

describe('which discounts go together', () => {
  const bag = bagOf([['tea', 10, 6]], { fulfillment: { type: 'deliver', price: 4.5 } });
  const fixed = (value: number, use: string, fields: OfferDiscountRules = {}) =>
    offer({ name: `${use} ${value}`, kind: 'fixed', value, use, ...fields });
  const namesOf = (offers: readonly DiscountCandidate[]) => discounted(bag, offers).discounts.map(({ name }) => name);

  it.each<[string, readonly DiscountCandidate[], readonly string[]]>([
    ['one alone when it saves as much', [fixed(5, 'combine'), fixed(4, 'combine'), fixed(9, 'alone')], ['alone 9']],
    [
      'several that save more',
      [fixed(5, 'combine'), fixed(4, 'combine'), fixed(8, 'alone')],
      ['combine 5', 'combine 4'],
    ],
    [
      'one of its kind, and what always goes',
      [fixed(5, 'one'), fixed(6, 'one'), fixed(1, 'always')],
      ['one 6', 'always 1'],
    ],
    [
      'the more important first',
      [fixed(9, 'combine'), fixed(1, 'combine', { priority: 5 })],
      ['combine 1', 'combine 9'],
    ],
    [
      'nothing beside one that shares no line',
      [fixed(5, 'single', { priority: 1 }), fixed(9, 'combine')],
      ['single 5'],
    ],
    [
      'half the price before "buy two, get one"',
      [buyGet(2, 1, { name: 'third', use: 'alone' }), offer({ name: 'half', value: 0.5 })],
      ['half'],
    ],
    [
      'one discount on the delivery',
      [fixed(2, 'combine', { targetType: 'shipping' }), fixed(3, 'combine', { targetType: 'shipping' })],
      ['combine 3'],
    ],
  ])('takes %s', (_case, offers, names) => {
    expect(namesOf(offers)).toEqual(names);
  });

  it('keeps apart what excludes each other', () => {
    const [one, other] = [fixed(5, 'combine'), fixed(4, 'combine')];
    const jealous = { ...other, discount: { ...other.discount, excludeOffers: [one.masterId ?? ''] } };
    expect(namesOf([one, jealous])).toEqual(['combine 5']);
  });

  it('names each share’s discount by its place', () => {
    const { updatedItems, discounts } = discounted(bag, [fixed(5, 'combine'), fixed(4, 'combine')]);
    const places = updatedItems[0]?.discount?.allocations.map(
      ({ discountId, index }) => discounts[index]?.id === discountId,
    );
    expect(places).toEqual([true, true]);
  });
});

it('asks for its conditions on the whole bag: for the delivery, after the other discounts', () => {
  const redeem = { subtotalPrice: { $gte: 50 }, 'date.isWeekend': { $in: [true, false] } };
  const bag = bagOf(
    [
      ['tea', 30],
      ['cake', 30],
    ],
    { fulfillment: { type: 'deliver', price: 5 } },
  );
  const off = offer({ value: 0.25, qualifiers: { redeem } });
  const delivery = offer({ value: 1, targetType: 'shipping', qualifiers: { redeem } });
  const context = buildQualificationContext(bag);
  const { updatedItems } = applyDiscounts(qualifyDiscounts('item', context, [off]), context);
  expect(qualifyDiscounts('shipping', context, [delivery])).toMatchObject([{ save: 5 }]);
  expect(qualifyDiscounts('shipping', { ...context, items: updatedItems }, [delivery])).toEqual([]);
});

it('passes over what is no discount', () => {
  const broken = [
    { value: 1.2 },
    { kind: 'fixed', value: 0 },
    { value: undefined },
    { kind: 'magic', value: 1 },
    { value: 0 },
  ];
  expect(
    discounted(
      bagOf([['tea', 10]]),
      broken.map((fields) => offer(fields)),
    ).qualified,
  ).toEqual([]);
});
