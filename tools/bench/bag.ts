/** A tap on "plus" in a large bag, until the new total is there to be drawn. */
import { type Measure, medianOf, milliseconds } from './measures';

const ROUNDS = 60;
const LINES = 60;
const OFFERS = 40;
/** What fits between two frames. */
const GOAL_MS = 16;

const TAGS = ['hot', 'cold', 'sweet', 'bakery', 'beans'] as const;
const tagOf = (at: number): string => TAGS[at % TAGS.length] ?? '';

const option = (title: string, prices: readonly number[]) => ({
  title,
  values: prices.map((price, at) => ({ title: `${title} ${at}`, price, selected: at === 1 })),
});
const line = (at: number) => ({
  id: `line-${at}`,
  sku: `sku-${at}`,
  variantId: `variant-${at}`,
  title: `Product ${at}`,
  quantity: 1 + (at % 4),
  unitPrice: 2 + at / 10,
  tags: [tagOf(at)],
  options: [option('Size', [0, 1, 2]), option('Milk', [0, 0.5]), option('Extra', [0, 1, 1.5, 2])],
});

/** Each could apply: its conditions hold, and its things are in the bag. */
const offer = (at: number) => ({
  id: `offer-${at}`,
  masterId: `master-${at}`,
  discount: {
    id: `discount-${at}`,
    name: `Offer ${at}`,
    kind: at % 3 === 0 ? 'fixed' : 'percentage',
    value: at % 3 === 0 ? 1 + at / 10 : 0.05,
    use: at % 7 === 0 ? 'alone' : 'combine',
    targetType: at % 10 === 0 ? 'shipping' : 'item',
    allocation: { method: at % 2 === 0 ? 'across' : 'each' },
    qualifiers: JSON.stringify({ redeem: { subtotalPrice: { $gte: 10 } }, entitled: { tags: tagOf(at) } }),
    ...(at % 5 === 0 && { entitled: { prerequisiteQuantity: 2, entitledQuantity: 1 } }),
  },
});

const zones = Array.from({ length: 20 }, (_, at) => ({
  price: 3 + at,
  countryCode: 'SG',
  qualifier: { postCode: { $regex: `^${String(at).padStart(2, '0')}` } },
}));

export async function measure(): Promise<Measure[]> {
  const { Bag } = await import('@/commerce/bag');
  const { applyOffers } = await import('@/commerce/service/offers');
  const { repriceFulfillment } = await import('@/commerce/service/fulfillments');
  const offers = Array.from({ length: OFFERS }, (_, at) => offer(at));
  const address = { type: 'private', name: 'Home', postCode: '160055', country: 'SG' } as const;
  const bag = new Bag({
    name: 'default',
    currency: { code: 'SGD', precision: 2 },
    taxes: [{ rate: 0.09 }],
    policy: { offers, fulfillments: { deliver: { countries: ['SG'], pricing: { zones } } } },
    fulfillment: { type: 'deliver', price: 0, destination: address },
  });
  for (let at = 0; at < LINES; at += 1) bag.addItem(line(at));
  let stored = JSON.stringify(bag);

  const press = (round: number): void => {
    const changed = new Bag(JSON.parse(stored));
    changed.updateItemQuantity(`line-${round % LINES}`, 1 + (round % 5));
    repriceFulfillment(changed);
    applyOffers(changed, offers);
    stored = JSON.stringify(changed);
  };
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await milliseconds(() => press(round)));
  const { discountsApplied, totalPrice } = JSON.parse(stored);
  const detail = `${LINES} lines, ${discountsApplied.length} of ${OFFERS} offers apply, total ${totalPrice}`;
  return [{ name: 'Change a quantity until the new total', value: medianOf(times), unit: 'ms', goal: GOAL_MS, detail }];
}
