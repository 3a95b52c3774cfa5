/** Bags that are paid: what the phone, the server, the bag and the person are told must agree, whatever breaks off. */
import { inspect } from 'node:util';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { setErrorRecorder, setLogLevel, setLogOutput } from '@/core/log/logger';
import { storageRegistry } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { getValue } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { PaymentMethod, PaymentMethodQuery } from '@/payments/methods';
import { PaymentService } from '@/payments/paymentService';
import type { PaymentLeg, PaymentResult } from '@/payments/run';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { PaymentCapabilityDetector } from '@/settings/capabilities/payment';
import { reportPaid } from '../../../tools/backend/calls/commerce/orderDesk';
import { obeyTill } from '../../../tools/backend/till';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId, personId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty, getPendingUpgradeUpload, resetPartyBootstrap } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

// Nobody looks at sheets here.
jest.mock('@/payments/machine/openMachineSheet', () => ({}));
jest.mock('@/payments/sheet/openPaymentSheet', () => ({}));
jest.mock('@/payments/recovery/recoverySheet', () => ({}));
jest.mock('@/shared/ui/overlays/showDialog', () => ({}));

const SHOP = cardId('lina', 'morrowbean');
const PAYER = personId('lina');
const newCard = { type: 'card', provider: 'stripe', personId: PAYER, source: 'payment_sheet' } as const;

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;

async function start(): Promise<void> {
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
}

/** As after a killed process: nothing is left but what was stored. */
async function restart(): Promise<void> {
  await disposePartyServices();
  resetPartyBootstrap();
  await start();
}

beforeEach(async () => {
  await SecureStorageService.deleteCredentials(SecurityDomain.PAYMENT, `${PAYER}.methods`);
  app = await startTestApp();
  await app.signIn('lina');
  const storedValue = { balance: 30, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  app.backend.records.put({ id: cardId('lina', 'cinevane'), _model: 'card', storedValue }, PAYER);
  PaymentCapabilityDetector.resetCache();
  standIns.setNativePay(true);
  standIns.setDevice({ isPackageInstalled: async () => true });
  await start();
});
afterEach(disposePartyServices);

async function checkOut(sku = 'huila', unitPrice = 24) {
  const { bagService } = services;
  await bagService.addItem(SHOP, 'default', { sku, variantId: sku, title: sku, unitPrice });
  const bag = await bagService.refresh(SHOP, 'default');
  if (!bag) throw new Error('No bag');
  const order = { cardId: SHOP, bagData: bag.toJSON(), mode: 'orderpay', userId: PAYER } as const;
  return bagService.prepareCheckout(order);
}
type Checkout = Awaited<ReturnType<typeof checkOut>>;

const methods = (): Promise<readonly PaymentMethod[]> => services.paymentService.getAvailableMethods({ cardId: SHOP });

async function methodOf(type: string): Promise<PaymentMethod> {
  const found = (await methods()).find((method) => method.type === type);
  if (!found) throw new Error(`Nobody can pay by ${type}`);
  return found;
}

/** As the payment sheet builds it. */
function legOf({ type, provider, key, payee, paymentMethodId, customerId }: PaymentMethod, amount: number): PaymentLeg {
  const credentials = { personId: PAYER, paymentMethodId, customerId };
  return { method: type, provider, key, payee, amount, currency: 'SGD', cardId: SHOP, credentials };
}

async function pay({ payload, checkoutId }: Checkout, type: string, amount?: number): Promise<PaymentResult> {
  const leg = legOf(await methodOf(type), amount ?? payload.order.totalPrice);
  const bag = { cardId: SHOP, bagName: 'default', checkoutId };
  return services.paymentService.processOrderPayment(payload, [leg], payload.order.masterId, bag);
}

const itemsInBag = async (): Promise<number> =>
  (await services.bagService.getBagByName(SHOP, 'default'))?.toJSON().items.length ?? 0;
const ordersOf = (status: string) =>
  app.backend.records.live('purchase', PAYER).filter((purchase) => purchase.status === status).length;

/** Orders that stand, orders that were cancelled, things in the bag, orders that the phone still asks about. */
const state = async () => [ordersOf('completed'), ordersOf('cancelled'), await itemsInBag(), services.openOrders.count];
const PAID = [1, 0, 0, 0];
const UNPAID = [0, 1, 1, 0];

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

describe('a bag that is ordered without a screen', () => {
  const order = async (method: PaymentMethod) => {
    await services.bagService.addItem(SHOP, 'default', {
      sku: 'huila',
      variantId: 'huila',
      title: 'Huila',
      unitPrice: 24,
    });
    const fulfillmentMethod = { type: 'dinein', location: { id: 'counter', name: 'Counter' } } as const;
    return services.bagService.initiateCheckout(SHOP, 'default', { paymentMethod: method, fulfillmentMethod });
  };
  const heard = jest.fn();
  beforeEach(async () => {
    heard.mockClear();
    standIns.playPayments({ card: { paymentMethodId: 'pm_saved', brand: 'Visa', last4: '4242' } });
    await services.paymentService.setupPaymentMethod(newCard);
    bus.once<string>(Events.PAYMENT_CAPTURED, heard);
  });

  it('is paid as from the sheet, and only once its owner agrees', async () => {
    const card = await methodOf('card');
    standIns.answerBiometrics({ success: false });
    await expect(services.bagService.executeCheckout(await order(card))).rejects.toMatchObject({
      code: 'payment_canceled',
    });
    expect([heard.mock.calls, ordersOf('completed')]).toEqual([[], 0]);
    standIns.answerBiometrics({ success: true });
    const result = await services.bagService.executeCheckout(await order(card));
    expect(result).toMatchObject({ success: true, paymentMethod: card, transactionId: expect.stringMatching(/^txn_/) });
    expect(heard).toHaveBeenCalledTimes(1);
    expect(await state()).toEqual(PAID);
  });

  it('is paid with several methods, each its part', async () => {
    const [voucher, card] = [await methodOf('voucher'), await methodOf('card')];
    const checkoutId = await order(card);
    const total = services.bagService.getCheckoutSession(checkoutId)?.decision.totalPrice ?? 0;
    const payments = [voucher, card].map((method) => ({ method, amount: method === card ? total - 20 : 20 }));
    await services.bagService.executeCheckoutWithMultiPayment(checkoutId, payments);
    expect(app.backend.received('Cards.orderPay').at(-1)?.fields.payments).toHaveLength(2);
    expect(await state()).toEqual(PAID);
  });

  it('keeps the bag, and says why, when the bank refuses', async () => {
    standIns.playPayments({ answer: 'decline', reason: 'insufficient_funds' });
    const refused = services.bagService.executeCheckout(await order(await methodOf('card')));
    await expect(refused).rejects.toMatchObject({ code: 'payment_insufficient_funds' });
    expect(await state()).toEqual(UNPAID);
  });
});

it('pays a page’s code when its bank says so, long after the page was closed', async () => {
  const showPage = jest.fn(async (_url: string, _signal: AbortSignal) => undefined);
  const till = new PaymentService(services, showPage);
  const { payload, checkoutId } = await checkOut();
  const redirect = nextRedirect();
  const bag = { cardId: SHOP, bagName: 'default', checkoutId };
  const legs = [legOf(await methodOf('paynow'), payload.order.totalPrice)];
  const sent = await till.processOrderPayment(payload, legs, payload.order.masterId, bag);
  till.dispose();
  expect(sent).toMatchObject({ success: true, status: 'processing' });
  expect(await state()).toEqual([0, 0, 1, 1]);
  // Closed too early: they are led there again, and it goes by itself once it has served.
  services.pendingPayments.findPage(payload.order.id)?.();
  const [[page], [again, signal]] = showPage.mock.calls as [Parameters<typeof showPage>, Parameters<typeof showPage>];
  expect([page, again, signal.aborted]).toEqual([expect.stringContaining('paynow'), page, false]);
  const end = recovery();
  comeBack((await redirect).correlationId);
  expect(await end).toMatchObject({ success: true });
  expect([signal.aborted, services.pendingPayments.findPage(payload.order.id)]).toEqual([true, undefined]);
  expect(await state()).toEqual(PAID);
});

it('closes the page of a payment when the link brings the person back', async () => {
  const closed = jest.fn();
  const till = new PaymentService(services, async (_url, signal) => {
    await new Promise((resolve) => signal.addEventListener('abort', resolve));
    closed();
  });
  const { payload } = await checkOut();
  const redirect = nextRedirect();
  const legs = [legOf(await methodOf('paynow'), payload.order.totalPrice)];
  const paid = till.processOrderPayment(payload, legs, payload.order.masterId);
  comeBack((await redirect).correlationId);
  expect(await paid).toMatchObject({ success: true, status: 'completed' });
  till.dispose();
  expect(closed).toHaveBeenCalled();
});

it('takes no refused commit for a payment', async () => {
  app.backend.faults.add({ call: 'Cards.orderCommit', times: 1, fault: { kind: 'status', status: 402 } });
  expect(await pay(await checkOut(), 'card')).toMatchObject({ success: false, status: 'failed' });
  expect(await state()).toEqual(UNPAID);
});

it('pays at a company that only the server’s templates know', async () => {
  standIns.installScheme('https:');
  const redirect = nextRedirect();
  const paid = pay(await checkOut(), 'linepay');
  const { correlationId } = await redirect;
  expect([correlationId, standIns.openedLinks.at(-1)]).toEqual([
    expect.stringMatching(/^mypay-/),
    expect.stringContaining('linepay'),
  ]);
  comeBack(correlationId);
  expect(await paid).toMatchObject({ success: true });
  const [call] = app.backend.received('Cards.orderPay');
  expect(call?.fields.payments).toMatchObject([{ intent: { returnURL: 'orvik://linepay/', appScheme: 'orvik' } }]);
});

it('pays by the phone’s wallet at another company than the card processor, with what that needs and nobody else sees', async () => {
  const config = { googlepay: { provider: 'mypay', gateway: 'mygate', gatewayMerchantId: 'm1' } };
  const settings = jest.spyOn(services.settingsService, 'getPayments').mockReturnValue({ config });
  const query = { cardMasterId: masterId('cinevane'), currency: 'SGD' };
  // Nobody knows how to speak to that company.
  expect(await services.paymentService.getAvailableMethods(query)).toEqual([]);
  settings.mockReturnValue({ config, intentTemplates: { 'googlepay:mypay': { fields: ['amount'] } } });
  bus.emit<string>(Events.CARD_DELETED, {});
  const [method] = await services.paymentService.getAvailableMethods(query);
  if (!method) throw new Error('Google Pay is not offered');
  const bill = () =>
    services.paymentService.processPayments([{ ...legOf(method, 12), cardId: undefined }], {
      masterId: masterId('cinevane'),
    });
  expect(await bill()).toMatchObject([{ success: true }]);
  expect(standIns.shownGooglePaySheets).toMatchObject([
    { config: { gateway: 'mygate', environment: 'TEST' }, request: { totalPrice: 12, currency: 'SGD' } },
  ]);
  const [{ fields } = { fields: {} }] = app.backend.received('Cards.pay');
  const intent = { amount: 12, paymentData: { token: 'played' }, cardInfo: { cardNetwork: 'VISA' } };
  expect(fields).toMatchObject({ payments: [{ provider: 'mypay', method: 'googlepay', intent }] });
  standIns.answerGooglePay('cancel');
  await expect(bill()).rejects.toMatchObject({ code: 'payment_canceled' });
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

it('keeps a card that was added, and none that was not', async () => {
  const { paymentService } = services;
  const request = { type: 'card', provider: 'stripe', personId: PAYER, source: 'payment_management' } as const;
  const asked = () => app.backend.received('Cards.paymentMethodsCreate').length;
  standIns.playPayments({ answer: 'cancel' });
  await expect(paymentService.setupPaymentMethod(request)).rejects.toMatchObject({ code: 'payment_canceled' });
  expect(asked()).toBe(1);
  standIns.playPayments({ answer: 'decline', reason: 'expired_card' });
  const refused = { success: false, error: { code: 'payment_card_expired' } };
  expect(await paymentService.setupPaymentMethod(request)).toMatchObject(refused);
  expect(await paymentService.getSavedMethods(PAYER)).toEqual([]);

  standIns.playPayments({ answer: 'accept' });
  expect(await paymentService.setupPaymentMethod(request)).toMatchObject({ success: true });
  expect(await paymentService.getSavedMethods(PAYER)).toMatchObject([
    { displayName: 'Visa ****4242', isDefault: true },
  ]);
  // Offered wherever cards are taken, in place of the way to add one.
  const offered = await paymentService.getAvailableMethods({ cardId: SHOP, types: ['card'] });
  expect(offered).toMatchObject([{ last4: '4242', paymentMethodId: 'pm_visa' }]);
  expect(offered[0]?.requiresSetup).toBeUndefined();
});

describe('holding an amount on a saved card', () => {
  const hold = async (legs: readonly Partial<PaymentLeg>[] = [{}]) => {
    const { payload } = await checkOut();
    const card = { ...(await methodOf('card')), paymentMethodId: 'pm_visa', customerId: 'cus_1' };
    const held = { ...legOf(card, payload.order.totalPrice), capture: false, placeId: 'machine' };
    const all = legs.map((changes) => ({ ...held, ...changes }));
    return services.paymentService.processOrderPayment(payload, all, payload.order.masterId);
  };
  const holds = () => app.backend.records.live('hold', PAYER).map((row) => row.state);

  it('leaves it to the order that takes it', async () => {
    expect(await hold()).toMatchObject({ success: true, transactionStatus: 'authorized' });
    expect(holds()).toEqual(['claimed']);
  });

  it('gives it back when the order is refused', async () => {
    app.backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'status', status: 422 } });
    await expect(hold()).rejects.toMatchObject({ statusCode: 422 });
    await until(() => holds()[0] === 'released');
  });

  it('gives it back at the next start when the phone died before the order was taken', async () => {
    app.backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'silence' } });
    hold().catch(() => undefined);
    await until(() => app.backend.received('Cards.orderPay').length > 0);
    expect(holds()).toEqual(['held']);
    await restart();
    await Promise.all([services.paymentService.cancelLeftHolds(), services.openOrders.settleAll()]);
    expect([holds(), ordersOf('completed'), services.openOrders.count]).toEqual([['released'], 0, 0]);
  });

  it('holds nothing for two at once', async () => {
    await expect(hold([{}, { key: 'other' }])).rejects.toMatchObject({ code: 'payment_invalid_state' });
    expect(holds()).toEqual([]);
  });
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

const amountOf = (storedValue: unknown): number => Number(getValue(storedValue, 'balance'));

/** What the link that a wallet opens is turned into. */
function comeBack(correlationId: string, changes: object = {}): void {
  bus.emit(Events.PAYMENT_REDIRECT_RECEIVED, { correlationId, success: true, ...changes });
}

const nextRedirect = () =>
  new Promise<{ correlationId: string }>((resolve) => {
    const stop = bus.on(Events.PAYMENT_REDIRECT_REQUIRED, (redirect) => {
      stop();
      resolve(redirect);
    });
  });
const recovery = () =>
  new Promise<{ success: boolean }>((resolve) => {
    const stop = bus.on(Events.PAYMENT_RECOVERY_COMPLETED, (end) => {
      stop();
      resolve(end);
    });
  });

describe('paying in another app', () => {
  beforeEach(() => standIns.playPayments({ answer: 'away' }));

  it.each([
    { claim: {}, code: undefined },
    { claim: { success: false, error: 'Cancelled by user' }, code: 'payment_canceled' },
  ])('ends with the link that brings the person back: $claim', async ({ claim, code }) => {
    const redirect = nextRedirect();
    const paid = pay(await checkOut(), 'grabpay');
    comeBack((await redirect).correlationId, claim);
    expect((await paid).error?.code).toBe(code);
    expect(await state()).toEqual(code ? UNPAID : PAID);
    // The wallet opens its link once more.
    comeBack((await redirect).correlationId, claim);
    expect(await state()).toEqual(code ? UNPAID : PAID);
  });

  it('hears from the server who has paid and comes back by the app’s icon', async () => {
    const redirect = nextRedirect();
    const { payload, checkoutId } = await checkOut();
    const paid = pay({ payload, checkoutId } as Checkout, 'grabpay');
    await redirect;
    reportPaid(app.backend, payload.order.id);
    bus.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
    expect(await paid).toMatchObject({ success: true });
    expect(await state()).toEqual(PAID);
  });

  it('calls nothing a failure that the person has ended to have their bag back', async () => {
    const redirect = nextRedirect();
    void pay(await checkOut(), 'grabpay').catch(() => undefined);
    await redirect;
    await restart();
    await services.bagService.addItem(SHOP, 'default', { sku: 'kenya', title: 'kenya', unitPrice: 26 });
    const end = recovery();
    await services.pendingPayments.resume();
    expect(await end).toMatchObject({ success: false, result: { error: { code: 'payment_canceled' } } });
    expect(await state()).toEqual([0, 1, 2, 0]);
  });

  it('finishes after a restart what was paid meanwhile', async () => {
    const redirect = nextRedirect();
    void pay(await checkOut(), 'grabpay').catch(() => undefined);
    const { correlationId } = await redirect;
    await restart();
    expect(await state()).toEqual([0, 0, 1, 1]);
    const end = recovery();
    app.backend.faults.add({ call: 'Cards.orderCommit', times: 1, fault: { kind: 'status', status: 503 } });
    comeBack(correlationId);
    expect(await end).toMatchObject({ success: true, recoverySource: 'fallback' });
    expect(await state()).toEqual(PAID);
  });

  it('commits at the next start what a link called paid when the app was killed', async () => {
    const redirect = nextRedirect();
    void pay(await checkOut(), 'grabpay').catch(() => undefined);
    const { correlationId } = await redirect;
    await restart();
    comeBack(correlationId);
    await restart();
    const end = recovery();
    await services.pendingPayments.resume();
    expect(await end).toMatchObject({ success: true });
    expect(await state()).toEqual(PAID);
  });

  it('finishes nothing of the last person', async () => {
    const redirect = nextRedirect();
    void pay(await checkOut(), 'grabpay').catch(() => undefined);
    const { correlationId } = await redirect;
    await disposePartyServices();
    resetPartyBootstrap();
    await app.signIn('kenji');
    await start();
    comeBack(correlationId);
    await services.pendingPayments.resume();
    expect(app.backend.received('Cards.orderCommit')).toEqual([]);
  });
});

describe('what lets anybody pay', () => {
  const written: string[] = [];
  const write = (...parts: unknown[]): void => void written.push(inspect(parts, { depth: 12 }));

  beforeEach(() => {
    written.length = 0;
    setLogLevel('debug');
    setLogOutput(write);
    setErrorRecorder(async (record) => write(record));
  });
  afterEach(() => {
    setLogLevel('warn');
    setLogOutput(null);
    setErrorRecorder(null);
  });

  /** Everything that the phone keeps outside its credential store. */
  const stored = (): string =>
    inspect(
      [
        Object.values(storageRegistry).map((store) => store.getAllKeys().map((key) => store.getString(key))),
        app.database.schema
          .filter(({ embedded }) => !embedded)
          .map(({ name }) => [...app.database.objects<object>(name)].map((record) => JSON.stringify(record))),
      ],
      { depth: 12, maxArrayLength: null, maxStringLength: null },
    );
  /** What only those calls may carry that pay with it. */
  const uploaded = (): string =>
    inspect(
      app.backend.received().filter(({ name }) => !/^Cards\.(orderPay|paymentMethods)/.test(name)),
      { depth: 12, maxArrayLength: null, maxStringLength: null },
    );

  it('is neither stored nor logged nor sent elsewhere, however a payment ends', async () => {
    const card = { paymentMethodId: 'pm_hushhush', brand: 'Visa', last4: '4242' };
    standIns.playPayments({ card });
    const request = { type: 'card', provider: 'stripe', personId: PAYER, source: 'payment_sheet' } as const;
    await services.paymentService.setupPaymentMethod(request);
    const reasons = ['card_declined', 'expired_card', 'insufficient_funds', 'incorrect_cvc', 'authentication_required'];
    const plans = [
      ...reasons.map((reason) => ({ answer: 'decline', reason }) as const),
      { answer: 'cancel' } as const,
      { answer: 'accept' } as const,
    ];
    for (const plan of plans) {
      standIns.playPayments(plan);
      for (const method of ['card', 'googlepay', 'grabpay']) {
        const checkout = await checkOut();
        const result = await pay(checkout, method);
        write(result);
        if (result.success) await services.bagService.finalizeCheckout(checkout.checkoutId, result);
        else await services.bagService.cancelCheckout(checkout.checkoutId, 'Not paid');
        await services.bagService.clearBag(SHOP, 'default');
      }
    }
    app.backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'drop', when: 'after' } });
    await pay(await checkOut(), 'card').catch(write);
    write(standIns.crashReports);

    const secrets = app.backend.records
      .live('purchase', PAYER)
      .map(({ intent }) => String(getValue(intent, 'clientSecret')).split('_secret_')[1]);
    expect(secrets.filter(Boolean).length).toBeGreaterThan(20);
    const everywhere = [written.join('\n'), stored(), uploaded()];
    // The search finds what is there.
    expect(everywhere.every((text) => text.includes(PAYER))).toBe(true);
    const found = [...secrets, card.paymentMethodId, `cus_${PAYER}`].flatMap((secret) =>
      everywhere.flatMap((text) => {
        const at = secret ? text.indexOf(secret) : -1;
        return at < 0 ? [] : [text.slice(Math.max(0, at - 100), at + 40)];
      }),
    );
    expect(found).toEqual([]);
  });
});
