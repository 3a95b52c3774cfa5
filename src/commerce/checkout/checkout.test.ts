/** From the bag to the order, against a backend that works out every price itself. */
import { messageOr } from '@/core/errors/caught';
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { WidgetDataType } from '@/data/repositories/widgetData';
import { selectIsGloballyLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import type { PaymentMethod } from '@/payments/methods';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { partOf } from '../../../tools/backend/records';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { worldId } from '../../../tools/backend/world/ids';
import { menuOf } from '../../../tools/backend/world/products';
import { fromBag, toCheckoutPayload } from '../orders';
import { RandomShop, randomFrom } from '../testing/randomBags';
import { startTestShop, type TestShop } from '../testing/testShop';
import type { CheckoutResult, PreparedCheckout } from './checkout';
import { membershipsAskedFor } from './membership';

const BAG = 'default';
let shop: TestShop;

beforeAll(() => globalI18nManager.init());

const add = (item: PlainObject) => shop.bags.addItem(shop.cardId, BAG, item);
const LARGE = {
  title: 'Size',
  values: [
    { title: 'large', price: 1.2, selected: true },
    { title: 'regular', price: 0 },
  ],
};
const flatWhite = { sku: 'flatwhite', variantId: 'flatwhite', title: 'Flat white', unitPrice: 5.4, quantity: 2 };
const atCounter = { type: 'pickup', pickupType: 'store', location: { id: 'counter', name: 'Counter' } } as const;
const ramen = { sku: 'shoyu', variantId: 'shoyu', title: 'Shoyu ramen', unitPrice: 14, quantity: 2 };

async function prepare(): Promise<PreparedCheckout> {
  const { bags, cardId, personId } = shop;
  const bag = await bags.refresh(cardId, BAG);
  if (!bag) throw new Error('No bag');
  return bags.prepareCheckout({ cardId, bagData: bag.toJSON(), mode: 'orderpay', userId: personId });
}
const contents = async () => (await shop.bags.getBagByName(shop.cardId, BAG))?.items.map(({ title }) => title);
const purchases = () => shop.backend.records.live('purchase', shop.personId).map(({ id, status }) => ({ id, status }));
const ordersOf = async () => (await shop.orders.getOrdersForCard(shop.cardId)).map(({ id }) => id);

describe('an order that nobody pays here', () => {
  beforeEach(async () => {
    shop = await startTestShop('umaroku');
    await add(ramen);
  });

  it('reaches the kitchen, uses up its offer and leaves an empty bag', async () => {
    const { checkoutId, decision, payload } = await prepare();
    expect(decision).toMatchObject({ type: 'free', skipPayment: true, totalPrice: 23 });
    await expect(add(ramen)).rejects.toMatchObject({ code: 'bag_locked' });

    const [result, again] = await Promise.all([checkoutId, checkoutId].map((id) => shop.bags.executeCheckout(id)));
    expect(result).toMatchObject({ success: true, orderId: payload.order.id, finalAmount: 23, discountAmount: 5 });
    expect(again).toBe(result);
    expect(purchases()).toEqual([{ id: payload.order.id, status: 'completed' }]);
    expect([await contents(), await ordersOf()]).toEqual([[], [payload.order.id]]);
    const [offerId] = payload.order.discounts.map((discount) => discount.offerId);
    await until(() => shop.backend.records.find('offer', offerId ?? '')?.row.state === 'redeemed');
    const told = [Events.ORDER_CREATED, Events.BAG_CLEARED, Events.CHECKOUT_COMPLETED, Events.BAG_CHECKOUT];
    const heard = shop.heard().map(({ event }) => event);
    expect(heard.filter((event) => told.some((name) => name === event))).toEqual(told);
    expect(shop.bags.isLocked(shop.cardId)).toBe(false);
  });

  it.each([
    ['after the work', 'after' as const, true],
    ['before it', 'before' as const, false],
  ])('is asked about when the connection breaks %s', async (_case, when, isOrdered) => {
    shop.backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when } });
    const { checkoutId, payload } = await prepare();
    const result: CheckoutResult | Error = await shop.bags.executeCheckout(checkoutId).catch((cause) => cause);
    if (isOrdered) expect(result).toMatchObject({ success: true });
    else expect(result).toMatchObject({ code: 'network_offline' });
    expect(purchases()).toEqual([{ id: payload.order.id, status: isOrdered ? 'completed' : 'cancelled' }]);
    expect(await contents()).toEqual(isOrdered ? [] : ['Shoyu ramen']);

    if (isOrdered) return;
    const next = await prepare();
    expect(await shop.bags.executeCheckout(next.checkoutId)).toMatchObject({ success: true });
    expect(purchases().map(({ status }) => status)).toEqual(['cancelled', 'completed']);
  });

  it('is cancelled for the guest who has ordered it', async () => {
    const { bags, backend, cardId, personId } = shop;
    backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when: 'before' } });
    const bagData = (await bags.refresh(cardId, BAG, 'test', { guest: true }))?.toJSON();
    if (!bagData) throw new Error('No bag');
    const { checkoutId } = await bags.prepareCheckout({
      ...{ cardId, bagData, mode: 'orderpay', userId: personId },
      guest: true,
    });
    await expect(bags.executeCheckout(checkoutId)).rejects.toMatchObject({ code: 'network_offline' });
    const cancelled = backend.received('Cards.orderCancel').map(({ fields }) => fields.personId);
    expect([...new Set(cancelled)]).toEqual(['guest']);
  });

  it('is settled after the app was killed: the offer is used once, the bag is empty', async () => {
    shop.backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when: 'after' } });
    shop.backend.faults.add({ call: 'Card.orderStatus', fault: { kind: 'drop', when: 'before' } });
    const { checkoutId, payload } = await prepare();
    void shop.bags.executeCheckout(checkoutId).catch(() => undefined);
    await until(() => shop.backend.received('Card.orderStatus').length > 0);
    shop = shop.restart();
    expect(shop.bags.isLocked(shop.cardId, BAG)).toBe(true);
    shop.backend.faults.clear();
    await shop.openOrders.settleAll();
    expect(shop.heard(Events.UI_TOAST_SHOW)).toMatchObject([{ data: { message: 'Your order is in' } }]);
    expect([await contents(), await ordersOf()]).toEqual([[], [payload.order.id]]);
    const [offerId] = payload.order.discounts.map((discount) => discount.offerId);
    await until(() => shop.backend.records.find('offer', offerId ?? '')?.row.state === 'redeemed');
    expect(shop.backend.received('Offer.redeem')).toHaveLength(1);
    expect(shop.bags.isLocked(shop.cardId)).toBe(false);
  });

  it.each([
    ['the answer comes', () => undefined],
    ['the app was killed', () => shop.restart()],
  ])('leaves in the bag what another phone has put there before %s', async (_case, meanwhile) => {
    const { backend, bags, cardId, personId } = shop;
    backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when: 'after' } });
    backend.faults.add({ call: 'Card.orderStatus', fault: { kind: 'drop', when: 'before' } });
    const { checkoutId } = await prepare();
    await getSyncEngine().sync('WidgetData');
    void bags.executeCheckout(checkoutId).catch(() => undefined);
    await until(() => backend.received('Card.orderStatus').length > 0);

    const row = backend.records.live('widgetdata', personId).find(({ key }) => key === WidgetDataType.BAG);
    if (!row) throw new Error('No bag');
    const [bag] = objectsIn(getValue(row, 'data.bags'));
    const items = objectsIn(bag?.items);
    const added = { ...items[0], id: 'gyoza', title: 'Gyoza' };
    backend.records.put({ ...row, data: { bags: [{ ...bag, items: [...items, added] }] } }, personId);
    await getSyncEngine().sync('WidgetData');
    expect(await contents()).toEqual(['Shoyu ramen', 'Gyoza']);

    shop = meanwhile() ?? shop;
    backend.faults.clear();
    await shop.openOrders.settleAll();
    await until(async () => !shop.bags.isLocked(cardId));
    expect(await contents()).toEqual(['Gyoza']);
  });

  it('leaves in the bag how many more another phone has wanted of a thing meanwhile', async () => {
    const { backend, bags, personId } = shop;
    const { checkoutId } = await prepare();
    await getSyncEngine().sync('WidgetData');
    const row = () => backend.records.live('widgetdata', personId).find(({ key }) => key === WidgetDataType.BAG);
    const [bag] = objectsIn(getValue(row(), 'data.bags'));
    const [line] = objectsIn(bag?.items);
    const items = [{ ...line, quantity: Number(line?.quantity) + 1 }];
    backend.records.put({ ...row(), data: { bags: [{ ...bag, items }] } } as never, personId);
    await bags.executeCheckout(checkoutId);
    await getSyncEngine().sync('WidgetData');
    expect(getValue(row(), 'data.bags')).toMatchObject([{ items: [{ id: line?.id, quantity: 1 }] }]);
  });

  it.each([
    ['after', 'Your order is in'],
    ['before', "The order didn't go through. Please try again."],
  ] as const)('tells whoever has left it how it ends: the line broke %s the work', async (when, message) => {
    const { backend, bags, cardId, openOrders } = shop;
    backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when } });
    backend.faults.add({ call: 'Card.orderStatus', fault: { kind: 'drop', when: 'before' } });
    const { checkoutId, payload } = await prepare();
    const end = bags.executeCheckout(checkoutId).catch((cause: unknown) => cause);
    await until(() => backend.received('Card.orderStatus').length > 0);
    bags.leaveCheckout(checkoutId);
    expect([bags.isLocked(cardId, BAG), bags.findOpenPayment(cardId, BAG)]).toEqual([true, undefined]);
    const settled = openOrders.untilSettled(payload.order.id);
    backend.faults.clear();
    await Promise.all([end, settled]);
    expect(shop.heard(Events.UI_TOAST_SHOW)).toMatchObject([{ data: { message } }]);
    expect(bags.isLocked(cardId, BAG)).toBe(false);
  });

  it('says what the person can mend, and keeps the bag', async () => {
    const details = { items: [{ sku: 'shoyu', quantity: 1 }] };
    const fault = { kind: 'status', status: 409, code: 'item_no_stock', details } as const;
    shop.backend.faults.add({ call: 'Cards.order', fault });
    const { checkoutId } = await prepare();
    const result = await shop.bags.executeCheckout(checkoutId);
    expect(result).toMatchObject({ success: false, discountAmount: 0, errors: [{ code: 'item_no_stock' }] });
    expect(getValue(result.errors[0]?.details, 'responseData.error.details')).toEqual(details);
    expect([await contents(), shop.openOrders.findByBag(shop.cardId)]).toEqual([['Shoyu ramen'], []]);
  });

  it('finds the new price in the bag when the shop has refused the old one', async () => {
    const { backend, bags } = shop;
    const product = menuOf('umaroku').find(({ sku }) => sku === 'shoyu');
    backend.records.put({ id: String(product?.id), _model: 'product', unitPrice: 15 }, null);
    const refused = bags.executeCheckout((await prepare()).checkoutId);
    await expect(refused).rejects.toMatchObject({ code: 'order_price_mismatch' });
    await until(async () => (await bags.getBagByName(shop.cardId, BAG))?.totalPrice === 25);
    expect(await bags.executeCheckout((await prepare()).checkoutId)).toMatchObject({ success: true, finalAmount: 25 });
  });

  it('is what the person last saw, or none', async () => {
    const { bags, cardId, personId } = shop;
    const seen = (await bags.refresh(cardId, BAG))?.toJSON();
    if (!seen) throw new Error('No bag');
    await add(ramen);
    const order = { cardId, bagData: seen, mode: 'orderpay', userId: personId } as const;
    await expect(bags.prepareCheckout(order)).rejects.toMatchObject({ code: 'order_price_mismatch' });
    expect(bags.isLocked(cardId)).toBe(false);
    // An addition that waits for its turn comes too late for a checkout that has begun.
    const bagData = (await bags.refresh(cardId, BAG))?.toJSON() ?? seen;
    const [first, late] = await Promise.allSettled([bags.prepareCheckout({ ...order, bagData }), add(ramen)]);
    expect([first.status, late.status]).toContain('rejected');
    expect((await bags.getBagByName(cardId, BAG))?.itemCount).toBe(first.status === 'fulfilled' ? 4 : 6);
  });

  it('is given up without a trace, and can’t be twice', async () => {
    const { checkoutId } = await prepare();
    await shop.bags.cancelCheckout(checkoutId, 'changed my mind');
    await expect(shop.bags.cancelCheckout(checkoutId, 'again')).rejects.toMatchObject({ code: 'bag_not_found' });
    await add(ramen);
    expect(purchases()).toEqual([]);
  });

  it('is not sent without a network, and stays in the bag', async () => {
    const { checkoutId } = await prepare();
    standIns.goOffline();
    await until(() => !NetworkMonitor.isNetworkAvailable());
    await expect(shop.bags.executeCheckout(checkoutId)).rejects.toMatchObject({ code: 'network_offline' });
    expect([shop.backend.received('Cards.order'), shop.openOrders.count]).toEqual([[], 0]);
    expect(await contents()).toEqual(['Shoyu ramen']);
  });

  it('is not sent when its time has passed', async () => {
    const minTime = new Date(Date.now() + 60_000);
    const scheduledRange = { minTime, maxTime: new Date(Date.now() + 600_000) };
    await shop.bags.updateFulfillment(shop.cardId, BAG, { ...atCounter, scheduledRange });
    const late = await prepare();
    const clock = jest.spyOn(Date, 'now').mockReturnValue(minTime.getTime() + 1);
    await expect(shop.bags.executeCheckout(late.checkoutId)).rejects.toMatchObject({ code: 'fulfillment_expired' });
    clock.mockRestore();
    expect(shop.backend.received('Cards.order')).toEqual([]);
  });

  it('is for members only where the shop says so', async () => {
    const { backend, cardId, bags } = shop;
    const requireCard = async (id: string) => {
      const bagPolicy = { payments: { enabled: false }, checkout: { requires: { cardMasterIds: [id] } } };
      backend.records.put({ id: masterId('umaroku'), _model: 'cardmaster', bagPolicy }, null);
      await getSyncEngine().sync('CardMaster');
    };
    await requireCard(worldId('cardmaster', 'club'));
    const refused = await prepare().catch((cause) => cause);
    expect(membershipsAskedFor(refused)).toHaveLength(1);
    expect([bags.isLocked(cardId), shop.heard(Events.MEMBERSHIP_REQUIRED).length]).toEqual([false, 1]);
    await requireCard(masterId('umaroku'));
    expect(await bags.executeCheckout((await prepare()).checkoutId)).toMatchObject({ success: true });
  });

  it('can be sent without a screen, which nothing disturbs meanwhile', async () => {
    const { bags, cardId } = shop;
    const isHeld = () => selectIsGloballyLocked(store.getState());
    const checkoutId = await bags.initiateCheckout(cardId, BAG, { fulfillmentMethod: atCounter });
    expect([isHeld(), bags.getCheckoutStatus(checkoutId)?.state]).toEqual([true, 'initiated']);
    expect(bags.getOrderData(checkoutId)).toMatchObject({ totalPrice: 23, fulfillment: { type: 'pickup' } });
    expect(shop.heard(Events.CHECKOUT_INITIATED)).toMatchObject([{ data: { checkoutId, totalAmount: 23 } }]);
    expect(await bags.executeCheckout(checkoutId)).toMatchObject({ success: true, finalAmount: 23 });
    expect([isHeld(), bags.getCheckoutStatus(checkoutId)]).toEqual([false, null]);

    await expect(bags.initiateCheckout(cardId)).rejects.toMatchObject({ message: 'Cannot checkout empty bag' });
    await add(ramen);
    const paymentMethod = { type: 'grabpay' } as PaymentMethod;
    await expect(bags.initiateCheckout(cardId, BAG, { paymentMethod, fulfillmentMethod: atCounter })).rejects.toThrow(
      'Payment method grabpay is not supported',
    );
    await bags.lockBag(cardId, BAG);
    await expect(bags.initiateCheckout(cardId)).rejects.toMatchObject({ code: 'bag_locked' });
    await bags.unlockBag(cardId, BAG);
    standIns.goOffline();
    await until(() => !NetworkMonitor.isNetworkAvailable());
    const offline = await bags.initiateCheckout(cardId, BAG, { fulfillmentMethod: atCounter });
    await expect(bags.executeCheckout(offline)).rejects.toMatchObject({ code: 'network_offline' });
    expect([isHeld(), shop.heard(Events.UI_NETWORK_REQUIRED).length]).toEqual([false, 1]);
  });
});

describe('an order that is paid', () => {
  const pay = async ({ order, ...about }: PreparedCheckout['payload'], payments: readonly object[]) => {
    const { idempotencyKey, ...body } = { ...about, order, payments, masterId: order.masterId };
    return shop.service.call('Cards', 'orderPay', body, { idempotencyKey, retry: false });
  };

  beforeEach(async () => {
    shop = await startTestShop('morrowbean');
    await add({ ...flatWhite, options: [LARGE] });
    await add({
      sku: 'morningbun',
      variantId: 'morningbun',
      title: 'Morning bun',
      unitPrice: 4.2,
      quantity: 3,
      tags: ['Bakery'],
    });
    await add({ sku: 'huila', variantId: 'huila', title: 'Huila, 250 g', unitPrice: 24, tags: ['beans'] });
  });

  it('adds up for the server, too, with a delivery and its discounts', async () => {
    const { bags, cardId } = shop;
    const addressParts = { street: 'Eng Hoon St', postCode: '160055', city: 'Singapore', country: 'SG' };
    await bags.updateFulfillment(cardId, BAG, { type: 'deliver', address: '78 Eng Hoon St, 160055', addressParts });
    await bags.setAddon(cardId, BAG, {
      price: 1.5,
      items: [{ variantId: 'cup', sku: 'cup', title: 'Cup', quantity: 1, unitPrice: 1.5, price: 1.5 }],
    });
    const { checkoutId, decision, payload } = await prepare();
    const { order } = payload;
    expect(order.fulfillment).toMatchObject({ price: 4.5, destination: { postCode: '160055', country: 'SG' } });
    expect(decision.type).toBe('paid');
    expect(order.totalDiscounts).toBe(9);

    const reply = await pay(payload, [{ method: 'card', amount: order.totalPrice }]);
    expect(getValue(reply, 'payment.intent.status')).toBe('completed');
    await bags.finalizeCheckout(checkoutId, reply);
    expect(await contents()).toEqual([]);
    expect(await bags.finalizeCheckout(checkoutId, reply)).toMatchObject({ success: true });
    expect(shop.heard(Events.CHECKOUT_COMPLETED)).toHaveLength(1);
    expect(await ordersOf()).toEqual([order.id]);
  });

  it.each([true, false])('adds up for the server, whatever is in the bag (taxes included: %s)', async (taxIncluded) => {
    const { bags, backend, cardId, personId } = shop;
    const commerce = { taxIncluded, taxes: [{ rate: 0.09 }, { rate: 0.015 }] };
    backend.records.put({ id: masterId('morrowbean'), _model: 'cardmaster', commerce }, null);
    await getSyncEngine().sync('CardMaster');
    const [model] = backend.records.live('offer', personId).filter((offer) => offer.cardId === cardId);
    const menu = menuOf('morrowbean').filter(({ inventory }) => Number(inventory) > 100);
    const seed = Date.now() % 1_000_000;
    const names: string[] = [];
    for (let round = 0; round < 25; round += 1) {
      const random = new RandomShop(randomFrom(seed + round), { code: 'SGD', precision: 2 });
      for (const [at, { id = '', discount }] of random.some(4, (number) => random.offer(number)).entries()) {
        const qualifiers = { entitled: random.chance(0.5) ? { tags: 'coffee' } : {} };
        // No gifts: the shop has none.
        const entitled = { ...partOf(discount ?? {}, 'entitled'), items: [] };
        const rules = { ...discount, id: worldId('discount', `${round}.${at}`), name: id, qualifiers, entitled };
        const ids = { id: worldId('offer', `${round}.${at}`), masterId: worldId('offermaster', `${round}.${at}`) };
        backend.records.put({ _model: 'offer', ...model, ...ids, kind: 'discount', discount: rules }, personId);
      }
      await getSyncEngine().sync('Offer');
      await bags.clearBag(cardId, BAG);
      for (const { id: _id, options, ...product } of random.shuffled(menu).slice(0, random.upTo(5))) {
        const choose = (value: PlainObject) => ({ ...value, selected: random.chance(0.4) });
        const groups = objectsIn(options).map((group) => ({ ...group, values: objectsIn(group.values).map(choose) }));
        await add({ ...product, quantity: random.upTo(3), options: groups });
      }
      const addressParts = { street: 'Eng Hoon St', postCode: random.oneOf(['160055', '440011']), country: 'SG' };
      if (random.chance(0.5))
        await bags.updateFulfillment(cardId, BAG, { type: 'deliver', address: 'x', addressParts });
      const { checkoutId, payload } = await prepare();
      const { totalPrice, discounts } = payload.order;
      names.push(...discounts.map(({ name }) => name));
      const payments = totalPrice > 0 ? [{ method: 'card', amount: totalPrice }] : [];
      await pay(payload, payments).catch((cause) => {
        throw new Error(`The bag of seed ${seed + round}: ${messageOr(cause)}`);
      });
      await bags.finalizeCheckout(checkoutId);
    }
    expect(names.filter((name) => name.startsWith('offer-')).length).toBeGreaterThan(5);
  });

  it('can be paid before the shop hears of it', async () => {
    const { order } = (await prepare()).payload;
    const { cardId, orders, personId } = shop;
    const payments = [{ method: 'card', amount: order.totalPrice }];
    await orders.createOrderWithPayment(order.masterId, personId, order, payments, 'product');
    expect([await orders.getPaidOrders(cardId), await orders.getActiveOrders(cardId)]).toMatchObject([
      [{ id: order.id }],
      [],
    ]);
  });

  it('is refused when it lists an offer more often than that can be used', async () => {
    const { payload } = await prepare();
    const { discounts } = payload.order;
    const order = { ...payload.order, discounts: [...discounts, ...discounts] };
    await expect(pay({ ...payload, order }, [{ method: 'card', amount: order.totalPrice }])).rejects.toMatchObject({
      code: 'discount_cannot_use',
    });
  });

  it('is refused when the phone has worked out another price', async () => {
    const { payload } = await prepare();
    const cheaper = { ...payload, order: { ...payload.order, totalPrice: payload.order.totalPrice - 0.01 } };
    const refused = pay(cheaper, [{ method: 'card', amount: cheaper.order.totalPrice }]);
    await expect(refused).rejects.toMatchObject({ code: 'order_price_mismatch' });
  });

  it('is looked into before its bag is changed, and takes the person’s money once', async () => {
    const { cardId, personId } = shop;
    const bag = (await shop.bags.refresh(cardId, BAG))?.toJSON();
    if (!bag) throw new Error('No bag');
    const order = fromBag({ bag, cardId, personId });
    const payload = toCheckoutPayload({ order, cardId, capture: true });
    const note = { orderId: order.id, masterId: masterId('morrowbean'), personId, cardId, bagName: BAG };
    const sentAt = new Date().toISOString();
    shop.openOrders.note({ ...note, total: order.totalPrice, currency: 'SGD', sentAt, correlationId: 'grabpay-1' });
    await pay(payload, [{ method: 'grabpay', amount: order.totalPrice }]);
    shop = shop.restart();
    // They may still be paying in the other app.
    expect(await shop.openOrders.settle(order.id)).toBe('open');
    // Whoever goes on shopping doesn't want to pay there any more.
    await add(flatWhite);
    expect(purchases()).toEqual([{ id: order.id, status: 'cancelled' }]);
    expect(shop.bags.isLocked(cardId)).toBe(false);
  });

  it('is known as cancelled after a restart where it was a bill, which is asked for again by its name', async () => {
    const { personId } = shop;
    const note = { orderId: 'bill', masterId: masterId('morrowbean'), personId, total: 8, currency: 'SGD' };
    shop.openOrders.note({ ...note, isPlainPayment: true, sentAt: new Date().toISOString() });
    expect(await shop.openOrders.settle('bill', { isWanted: true })).toBe('cancelled');
    shop = shop.restart();
    expect(['bill', 'other'].map((id) => shop.openOrders.isCancelled(id))).toEqual([true, false]);
  });
});

it.each([
  ['puts more into it', () => add(ramen)],
  ['checks out anew', () => prepare()],
])('gives a bag back to whoever has closed its payment and %s: that ends it, and they hear so', async (_, goOn) => {
  const told = jest.fn();
  const stop = onSystemEvent(Events.UI_TOAST_SHOW, told);
  shop = await startTestShop('umaroku');
  await add(ramen);
  const { checkoutId, payload } = await prepare();
  const { order } = payload;
  const about = { orderId: order.id, masterId: order.masterId, personId: shop.personId, cardId: shop.cardId };
  const sentAt = new Date().toISOString();
  shop.openOrders.note({ ...about, bagName: BAG, total: order.totalPrice, currency: 'SGD', sentAt });
  await expect(add(ramen)).rejects.toMatchObject({ code: 'bag_locked' });
  shop.bags.leaveCheckout(checkoutId);
  expect(shop.bags.isLocked(shop.cardId)).toBe(true);
  await goOn();
  expect(shop.backend.received('Cards.orderCancel')).toMatchObject([{ fields: { order: { id: order.id } } }]);
  expect(told.mock.calls).toMatchObject([[{ message: expect.stringMatching(/payment was cancelled/) }]]);
  offSystemEvent(stop);
});

it('leaves nothing to the next person', async () => {
  shop = await startTestShop('umaroku');
  await add(ramen);
  const { checkoutId } = await prepare();
  shop.backend.faults.add({ call: 'Cards.order', fault: { kind: 'delay', ms: 300, when: 'after' } });
  const ending = shop.bags.executeCheckout(checkoutId).catch(() => undefined);
  await until(() => shop.backend.received('Cards.order').length > 0);
  shop.signOut();
  await ending;
  const record = await shop.widgetData.findByKeyAndCardId('bag', shop.cardId);
  expect(partOf(objectsIn(getValue(record?.data, 'bags'))[0] ?? {}, 'currency')).toMatchObject({ code: 'SGD' });
  expect(objectsIn(getValue(record?.data, 'bags'))[0]?.items).toHaveLength(1);
});
