/** Payments whose person has left: signed out, or ended the app before anybody had answered. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { toHoldLeg, toHoldOrder } from '@/payments/machine/order';
import type { PaymentMethod } from '@/payments/methods';
import { PaymentService } from '@/payments/paymentService';
import { reportPaid } from '../../../tools/backend/calls/commerce/orderDesk';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId } from '../../../tools/backend/world/people';
import { LogoutService } from '../signOut';
import {
  amountOf,
  app,
  checkOut,
  legOf,
  methodOf,
  methods,
  PAID,
  PAYER,
  pay,
  restart,
  SHOP,
  services,
  start,
  state,
  UNPAID,
} from '../testing/payer';
import { commerce } from './areas/commerce';
import { resetPartyBootstrap } from './bootstrap';
import { disposePartyServices } from './disposal';

describe('a payment that is open when its person signs out', () => {
  const payByCode = async (): Promise<string> => {
    const till = new PaymentService(services, async () => undefined);
    const { payload, checkoutId } = await checkOut();
    const bag = { cardId: SHOP, bagName: 'default', checkoutId };
    const legs = [legOf(await methodOf('paynow'), payload.order.totalPrice)];
    const sent = await till.processOrderPayment(payload, legs, payload.order.masterId, bag);
    expect(sent).toMatchObject({ status: 'processing' });
    till.dispose();
    services.bagService.leaveCheckout(checkoutId);
    return payload.order.id;
  };
  const signOutAndIn = async (meanwhile = (): void => undefined): Promise<void> => {
    await LogoutService.flush();
    await disposePartyServices();
    await LogoutService.logout();
    resetPartyBootstrap();
    meanwhile();
    await app.signIn('lina');
    await start();
  };

  it('is ended, so that the bag can be paid anew', async () => {
    const orderId = await payByCode();
    await signOutAndIn(() => reportPaid(app.backend, orderId));
    expect(await state()).toEqual(UNPAID);
  });

  it('stands when the bank has said yes first', async () => {
    reportPaid(app.backend, await payByCode());
    await signOutAndIn();
    expect(await state()).toEqual(PAID);
  });

  it('empties the bag at the next sign-in when it could not be ended, and was paid', async () => {
    const orderId = await payByCode();
    app.backend.faults.add({ call: 'Cards.orderCancel', times: 20, fault: { kind: 'status', status: 503 } });
    await signOutAndIn(() => {
      app.backend.faults.clear();
      reportPaid(app.backend, orderId);
    });
    const end = commerce.begin.synced(services);
    await until(async () => (await state())[2] === 0);
    end();
    expect(await state()).toEqual(PAID);
  });

  it('is not paid again when the bank says yes only after the next sign-in', async () => {
    const orderId = await payByCode();
    app.backend.faults.add({ call: 'Cards.orderCancel', times: 20, fault: { kind: 'status', status: 503 } });
    await signOutAndIn(() => app.backend.faults.clear());
    expect((await state())[2]).toBe(1);
    reportPaid(app.backend, orderId);
    await services.bagService.hearOfOrders();
    expect(await state()).toEqual(PAID);
  });
});

describe('a payment during which the app ends', () => {
  const BALANCE = cardId('lina', 'cinevane');
  const balance = () => amountOf(app.backend.records.find('card', BALANCE)?.row.storedValue);
  const payWithBalance = async () => void pay(await checkOut(), 'storedvalue').catch(() => undefined);
  const holdAtMachine = async () => {
    const [method] = (await methods()).filter(({ key }) => key === BALANCE);
    const machine = { id: 'UM-0417', type: 'vending' };
    const to = {
      machine,
      amount: 10,
      currency: 'SGD',
      cardId: SHOP,
      masterId: masterId('morrowbean'),
      personId: PAYER,
    };
    const request = { ...to, methods: [], mustConfirm: false, isFast: false };
    const legs = [toHoldLeg(request, method as PaymentMethod)];
    void services.paymentService.processOrderPayment(toHoldOrder(request), legs, to.masterId).catch(() => undefined);
  };
  const transfer = async () => {
    const sent = {
      masterId: masterId('cinevane'),
      personId: PAYER,
      cardId: BALANCE,
      amount: 10,
      toMobile: '+6591234567',
    };
    void services.paymentService.sendPayment(sent).catch(() => undefined);
  };
  const heard = (event: 'PAYMENT_RECOVERY_STARTED' | 'PAYMENT_RECOVERY_COMPLETED') => {
    const listener = jest.fn();
    bus.on<string>(Events[event], listener);
    return listener;
  };

  it.each([
    { what: 'an order', begin: payWithBalance, call: 'Cards.orderPay', isDone: true, left: 9.6 },
    { what: 'an order that never arrived', begin: payWithBalance, call: 'Cards.orderPay', isDone: false, left: 30 },
    { what: 'a machine’s door', begin: holdAtMachine, call: 'Cards.orderPay', isDone: true, left: 20 },
    { what: 'a balance that is sent', begin: transfer, call: 'Cards.paySend', isDone: true, left: 20 },
  ])('is told of at the next start, once: $what', async ({ begin, call, isDone, left }) => {
    const over = new AbortController();
    const late = { kind: 'delay', when: 'after', ms: 60_000, over: over.signal } as const;
    app.backend.faults.add({ call, times: 1, fault: isDone ? late : { kind: 'silence' } });
    await begin();
    await until(() => app.backend.received(call).length > 0);
    if (isDone) await until(() => balance() < 30);
    await restart();
    over.abort();
    const told = heard('PAYMENT_RECOVERY_COMPLETED');
    services.pendingPayments.followLeft();
    await until(() => told.mock.calls.length > 0);
    await restart();
    services.pendingPayments.followLeft();
    await services.pendingPayments.resume();
    expect(told.mock.calls).toMatchObject([[{ success: isDone, pending: { totalPrice: expect.any(Number) } }]]);
    // What was bought comes along: a new card is accepted then.
    expect(told.mock.calls[0][0].result.syncData?.length > 0).toBe(isDone && call === 'Cards.orderPay');
    expect([balance(), services.openOrders.count]).toEqual([left, 0]);
  });

  it('is called open as long as the server can’t say', async () => {
    app.backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'silence' } });
    await payWithBalance();
    await until(() => app.backend.received('Cards.orderPay').length > 0);
    await restart();
    app.backend.faults.add({ call: 'Card.orderStatus', fault: { kind: 'status', status: 503 } });
    const [open, told] = [heard('PAYMENT_RECOVERY_STARTED'), heard('PAYMENT_RECOVERY_COMPLETED')];
    services.pendingPayments.followLeft();
    await until(() => open.mock.calls.length > 0);
    app.backend.faults.clear();
    await until(() => told.mock.calls.length > 0);
    expect([open, told].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });
});
