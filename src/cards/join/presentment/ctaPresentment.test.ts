import { Refusal } from '@/cards/services/refusals';
import { type Card, CardState } from '@/data/records/cards/card';
import { type CTALabels, type CTAPresentment, type Offered, resolveCTAPresentment } from './ctaPresentment';

const labels: CTALabels = {
  viewCard: 'view',
  addCard: 'add',
  pricingUnavailable: 'no price',
  joinNow: 'join',
  renewNow: 'renew',
  upgradeNow: 'upgrade',
  buyGiftCard: 'buy',
};

interface Program {
  readonly pricings?: readonly object[];
  readonly isPaid?: boolean;
  readonly isGift?: boolean;
  readonly payments?: Offered['payments'];
}

const program = ({ pricings = [], isPaid = true, isGift = false, payments = null }: Program): Offered =>
  ({
    id: 'm',
    name: 'Club',
    images: [{ front: 'face' }],
    benefits: [{ benefit: 'Tea' }, { benefit: '' }],
    features: { pay2Join: isPaid },
    storedValue: isGift ? { kind: 'giftcard' } : null,
    commerce: { pricings },
    payments,
  }) as unknown as Offered;

const price = (name: string, value: number, more: object = {}) => ({
  name,
  price: { value, currency: 'SGD' },
  ...more,
});
const JOIN = price('join', 60);
const PLANS = [price('join', 108, { title: '2 Years' }), price('join', 60, { title: '1 Year' })];

type Facts = Parameters<typeof resolveCTAPresentment>[1];

const YEAR = 365 * 86_400_000;
const card = (more: Partial<Card> = {}) => ({
  id: 'mine',
  endTime: null,
  state: CardState.ACTIVE,
  when: null,
  ...more,
});
const lasting = card({ endTime: new Date(Date.now() + YEAR) });
const expired = card({ endTime: new Date(Date.now() - YEAR) });
const begun = card({ state: CardState.PENDING });
const declined = card({ state: CardState.PENDING, when: { declined: new Date() } as Card['when'] });

const may = { qualified: true };
const mayNot: Facts = { qualified: false, reasons: [Refusal.LIMIT_REACHED] };
const due = { ...may, renew: { key: 'renew' as const, cardIds: ['old'] } };
const better = {
  ...due,
  upgrade: { key: 'upgrade' as const, cardIds: ['small'] },
  related: { cards: [{ id: 'small', masterId: 's', cardName: 'Small Club' }] },
};

type Case = [name: string, Program, Facts, ReturnType<typeof card>[], Partial<CTAPresentment>];

it.each<Case>([
  ['a free card', { isPaid: false }, may, [], { status: 'join', isPaid: false, ctaText: 'add' }],
  [
    'a free card that is held back',
    { isPaid: false },
    mayNot,
    [expired],
    { status: 'pending', pendingReason: 'Quantity limit reached' },
  ],
  ['a card that one has', { isPaid: false }, mayNot, [expired, lasting], { status: 'active', ctaText: 'view' }],
  [
    'a further card for who may have several',
    { pricings: [JOIN] },
    may,
    [lasting],
    { status: 'join', ctaText: 'join' },
  ],
  ['a membership that is under way, before another', { pricings: [JOIN] }, may, [begun], { status: 'active' }],
  ['a membership to who declined one', { pricings: [JOIN] }, may, [declined], { status: 'join' }],
  ['plans, cheapest first', { pricings: PLANS }, may, [], { plans: [{}, { savingsPercent: 10 }] as never }],
  [
    'a renewal at the price of joining',
    { pricings: PLANS },
    due,
    [],
    { status: 'renew', targetCardId: 'old', pricingName: 'renew' },
  ],
  [
    'an upgrade before a renewal',
    { pricings: [JOIN] },
    better,
    [],
    {
      ...{ status: 'upgrade', targetCardId: 'small', requiresCardId: true },
      relatedCards: [{ id: 'small', masterId: 's', displayName: 'Small Club' }],
    },
  ],
  [
    'a membership without a price',
    {},
    may,
    [],
    { status: 'pending', ctaText: 'no price', error: 'Pricing not configured for this membership program' },
  ],
  [
    'gift cards for everybody',
    { isGift: true },
    mayNot,
    [],
    { pricingName: 'giftcard', ctaText: 'buy', denominations: [] },
  ],
  ['a gift card that one has', { isGift: true }, mayNot, [lasting], { status: 'active', targetCardId: 'mine' }],
])('offers %s', (_name, given, qualification, cards, expected) => {
  expect(resolveCTAPresentment(program(given), qualification, cards, labels)).toMatchObject(expected);
});

it('names a price only where something is sold, and speaks English without labels', () => {
  const present = (given: Program, facts: Facts = may) => resolveCTAPresentment(program(given), facts, []);
  const nothing = { pricingName: '', requiresCardId: false };
  expect(present({ isPaid: false })).toMatchObject({ ...nothing, ctaText: 'Add Card' });
  const member = present({ pricings: [JOIN] });
  expect(member).toMatchObject({ pricingName: 'join', requiresCardId: false, ctaText: 'Join' });
  expect(member).not.toHaveProperty('relatedCards');
  expect(present({ pricings: [JOIN] }, mayNot)).toMatchObject({ status: 'pending', requiresCardId: true });
  expect(present({})).toMatchObject({ pricingName: 'join', requiresCardId: false, ctaText: 'Pricing Unavailable' });
  expect(present({ isGift: true })).toMatchObject({ requiresCardId: false, ctaText: 'Buy Gift Card' });
});

it('describes the program with what there is', () => {
  const { title, description, highlights, heroImages } = resolveCTAPresentment(program({}), may, [], labels);
  expect({ title, description, heroImages }).toEqual({ title: 'Club', description: undefined, heroImages: ['face'] });
  expect(highlights).toEqual([{ benefit: 'Tea' }]);
});

it('tells amounts without names apart, sells them on sale, and leaves out those without a currency', () => {
  const sale = { value: 90, endAt: '2999-01-01' };
  const pricings = [
    { unitPrice: 20, currency: 'SGD', sku: 'a' },
    { unitPrice: 50, currency: 'SGD', name: 'twice' },
    { unitPrice: 100, currency: 'JPY', name: 'twice', salePrice: sale },
    { unitPrice: 5 },
    { name: 'over', unitPrice: 7, currency: 'SGD', salePrice: { ...sale, endAt: '2001-01-01' } },
    { name: 'free', unitPrice: 8, currency: 'SGD', salePrice: { value: 0 } },
  ];
  const { denominations = [] } = resolveCTAPresentment(program({ isGift: true, pricings }), may, [], labels);
  expect(new Set(denominations.map(({ key }) => key)).size).toBe(5);
  expect(denominations.map(({ unitPrice, faceValue, imageIndex }) => [unitPrice, faceValue, imageIndex])).toEqual([
    [20, 20, 0],
    [50, 50, 1],
    [90, 100, 2],
    [7, 7, 4],
    [8, 8, 5],
  ]);
});
