/** Cards that are kept for paying: what is held on them, and what is paid with them while nobody looks. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { PaymentMethod } from '@/payments/methods';
import type { PaymentLeg } from '@/payments/payment';
import { standIns } from '@/platform/standIns';
import {
  app,
  checkOut,
  legOf,
  methodOf,
  newCard,
  ordersOf,
  PAID,
  PAYER,
  restart,
  SHOP,
  services,
  state,
  UNPAID,
} from '../testing/payer';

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
