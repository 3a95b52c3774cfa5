import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { GiftCardDenomination } from '../giftCards/denominations';
import { buildGiftCardHintParams, prepareGiftCardOrder } from '../giftCards/giftCardSale';
import { type PayToJoinRequest, preparePayToJoinOrder } from '../join/payToJoinSale';

const master = {
  id: 'm',
  name: 'Club',
  brand: { short: 'Brand' },
  images: [{ front: 'a' }, { front: 'b' }],
  commerce: { attributedTo: { type: 'card', id: 'friend' } },
  payments: { currency: { code: 'SGD' } },
} as unknown as CardMaster;

const joining = (more: Partial<PayToJoinRequest>) =>
  preparePayToJoinOrder({
    ...{ master, personId: 'p', membershipStatus: 'join', pricingName: 'join' },
    pricing: { price: { value: 60 } },
    ...more,
  });

it('sells a membership that has only a price, in the currency of its program', () => {
  const { checkoutPayload, items } = joining({ pricing: { price: { value: 60 }, paymentMethods: ['card', 'shells'] } });
  expect(checkoutPayload).toMatchObject({
    order: { totalPrice: 60, currency: 'SGD', items: [{ title: 'join', sku: 'join', quantity: 1, unitPrice: 60 }] },
    options: { through: { type: 'orvik', format: 'shop', attributedTo: { id: 'friend' } } },
  });
  expect(checkoutPayload.options).not.toHaveProperty('cardId');
  expect(items).toMatchObject([{ title: 'Brand - join', price: 60 }]);
});

it.each<[string, Partial<PayToJoinRequest>]>([
  ['No pricing information', { pricing: { unitPrice: 0, salePrice: { value: 0 } } }],
  ['not properly configured', { master: { ...master, payments: null } }],
  ['need an existing card', { membershipStatus: 'renew' }],
])('refuses a membership: %s', (reason, request) => {
  expect(() => joining(request)).toThrow(reason);
});

const amount = (key: string, more: Partial<GiftCardDenomination> = {}): GiftCardDenomination => ({
  ...{ key, title: key, unitPrice: 19.99, faceValue: 20, currency: 'SGD', imageIndex: 5 },
  ...more,
});
const gifts = (...denominations: GiftCardDenomination[]) =>
  prepareGiftCardOrder(
    master,
    'p',
    denominations.map((denomination) => ({ denomination, quantity: 3 })),
  );

it('sells several gift cards at once, each line at the price of one', () => {
  const { checkoutPayload, items, allowedMethodTypes } = gifts(
    amount('a', { paymentMethods: ['card', 'applepay'] }),
    amount('b', { unitPrice: 1, paymentMethods: ['applepay', 'card', 'paynow'] }),
    amount('c', { unitPrice: 1 }),
  );
  expect(checkoutPayload.order).toMatchObject({ totalPrice: 65.97, items: [{ price: 59.97 }, { price: 3 }, {}] });
  expect(items[0]).toEqual({ title: 'a', quantity: 3, price: 19.99, images: ['b'], imageIndex: '5' });
  expect(allowedMethodTypes).toEqual(['card', 'applepay']);
});

it.each([
  ['in two currencies', 'Different currencies', { currency: 'JPY' }],
  ['without a common way to pay', 'No payment methods', { paymentMethods: ['card'] }],
])('refuses gift cards %s', (_case, reason, other) => {
  expect(() => gifts(amount('a', { paymentMethods: ['paynow'] }), amount('b', other))).toThrow(reason);
});

it('knows the face of a card that was just bought', () => {
  const images = [
    { front: 'a', width: 0, height: 5 },
    { front: 'b', thumbnail: 's', width: 8, height: 5 },
  ] as const;
  const program = { name: 'Club', brand: { short: 'Brand' }, images: images as unknown as CardMaster['images'] };
  const style = { color: 'red' };
  expect(buildGiftCardHintParams(program, 1, 50, style)).toEqual({
    source: { uri: 'b' },
    preview: { uri: 's' },
    imageNaturalSize: { width: 8, height: 5 },
    irregularShape: false,
    cardName: 'Brand',
    balance: 50,
    balanceStyle: style,
    morphOnBack: true,
  });
  expect(buildGiftCardHintParams(program, 0)).toMatchObject({ source: { uri: 'a' }, imageNaturalSize: undefined });
  const unknown = buildGiftCardHintParams({ ...program, brand: null }, 3);
  expect(unknown).toMatchObject({ cardName: 'Club', source: undefined, irregularShape: false });
});
