import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { confirmPerson } from '@/data/secure/confirmPerson';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { PaymentMethod } from '../methods';
import type { PaymentResult } from '../payment';
import { giftCard, newCard, visa } from '../testing/playedMethods';
import { MachineHold } from './hold';
import type { HoldRequest } from './request';

jest.mock('@/data/secure/confirmPerson', () => ({ confirmPerson: jest.fn(async () => true) }));

const HELD: PaymentResult = { success: true, status: 'completed', transactionStatus: 'authorized' };
const bus = new OrvikEventEmitter();
const processOrderPayment = jest.fn();
const end = jest.fn();
const renewMethods = jest.fn(async (methods: readonly PaymentMethod[]) => methods);
const sources = {
  eventEmitter: bus,
  paymentService: {
    renewMethods,
    processOrderPayment,
    setupPaymentMethod: async () => ({ success: true, paymentMethod: { paymentMethodId: 'pm_visa' } }),
    getAvailableMethods: async () => [visa],
  },
  pendingPayments: { end, resume: async () => undefined },
};

const holds: MachineHold[] = [];

function holdWith(methods: readonly PaymentMethod[], changes: Partial<HoldRequest> = {}): MachineHold {
  const request: HoldRequest = {
    machine: { id: 'UM-0417', type: 'vending' },
    ...{ amount: 20, currency: 'SGD', cardId: 'card', masterId: 'soup', personId: 'anna', placeId: 'lane', methods },
    ...{ mustConfirm: false, isFast: false },
    ...changes,
  };
  const hold = new MachineHold(request, sources as never, new AbortController().signal);
  holds.push(hold);
  return hold;
}

const refuse = (code: string) => processOrderPayment.mockRejectedValue(new AppError({ code }));

beforeEach(() => {
  jest.clearAllMocks();
  processOrderPayment.mockResolvedValue(HELD);
  end.mockResolvedValue('cancelled');
});
afterEach(async () => {
  jest.restoreAllMocks();
  await Promise.all(holds.splice(0).map((hold) => hold.leave()));
});

it.each([
  { answer: 'held', code: undefined, phase: 'open' },
  { answer: 'opened by somebody else', code: Service.ORDER.ORDER_MACHINE_DOOR_OPENED, phase: 'failed' },
  { answer: 'busy', code: Service.ORDER.ORDER_MACHINE_BUSY, phase: 'failed' },
  { answer: 'cancelled at the bank', code: Service.PAYMENT.PAYMENT_CANCELED, phase: 'choice' },
])('is $phase when the answer is "$answer"', async ({ code, phase }) => {
  if (code) refuse(code);
  const hold = holdWith([visa]);
  await hold.authorise();
  expect(hold.read().phase).toBe(phase);
  expect(await hold.leave()).toEqual({ isOpen: phase === 'open', isLate: false });
});

it.each([
  { verdict: 'accepted', phase: 'open' },
  { verdict: 'cancelled', phase: 'failed' },
])('ends what its bank leaves open, and is $phase when that was $verdict', async ({ verdict, phase }) => {
  processOrderPayment.mockResolvedValue({ ...HELD, status: 'processing' });
  end.mockResolvedValue(verdict);
  const hold = holdWith([visa]);
  await hold.authorise();
  expect(hold.read().phase).toBe(phase);
});

it('holds on the balance that was chosen, nothing on one that is too small, and asks before either', async () => {
  const [small, large] = [
    giftCard(5, { key: 'small', cardId: 'small' }),
    giftCard(30, { key: 'large', cardId: 'large' }),
  ];
  const hold = holdWith([small, large], { mustConfirm: true });
  expect(hold.read().chosen).toBe(large);
  hold.choose(small);
  await hold.authorise();
  expect(hold.read().error).toMatchObject({
    code: 'payment_insufficient_funds',
    details: { balance: 5, required: 20 },
  });
  hold.retry();
  hold.choose(large);
  jest.mocked(confirmPerson).mockResolvedValueOnce(false);
  await hold.authorise();
  expect([hold.read().phase, processOrderPayment.mock.calls]).toEqual(['choice', []]);
  await Promise.all([hold.authorise(), hold.authorise()]);
  expect(processOrderPayment.mock.calls).toMatchObject([[{}, [{ key: 'large', amount: 20, capture: false }], 'soup']]);
});

it('opens for a balance to which the last machine has given money back', async () => {
  renewMethods.mockResolvedValueOnce([giftCard(20.5)]);
  const hold = holdWith([giftCard(5)]);
  await hold.authorise();
  expect(hold.read().phase).toBe('open');
});

it('asks the server anew with each try', async () => {
  refuse('request_server_error');
  const hold = holdWith([visa]);
  await hold.authorise();
  hold.retry();
  await hold.authorise();
  const [first, second] = processOrderPayment.mock.calls.map(([{ order }]) => order.id);
  expect(first).not.toBe(second);
});

it('opens at once after somebody has added a card', async () => {
  const hold = holdWith([newCard]);
  await hold.authorise();
  expect(processOrderPayment).not.toHaveBeenCalled();
  hold.choose(newCard);
  await until(() => hold.read().phase === 'open');
  expect(hold.read().methods).toEqual([visa]);
});

it('sends nothing without a network, and notices when it is back', async () => {
  const isThere = jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(false);
  const hold = holdWith([visa]);
  await hold.authorise();
  expect([hold.read().phase, processOrderPayment.mock.calls]).toEqual(['offline', []]);
  isThere.mockReturnValue(true);
  bus.emit<string>(Events.NETWORK_ONLINE, {});
  expect(hold.read().phase).toBe('online');
  hold.retry();
  await hold.authorise();
  expect(hold.read().phase).toBe('open');
});

it('ends a hold that somebody leaves, also one that is sent only afterwards', async () => {
  let answer: (result: PaymentResult | Promise<PaymentResult>) => void = () => undefined;
  processOrderPayment.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const hold = holdWith([visa]);
  void hold.authorise();
  await until(() => processOrderPayment.mock.calls.length > 0);
  expect(hold.mayLeave).toBe(false);
  const left = hold.leave();
  await until(() => end.mock.calls.length > 1);
  const [{ order }] = processOrderPayment.mock.calls[0];
  expect(end).toHaveBeenLastCalledWith(order.id);
  answer(Promise.reject(new AppError({ code: Service.PAYMENT.PAYMENT_CANCELED })));
  expect(await left).toEqual({ isOpen: false, isLate: true });
});

it('needs no tap where nothing is asked', async () => {
  const hold = holdWith([giftCard(25)], { isFast: true, amount: 0 });
  hold.begin();
  await until(() => hold.read().phase === 'open');
  expect(processOrderPayment.mock.calls).toMatchObject([[{ order: { totalPrice: 0 } }, [{ amount: 0 }], 'soup']]);
});
