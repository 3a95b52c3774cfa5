import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { settled, until } from '@/core/testing/until';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import type { MachineHold } from './machine/hold';
import { openMachineSheet } from './machine/openMachineSheet';
import type { PaymentMethod } from './methods';
import type { PaymentResult, PlainPayment, RunOptions } from './payment';
import { PaymentSheet } from './paymentSheet';
import { showRecovery } from './recovery/recoverySheet';
import type { PaymentConfig } from './request';
import { openPaymentSheet } from './sheet/openPaymentSheet';
import type { Payment } from './sheet/payment';
import { alipay, giftCard } from './testing/playedMethods';

jest.mock('./machine/openMachineSheet', () => ({ openMachineSheet: jest.fn() }));
jest.mock('./sheet/openPaymentSheet', () => ({ openPaymentSheet: jest.fn() }));
jest.mock('./recovery/recoverySheet', () => ({ showRecovery: jest.fn(() => new Promise(() => undefined)) }));
jest.mock('@/shared/ui/overlays/showDialog', () => ({ showDialog: jest.fn() }));

const PAID: PaymentResult = { success: true, status: 'completed', transactionStatus: 'captured' };
const pay = jest.fn();
const welcomeCards = jest.fn();

let bus: OrvikEventEmitter;
let sheet: PaymentSheet;

/** What somebody does with the sheet before it closes. */
const inSheet = (act: (payment: Payment) => unknown) =>
  jest.mocked(openPaymentSheet).mockImplementation(async (payment) => void (await act(payment)));
const atMachine = (act: (hold: MachineHold, onTopUp?: () => void) => unknown) =>
  jest.mocked(openMachineSheet).mockImplementation(async (hold, onTopUp) => void (await act(hold, onTopUp)));

const show = (config: Partial<PaymentConfig> = {}, masterId = 'cafe') =>
  sheet.show({
    order: { mode: 'pay', id: 'order', totalPrice: 5, currency: 'SGD' },
    context: { masterId, brandName: 'Café' },
    config: { availableMethods: [alipay], ...config },
  });
const hold = (amount = 20) =>
  sheet.hold({
    ...{ machine: { id: 'm', type: 'vending' }, amount, currency: 'SGD', methods: [giftCard(30)] },
    ...{ cardId: 'gift', masterId: 'cafe', personId: 'anna', mustConfirm: false, isFast: false },
  });

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  jest.clearAllMocks();
  pay.mockResolvedValue(PAID);
  bus = new OrvikEventEmitter();
  const sources = {
    eventEmitter: bus,
    paymentService: {
      renewMethods: async (methods: readonly PaymentMethod[]) => methods,
      resolvePaymentConfiguration: async () => ({ settings: {} }),
      processPayments: async (_: unknown, { masterId }: PlainPayment, { dryRun }: RunOptions = {}) =>
        dryRun ? { masterId } : [await pay()],
      processOrderPayment: pay,
    },
    openOrders: { findBySubject: () => [], giveUp: async () => [], isCancelled: () => false },
    pendingPayments: { end: async () => 'accepted', resume: async () => undefined },
    cardRepository: { findById: async () => ({ masterId: 'cafe' }) },
    cardMasterRepository: { findById: async () => ({ widgets: [{ key: 'addvalue' }] }) },
  };
  sheet = new PaymentSheet(sources as never, welcomeCards);
  sheet.listen();
});
afterEach(() => sheet.dispose());

const pending = { orderId: 'order', correlationId: 'c', totalPrice: 5, currency: 'SGD', type: 'card' };
const complete = (result = PAID) =>
  bus.emit(Events.PAYMENT_RECOVERY_COMPLETED, { pending, success: result.success, result } as never);

it('leaves a payment to whoever waits for it or has ended it, and tells of all others', async () => {
  inSheet(async (payment) => {
    complete();
    await payment.pay();
  });
  expect(await show()).toMatchObject({ status: 'success' });
  complete({ ...PAID, success: false, error: { code: 'payment_canceled', message: '' } });
  expect([showRecovery, welcomeCards].map((told) => jest.mocked(told).mock.calls.length)).toEqual([0, 0]);
  complete();
  expect([showRecovery, welcomeCards].map((told) => jest.mocked(told).mock.calls.length)).toEqual([1, 1]);
});

it('answers a caller whose sheet was closed when the payment has ended, and tells the person', async () => {
  let answer = (_: PaymentResult): void => undefined;
  pay.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  inSheet(async (payment) => {
    void payment.pay();
    await until(() => pay.mock.calls.length > 0);
  });
  const heard = jest.fn();
  bus.on(Events.PAYMENT_RECOVERY_COMPLETED, heard);
  const outcome = show();
  await until(() => pay.mock.calls.length > 0);
  await settled();
  expect(showRecovery).not.toHaveBeenCalled();
  answer({ ...PAID, transactionId: 'pi' });
  expect(await outcome).toMatchObject({ status: 'success' });
  expect(showRecovery).toHaveBeenCalledTimes(1);
  const pending = { paymentId: 'pi', orderId: 'order', method: 'alipay', totalPrice: 5, payee: 'Morrowbean Coffee' };
  expect(heard.mock.calls).toMatchObject([[{ pending, success: true, recoverySource: 'unmounted' }]]);
});

it('answers what would be paid where nobody is to pay, and opens nothing without a seller', async () => {
  inSheet((payment) => payment.pay());
  const [onSuccess, onDismiss] = [jest.fn(), jest.fn()];
  expect(await show({ dryRun: true, onSuccess, onDismiss })).toEqual({ status: 'dryrun', body: { masterId: 'cafe' } });
  expect([pay, onSuccess, onDismiss].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 1]);
  await expect(show({}, '')).rejects.toThrow('masterId is required');
  expect(openPaymentSheet).toHaveBeenCalledTimes(1);
});

it('calls a payment paid, whatever follows of it', async () => {
  inSheet((payment) => payment.pay());
  const onSuccess = jest.fn(() => {
    throw new Error('broken');
  });
  const error = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(await show({ onSuccess })).toEqual({ status: 'success', result: PAID });
  expect(onSuccess).toHaveBeenCalledWith(PAID);
  error.mockRestore();
});

it.each([
  { end: PAID, sheets: 1 },
  { end: { ...PAID, success: false, error: { code: 'payment_canceled', message: '' } }, sheets: 2 },
])(
  'ends a payment that was left when somebody begins anew, and asks for money again unless it was paid',
  async ({ end, sheets }) => {
    const order = { type: 'card', order: { id: 'order', totalPrice: 5, currency: 'SGD' } };
    const onLeft = jest.fn();
    const buy = () =>
      sheet.show({
        order: { mode: 'orderpay', payload: order as never },
        context: { masterId: 'museum' },
        config: { availableMethods: [alipay], onLeft },
      });
    let answer = (_: PaymentResult): void => undefined;
    pay.mockReturnValue(new Promise((resolve) => (answer = resolve)));
    inSheet((payment) => void payment.pay());
    const first = buy();
    await until(() => onLeft.mock.calls.length > 0);
    inSheet(() => undefined);
    const second = buy();
    await settled();
    expect(openPaymentSheet).toHaveBeenCalledTimes(1);
    answer(end);
    expect(await first).toMatchObject({ status: end.success ? 'success' : 'cancelled' });
    expect(await second).toEqual({ status: 'cancelled' });
    expect(openPaymentSheet).toHaveBeenCalledTimes(sheets);
  },
);

it('answers "cancelled" to whoever still waits when the person signs out', async () => {
  pay.mockReturnValue(new Promise(() => undefined));
  inSheet((payment) => void payment.pay());
  const outcome = show();
  await until(() => pay.mock.calls.length > 0);
  sheet.dispose();
  expect(await outcome).toEqual({ status: 'cancelled' });
  expect(showRecovery).not.toHaveBeenCalled();
});

it('opens nothing for somebody who has signed out while it was made ready', async () => {
  const outcomes = [show(), hold()];
  sheet.dispose();
  expect(await Promise.all(outcomes)).toEqual([{ status: 'cancelled' }, 'cancelled']);
  expect(openPaymentSheet).not.toHaveBeenCalled();
  expect(openMachineSheet).not.toHaveBeenCalled();
});

it.each([
  { what: 'opened', act: (machine: MachineHold) => machine.authorise(), outcome: 'opened', dialogs: 0 },
  { what: 'left before it was opened', act: () => undefined, outcome: 'cancelled', dialogs: 0 },
  { what: 'left to top up', act: (_: MachineHold, topUp?: () => void) => topUp?.(), outcome: 'topUp', dialogs: 0 },
  { what: 'left on its way', act: (machine: MachineHold) => void machine.authorise(), outcome: 'opened', dialogs: 1 },
])('says what became of a machine that was $what', async ({ act, outcome, dialogs }) => {
  if (dialogs) pay.mockReturnValue(settled().then(() => PAID));
  atMachine(async (machine, onTopUp) => {
    await act(machine, onTopUp);
    if (dialogs) await until(() => machine.read().phase === 'holding');
  });
  expect(await hold()).toBe(outcome);
  expect(showDialog).toHaveBeenCalledTimes(dialogs);
});
