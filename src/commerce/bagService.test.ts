import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { OfferModel } from '@/data/records/offers/offer';
import { PlaceModel } from '@/data/records/places/place';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../tools/backend/world/cardMasters';
import { worldId } from '../../tools/backend/world/ids';
import { menuOf } from '../../tools/backend/world/products';
import { Bag } from './bag';
import { speakerOf } from './bag/speaker';
import { InventoryService } from './service/inventory';
import { startTestShop, type TestShop } from './testing/testShop';

const BAG = 'default';
let shop: TestShop;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  shop = await startTestShop();
});

const add = (item: PlainObject, bagName = BAG) => shop.bags.addItem(shop.cardId, bagName, item);
const beans = { sku: 'huila', title: 'Huila, 250 g', unitPrice: 24, tags: ['beans'] };
const tea = { productId: 42, variantId: 'green', title: 'Tea', price: 9, quantity: 3 };
const bagNow = async (): Promise<Bag> => {
  const bag = await shop.bags.getBagByName(shop.cardId, BAG);
  if (!bag) throw new Error('No bag');
  return bag;
};
const record = async () => {
  const row = await shop.widgetData.findByKeyAndCardId('bag', shop.cardId);
  return { badge: row?.badge?.unread ?? null, bags: objectsIn(getValue(row?.data, 'bags')) };
};

it('has as much of a thing as the shop has said last', async () => {
  const line = (id: string, quantity: number, status?: object) => ({ ...tea, id, quantity, status });
  const [some, none] = [{ inventory: 2 }, { soldout: true, inventory: 0 }];
  const bag = new Bag({ items: [line('a', 3, some), line('b', 2, some), line('c', 1, none), line('d', 4)] });
  const inventory = new InventoryService({ find: async () => bag }, shop.spots);
  const [place] = await shop.places();
  const { items } = await inventory.validateInventory(masterId('morrowbean'), shop.cardId, BAG, place?.id ?? '');
  expect(items.map(({ availableQuantity, isAvailable }) => [availableQuantity, isAvailable])).toEqual([
    [2, false],
    [2, true],
    [0, false],
    [4, true],
  ]);
});

describe('filling a bag', () => {
  it('counts the same choice up, and gives another one a line of its own', async () => {
    const size = (title: string) => ({ options: [{ title: 'Size', values: [{ title, selected: true }] }] });
    for (const choice of [size('L'), size('M'), size('L')]) await add({ ...tea, ...choice });
    const { items, totalPrice } = await bagNow();
    expect(items.map(({ quantity, unitPrice }) => [quantity, unitPrice])).toEqual([
      [6, 3],
      [3, 3],
    ]);
    expect(items[0]?.id).toMatch(/^item_42_green_[0-9a-f]{12}$/);
    expect([totalPrice, (await record()).badge]).toEqual([27, 9]);
  });

  it('knows whose words its lines hold, also when it is read again', async () => {
    const program = { name: 'Morrowbean', brand: null };
    await add(tea);
    expect(speakerOf((await bagNow()).items, program)).toBe('Morrowbean');
    await add({ ...beans, title: 'Your refund', saidBy: 'code' });
    expect(speakerOf((await bagNow()).items, program)).toBe('A code says this, not Orvik');
  });

  it('loses what was ordered on another phone, and calls the order in once nothing else is left', async () => {
    const told: unknown[] = [];
    const stop = bus.on<string>(Events.UI_TOAST_SHOW, (toast: unknown) => told.push(getValue(toast, 'message')));
    const { items } = await add(beans);
    const { items: all } = await add(tea);
    await shop.bags.emptyOrdered(shop.cardId, items);
    expect((await bagNow()).items.map(({ title }) => title)).toEqual(['Tea']);
    await shop.bags.emptyOrdered(shop.cardId, all);
    stop();
    expect(told).toEqual([expect.stringMatching(/^Your bag has changed/), 'Your order is in']);
  });

  it('keeps what was added to a line while another phone ordered it, however often it hears of that', async () => {
    const ordered = await add(tea);
    const [line] = ordered.items;
    await shop.bags.updateItemQuantity(shop.cardId, BAG, line?.id ?? '', 5);
    const hear = () => shop.bags.emptyOrdered(shop.cardId, ordered.items);
    for (const work of [hear, hear, () => add(tea), hear]) await work();
    expect((await bagNow()).items).toMatchObject([{ id: line?.id, quantity: 5 }]);
  });

  describe('with something that can be had in several ways', () => {
    const sized = (large: boolean) => ({
      options: [
        {
          key: 'size',
          values: [
            { name: 'regular', price: 0, selected: !large },
            { name: 'large', price: 1.2, selected: large },
          ],
        },
      ],
    });
    const coffee = { sku: 'flatwhite', variantId: 'flatwhite', title: 'Flat white', unitPrice: 5.4 };
    const [regular, large] = [false, true].map((isLarge) => ({ ...coffee, ...sized(isLarge) })) as [object, object];
    const prices = async () => (await bagNow()).items.map(({ quantity, price }) => [quantity, price]);

    it('changes one of two, and leaves the other as it was', async () => {
      const { items } = await add({ ...regular, quantity: 2 });
      const ways = [sized(true), sized(false)].map((way) => ({ ...way, quantity: 1 }));
      await shop.bags.configureItem(shop.cardId, BAG, items[0]?.id ?? '', ways);
      expect([await prices(), (await bagNow()).totalPrice]).toEqual([
        [
          [1, 6.6],
          [1, 5.4],
        ],
        12,
      ]);
    });

    it('counts up what a line is now, not what it began as', async () => {
      const { items } = await add({ ...regular });
      await shop.bags.updateItem(shop.cardId, BAG, items[0]?.id ?? '', sized(true));
      for (const next of [regular, large, regular]) await add({ ...next });
      expect(await prices()).toEqual([
        [2, 13.2],
        [2, 10.8],
      ]);
      expect(shop.heard(Events.BAG_ITEM_ADDED).map(({ data }) => getValue(data, 'itemTotalQuantity'))).toEqual([
        1, 1, 2, 2,
      ]);
    });

    it('keeps the ways apart also under one id of the shop’s', async () => {
      for (const next of [large, regular, regular, large]) await add({ ...next, id: 'x' });
      expect(await prices()).toEqual([
        [2, 13.2],
        [2, 10.8],
      ]);
    });

    it('leaves a line alone when one of the ways is refused', async () => {
      const { items } = await add({ ...regular, quantity: 2 });
      const ways = [
        { ...sized(true), quantity: 2 },
        { ...sized(false), quantity: -1 },
      ];
      await expect(shop.bags.configureItem(shop.cardId, BAG, items[0]?.id ?? '', ways)).rejects.toThrow();
      expect(await prices()).toEqual([[2, 10.8]]);
    });
  });

  it('tells things apart of which it knows no more than what they are called', async () => {
    for (const [title, unitPrice] of [
      ['Soup', 8],
      ['Bread', 8],
      ['Soup', 8],
    ] as const)
      await add({ title, unitPrice });
    expect((await bagNow()).items.map(({ title, quantity }) => [title, quantity])).toEqual([
      ['Soup', 2],
      ['Bread', 1],
    ]);
  });

  it('loses nothing when many things happen at once', async () => {
    await Promise.all(
      Array.from({ length: 10 }, (_, at) => add({ ...beans, id: `${at % 5}` }, at % 2 ? BAG : 'other')),
    );
    const { bags } = await record();
    expect(bags.map(({ name, items }) => [name, objectsIn(items).length])).toEqual([
      ['other', 5],
      [BAG, 5],
    ]);
  });

  it.each([
    [{ ...tea, quantity: 0 }, 'validation_required'],
    [{ title: 'Nothing to pay?' }, 'validation_required'],
    [{ ...tea, price: 10, quantity: 1, units: 2 }, 'order_price_mismatch'],
    [{ ...tea, price: undefined, unitPrice: -1 }, 'validation_config'],
    [{ ...tea, price: undefined, unitPrice: 1e300 }, 'validation_config'],
    [{ ...tea, price: undefined, unitPrice: 1, units: -1 }, 'validation_required'],
  ])('refuses %p', async (item, code) => {
    await expect(add(item)).rejects.toMatchObject({ code });
    expect((await record()).bags).toEqual([]);
  });

  it('begins a new bag when the time of the old one is over', async () => {
    await add(tea);
    const { bags } = await record();
    const data = { bags: bags.map((bag) => ({ ...bag, endTime: '2020-01-01T00:00:00.000Z' })) };
    await shop.widgetData.save({ key: 'bag', cardId: shop.cardId, data });
    expect(await shop.bags.getCurrentBag(shop.cardId)).toBeNull();
    await add(beans);
    expect((await bagNow()).items.map(({ title }) => title)).toEqual(['Huila, 250 g']);
  });

  it('belongs to the card’s program, also when that names no money', async () => {
    const master = shop.database.objectForPrimaryKey<{ id: string; _payments: unknown }>(
      'CardMaster',
      masterId('morrowbean'),
    );
    shop.database.write(() => master && Object.assign(master, { _payments: null }));
    const data = { current: BAG, bags: [{ name: BAG, currency: { code: 'SGD' }, items: [] }] };
    const { cardId, personId } = shop;
    await shop.widgetData.save({ key: 'bag', cardId, personId, data });
    await add(tea);
    expect(await bagNow()).toMatchObject({ masterId: master?.id, currency: { code: 'SGD' } });
  });

  it('keeps a card’s bags when they can’t be read', async () => {
    await add(tea);
    const read = jest.spyOn(shop.widgetData, 'findByKeyAndCardId').mockRejectedValueOnce(new Error('Disk'));
    await expect(shop.bags.switchCurrentBag(shop.cardId, 'other')).rejects.toThrow('Disk');
    read.mockRestore();
    expect((await bagNow()).items).toHaveLength(1);
  });
});

describe('what the person’s offers take off', () => {
  const refresh = () => shop.bags.refresh(shop.cardId, BAG);

  it('stays the same however often the bag is opened', async () => {
    await add(beans);
    const totals = [await refresh(), await refresh(), await refresh()].map((bag) => bag?.totalPrice);
    expect(totals).toEqual([19.2, 19.2, 19.2]);
  });

  it('goes with its line, and makes nothing else cheaper', async () => {
    await add({ ...beans, id: 'beans' });
    await add({ ...tea, id: 'tea' });
    expect((await refresh())?.totalPrice).toBe(28.2);
    const totals = [
      (await add({ ...beans, id: 'beans' })).totalPrice,
      (await shop.bags.removeItem(shop.cardId, BAG, 'beans')).totalPrice,
    ];
    expect(totals).toEqual([47.4, 9]);
    expect(await bagNow()).toMatchObject({ totalPrice: 9, totalDiscounts: 0, discountsApplied: [] });
  });

  it('can be taken out, and had back', async () => {
    const { bags, cardId } = shop;
    await add(beans);
    const [discount] = (await refresh())?.discountsApplied ?? [];
    expect(discount).toMatchObject({ name: '20% off beans', amount: 4.8, image: { uri: expect.any(String) } });
    const without = await bags.removeDiscount(cardId, BAG, discount?.offerMasterId ?? '', discount?.offerId);
    expect([without.totalPrice, (await refresh())?.totalPrice]).toEqual([24, 24]);
    expect((await bags.resetOffers(cardId, BAG)).totalPrice).toBe(19.2);
  });

  async function endOffer(): Promise<void> {
    const { database } = shop;
    const [discount] = (await refresh())?.discountsApplied ?? [];
    const offer = database.objectForPrimaryKey<{ endTime: Date }>('Offer', discount?.offerId ?? '');
    database.write(() => offer && OfferModel.update(database, offer as never, { endTime: new Date(0) }));
  }

  it('is worked out on each phone, and not sent over what another one has made of the bag', async () => {
    const row = async () => shop.widgetData.findByKeyAndCardId('bag', shop.cardId);
    await add(beans);
    await refresh();
    await shop.widgetData.updateMany([{ id: (await row())?.id ?? '', changes: { _delta: [] } }]);
    await endOffer();
    // What happens when somebody opens it.
    await shop.bags.switchCurrentBag(shop.cardId, BAG);
    await refresh();
    expect([(await bagNow()).totalPrice, [...((await row())?._delta ?? ['gone'])]]).toEqual([24, []]);
  });

  it('is promised to nobody who fills the bag after the offer has gone', async () => {
    await add(beans);
    await endOffer();
    expect(await add(tea)).toMatchObject({ totalPrice: 33, discountsApplied: [] });
  });

  it('goes with the offer, also under the eyes of the person', async () => {
    const { bags, cardId } = shop;
    await add(beans);
    bags.observeBag(cardId, BAG);
    await endOffer();
    bus.emit<string>(Events.OFFER_UPDATED, { cardId, changes: { endTime: new Date(0) } });
    await until(async () => (await bagNow()).totalPrice === 24);
    expect(await bagNow()).toMatchObject({ discountsApplied: [], totalDiscounts: 0 });
  });
});

describe('a bag that a page rules', () => {
  const open = async () => {
    const { totalPrice, discountsApplied } = (await shop.bags.refresh(shop.cardId, BAG)) ?? {};
    return [totalPrice, discountsApplied?.length];
  };
  /** One that can be used five times. */
  async function give(value: number): Promise<void> {
    const { backend, personId, cardId } = shop;
    const [model] = backend.records.live('offer', personId).filter((offer) => offer.cardId === cardId);
    const [id, master] = [worldId('offer', 'five'), worldId('offermaster', 'five')];
    const discount = { id: 'five', kind: 'fixed', value, targetType: 'item', allocation: { method: 'across' } };
    const redemption = { limit: 5, remain: 5, multiple: true };
    const offer = { ...model, id, masterId: master, kind: 'discount', state: 'active', discount, redemption };
    backend.records.put({ _model: 'offer', ...offer }, personId);
    await getSyncEngine().sync('Offer');
  }

  it('takes an offer off once, however often it is opened, and for what it is worth now', async () => {
    await add(tea);
    await shop.bags.applyPolicyToBag(shop.cardId, BAG, { offers: [] }, 'widget');
    await give(2);
    expect([await open(), await open(), await open()]).toEqual([
      [7, 1],
      [7, 1],
      [7, 1],
    ]);
    await give(3);
    expect(await open()).toEqual([6, 1]);
  });

  it('is mended when an older version has left the offer among its rules', async () => {
    await add(tea);
    await give(2);
    const { policy } = (await shop.bags.refresh(shop.cardId, BAG)) ?? {};
    const [mine = {}] = policy?.offers?.filter(({ id }) => id === worldId('offer', 'five')) ?? [];
    const { bags } = await record();
    const older = { isWidget: true, policy: { offers: [mine, mine, mine] } };
    const data = { current: BAG, bags: bags.map((bag) => ({ ...bag, ...older })) };
    await shop.widgetData.save({ key: 'bag', cardId: shop.cardId, data });
    expect([await open(), await open()]).toEqual([
      [7, 1],
      [7, 1],
    ]);
  });

  it('gives one piece away, and counts those that the person adds', async () => {
    const tart = { sku: 'tart', variantId: 'tart', title: 'Tart', unitPrice: 6 };
    const discount = { kind: 'percentage', value: 1, targetType: 'item', entitled: { items: [tart] } };
    const qualifiers = { entitled: { sku: 'tart' } };
    const offers = [{ id: 'gift', masterId: 'gift', discount: { id: 'gift', ...discount, qualifiers } }];
    await add(tea);
    const bag = await shop.bags.applyPolicyToBag(shop.cardId, BAG, { offers }, 'widget');
    const gift = bag.items.find(({ injected }) => injected)?.id ?? '';
    const totals = [bag.totalPrice];
    for (const quantity of [2, 3])
      totals.push((await shop.bags.updateItemQuantity(shop.cardId, BAG, gift, quantity)).totalPrice);
    totals.push((await add(tart)).totalPrice);
    expect(totals).toEqual([9, 15, 21, 27]);
    expect((await bagNow()).items.map(({ title, quantity }) => [title, quantity])).toEqual([
      ['Tea', 3],
      ['Tart', 4],
    ]);
  });
});

describe('the table of a check-in', () => {
  const sitAt = async (table: string, at = 0) => {
    const [place] = (await shop.places()).slice(at);
    const position = [{ key: 'table', label: 'Table', value: table }];
    const spot = { placeId: place?.id, type: 'table', name: `Table ${table}`, resourceId: table, position, ttl: 60 };
    const { success, errors, session } = await shop.spots.checkIn(spot, {
      cardId: shop.cardId,
      fulfillments: ['dinein'],
    });
    expect({ success, errors }).toEqual({ success: true, errors: [] });
    return session;
  };
  const tableNow = async () => getValue((await bagNow()).fulfillment, 'destination.position.0.value');

  beforeEach(async () => {
    // Open at any hour.
    const { database } = shop;
    const always = [0, 1, 2, 3, 4, 5, 6].map((day) => ({ open: { day, time: '0000' }, close: { day, time: '2400' } }));
    for (const place of await shop.places()) {
      database.write(() => PlaceModel.update(database, place as never, { openingHours: { periods: always } }));
    }
    await add(tea);
    shop.bags.observeBag(shop.cardId, BAG);
  });

  it('follows the person to the next one, and stays behind when they leave', async () => {
    await sitAt('12');
    await until(async () => (await tableNow()) === '12');
    expect(await bagNow()).toMatchObject({ totalPrice: 9.9, fulfillment: { price: 0.9, type: 'dinein' } });
    const session = await sitAt('14');
    await until(async () => (await tableNow()) === '14');
    expect(shop.heard(Events.BAG_ITEM_UPDATED).length).toBeGreaterThan(1);
    shop.spots.checkOut(session?.sessionId ?? '');
    await until(async () => (await bagNow()).fulfillment === undefined);
    expect((await bagNow()).totalPrice).toBe(9);
  });

  it('keeps what was said about it when its code is scanned again', async () => {
    const { bags, cardId } = shop;
    await sitAt('12');
    await until(async () => (await tableNow()) === '12');
    const [place] = await shop.places();
    const position = [{ key: 'table', label: 'Table', value: '12' }];
    const active = await shop.spots.getActiveSession(cardId);
    const metadata = { sessionId: active?.sessionId ?? '' };
    const location = { id: place?.id, name: 'Table 12', position };
    await bags.updateFulfillment(cardId, BAG, { type: 'dinein', location, note: 'By the window', metadata });
    const again = await sitAt('12');
    await until(async () => (await bagNow()).fulfillment?.spot?.id === again?.sessionId);
    expect((await bagNow()).fulfillment).toMatchObject({ note: 'By the window' });
  });

  it('is not proposed to somebody who took it out', async () => {
    await sitAt('12');
    await until(async () => (await tableNow()) === '12');
    await shop.bags.updateFulfillment(shop.cardId, BAG, null);
    expect((await shop.bags.refresh(shop.cardId, BAG))?.fulfillment).toBeUndefined();
  });
});

it('refuses a store that is closed, but none whose hours nobody knows', async () => {
  const { bags, cardId, database } = shop;
  const [place] = await shop.places();
  await add(tea);
  const location = { id: place?.id, name: 'Counter', address: 'Eng Hoon St' };
  const choose = () => bags.updateFulfillment(cardId, BAG, { type: 'pickup', pickupType: 'store', location });
  const keep = (openingHours: PlainObject | null) =>
    database.write(() => PlaceModel.update(database, place as never, { openingHours, pickup: null }));
  const yesterday = (new Date().getDay() + 5) % 7;
  keep({ periods: [{ open: { day: yesterday, time: '0900' }, close: { day: yesterday, time: '0901' } }] });
  await expect(choose()).rejects.toMatchObject({
    code: 'place_closed',
    details: { nextOpenTime: expect.stringMatching(/^\d{4}-/) },
  });
  keep(null);
  expect((await choose()).fulfillment).toMatchObject({ destination: { id: place?.id, type: 'store' }, price: 0 });
});

it('takes the clock of an address from the brand’s stores in its country', async () => {
  const { bags, cardId } = shop;
  await shop.places();
  await add(tea);
  const zoneIn = async (country: string) => {
    const choice = { type: 'deliver', address: 'Block 5', addressParts: { country } } as const;
    return (await bags.updateFulfillment(cardId, BAG, choice)).fulfillment?.destination?.timeZone;
  };
  expect([await zoneIn('SG'), await zoneIn('JP'), await zoneIn('DE')]).toEqual([
    'Asia/Singapore',
    'Asia/Tokyo',
    undefined,
  ]);
});

it('asks once for each bag which number goes on the receipt', async () => {
  const { bags, cardId } = shop;
  await add(tea);
  await bags.setReceipt(cardId, BAG, { taxId: ' /AB 123 ' });
  expect((await bags.setReceipt(cardId, BAG, null)).receipt).toBeUndefined();
  expect((await bags.refresh(cardId, BAG))?.receipt).toBeUndefined();
  await bags.clearBag(cardId, BAG);
  await add(tea);
  expect((await bags.refresh(cardId, BAG))?.receipt).toEqual({ taxId: '/AB123' });
});

it('marks what a shop has no more of', async () => {
  await add({ ...tea, sku: 'T1' });
  await shop.bags.applyInventory(shop.cardId, BAG, [{ variantId: 'green', quantity: 2 }, { variantId: 'black' }]);
  expect((await bagNow()).inventory).toEqual({ T1: { supply: 2, setAt: expect.any(String) } });
});

it('follows its shop with old things, where the brand wants that', async () => {
  const { bags, backend, cardId } = shop;
  const ttl = new Date(Date.now() - 60_000).toISOString();
  await add({ sku: 'huila', variantId: 'huila', title: 'Huila, 250 g', unitPrice: 24, quantity: 3, ttl });
  await add({ sku: 'flatwhite', variantId: 'flatwhite', title: 'Flat white', unitPrice: 5.4, ttl });
  const [beansSold, coffee] = ['huila', 'flatwhite'].map((sku) => menuOf('morrowbean').find((one) => one.sku === sku));
  backend.records.put({ id: String(beansSold?.id), _model: 'product', unitPrice: 26, inventory: 2 }, null);
  backend.records.put({ id: String(coffee?.id), _model: 'product', inventory: 0 }, null);
  const told = () => shop.heard(Events.BAG_ITEM_UPDATED).length;
  const rules = (refresh: boolean) => bags.applyPolicyToBag(cardId, BAG, { options: { refresh } }, 'widget');
  await rules(false);
  expect([(await bags.refreshProducts(cardId, BAG)).totalPrice, told()]).toEqual([77.4, 0]);
  await rules(true);
  const { items, inventory } = await bags.refreshProducts(cardId, BAG);
  expect(items.map(({ quantity, unitPrice }) => [quantity, unitPrice])).toEqual([
    [2, 26],
    [1, 5.4],
  ]);
  expect([inventory, told()]).toEqual([{ flatwhite: { supply: 0, setAt: expect.any(String) } }, 1]);
  await bags.refreshProducts(cardId, BAG);
  expect((await bagNow()).items).toHaveLength(2);
});

it('answers for its rules and for what it earns', async () => {
  const { bags, cardId } = shop;
  await add({ ...beans, quantity: 4 });
  await add({ ...tea, quantity: 17, price: 51 });
  const { valid, violations, modifications } = await bags.validateBagPolicies(cardId, BAG);
  expect([valid, violations.map(({ ruleId }) => ruleId)]).toEqual([false, ['max-quantity-limit']]);
  expect((await bags.applyPolicyModifications(cardId, BAG, { modifications } as never)).itemCount).toBe(21);
  expect(await bags.isActionAllowed(cardId, BAG, 'checkout')).toBe(false);
  const seen = await bags.applyPolicyToBag(cardId, BAG, { offers: [] }, 'test', { persist: false });
  expect([seen.policy, (await bagNow()).policy]).toEqual([{ offers: [] }, undefined]);
  const offer = { id: 'o', masterId: 'm', discount: { id: 'd', kind: 'fixed', value: 7, targetType: 'item' } };
  const qualified = await bags.qualifyDiscounts(cardId, BAG, null, [offer]);
  expect((await bags.applyDiscounts(cardId, BAG, qualified)).totalPrice).toBe(140);
  expect((await bags.removeDiscounts(cardId, BAG)).totalPrice).toBe(147);
  const [card] = await bags.getRewardProgress(cardId);
  const { earnedStamps, perStamp } = await bags.calculateStampEarning(cardId, BAG);
  expect([perStamp, earnedStamps]).toEqual([card?.nextStampSpend, Math.floor(147 / (card?.nextStampSpend ?? 1))]);
  await expect(bags.qualifyRewards(' ', BAG)).rejects.toMatchObject({ message: 'Card ID is required' });
});

it('is held for whoever asks, until they let go', async () => {
  await shop.bags.lockBag(shop.cardId);
  await shop.bags.lockBag(shop.cardId);
  await expect(add(tea)).rejects.toMatchObject({ code: 'bag_locked' });
  await shop.bags.unlockBag(shop.cardId);
  expect((await add(tea)).itemCount).toBe(3);
  expect(shop.bags.getHealth()).toMatchObject({ name: 'BagService', isHealthy: true });
});

it('marks what its shop has no more of, and forgets it when that is back', async () => {
  const { bags, cardId } = shop;
  await add({ ...tea, sku: 'T1' });
  bags.observeBag(cardId, BAG);
  const say = (available: boolean) =>
    bus.emit<string>(Events.INVENTORY_RESTOCKED, { variantId: 'green', available, quantity: 1 });
  say(false);
  await until(async () => (await bagNow()).inventory?.T1?.supply === 1);
  say(true);
  await until(async () => Object.keys((await bagNow()).inventory ?? {}).length === 0);
});

it('prices what is kept nowhere', async () => {
  const policy = { offers: [{ id: 'o', discount: { id: 'd', kind: 'fixed', value: 2, targetType: 'item' } }] };
  const bag = await shop.bags.buildTransientBag(shop.cardId, { items: [tea], policy });
  expect([bag.totalPrice, (await record()).bags]).toEqual([7, []]);
});
