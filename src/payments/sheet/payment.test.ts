import { fromItems, toCheckoutPayload } from '@/commerce/orders';
import { AppError } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { settled, until } from '@/core/testing/until';
import { BiometricService } from '@/data/secure/biometrics';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { PaymentMethod } from '../methods';
import type { PaymentResult } from '../payment';
import { giftCard, newCard, visa, voucher } from '../testing/playedMethods';
import { Payment } from './payment';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: jest.fn() }));

const PAID: PaymentResult = { success: true, status: 'completed', transactionStatus: 'captured', transactionId: 'pi' };
const failed = (code: string): PaymentResult => ({
  success: false,
  status: 'failed',
  transactionStatus: 'failed',
  error: { code, message: '' },
});

const bus = new OrvikEventEmitter();
const processOrderPayment = jest.fn();
const submitOrder = jest.fn();
const end = jest.fn();
const resume = jest.fn();
const authenticate = jest.spyOn(BiometricService, 'authenticate');
const refuse = jest.fn();
let signedOut: AbortController;

const sources = {
  eventEmitter: bus,
  paymentService: {
    renewMethods: async (methods: readonly PaymentMethod[]) => methods,
    processOrderPayment,
    setupPaymentMethod: async () => ({ success: true, paymentMethod: { paymentMethodId: 'pm_visa' } }),
    getAvailableMethods: async () => [visa, voucher(3)],
  },
  pendingPayments: { end, resume },
  openOrders: { send: (_: unknown, work: () => unknown) => work(), accept: jest.fn(), refuse },
  orderService: { submitOrder },
};

function payFor(price: number, availableMethods: readonly PaymentMethod[], payerCardId?: string) {
  const items = [{ title: 'Flat white', unitPrice: price }];
  const order = fromItems({ masterId: 'cafe', personId: 'anna', currency: 'SGD', items });
  const request = {
    order: { mode: 'orderpay', payload: toCheckoutPayload({ order }) },
    context: { masterId: 'cafe', personId: 'anna', payerCardId },
    config: { availableMethods },
  } as const;
  return new Payment(request, undefined, sources as never, signedOut.signal);
}

const idsSent = () => processOrderPayment.mock.calls.map(([{ order }]) => order.id);

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  jest.clearAllMocks();
  signedOut = new AbortController();
  processOrderPayment.mockResolvedValue(PAID);
  end.mockResolvedValue('cancelled');
  jest.spyOn(BiometricService, 'isAvailable').mockResolvedValue({ isAvailable: true });
  authenticate.mockResolvedValue({ success: true, fallbackAvailable: true });
});
afterEach(() => signedOut.abort());

it.each([
  { answer: 'paid', result: PAID, stage: 'paid', status: 'success' },
  { answer: 'declined', result: failed('payment_card_declined'), stage: 'refused', status: 'failed' },
  { answer: 'given up', result: failed(Service.PAYMENT.PAYMENT_CANCELED), stage: 'choice', status: 'cancelled' },
])('tells its caller "$status" after an answer "$answer"', async ({ result, stage, status }) => {
  processOrderPayment.mockResolvedValue(result);
  const payment = payFor(5, [visa]);
  await Promise.all([payment.pay(), payment.pay()]);
  expect([payment.read().stage, processOrderPayment.mock.calls.length]).toEqual([stage, 1]);
  expect(await payment.leave()).toMatchObject({ isLate: false, outcome: { status } });
});

it('asks no more how a payment ends whose person signed out before it was known to be open', async () => {
  processOrderPayment.mockImplementation(async () => {
    signedOut.abort();
    return { ...PAID, status: 'processing' };
  });
  const payment = payFor(5, [visa]);
  await payment.pay();
  expect(await payment.leave()).toMatchObject({ outcome: { status: 'cancelled' } });
  expect(resume).not.toHaveBeenCalled();
});

it('lets people add another card once theirs was refused', async () => {
  processOrderPayment.mockResolvedValue(failed('payment_card_declined'));
  const old = { ...visa, key: 'old', paymentMethodId: 'pm_old' };
  const payment = payFor(5, [old]);
  await payment.pay();
  await until(() => payment.read().stage === 'choice');
  const another = payment.read().methods.find(({ requiresSetup }) => requiresSetup);
  if (another) payment.choose(another);
  await until(() => payment.read().methods.includes(visa));
  expect(payment.read().methods.map(({ key }) => key)).toEqual(['old', 'visa']);
  expect(payment.read().choice.payments).toMatchObject([{ method: { key: 'visa' }, amount: 5 }]);
});

it('orders anew after the server has refused', async () => {
  processOrderPayment.mockResolvedValueOnce(failed(Service.PAYMENT.PAYMENT_CANCELED));
  const payment = payFor(5, [visa]);
  await payment.pay();
  await payment.pay();
  const [first, second] = idsSent();
  expect(first).not.toBe(second);
  expect([payment.isFor(first), payment.isFor(second)]).toEqual([false, true]);
});

it('takes nothing from somebody who leaves while they are asked', async () => {
  let answer = (_: { success: boolean }): void => undefined;
  authenticate.mockReturnValue(new Promise((resolve) => (answer = resolve)) as never);
  const payment = payFor(5, [visa]);
  // One way to pay, which asks: the question comes by itself.
  payment.begin();
  await until(() => authenticate.mock.calls.length > 0);
  const left = payment.leave();
  answer({ success: true });
  await settled();
  expect([await left, processOrderPayment.mock.calls]).toMatchObject([{ outcome: { status: 'cancelled' } }, []]);
});

it('takes nothing by itself where no lock protects the phone', async () => {
  jest.spyOn(BiometricService, 'isAvailable').mockResolvedValue({ isAvailable: false });
  const payment = payFor(5, [visa]);
  payment.begin();
  await settled();
  expect([payment.read().stage, processOrderPayment.mock.calls]).toEqual(['choice', []]);
});

it('waits for a payment that is made elsewhere, however often somebody looks away', async () => {
  processOrderPayment.mockResolvedValue({ ...PAID, status: 'processing' });
  const payment = payFor(5, [visa]);
  void payment.pay();
  await until(() => payment.read().isElsewhere);
  const left = payment.leave();
  bus.emit(Events.PAYMENT_RECOVERY_COMPLETED, { pending: { paymentId: 'another' }, result: PAID } as never);
  await settled();
  expect(payment.read().stage).toBe('paying');
  bus.emit(Events.PAYMENT_RECOVERY_COMPLETED, { pending: { paymentId: 'pi' }, result: PAID } as never);
  expect(await left).toMatchObject({ isLate: true, outcome: { status: 'success' } });
});

it('takes back that there is no network when there is one', () => {
  const isThere = jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(false);
  const payment = payFor(5, [giftCard(3), newCard]);
  const close = payment.begin();
  payment.choose(newCard);
  expect(payment.read().problem).toMatch(/offline/);
  isThere.mockRestore();
  bus.emit<string>(Events.NETWORK_ONLINE, {});
  expect(payment.read().problem).toBeUndefined();
  close();
});

it('goes on saying that a payment has failed when only the network was to blame, and is there again', async () => {
  processOrderPayment.mockResolvedValue(failed(NETWORK.NETWORK_OFFLINE));
  const payment = payFor(5, [visa]);
  await payment.pay();
  expect(payment.read().problem).toMatch(/offline/);
  await until(() => payment.read().stage === 'choice');
  expect(payment.read().problem).toBe('Payment failed');
});

it.each([
  { what: 'answered', outcome: 'paid', end: 'cancelled', cause: undefined },
  { what: 'lost, and taken all the same', outcome: 'paid', end: 'accepted', cause: NETWORK.NETWORK_TIMEOUT },
  { what: 'lost, and never arrived', outcome: 'refused', end: 'cancelled', cause: NETWORK.NETWORK_TIMEOUT },
])('orders what costs nothing, when the answer is $what', async ({ outcome, end: verdict, cause }) => {
  if (cause) submitOrder.mockRejectedValue(new AppError({ code: cause }));
  else submitOrder.mockResolvedValue({ sync: [] });
  end.mockResolvedValue(verdict);
  const payment = payFor(0, []);
  await payment.pay();
  expect([payment.read().stage, submitOrder.mock.calls.length]).toEqual([outcome, 1]);
});

it('takes a no of the server for one, and asks no more what became of the order', async () => {
  const no = new AppError({ code: Service.ORDER.ORDER_INVALID, statusCode: 400 });
  submitOrder.mockRejectedValue(no);
  const payment = payFor(0, []);
  await payment.pay();
  const [[{ order }]] = submitOrder.mock.calls;
  expect([payment.read().stage, refuse.mock.calls, end.mock.calls]).toEqual(['refused', [[order.id, no]], []]);
});

it('begins with the balance of the card that is paid with', () => {
  const [other, own] = ['other', 'own'].map((key) => giftCard(20, { key, cardId: key })) as [
    PaymentMethod,
    PaymentMethod,
  ];
  expect(payFor(5, [other, own], 'own').read().choice.payments).toMatchObject([{ method: { key: 'own' } }]);
});

it('chooses a card that was just added, and keeps the other ways to pay as they were', async () => {
  const payment = payFor(20, [giftCard(5), newCard]);
  payment.choose(newCard);
  await until(() => payment.read().methods.includes(visa));
  expect(payment.read().methods.map(({ key }) => key)).toEqual(['gift', 'visa']);
  expect(payment.read().choice.isReady).toBe(true);
});
