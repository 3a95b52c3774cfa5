/** Payments on a bank's page or in another app, from which people may never come back. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { PaymentService } from '@/payments/paymentService';
import { standIns } from '@/platform/standIns';
import { reportPaid } from '../../../tools/backend/calls/commerce/orderDesk';
import { masterId } from '../../../tools/backend/world/cardMasters';
import {
  app,
  type Checkout,
  checkOut,
  comeBack,
  legOf,
  methodOf,
  nextRedirect,
  PAID,
  pay,
  recovery,
  restart,
  SHOP,
  services,
  start,
  state,
  UNPAID,
} from '../testing/payer';
import { resetPartyBootstrap } from './bootstrap';
import { disposePartyServices } from './disposal';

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
