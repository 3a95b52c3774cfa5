/** Whoever pays again for what they have left open pays once, also after a restart and on another phone. */
import { preparePayToJoinOrder } from '@/cards/join/payToJoinSale';
import { getCardMasterPricings } from '@/cards/pricings';
import { requireUnpaid } from '@/cards/purchase/paidElsewhere';
import type { CheckoutPayload } from '@/commerce/orders';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getValue, objectsIn } from '@/core/util/objects';
import type { PaymentMethod } from '@/payments/methods';
import type { PaymentOutcome, PaymentRequest } from '@/payments/request';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { reportPaid } from '../../../tools/backend/calls/commerce/orderDesk';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId } from '../../../tools/backend/world/people';
import {
  app,
  checkOut,
  itemsInBag,
  newCard,
  nextRedirect,
  ordersOf,
  PAYER,
  pay,
  restart,
  SHOP,
  services,
} from '../testing/payer';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({}));

const MUSEUM = masterId('lanternhall');
type Sold = Omit<PaymentRequest, 'config'>;

/** As the screen of a programme sells it. */
async function membership(): Promise<Sold> {
  const master = await services.cardMasterRepository.findById(MUSEUM);
  const [pricing] = master ? getCardMasterPricings(master) : [];
  if (!master || !pricing) throw new Error('The museum sells nothing');
  const sale = { master, personId: PAYER, membershipStatus: 'join', pricingName: 'join', pricing } as const;
  const { checkoutPayload: payload, brandName } = preparePayToJoinOrder(sale);
  return { order: { mode: 'orderpay', payload }, context: { masterId: MUSEUM, personId: PAYER, brandName } };
}

/** As a till's code asks for it. */
const bill = async (): Promise<Sold> => ({
  order: { mode: 'pay', id: 'bill-7', totalPrice: 36.5, currency: 'SGD' },
  context: { masterId: masterId('morrowbean'), payerCardId: SHOP, personId: PAYER },
});

async function payBy(type: string, { order, context }: Sold): Promise<PaymentOutcome> {
  const query = { cardMasterId: context.masterId, personId: PAYER, currency: 'SGD' };
  const listed = await services.paymentService.getAvailableMethods(query);
  const method = listed.find((one) => one.type === type) as PaymentMethod;
  const amount = order.mode === 'pay' ? order.totalPrice : order.payload.order.totalPrice;
  return services.paymentSheet.payWith([{ method, amount }], { order, context });
}

/** As another phone of hers sends it, of which this one knows nothing. */
async function payElsewhere({ order, type, ...payload }: CheckoutPayload, method = 'storedvalue'): Promise<void> {
  const headers = { authorization: `Bearer ${app.backend.signIn(PAYER)}`, 'content-type': 'application/json' };
  const intent = { cardId: cardId('lina', 'cinevane') };
  const payments = [{ method, amount: order.totalPrice, intent }];
  const body = JSON.stringify({ ...payload, type, order, payments });
  const address = `${app.backend.url}/cardmasters/${order.masterId}/orders/pay`;
  const reply = await fetch(address, { method: 'POST', headers, body });
  expect([reply.status, await reply.text()]).toEqual([200, expect.any(String)]);
}

describe('what another phone has ordered a moment ago', () => {
  const orderAgain = async () => {
    const bagData = (await services.bagService.getBagByName(SHOP, 'default'))?.toJSON();
    if (!bagData) throw new Error('No bag');
    return services.bagService.prepareCheckout({ cardId: SHOP, bagData, mode: 'orderpay', userId: PAYER });
  };
  const orderElsewhere = async (method?: string) => {
    const { payload, checkoutId } = await checkOut('cortado', 4.8);
    await services.bagService.cancelCheckout(checkoutId, 'Ordered on the other phone');
    await payElsewhere(payload, method);
    return payload.order.id;
  };

  it('has left the bag when this one is about to order', async () => {
    await orderElsewhere();
    expect(await itemsInBag()).toBe(1);
    await services.bagService.hearOfOrders();
    expect(await itemsInBag()).toBe(0);
  });

  it('is refused by the server where this one has heard nothing, and leaves the bag then', async () => {
    await orderElsewhere();
    const { checkoutId, ...checkout } = await orderAgain();
    await expect(pay({ checkoutId, ...checkout }, 'paynow')).rejects.toMatchObject({ code: 'order_price_mismatch' });
    await services.bagService.cancelCheckout(checkoutId, 'Refused');
    await services.bagService.hearOfOrders();
    expect([ordersOf('completed'), ordersOf('pending'), await itemsInBag()]).toEqual([1, 0, 0]);
  });

  it('leaves what was added meanwhile, whichever phone has ordered', async () => {
    const inBag = () => app.backend.records.live('widgetdata', PAYER).find(({ key }) => key === 'bag');
    const quantities = async () => {
      for (const model of ['Offer', 'WidgetData'] as const) await getSyncEngine().sync(model, { force: true });
      const here = (await services.bagService.getBagByName(SHOP, 'default'))?.items ?? [];
      const [there] = objectsIn(getValue(inBag(), 'data.bags'));
      return [here, objectsIn(there?.items)].map((lines) => lines.map(({ quantity }) => quantity));
    };
    await orderElsewhere();
    const [line] = (await services.bagService.getBagByName(SHOP, 'default'))?.items ?? [];
    await services.bagService.updateItemQuantity(SHOP, 'default', line?.id ?? '', 3);
    await services.bagService.hearOfOrders();
    expect(await quantities()).toEqual([[2], [2]]);

    await services.bagService.refresh(SHOP, 'default');
    const checkout = await orderAgain();
    const text = JSON.stringify(inBag()).replace('"quantity":2', '"quantity":5');
    app.backend.records.put(JSON.parse(text), PAYER);
    const paid = await pay(checkout, 'storedvalue');
    await services.bagService.finalizeCheckout(checkout.checkoutId, paid);
    expect(await quantities()).toEqual([[3], [3]]);
  });

  it('is paid once when the other one’s payment is still open', async () => {
    const orderId = await orderElsewhere('paynow');
    expect(await pay(await orderAgain(), 'storedvalue')).toMatchObject({ success: true });
    reportPaid(app.backend, orderId);
    expect([ordersOf('completed'), ordersOf('cancelled')]).toEqual([1, 1]);
  });

  it('is a membership that nobody buys twice', async () => {
    const { order } = await membership();
    if (order.mode === 'orderpay') await payElsewhere(order.payload, 'manual');
    await expect(requireUnpaid({ masterId: MUSEUM })).rejects.toThrow('another phone');
    expect(await payBy('paynow', await membership())).toMatchObject({ status: 'failed' });
    expect(app.backend.records.live('card', PAYER).filter((card) => card.masterId === MUSEUM)).toHaveLength(1);
  });
});

describe.each([
  { what: 'a membership', sold: membership },
  { what: 'a bill at a till', sold: bill },
])('$what that is open when the app ends', ({ sold }) => {
  const shown = jest.fn();
  beforeAll(() => void bus.on(Events.PAYMENT_RECOVERY_STARTED, shown));

  beforeEach(async () => {
    shown.mockClear();
    standIns.playPayments({ card: { paymentMethodId: 'pm_1', brand: 'Visa', last4: '4242' } });
    await services.paymentService.setupPaymentMethod(newCard);
    const isAtBank = nextRedirect();
    void payBy('paynow', await sold());
    await isAtBank;
    await restart();
  });

  it('is ended when somebody pays anew, and paid once', async () => {
    const [{ id } = { id: '' }] = app.backend.records.live('purchase', PAYER);
    expect(await payBy('card', await sold())).toMatchObject({ status: 'success' });
    reportPaid(app.backend, id);
    expect([ordersOf('completed'), ordersOf('cancelled'), services.openOrders.count]).toEqual([1, 1, 0]);
  });

  it('is not paid a second time once the bank has said yes', async () => {
    const [{ id } = { id: '' }] = app.backend.records.live('purchase', PAYER);
    reportPaid(app.backend, id);
    const told = jest.fn();
    bus.on(Events.PAYMENT_RECOVERY_COMPLETED, told);
    expect(await payBy('card', await sold())).toEqual({ status: 'cancelled' });
    expect(told.mock.calls).toMatchObject([[{ success: true }]]);
    expect([ordersOf('completed'), services.openOrders.count]).toEqual([1, 0]);
  });

  it('holds back a second payment as long as nobody can say what became of it', async () => {
    app.backend.faults.add({ call: 'Card.orderStatus', fault: { kind: 'status', status: 500 } });
    expect(await payBy('card', await sold())).toEqual({ status: 'cancelled' });
    expect([ordersOf('completed'), ordersOf('pending')]).toEqual([0, 1]);
    app.backend.faults.clear();
    expect(await payBy('card', await sold())).toMatchObject({ status: 'success' });
    expect([ordersOf('completed'), ordersOf('pending')]).toEqual([1, 0]);
  });

  it('is shown as waiting for the person, who can end it', async () => {
    services.pendingPayments.followLeft();
    await until(() => shown.mock.calls.length > 0);
    const [[{ pending, left }]] = shown.mock.calls;
    expect([left, await services.pendingPayments.end(pending.orderId)]).toEqual(['open', 'cancelled']);
    expect([ordersOf('cancelled'), services.openOrders.count]).toEqual([1, 0]);
  });
});
