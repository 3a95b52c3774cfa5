/** Payments whose person has left: signed out, or ended the app before anybody had answered. */
import { until } from '@/core/testing/until';
import { PaymentService } from '@/payments/paymentService';
import { reportPaid } from '../../../tools/backend/calls/commerce/orderDesk';
import { LogoutService } from '../signOut';
import { app, checkOut, legOf, methodOf, PAID, SHOP, services, start, state, UNPAID } from '../testing/payer';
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
});
