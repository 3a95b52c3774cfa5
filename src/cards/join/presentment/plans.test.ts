import type { CardMasterPricing } from '@/cards/pricings';
import { buildPlans } from './plans';

const seller = { commerce: null, payments: { currency: { code: 'SGD' } } };
type Given = [amount: number, title?: string, tenure?: string];
const pricing = ([unitPrice, title, tenure]: Given): CardMasterPricing => ({ unitPrice, title, tenure });

it.each<[string, Given[], (number | undefined)[][]]>([
  [
    'longer plans against the cheapest',
    [
      [180, '2 Years'],
      [250, 'Long', 'P1092D'],
      [100, '1 year'],
    ],
    [[100], [180, 10, 90, 20], [250, 17, 83, 50]],
  ],
  [
    'against what the cheapest costs for one year',
    [
      [90, '2 Years'],
      [120, '3 Years'],
    ],
    [
      [90, undefined, 45],
      [120, 11, 40, 15],
    ],
  ],
  [
    'nothing for a longer plan that costs more',
    [
      [50, '1 Year'],
      [120, '2-year'],
    ],
    [[50], [120, undefined, 60]],
  ],
  [
    'years by days, rounded',
    [
      [10, '', 'P545D'],
      [11, '', 'P546D'],
    ],
    [[10], [11, 45, 6, 9]],
  ],
])('counts savings %s', (_name, given, expected) => {
  const plans = buildPlans(given.map(pricing), seller);
  expect(
    plans.map(({ charge, ...plan }) => [charge.amount, plan.savingsPercent, plan.perYearPrice, plan.savings]),
  ).toEqual(expected.map(([amount, percent, perYear, savings]) => [amount, percent, perYear, savings]));
});

it('offers the eight cheapest at most', () => {
  const plans = buildPlans(
    [9, 8, 7, 6, 5, 4, 3, 2, 1].map((amount) => pricing([amount])),
    seller,
  );
  expect(plans.map(({ charge }) => charge.amount)).toEqual([1, 2, 3, 4, 5, 6, 7, 8]);
});
