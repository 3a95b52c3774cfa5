import type { Reward } from '@/data/records/rewards/reward';
import { calculateToQualifyReward, earningOf } from './earning';
import { projectUpsell } from './projection';

const level = (number: number, stamped: number, count: number) => ({
  level: number,
  name: `Level ${number}`,
  images: [],
  imageNdx: null,
  stamps: Array.from({ length: count }, (_, index) => ({ stamped: index < stamped })),
});
const card = (perStamp: number, levels: object[], rules: object = {}) =>
  ({ id: 'r', levels, qualifiers: { issuestamps: { totalPrice: { $gte: perStamp }, ...rules } } }) as unknown as Reward;
const bag = (totalPrice: number, more: object = {}) => ({ totalPrice, currency: { code: 'SGD' }, items: [], ...more });

it.each([
  {
    what: 'fills a level, and begins the next',
    reward: card(10, [level(1, 2, 5), level(2, 0, 4)]),
    spent: 45,
    stamp: { earned: 1, remain: 3, spend: 5, level: 2 },
    filled: ['Level 1'],
    missing: 25,
  },
  {
    what: 'counts in cents',
    reward: card(4.9, [level(1, 0, 5)]),
    spent: 14.7,
    stamp: { earned: 3, remain: 2, spend: 4.9, level: 1 },
    filled: [],
    missing: 9.8,
  },
  {
    what: 'gives no later level before an earlier one',
    reward: card(10, [level(1, 0, 5), level(2, 2, 4)]),
    spent: 30,
    stamp: { earned: 3, remain: 2, spend: 10, level: 1 },
    filled: [],
    missing: 20,
  },
  {
    what: 'counts only what the brand counts',
    reward: card(10, [level(1, 0, 5)], { filter: { tags: 'coffee' } }),
    spent: 99,
    items: [
      { price: 12, tags: 'coffee' },
      { price: 87, tags: 'cups' },
    ],
    stamp: { earned: 1, remain: 4, spend: 8, level: 1 },
    filled: [],
    missing: 38,
  },
])('$what', ({ reward, spent, items = [], stamp, filled, missing }) => {
  const projection = projectUpsell(bag(spent, { items }), reward, true);
  expect(projection.stamp).toEqual(stamp);
  expect(projection.qualified.map(({ name }) => name)).toEqual(filled);
  expect(projection.nextRewardLevel).toMatchObject({ spend: missing, stampsRequired: stamp.remain });
});

it.each([
  ['on its way to the next', card(10, [level(1, 3, 8)]), 25, [3, 2, 3, 5]],
  ['as much as the next costs, where nothing is left over', card(10, [level(1, 0, 5)]), 30, [0, 3, 2, 10]],
  ['in cents', card(4.9, [level(1, 0, 5)]), 14.7, [0, 3, 2, 4.9]],
  ['nothing where money brings no stamps', card(0, [level(1, 1, 5)]), 30, [0, 0, 0, 0]],
])('counts what a bag earns on one card: %s', (_case, reward, spent, expected) => {
  const { currentStamps, earnedStamps, remainingStamps, spendToNext } = earningOf(reward, bag(spent));
  expect([currentStamps, earnedStamps, remainingStamps, spendToNext]).toEqual(expected);
});

it('goes by the stamp card in the rules of the bag where the person has none', () => {
  const { id, levels, qualifiers } = card(10, [level(1, 0, 3), level(2, 0, 4)]);
  const shopping = bag(45, { policy: { reward: { id, levels, qualifiers } } });
  const { stamp, qualified } = projectUpsell(shopping, undefined, true);
  expect([stamp, qualified.map(({ name }) => name)]).toEqual([
    { earned: 1, remain: 3, spend: 5, level: 2 },
    ['Level 1'],
  ]);
  expect(calculateToQualifyReward(shopping)).toMatchObject({ stamp: { totalRemain: 7 }, reward: { spend: 25 } });
});

const offer = (id: string, from: number, discount: object = {}) => ({
  id,
  name: id,
  discount: {
    kind: 'fixed',
    value: 5,
    targetType: 'item',
    qualifiers: { redeem: { subtotalPrice: { $gte: from } } },
    ...discount,
  },
});

it.each([
  {
    what: 'the nearest first, at most five',
    offers: [90, 80, 70, 60, 55, 52].map((from) => offer(`${from}`, from)),
    found: ['52', '55', '60', '70', '80'],
  },
  { what: 'none that is reached', offers: [offer('a', 50), offer('b', 51)], found: ['b'] },
  {
    what: 'no free delivery of what nobody delivers',
    offers: [offer('a', 60, { targetType: 'shipping' })],
    canShip: false,
    found: [],
  },
  {
    what: 'none that needs more than money',
    offers: [offer('a', 60, { qualifiers: { redeem: '{"subtotalPrice":{"$gte":60},"loyaltyTier":"gold"}' } })],
    found: [],
  },
  {
    what: 'beside a discount that stands alone only a clearly better one',
    offers: [
      offer('has', 40, { use: 'one' }),
      offer('same', 80, { use: 'one', value: 5.25 }),
      offer('better', 90, { use: 'one', value: 5.26 }),
      offer('joins', 60, { use: 'combine' }),
    ],
    applied: [{ offerMasterId: 'has', use: 'one', amount: 5 }],
    found: ['better'],
  },
])('names offers in reach: $what', ({ offers, applied = [], canShip = true, found }) => {
  const shopping = bag(50, {
    items: [{ price: 45, discount: { amount: 5 } }],
    discountsApplied: applied,
    policy: { offers },
  });
  expect(projectUpsell(shopping, undefined, canShip).offers.map(({ id }) => id)).toEqual(found);
});
