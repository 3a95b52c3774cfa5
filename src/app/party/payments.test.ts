/** Bags that are paid: what the phone, the server, the bag and the person are told must agree, whatever breaks off. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getText } from '@/core/util/objects';
import type { PaymentMethod, PaymentMethodQuery } from '@/payments/methods';
import type { PaymentService } from '@/payments/paymentService';
import { Payment } from '@/payments/sheet/payment';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { obeyTill } from '../../../tools/backend/till';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId } from '../../../tools/backend/world/people';
import {
  amountOf,
  app,
  type Checkout,
  checkOut,
  comeBack,
  legOf,
  methodOf,
  methods,
  newCard,
  nextRedirect,
  PAID,
  PAYER,
  pay,
  SHOP,
  services,
  state,
  UNPAID,
} from '../testing/payer';

// Nobody looks at sheets here.
jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({}));

describe('paying a bag', () => {
  it.each([
    { method: 'card', answer: 'accept', code: undefined },
    { method: 'card', answer: 'decline', reason: 'insufficient_funds', code: 'payment_insufficient_funds' },
    { method: 'card', answer: 'cancel', code: 'payment_canceled' },
    { method: 'googlepay', answer: 'accept', code: undefined },
    { method: 'googlepay', answer: 'cancel', code: 'payment_canceled' },
    { method: 'grabpay', answer: 'accept', code: undefined },
    { method: 'alipay', answer: 'decline', reason: 'x', code: 'payment_declined' },
  ] as const)('by $method, which the processor answers with "$answer"', async ({ method, code, ...plan }) => {
    standIns.playPayments(plan);
    const result = await pay(await checkOut(), method);
    expect([result.success, result.error?.code]).toEqual([!code, code]);
    expect(await state()).toEqual(code ? UNPAID : PAID);
  });

  it('asks the bank’s question where a saved card has one', async () => {
    const card = { paymentMethodId: 'pm_asks', brand: 'Visa', last4: '3220' };
    standIns.playPayments({ card });
    expect(await services.paymentService.setupPaymentMethod(newCard)).toMatchObject({ success: true });
    standIns.playPayments({ answer: 'ask' });
    const paid = pay(await checkOut(), 'card');
    await until(standIns.isBankAsking);
    // Back from the bank's page; nobody may take the order for an abandoned one.
    bus.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
    standIns.answerBank('accept');
    expect(await paid).toMatchObject({ success: true, details: { intentStatus: 'requires_action' } });
    expect(await state()).toEqual(PAID);
  });

  it('uses a voucher whole for a bag that costs less', async () => {
    const { amount } = await methodOf('voucher');
    expect(amount).toBe(20);
    expect(await pay(await checkOut('cortado', 4.8), 'voucher', amount)).toMatchObject({ success: true });
    expect(await state()).toEqual(PAID);
    expect((await methods()).some(({ type }) => type === 'voucher')).toBe(false);
  });

  it('learns from a refusal that an offer was used elsewhere, and asks for the full price', async () => {
    const checkout = await checkOut();
    expect(checkout.decision.totalPrice).toBe(20.4);
    obeyTill({ till: 'redeem', person: 'lina', title: '15% off in the app' }, app.backend);
    await expect(pay(checkout, 'card')).rejects.toMatchObject({ code: 'discount_cannot_use' });
    await services.bagService.cancelCheckout(checkout.checkoutId, 'Refused');
    await until(async () => (await services.bagService.refresh(SHOP, 'default'))?.totalPrice === 24);
  });

  it('takes the money once for two presses, for the shop’s own account', async () => {
    const checkout = await checkOut();
    const [first, second] = await Promise.all([pay(checkout, 'card'), pay(checkout, 'card')]);
    expect([first.success, second]).toEqual([true, first]);
    expect(standIns.merchantsPaid).toEqual([{ publishableKey: 'pk_test_played', stripeAccount: 'acct_morrowbean' }]);
    expect(app.backend.received('Cards.orderPay')).toHaveLength(1);
  });

  it.each([
    { call: 'Cards.orderPay', when: 'before', end: UNPAID },
    { call: 'Cards.orderPay', when: 'after', end: UNPAID },
    { call: 'Cards.orderCommit', when: 'before', end: PAID },
    { call: 'Cards.orderCommit', when: 'after', end: PAID },
  ] as const)('knows what became of it when $call is cut $when the work', async ({ call, when, end }) => {
    app.backend.faults.add({ call, times: 1, fault: { kind: 'drop', when } });
    const result = await pay(await checkOut(), 'card').catch(() => undefined);
    expect([Boolean(result?.success), await state()]).toEqual([end === PAID, end]);
  });

  it('sends nothing without a network, and says so', async () => {
    const checkout = await checkOut();
    await NetworkMonitor.initialize();
    standIns.goOffline();
    await until(() => !NetworkMonitor.isNetworkAvailable());
    await expect(pay(checkout, 'card')).rejects.toMatchObject({ code: 'network_offline' });
    expect([app.backend.received('Cards.orderPay'), services.openOrders.count]).toEqual([[], 0]);
    NetworkMonitor.cleanup();
  });
});

async function inSheet({ payload }: Checkout, ...types: string[]) {
  const availableMethods = await Promise.all(types.map(methodOf));
  const request = {
    order: { mode: 'orderpay', payload },
    context: { masterId: payload.order.masterId, payerCardId: SHOP, personId: PAYER },
    config: { availableMethods },
  } as const;
  return new Payment(request, undefined, services, new AbortController().signal);
}

it('says after a refusal what is left on a card that was used elsewhere, and takes the rest otherwise', async () => {
  const payment = await inSheet(await checkOut(), 'storedvalue', 'paynow');
  const [balance] = payment.read().methods as [PaymentMethod];
  payment.choose(balance);
  const storedValue = { balance: 4, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  app.backend.records.put({ id: balance.key, _model: 'card', storedValue }, PAYER);
  await payment.pay();
  await until(() => payment.read().methods[0]?.amount === 4);
  expect([payment.read().stage, payment.read().choice.isReady]).toEqual(['choice', true]);
});

it('says that a voucher was used elsewhere, and lets the person pay otherwise', async () => {
  const payment = await inSheet(await checkOut(), 'voucher', 'paynow');
  const [voucher] = payment.read().methods as [PaymentMethod];
  payment.choose(voucher);
  obeyTill({ till: 'redeem', person: 'lina', title: 'S$20 voucher' }, app.backend);
  await payment.pay();
  await until(() => payment.read().stage === 'choice' && payment.read().methods.length === 1);
  expect(payment.read().choice.payments).toMatchObject([{ method: { type: 'paynow' } }]);
  const error = { code: 'payment_voucher_unusable' };
  expect(await payment.leave()).toMatchObject({ outcome: { result: { error } } });
});

it('orders nothing for a time that has passed while the person looked at the sheet', async () => {
  const { bagService } = services;
  const minTime = new Date(Date.now() + 60_000);
  const address = { street: '22 Joo Chiat Walk', postCode: '427000', country: 'SG' };
  const delivery = { type: 'deliver', address: address.street, addressParts: address } as const;
  await checkOut().then(({ checkoutId }) => bagService.cancelCheckout(checkoutId, 'Not yet'));
  await bagService.updateFulfillment(SHOP, 'default', { ...delivery, scheduledRange: { minTime } });
  const payment = await inSheet(await checkOut(), 'paynow');
  const clock = jest.spyOn(Date, 'now').mockReturnValue(minTime.getTime() + 1);
  await payment.pay();
  clock.mockRestore();
  expect(await payment.leave()).toMatchObject({
    outcome: { status: 'failed', result: { error: { code: 'fulfillment_expired' } } },
  });
  expect(app.backend.received('Cards.orderPay')).toEqual([]);
});

it('takes no refused commit for a payment', async () => {
  app.backend.faults.add({ call: 'Cards.orderCommit', times: 1, fault: { kind: 'status', status: 402 } });
  expect(await pay(await checkOut(), 'card')).toMatchObject({ success: false, status: 'failed' });
  expect(await state()).toEqual(UNPAID);
});

it.each([
  { who: 'another phone', claim: {}, outcome: { status: 'failed', result: { error: { code: 'payment_failed' } } } },
  { who: 'the person at the bank', claim: { success: false, error: 'canceled' }, outcome: { status: 'cancelled' } },
])('says who has ended a payment of which the server knows that already: $who', async ({ claim, outcome }) => {
  standIns.playPayments({ answer: 'away' });
  const payment = await inSheet(await checkOut(), 'grabpay');
  const redirect = nextRedirect();
  const paid = payment.pay();
  const { correlationId } = await redirect;
  const [purchase] = app.backend.records.live('purchase', PAYER);
  app.backend.records.put({ id: String(purchase?.id), _model: 'purchase', status: 'cancelled' }, PAYER);
  comeBack(correlationId, claim);
  await paid;
  expect(await payment.leave()).toMatchObject({ outcome });
});

it('works out what a payment would send, and neither sends nor holds anything', async () => {
  const { payload } = await checkOut();
  const card = { ...(await methodOf('card')), paymentMethodId: 'pm_visa', customerId: 'cus_1' };
  const leg = { ...legOf(card, payload.order.totalPrice), capture: false, placeId: 'machine' };
  const { paymentService } = services;
  const payments = [{ provider: 'stripe', method: 'card', amount: payload.order.totalPrice }];
  const dry = { dryRun: true } as const;
  expect(await paymentService.processOrderPayment(payload, [leg], payload.order.masterId, dry)).toMatchObject({
    order: { id: payload.order.id },
    payments,
  });
  expect(await paymentService.processPayments([leg], { masterId: payload.order.masterId }, dry)).toMatchObject({
    payments,
  });
  const calls = app.backend.received().filter(({ name }) => /^Cards\.(pay|order)/.test(name));
  expect([calls, services.openOrders.count]).toEqual([[], 0]);
});

const PAYNOW = { provider: 'stripe', method: 'paynow', intent: { id: 'pi_1' } };

it('ends an attempt to pay, with its order where there is one', async () => {
  const { paymentService, openOrders } = services;
  const shop = masterId('morrowbean');
  const payment = { ...PAYNOW, method: 'card' };
  const given = (call: string) => app.backend.received(call).map(({ fields }) => fields);
  await expect(paymentService.cancelPayment(shop, PAYER, payment)).rejects.toThrow(/cannot be cancelled/);
  const attempt = { masterId: shop, personId: PAYER, orderId: 'o1', payment };
  app.backend.faults.add({ call: 'Cards.orderCancel', times: 1, fault: { kind: 'status', status: 422 } });
  await paymentService.cancelAttempt({ ...attempt, flowMode: 'orderpay' });
  await paymentService.cancelAttempt({ ...attempt, flowMode: 'pay' });
  expect([given('Cards.orderCancel'), given('Cards.payCancel')]).toMatchObject([
    [{ order: { id: 'o1' }, type: 'product' }],
    [{ order: { id: 'o1' } }],
  ]);
  // A noted order has a bag that gets free with it.
  openOrders.note({ ...attempt, total: 5, currency: 'SGD', sentAt: new Date().toISOString() });
  await paymentService.cancelAttempt({ ...attempt, flowMode: 'orderpay' });
  expect(openOrders.count).toBe(0);
});

it.each<[call: string, run: (service: PaymentService, ...payer: [string, string]) => Promise<void>, fields: object]>([
  [
    'paymentMethodsCreate',
    (service, ...payer) => service.createPaymentMethod(...payer, { type: 'card' }, { saveMethod: true }),
    { method: { type: 'card' }, options: { saveMethod: true } },
  ],
  [
    'pay',
    (service, ...payer) => service.processCardMasterPayment(...payer, [{ method: 'manual' }], { id: 'o1' }),
    { payments: [{ method: 'manual' }], order: { id: 'o1' } },
  ],
  ['payCommit', (service, ...payer) => service.commitCardMasterPayment(...payer, PAYNOW), { payment: PAYNOW }],
  ['payCancel', (service, ...payer) => service.cancelPayment(...payer, PAYNOW), { payment: PAYNOW }],
])('sends what somebody else has worked out: %s', async (call, run, fields) => {
  // Whether it is right, only the server knows.
  await run(services.paymentService, masterId('morrowbean'), PAYER).catch(() => undefined);
  expect(app.backend.received(`Cards.${call}`)).toMatchObject([{ fields: { personId: PAYER, ...fields } }]);
});

it.each([
  ['that arrives', undefined],
  ['that never arrives', 'before'],
  ['whose answer is lost', 'after'],
] as const)('knows what became of a payment %s, when somebody else has worked it out', async (_, when) => {
  const { paymentService, openOrders } = services;
  const payer = [masterId('morrowbean'), PAYER] as const;
  const payments = [{ method: 'card', provider: 'stripe', amount: 12 }];
  const order = { id: 'bill', totalPrice: 12, currency: 'SGD' };
  if (when) app.backend.faults.add({ call: 'Cards.pay', times: 1, fault: { kind: 'drop', when } });
  const isSent = await paymentService.processCardMasterPayment(...payer, payments, order).then(
    () => true,
    () => false,
  );
  expect([isSent, openOrders.count]).toEqual(when ? [false, 0] : [true, 1]);
  const intentId = () => getText(app.backend.records.find('purchase', 'bill')?.row, 'intentId') ?? '';
  if (isSent) {
    // Nobody gives it back while it can still be confirmed.
    await openOrders.settleAll();
    await paymentService.commitCardMasterPayment(...payer, { ...PAYNOW, method: 'card', intent: { id: intentId() } });
  }
  const purchases = app.backend.records.live('purchase', PAYER).map(({ status }) => status);
  expect([purchases, openOrders.count]).toEqual([[when ? 'cancelled' : 'completed'], 0]);
});

it('moves a balance once, however often the phone or the person has to send it', async () => {
  const [from, to] = [cardId('lina', 'cinevane'), cardId('mira', 'cinevane')];
  const transfer = { masterId: masterId('cinevane'), personId: PAYER, cardId: from, toCardId: to, amount: 10 };
  const balance = () => amountOf(app.backend.records.find('card', from)?.row.storedValue);
  app.backend.faults.add({ call: 'Cards.paySend', times: 20, fault: { kind: 'drop', when: 'after' } });
  await expect(services.paymentService.sendPayment(transfer)).rejects.toThrow();
  expect(app.backend.received('Cards.paySend').length).toBeGreaterThan(1);
  app.backend.faults.clear();
  await services.paymentService.sendPayment(transfer);
  expect(balance()).toBe(20);
  await services.paymentService.sendPayment(transfer);
  expect(balance()).toBe(10);
});

it('pays a bill that is no order', async () => {
  const leg = legOf(await methodOf('card'), 12);
  const context = { masterId: masterId('morrowbean'), order: { totalPrice: 12, currency: 'SGD' } };
  const results = await services.paymentService.processPayments([leg], context);
  expect([results, app.backend.received('Cards.payCommit').length]).toMatchObject([[{ success: true }], 1]);
  expect(services.openOrders.count).toBe(0);
});

it('commits the order of somebody without an account as it was sent', async () => {
  const { payload } = await checkOut();
  const legs = [legOf(await methodOf('card'), payload.order.totalPrice)];
  const order = { ...payload, personId: 'guest' };
  expect(await services.paymentService.processOrderPayment(order, legs, payload.order.masterId)).toMatchObject({
    success: true,
  });
  const calls = ['Cards.orderPay', 'Cards.orderCommit'].flatMap((call) => app.backend.received(call));
  expect(calls.map(({ fields }) => fields.personId)).toEqual(['guest', 'guest']);
});

it('heeds what a seller has switched off, and in which currency a method is paid', async () => {
  const paynow = { provider: 'stripe', currencyCode: 'JPY' };
  const config = { googlepay: { ...paynow, enableGooglePay: false }, paynow };
  jest.spyOn(services.settingsService, 'getPayments').mockReturnValue({ config });
  const found = await services.paymentService.getAvailableMethods({ cardMasterId: masterId('cinevane') });
  expect(found.map(({ type, currency }) => [type, currency])).toEqual([['paynow', 'JPY']]);
});

it('offers what the phone and the shop have in common, in one currency', async () => {
  const keysOf = async (query: Partial<PaymentMethodQuery>) =>
    (await services.paymentService.getAvailableMethods({ cardId: SHOP, ...query })).map(({ type }) => type);
  expect(new Set(await keysOf({}))).toEqual(
    new Set(['voucher', 'storedvalue', 'googlepay', 'alipay', 'grabpay', 'paynow', 'linepay', 'manual', 'card']),
  );
  // A balance in dollars pays no yen.
  expect(await keysOf({ currency: 'JPY', types: ['voucher', 'storedvalue', 'paynow'] })).toEqual(['paynow']);
  expect(await keysOf({ fulfillmentType: 'deliver', types: ['manual'] })).toEqual([]);
  expect(await keysOf({ personId: 'guest', types: ['card'] })).toEqual([]);
  expect(await services.paymentService.getAvailableMethods({ cardId: 'lost' })).toEqual([]);
});

it.each(['an order', 'a bill'])(
  'takes a voucher and a balance with the rest of %s, or gives both back',
  async (what) => {
    const [voucher, balance, card] = await Promise.all(['voucher', 'storedvalue', 'card'].map(methodOf));
    if (!voucher || !balance || !card) throw new Error('Nothing to pay with');
    const { payload } = await checkOut();
    const held = () => [
      app.backend.records.find('offer', voucher.key)?.row.state,
      app.backend.records.find('card', balance.key)?.row.storedValue,
    ];
    const before = held();
    const legs = [legOf(card, payload.order.totalPrice - 10), legOf(voucher, 5), legOf(balance, 5)];
    const send = async (id: string) => {
      const again = { ...payload, idempotencyKey: id, order: { ...payload.order, id } };
      const { masterId: shop } = payload.order;
      const { paymentService } = services;
      if (what === 'an order')
        return paymentService.processOrderPayment(again, legs, shop, { cardId: SHOP, bagName: 'default' });
      return (await paymentService.processPayments(legs, { masterId: shop, order: { id } })).at(-1);
    };
    standIns.playPayments({ answer: 'decline' });
    expect(await send('first')).toMatchObject({ success: false, error: { code: 'payment_card_declined' } });
    expect(held()).toEqual(before);
    const [cancelled] = app.backend.received(what === 'an order' ? 'Cards.orderCancel' : 'Cards.payCancel');
    const payment = { provider: 'stripe', method: 'card', intent: { id: expect.any(String) } };
    expect(cancelled?.fields).toMatchObject({ personId: PAYER, payment, order: { id: 'first' } });
    standIns.playPayments({ answer: 'accept' });
    expect(await send('second')).toMatchObject({ success: true });
    expect(held()).toMatchObject([expect.not.stringMatching('active'), { balance: amountOf(before[1]) - 5 }]);
  },
);
