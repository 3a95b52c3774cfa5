/** Offers between the preparation of an order and its end, with the services and the backend that the app has. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getValue, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { partOf } from '../../../tools/backend/records';
import type { BagRecord } from '../bagRecord';
import { validateDiscount } from '../reservations/qualification';
import { startTestShop, type TestShop } from '../testing/testShop';

const BAG = 'default';
const ramen = { sku: 'shoyu', variantId: 'shoyu', title: 'Shoyu ramen', unitPrice: 14, quantity: 2 };

let shop: TestShop;
beforeEach(async () => {
  shop = await startTestShop('umaroku');
  await shop.bags.addItem(shop.cardId, BAG, ramen);
});

async function shownBag(): Promise<BagRecord> {
  const bag = await shop.bags.refresh(shop.cardId, BAG);
  if (!bag) throw new Error('No bag');
  return bag.toJSON();
}

async function prepare() {
  const { bags, cardId, personId } = shop;
  const bagData = await shownBag();
  const { checkoutId } = await bags.prepareCheckout({ cardId, bagData, mode: 'orderpay', userId: personId });
  const held = shop.reservations.getActiveReservations(bagData.id ?? '').at(-1);
  if (!held) throw new Error('No offer is held');
  return { checkoutId, bagData, held };
}
const offerOf = ({ offerId }: { offerId: string }) => shop.database.objectForPrimaryKey<Offer>('Offer', offerId);
const told = () => shop.heard(Events.OFFER_ROLLBACK).map(({ data }) => getValue(data, 'reason'));

it('holds an offer for an order, and uses it up once that stands', async () => {
  const { checkoutId, bagData, held } = await prepare();
  expect(held).toMatchObject({ discountApplied: 5, cardId: shop.cardId, userId: shop.personId });
  expect(shop.heard(Events.OFFER_RESERVED)).toHaveLength(1);
  expect(offerOf(held)?.state).toBe('active');
  await shop.bags.executeCheckout(checkoutId);
  const news = { reservationId: held.reservationId, discountApplied: 5, success: true };
  expect(shop.heard(Events.OFFER_PROCESSED)).toMatchObject([{ data: news }]);
  expect(offerOf(held)?.state).toBe('redeemed');
  expect(shop.reservations.getActiveReservations(bagData.id ?? '')).toEqual([]);
});

it('lets it go when the person gives up or the shop refuses, and the offer remembers that', async () => {
  const first = await prepare();
  await shop.bags.cancelCheckout(first.checkoutId, 'changed my mind');
  await until(() => told().length === 1);

  const fault = { kind: 'status', status: 409, code: 'item_no_stock' } as const;
  shop.backend.faults.add({ call: 'Cards.order', fault });
  const second = await prepare();
  await shop.bags.executeCheckout(second.checkoutId);
  await until(() => told().length === 2);
  expect(told()).toEqual(['user_cancelled', 'payment_failed']);
  expect(offerOf(second.held)).toMatchObject({ state: 'active' });
  const history = getValue(offerOf(second.held)?.localStates, 'rollbackHistory');
  expect(history).toMatchObject([{ reason: 'user_cancelled' }, { reason: 'payment_failed' }]);
});

it.each([Events.APP_FOREGROUNDED, Events.NETWORK_ONLINE])(
  'lets it go after five minutes, but not while its order is on its way (%s)',
  async (event) => {
    const { bagData } = await prepare();
    shop = shop.restart();
    shop.backend.faults.add({ call: 'Cards.order', fault: { kind: 'drop', when: 'after' } });
    shop.backend.faults.add({ call: 'Card.orderStatus', times: 99, fault: { kind: 'drop', when: 'before' } });
    const sent = await prepare();
    void shop.bags.executeCheckout(sent.checkoutId).catch(() => undefined);
    await until(() => shop.backend.received('Card.orderStatus').length > 0);
    shop = shop.restart();
    const later = Date.now() + 301_000;
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later);
    bus.emit<string>(event, { networkAvailable: true }, 'test');
    await until(() => told().length === 1);
    expect(told()).toEqual(['timeout']);
    expect(shop.reservations.getActiveReservations(bagData.id ?? '')).toMatchObject([
      { reservationId: sent.held.reservationId },
    ]);
    clock.mockRestore();
    shop.backend.faults.clear();
    await shop.reservations.pollPaymentStatus();
    expect(offerOf(sent.held)?.state).toBe('redeemed');
  },
);

it('uses up what it is told to, and says of the others why not', async () => {
  const { reservations, cardId, personId } = shop;
  const bagData = await shownBag();
  const [{ offerId = '' } = {}] = bagData.discountsApplied;
  const context = { bagData, cardId, userId: personId };
  const made = await reservations.reserveOffers([{ offerId }, { offerId: 'gone' }, { offerId }], context);
  const ids = made.map(({ reservationId }) => reservationId);
  reservations.confirmReservation(ids[2] ?? '');
  expect(await reservations.processReservedOffers([...ids, 'unknown'])).toMatchObject({
    success: false,
    processedOffers: [{ offerId }],
    failedOffers: [
      { offerId: 'gone', code: 'PROCESSING_FAILED' },
      { offerId, code: 'INVALID_RESERVATION_STATE' },
      { offerId: 'unknown', code: 'RESERVATION_NOT_FOUND' },
    ],
  });
  expect(told()).toEqual(['redemption_failed']);
});

describe('which offers a bag could use', () => {
  const qualify = async (change: PlainObject = {}, request: PlainObject = {}) => {
    const { reservations, cardId, database, bags } = shop;
    const [{ offerId = '' } = {}] = (await shownBag()).discountsApplied;
    const bagData = (await bags.removeDiscounts(cardId, BAG)).toJSON();
    const offer = database.objectForPrimaryKey<Offer>('Offer', offerId);
    const { id, masterId, kind, state, discount, images, merchantId } = offer ?? {};
    const candidate = { id, masterId, kind, state, discount, images, merchantId, ...change } as Offer;
    const timestamp = new Date();
    const found = await reservations.qualifyOffers(
      { bagData, cardId, timestamp, merchantId: merchantId ?? undefined, ...request },
      [candidate, candidate],
    );
    return found.map(({ save }) => save);
  };

  it.each<[string, PlainObject, PlainObject, readonly number[]]>([
    ['one of each kind', {}, {}, [5]],
    ['none of another channel', { redemption: { channels: ['store'] } }, {}, []],
    ['none that has begun to be over', { endTime: new Date(0) }, {}, []],
    ['none that is used up', { when: { redeemed: new Date(0) }, redemption: { limit: 1, remain: 0 } }, {}, []],
    ['also a gift that waits for its yes', { state: 'pending' }, {}, [5]],
    ['none of another brand', {}, { merchantId: 'another' }, []],
    ['none that pays', { kind: 'voucher' }, {}, []],
  ])('%s', async (_case, offer, request, expected) => {
    expect(await qualify(offer, request)).toEqual(expected);
  });

  it('is not asked of an empty bag, and told to whoever listens', async () => {
    await qualify();
    expect(shop.heard(Events.OFFER_QUALIFIED)).toMatchObject([
      { data: { qualifiedCount: 1, totalPotentialSaving: 5 } },
    ]);
    const bagData = { ...(await shownBag()), items: [] };
    await expect(qualify({}, { bagData })).rejects.toMatchObject({
      code: 'offer_qualify_failed',
      message: 'Qualification context requires non-empty bag',
    });
  });

  it('takes no discount that makes no sense', () => {
    const sound = {
      ...{ kind: 'percentage', value: 0.1, use: 'combine', targetType: 'item', targetSelection: 'all' },
      ...{ qualifiers: {}, allocation: { method: 'each', limit: null } },
    };
    expect(validateDiscount(sound, 'a')).toEqual([]);
    expect(validateDiscount({ ...sound, value: 10, use: 'twice' }, 'a')).toHaveLength(2);
    expect(validateDiscount({ ...sound, targetType: 'shipping', targetSelection: 'some' }, 'a')).toHaveLength(1);
    expect(validateDiscount(undefined, 'a')).toEqual(['There is no discount of offer a']);
  });
});

it('tells how an offer was used at the till', async () => {
  const { reservations, backend, personId, cardId } = shop;
  const [offer] = backend.records.live('offer', personId).filter((row) => row.cardId === cardId);
  expect(partOf(offer ?? {}, 'redemption')).toBeDefined();
  const id = String(offer?.id);
  await reservations.processMultiChannelRedemption(id, personId, 'manual');
  expect(shop.heard(Events.OFFER_MULTICHANNEL_REDEEM)).toMatchObject([{ data: { offerId: id, channel: 'manual' } }]);
  await expect(reservations.processMultiChannelRedemption('gone', personId, 'manual')).rejects.toThrow();
  expect(shop.heard(Events.OFFER_MULTICHANNEL_REDEEM_FAILED)).toMatchObject([{ data: { offerId: 'gone' } }]);
});
