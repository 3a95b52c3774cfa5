import { randomFrom } from '@/commerce/testing/randomBags';
import type { PaymentLimits, PaymentMethod } from '../methods';
import { alipay, giftCard, googlePay, visa, voucher } from '../testing/playedMethods';
import { comparePaymentMethods, isAdjustable, PaymentChoice } from './choice';

const start = (total: number, limits?: PaymentLimits) => new PaymentChoice({ total, currency: 'SGD', limits });
const chosen = ({ payments }: PaymentChoice) => payments.map(({ method, amount }) => [method.key, amount]);
const other = giftCard(50, { key: 'other' });

const select = (total: number, methods: readonly PaymentMethod[], limits?: PaymentLimits) =>
  methods.reduce((choice, method) => choice.select(method), start(total, limits));

it.each<[string, PaymentChoice, unknown[][]]>([
  ['another method takes the place of the first', select(20, [visa, googlePay]), [['googlepay', 20]]],
  [
    'a balance pays what it has, the card the rest',
    select(20, [visa, giftCard(5)]),
    [
      ['gift', 5],
      ['visa', 15],
    ],
  ],
  [
    'another card pays the same rest',
    select(20, [voucher(5), visa, alipay]),
    [
      ['voucher-5', 5],
      ['alipay', 15],
    ],
  ],
  ['one gift card is swapped for another', select(20, [giftCard(30), other], { max: 25 }), [['other', 20]]],
  [
    'cents add up',
    select(20.3, [giftCard(14.2), giftCard(6.1, { key: 'b' })]),
    [
      ['gift', 14.2],
      ['b', 6.1],
    ],
  ],
  [
    'two that pay everything give way to none',
    select(20, [giftCard(15), other, visa]),
    [
      ['gift', 15],
      ['other', 5],
    ],
  ],
  ['one that pays everything does', select(20, [other, visa]), [['visa', 20]]],
  ['no more balances than may be', select(20, [giftCard(5), other], { maxMethods: 1 }), [['gift', 5]]],
  [
    'no more of them than may be',
    select(20, [giftCard(50), visa], { max: 8 }),
    [
      ['gift', 8],
      ['visa', 12],
    ],
  ],
  [
    'a card gets its least amount',
    select(12, [{ ...visa, min: 10 }, giftCard(5)]),
    [
      ['gift', 2],
      ['visa', 10],
    ],
  ],
  ['or pays alone', select(12, [giftCard(5), { ...visa, min: 10 }]), [['visa', 12]]],
  ['a little is topped up to what is collected', select(0.3, [visa], { min: 0.5 }), [['visa', 0.5]]],
  ['a voucher is used whole', select(20, [voucher(25)]), [['voucher-25', 25]]],
  ['a balance is spared what a voucher pays', select(20, [giftCard(15), voucher(25)]), [['voucher-25', 25]]],
  [
    'and pays no more beside one than a card leaves, which takes half a dollar at least',
    select(12.35, [voucher(5), visa, giftCard(7.1)], { min: 0.5 }),
    [
      ['voucher-5', 5],
      ['gift', 6.85],
      ['visa', 0.5],
    ],
  ],
  ['who taps twice means it once', select(20, [giftCard(5), giftCard(5)]), [['gift', 5]]],
])('chooses: %s', (_, choice, expected) => expect(chosen(choice)).toEqual(expected));

it('says what is paid, what is lost and whether it is enough', () => {
  const facts = ({ due, waste, rest, isReady }: PaymentChoice) => ({ due, waste, rest, isReady });
  expect(facts(select(20, [voucher(25)]))).toEqual({ due: 20, waste: 5, rest: 0, isReady: true });
  expect(facts(select(20, [giftCard(5)]))).toEqual({ due: 20, waste: 0, rest: 15, isReady: false });
  expect(facts(select(0.3, [visa], { min: 0.5 }))).toEqual({ due: 0.5, waste: 0, rest: 0.5, isReady: true });
  expect(facts(start(0, { min: 0.5 }))).toEqual({ due: 0, waste: 0, rest: 0, isReady: true });
});

it('takes more or less of a balance, and the card follows to the cent', () => {
  const shared = select(20.5, [giftCard(50), visa])
    .remove('gift')
    .select(giftCard(15));
  expect(chosen(shared)).toEqual([
    ['gift', 15],
    ['visa', 5.5],
  ]);
  expect(chosen(shared.adjust('gift', -1))).toEqual([
    ['gift', 14],
    ['visa', 6.5],
  ]);
  expect(shared.adjust('gift', 1)).toBe(shared);
  expect(chosen(shared.remove('gift'))).toEqual([['visa', 20.5]]);
  const large = select(20, [visa, giftCard(15, { max: 15 })])
    .remove('gift')
    .select(other)
    .adjust('other', -5);
  expect(chosen(large.select(visa))).toEqual([
    ['other', 15],
    ['visa', 5],
  ]);
  // The card takes at least 10: of 9 that are left the balance pays everything.
  const picky = select(20, [other])
    .adjust('other', -10)
    .select({ ...visa, min: 10 });
  expect(chosen(picky)).toEqual([
    ['other', 10],
    ['visa', 10],
  ]);
  expect(chosen(picky.adjust('other', 1))).toEqual([['other', 20]]);
  expect(chosen(picky.adjust('other', 1).adjust('other', -10))).toEqual([
    ['other', 10],
    ['visa', 10],
  ]);
});

it('lets a balance give way to another that takes more than is left, as far as it can', () => {
  const picky = giftCard(50, { key: 'picky', min: 10 });
  const shared = (amount: number) =>
    select(20, [other])
      .adjust('other', amount - 20)
      .select(visa);
  expect(chosen(shared(15).selectMethodSmart(picky))).toEqual([
    ['other', 10],
    ['picky', 10],
  ]);
  // As everywhere else where there is room.
  expect(shared(5).selectMethodSmart(picky)).toEqual(shared(5).select(picky));
  const least = giftCard(15, { key: 'least', min: 12 });
  const stuck = select(20, [least, visa]);
  expect(stuck.selectMethodSmart(picky)).toBe(stuck);
});

it('uses vouchers by itself, the first to end first, and wastes none', () => {
  const soon = voucher(10, { endTime: new Date('2027-01-01') });
  const later = voucher(25, { endTime: new Date('2027-02-01') });
  const open = voucher(50, { key: 'open', singleUse: false });
  expect(chosen(start(30).withVouchers([open, later, soon]))).toEqual([
    ['voucher-10', 10],
    ['open', 20],
  ]);
});

it('puts what lies on the card itself first, then what can be used only once', () => {
  const own = giftCard(5, { key: 'own', cardId: 'bag' });
  const order = [visa, other, voucher(9), voucher(4), own].sort(comparePaymentMethods('bag'));
  expect(order.map(({ key }) => key)).toEqual(['own', 'voucher-4', 'voucher-9', 'visa', 'other']);
});

it('spends nothing twice or in vain, whatever is tapped', () => {
  const random = randomFrom(1);
  const pick = <Entry>(list: readonly Entry[]): Entry => list[Math.floor(random() * list.length)] as Entry;
  for (let round = 0; round < 500; round += 1) {
    const offered = [
      visa,
      { ...alipay, min: 10 },
      voucher(7),
      voucher(25),
      giftCard(15),
      { ...other, min: 3, max: 12 },
    ];
    const limits = pick([undefined, { min: 0.5 }, { max: 15 }, { min: 0.5, max: 30, maxMethods: 2 }]);
    let choice = start(pick([0.3, 12.35, 20, 99.9]), limits);
    for (let tap = 0; tap < 8; tap += 1) {
      const method = pick(offered);
      choice = pick([
        () => choice.select(method),
        () => choice.selectMethodSmart(method),
        () => choice.adjust(method.key, pick([-5, -1, 1, 5])),
        () => choice.remove(method.key),
      ])();
      const { payments, total, isReady } = choice;
      const paid = payments.reduce((sum, { amount }) => sum + Math.round(amount * 100), 0) / 100;
      const balances = payments.filter((payment) => isAdjustable(payment.method));
      expect(new Set(payments.map(({ method: { key } }) => key)).size).toBe(payments.length);
      expect(balances.every(({ method: { amount: most, min = 0 }, amount }) => amount <= most && amount >= min)).toBe(
        true,
      );
      expect(isReady).toBe(paid >= total);
      if (balances.length > 0) expect(paid).toBeLessThanOrEqual(total);
    }
  }
});
