import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { AppError } from '@/core/errors/appError';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { settled, until } from '@/core/testing/until';
import { getValue, type PlainObject } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { showStaffCode } from './authorise/StaffSheet';
import { PayActionCommand } from './payCommand';
import { showPreview } from './preview/PreviewSheet';
import { showTopUp } from './topUp/TopUpSheet';

jest.mock('@/shared/ui/overlays/showDialog', () => ({ showDialog: jest.fn() }));
jest.mock('./preview/PreviewSheet', () => ({ showPreview: jest.fn() }));
jest.mock('./authorise/StaffSheet', () => ({ showStaffCode: jest.fn() }));
jest.mock('./topUp/TopUpSheet', () => ({ showTopUp: jest.fn() }));

const RESULT = { success: true, status: 'completed', transactionStatus: 'captured' };
const show = jest.fn();
const sendPayment = jest.fn().mockResolvedValue(undefined);
const getAvailableMethods = jest.fn(async () => [
  { key: 'card', type: 'storedvalue', cardId: 'card' },
  { key: 'other', type: 'storedvalue', cardId: 'other' },
  { key: 'visa', type: 'card' },
  { key: 'off', type: 'voucher' },
]);

let wallet: TestWallet;
let command: PayActionCommand;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  jest.clearAllMocks();
  show.mockResolvedValue({ status: 'success', result: RESULT });
  wallet = await openWallet();
  const payments = { currency: { code: 'SGD' }, payee: 'Club' };
  const commerce = { taxes: [{ name: 'GST', rate: 0.1 }], taxIncluded: false };
  const master = wallet.addMaster('club', { name: 'Club', payments, commerce });
  wallet.addCard('card', 'club', { personId: PERSON_ID });
  const services = { ...wallet.services, paymentService: { getAvailableMethods, sendPayment }, paymentSheet: { show } };
  setPartyServices({ cardMasterRepository: { findById: async () => master } } as unknown as PartyServices);
  command = new PayActionCommand(() => services as never);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

const run = (action: string, data: PlainObject, origin: object = {}) =>
  runCommand(command, action, data, { cardId: 'card', ...origin });

it.each([
  ['addvalue', { mode: 'fixed', pricings: [{ sku: 'ten', price: 10 }] }],
  ['send', { amount: 5, toMobile: '+6590000001' }],
])('leads to a friend’s gift that waits for its yes, in place of "%s"', async (action, data) => {
  wallet.addCard('gift', 'club', { personId: PERSON_ID, sharer: { name: 'Lina' }, flow: { steps: ['done'], at: -1 } });
  const result = await run(action, data, { cardId: 'gift' });
  expect(result).toMatchObject({ success: false, uiActions: [{ type: 'navigate' }] });
  expect([sendPayment, jest.mocked(showTopUp)].map(({ mock }) => mock.calls)).toEqual([[], []]);
});

it('says whose the lines are that it shows, and none where there are none', async () => {
  jest.mocked(showPreview).mockResolvedValue(false);
  const speaker = 'A code says this, not Orvik';
  const bill = { items: [{ title: 'Refund to you', unitPrice: 50 }] };
  for (const data of [bill, { totalPrice: 50 }]) await run('preview', data, { asker: { open: 'code' } });
  expect(jest.mocked(showPreview).mock.calls.map(([shown]) => shown.speaker)).toEqual([speaker, undefined]);
  for (const showItems of [true, false]) {
    await run('request', { ...bill, options: { showItems } }, { asker: { open: 'code' } });
  }
  expect(show.mock.calls).toMatchObject([[{ config: { speaker } }], [{ config: { speaker: undefined } }]]);
});

it('pays exactly what the preview has shown', async () => {
  jest.mocked(showPreview).mockResolvedValue(true);
  const items = [{ title: 'Towel', unitPrice: 5, quantity: 2 }];
  expect(await run('preview', { items, totalPrice: 1 })).toMatchObject({
    success: true,
    data: { status: 'completed' },
  });
  const [[shown]] = jest.mocked(showPreview).mock.calls as unknown as [[PlainObject]];
  const [[{ order }]] = show.mock.calls;
  expect([shown.totalPrice, order.totalPrice, order.currency]).toEqual([order.totalPrice, order.totalPrice, 'SGD']);
  expect(order.totalPrice).toBeGreaterThanOrEqual(10);
  jest.mocked(showPreview).mockResolvedValue(false);
  expect(await run('preview', { totalPrice: 1 })).toMatchObject({ data: { status: 'cancelled' } });
  expect(show).toHaveBeenCalledTimes(1);
});

it.each([
  ['of the fulfillment', { items: [{ title: 'Towel', price: 10 }], fulfillment: { type: 'deliver', price: 5 } }, 16.5],
  ['that a page names', { items: [{ title: 'Towel', price: 10 }], shippingPrice: '5' }, 16.5],
  ['that a total holds already', { totalPrice: 15, shippingPrice: 5 }, 16.5],
])('charges the delivery that it shows: one %s', async (_, data, totalPrice) => {
  jest.mocked(showPreview).mockResolvedValue(true);
  await run('preview', data);
  expect(jest.mocked(showPreview).mock.calls).toMatchObject([[{ totalPrice, shippingPrice: 5 }]]);
  expect(show.mock.calls).toMatchObject([[{ order: { totalPrice } }]]);
});

it.each([
  [{ status: 'success', result: RESULT }, true, 'completed'],
  [{ status: 'success', result: { ...RESULT, status: 'processing' } }, true, 'pending'],
  [{ status: 'failed', result: { ...RESULT, success: false } }, false, 'failed'],
  [{ status: 'cancelled' }, true, 'cancelled'],
])('answers what became of the payment: %j', async (outcome, success, status) => {
  show.mockResolvedValue(outcome);
  expect(await run('request', { totalPrice: 12 })).toMatchObject({ success, data: { status } });
});

it('answers what an order costs, also one whose list is empty', async () => {
  const priced = (data: PlainObject) =>
    run('getorder', data).then(({ data: answer }) => getValue(answer, 'totalPrice'));
  expect([await priced({ items: [], totalPrice: 12 }), await priced({ order: { items: [], totalPrice: 12 } })]).toEqual(
    [12, 12],
  );
});

it('moves money only when the person has agreed', async () => {
  standIns.setBiometricSensor({ available: true });
  const gift = { amount: 5, toMobile: '+6590000000' };
  jest.mocked(showDialog).mockResolvedValue(0);
  expect(await run('send', gift)).toMatchObject({ data: { status: 'cancelled' } });
  jest.mocked(showDialog).mockResolvedValue(1);
  standIns.answerBiometrics({ success: false });
  expect(await run('request', { totalPrice: 5, destinationId: 'thief' })).toMatchObject({
    data: { status: 'cancelled' },
  });
  expect(sendPayment).not.toHaveBeenCalled();
  standIns.answerBiometrics({ success: true });
  expect(await run('send', gift)).toMatchObject({ data: { status: 'sent' } });
  expect(sendPayment).toHaveBeenCalledWith(expect.objectContaining({ ...gift, cardId: 'card', masterId: 'club' }));
});

it('asks about a transfer in its own words, never as a payment to the shop, and takes no tap before they are read', async () => {
  jest.mocked(showDialog).mockResolvedValue(1);
  for (const action of ['preview', 'requestpay']) await run(action, { totalPrice: 5, destinationId: 'thief' });
  await until(() => sendPayment.mock.calls.length === 2);
  expect(showPreview).not.toHaveBeenCalled();
  const buttons = [expect.anything(), expect.objectContaining({ isToBeRead: true })];
  expect(showDialog).toHaveBeenLastCalledWith(expect.objectContaining({ buttons }));
});

it('doesn’t know whether money has gone when no answer came, however it was asked for', async () => {
  jest.mocked(showDialog).mockResolvedValue(1);
  sendPayment.mockRejectedValue(new AppError({ code: 'network_offline' }));
  const told = await run('send', { amount: 5, toMobile: '+6590000000' });
  expect(told).toMatchObject({ success: false, error: { retryable: false, isTold: true } });
  await run('requestpay', { totalPrice: 5, destinationId: 'friend' });
  await until(() => standIns.shownAlerts.length === 2);
  const message = expect.stringMatching(/^You're offline/);
  const alert = expect.objectContaining({ title: "We don't know yet if it was sent", message });
  expect(standIns.shownAlerts).toEqual([alert, alert]);
  sendPayment.mockResolvedValue(undefined);
});

it('moves and asks for the very sum that people read, whatever fractions a page or a code writes', async () => {
  jest.mocked(showDialog).mockResolvedValue(1);
  await run('send', { amount: 5.004, toMobile: '+6590000000' });
  expect(showDialog).toHaveBeenCalledWith(expect.objectContaining({ title: 'Send S$5.00?' }));
  expect(sendPayment).toHaveBeenCalledWith(expect.objectContaining({ amount: 5 }));
  await run('request', { order: { items: [], totalPrice: 12.004 } });
  expect(show.mock.lastCall).toMatchObject([{ order: { totalPrice: 12 } }]);
});

it.each([
  ['a-stranger', "somebody else's card"],
  ['second', 'your card Club 5678'],
])('names everybody who might get the money so that people can check it: %s', async (toCardId, name) => {
  wallet.addCard('second', 'club', { personId: PERSON_ID, number: '12 345678' });
  jest.mocked(showDialog).mockResolvedValue(0);
  // By the number, not by what a text calls them.
  await run('send', { amount: 5, toMobile: 'Mum, +65 9000 0000', toCardId });
  const message = expect.stringContaining(`to +6590000000, ${name} and`);
  expect(showDialog).toHaveBeenCalledWith(expect.objectContaining({ title: 'Send S$5.00?', message }));
});

it('tops a card up with anything but balances and vouchers, taxes included in what is shown', async () => {
  const customPricing = { min: 5, max: 100, sku: 'top', title: 'Top-up' };
  expect(await run('addvalue', { mode: 'custom', customPricing })).toMatchObject({ data: { status: 'modal_shown' } });
  const [[{ pay }]] = jest.mocked(showTopUp).mock.calls as never as [[{ pay: (choice: object) => unknown }]];
  expect(await pay({ ...customPricing, amount: 20 })).toEqual({ status: 'success', result: RESULT });
  const [[{ order, config }]] = show.mock.calls;
  expect(order.display.totalPrice).toBe(order.payload.order.totalPrice);
  expect(config.availableMethods).toEqual([{ key: 'visa', type: 'card' }]);
});

it('sells a balance at the price that a page writes as a text', async () => {
  const salePrice = { value: '16' };
  await run('addvalue', { mode: 'fixed', pricings: [{ sku: 'top', unitPrice: '20', salePrice }] });
  expect(jest.mocked(showTopUp).mock.lastCall).toMatchObject([{ tiers: [{ sku: 'top', price: 16, savings: 20 }] }]);
});

it('lets nobody become staff by a code that anybody can write', async () => {
  const auth = { staffId: 'boss' };
  await run('authorize', { auth });
  await run('authorize', { auth }, { asker: { open: 'code' } });
  expect(await run('authorize', { auth }, { asker: { page: 'elsewhere' } })).toMatchObject({ success: false });
  expect(jest.mocked(showStaffCode).mock.calls.map(([{ staffId }]) => staffId)).toEqual(['boss', undefined]);
});

it('begins no payment that the person has not seen the amount of', async () => {
  jest.mocked(showPreview).mockResolvedValue(true);
  // As a link has it.
  await run('request', { totalPrice: '12' });
  await run('preview', { totalPrice: 12 });
  expect(show.mock.calls.map(([{ config }]) => config.mustPress)).toEqual([true, false]);
});

it('keeps nobody waiting for a payment that was left, and asks again for the same', async () => {
  show.mockImplementation(({ config }) => {
    config.onLeft();
    return new Promise(() => undefined);
  });
  const bill = { totalPrice: 12 };
  expect([await run('request', bill), await run('request', bill)]).toMatchObject(
    Array(2).fill({ success: true, data: { status: 'pending' } }),
  );
  expect(show).toHaveBeenCalledTimes(2);
});

it.each<[string, PlainObject, jest.Mock]>([
  ['request', { totalPrice: 12 }, show],
  ['preview', { totalPrice: 12 }, jest.mocked(showPreview)],
  ['requestpay', { totalPrice: 12 }, jest.mocked(showPreview)],
  ['addvalue', { mode: 'fixed', pricings: [{ sku: 'top', unitPrice: 20 }] }, jest.mocked(showTopUp)],
  ['authorize', {}, jest.mocked(showStaffCode)],
])('opens one sheet for a page’s button that is tapped twice: %s', async (action, data, sheet) => {
  let close: (answer?: unknown) => void = () => undefined;
  sheet.mockImplementation(() => new Promise((resolve) => (close = resolve)));
  const first = run(action, { ...data, idempotencyKey: 'a' });
  await until(() => sheet.mock.calls.length > 0);
  // Some have answered by now, and their sheet is still there.
  await settled();
  const second = run(action, { ...data, idempotencyKey: 'b' });
  await settled();
  expect(sheet).toHaveBeenCalledTimes(1);
  close(sheet === show ? { status: 'cancelled' } : undefined);
  expect(await second).toEqual(await first);
  await settled();
  void run(action, data);
  await until(() => sheet.mock.calls.length > 1);
  close(sheet === show ? { status: 'cancelled' } : undefined);
});

it('tells why the server moves no money', async () => {
  jest.mocked(showDialog).mockResolvedValue(1);
  sendPayment.mockRejectedValue(new AppError({ code: 'payment_insufficient_balance', statusCode: 402 }));
  await expect(run('send', { amount: 5, toMobile: '1' })).rejects.toMatchObject({
    code: 'payment_insufficient_balance',
    message: expect.stringMatching(/^Send payment failed: /),
  });
  const nowhere = runCommand(command, 'getorder', {}, {});
  await expect(nowhere).rejects.toThrow('getOrder failed: CardMaster context required');
});

it.each([
  ['addvalue', {}, /mode is required/],
  ['addvalue', { mode: 'fixed', pricings: [] }, /must be non-empty/],
  ['addvalue', { mode: 'custom', customPricing: { min: 0, max: 0, sku: 's', title: 't' } }, /bounds invalid/],
  ['send', { toMobile: '1' }, /amount is required/],
  ['send', { toMobile: '1', amount: -5 }, /greater than 0/],
  ['preview', { totalPrice: -5 }, /amount is required/],
  ['request', { totalPrice: 5, personId: 'ben' }, /Somebody else/],
  ['applepay', {}, /Use pay.request/],
])('refuses %s with %j', (action, data, reason) => expect(run(action, data)).rejects.toThrow(reason));
