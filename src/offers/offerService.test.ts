import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getSyncEngine } from '@/remote/sync/models/models';
import { MIA, startTestOffers, type TestOffers } from './testing/offers';

const hour = 3_600_000;
const at = (ms: number): string => new Date(Date.now() + ms).toISOString();

let app: TestOffers;
let stops: Array<() => void>;
beforeEach(async () => {
  app = await startTestOffers();
  stops = [];
});
afterEach(() => {
  for (const stop of stops) stop();
});

function hear<Event extends string>(event: Event): unknown[] {
  const heard: unknown[] = [];
  stops.push(bus.on(event, ((data: unknown) => heard.push(data)) as never));
  return heard;
}
const ids = (offers: readonly { id: string }[]): string[] => offers.map(({ id }) => id);

it('marks all like offers as seen with the first, and keeps that when the server sends them again', async () => {
  for (const id of ['a', 'b']) await app.give({ id });
  await app.give({ id: 'other', masterId: 'another template' });
  await app.offers.initialize();
  const updated = hear(Events.OFFER_UPDATED);
  bus.emit(Events.OFFER_VIEW, { id: 'a', cardId: 'card', first: true });
  await until(() => updated.length === 2);
  expect(updated).toMatchObject([{ changes: { cardId: 'card' } }, { changes: { cardId: 'card' } }]);
  const seen = (id: string) => Boolean(app.stored(id).when?.viewed);
  expect(['a', 'b', 'other'].map(seen)).toEqual([true, true, false]);

  await app.give({ id: 'a', title: 'Changed' });
  expect(app.stored('a').title).toBe('Changed');
  expect(seen('a')).toBe(true);
});

it('keeps a use of which the server has not heard when an older row comes late', async () => {
  const row = { redemption: { limit: 2, remain: 2 }, when: { issued: at(-hour) } };
  await app.give(row);
  const redeemed = new Date();
  const used = { when: { issued: redeemed, redeemed }, redemption: { limit: 2, remain: 1 }, _unreported: ['key'] };
  await app.repository.change(['offer'], () => used);
  await app.give({ ...row, title: 'Changed' });
  expect(app.stored('offer')).toMatchObject({ title: 'Changed', redemption: { remain: 1 }, when: { redeemed } });
  // The answer to the report, with another use at the till.
  await app.give({
    redemption: { limit: 2, remain: 0 },
    when: { redeemed: redeemed.toISOString() },
    state: 'redeemed',
  });
  expect(app.stored('offer')).toMatchObject({ state: 'redeemed', redemption: { remain: 0 } });
});

it('tells the server which offers were announced, and goes on without its answer', async () => {
  await app.give({ id: 'a' });
  const notified = new Date('2026-02-01T10:00:00Z');
  await app.offers.markOffersAsNotified(['a', 'gone'], notified);
  expect(app.stored('a').when).toMatchObject({ notified });
  await until(() => app.backend.received('Offer.notified').length === 1);
  expect(app.backend.received('Offer.notified')[0]?.fields).toMatchObject({ idList: ['a', 'gone'], view: false });
});

it('lets offers begin at the start of the app, and removes what has served its time', async () => {
  await app.give({ id: 'begins', state: 'pending', startTime: at(-hour) });
  await app.give({ id: 'waits', state: 'pending', startTime: at(hour) });
  await app.give({ id: 'past', purgeTime: at(-hour) });
  await app.give({ id: 'stuck', purgeTime: at(-hour) });
  await app.offers.initialize();
  expect(app.stored('begins')).toMatchObject({ state: 'active', when: { issued: app.stored('begins').startTime } });
  expect(app.stored('waits').state).toBe('pending');
  await app.give({ id: 'late', state: 'pending', startTime: at(-hour) });
  await app.give({ id: 'soon', state: 'pending', activeTime: at(300) });
  for (const id of ['late', 'soon']) await until(() => app.stored(id).state === 'active');

  const remove = app.repository.delete.bind(app.repository);
  app.repository.delete = async (id, options) => {
    if (id === 'past') throw new Error('disk full');
    return remove(id, options);
  };
  await expect(app.offers.cleanupOffers()).rejects.toThrow('disk full');
  expect(ids(await app.repository.find()).sort()).toEqual(['begins', 'late', 'past', 'soon', 'waits']);
});

it('announces the latest offers of a card together, then the others, and tickets by themselves', async () => {
  await app.give({ id: 'a', name: 'Free cup', when: { issued: at(-3 * hour) } });
  await app.give({ id: 'b', name: 'Free cup', when: { issued: at(-2 * hour) } });
  await app.give({ id: 't', kind: 'ticket', masterId: 'gala', when: { issued: at(-hour) } });
  await app.give({ id: 'hidden', visible: false });
  const [ticket, cups, none] = [
    await app.repository.nextEngage('*'),
    await app.repository.nextEngage('*', ['t']),
    await app.repository.nextEngage('card', ['t', 'b']),
  ];
  expect(ticket).toMatchObject({ action: 'ticket', engageId: 't', data: { ids: ['t'], cardId: 'card' } });
  expect(cups).toMatchObject({ action: 'zarbo', engageId: 'b', data: { ids: ['b', 'a'], message: 'Free cup' } });
  expect(none).toBeUndefined();
  if (!cups) return;
  expect(await app.offers.prepareEngage(cups)).toMatchObject({ title: 'Free cup', amount: 2, avatarName: 'The Club' });
  // What was passed over comes up again with what is newer.
  await app.give({ id: 'u', kind: 'ticket', masterId: 'gala', when: { issued: at(0) } });
  expect(await app.repository.nextEngage('*', ['t'])).toMatchObject({ engageId: 'u', data: { ids: ['u', 't'] } });
});

it('announces once more what nobody could answer to, unless it was looked at or is gone', async () => {
  const notified = at(-hour);
  await app.give({ id: 'told', when: { issued: at(-hour), notified } });
  await app.give({ id: 'seen', when: { issued: at(-hour), notified, viewed: notified } });
  await app.give({ id: 'gone', when: { issued: at(-hour), notified }, deletedAt: notified });
  expect(await app.repository.nextEngage()).toBeUndefined();
  const again = await app.repository.nextEngage('*', [], ['told', 'seen', 'gone']);
  expect(again).toMatchObject({ engageId: 'told', data: { ids: ['told'] } });
});

it('finds what may take something off a bag', async () => {
  const discount = { kind: 'percentage', value: 0.2, qualifiers: { redeem: {} } };
  const given = {
    plain: {},
    'in the app': { redemption: { channels: ['orvik'] } },
    'used once of three': { redemption: { limit: 3, remain: 2, channels: [] }, when: { redeemed: at(-hour) } },
    'used up': { redemption: { limit: 3, remain: 0, channels: [] }, when: { redeemed: at(-hour) } },
    'in store only': { redemption: { channels: ['store'] } },
    'a voucher': { kind: 'voucher' },
    'not begun': { startTime: at(hour) },
    'given away': { state: 'transferring' },
  };
  for (const [id, more] of Object.entries(given)) await app.give({ id, kind: 'discount', discount, ...more });
  await app.give({ id: 'without discount', kind: 'discount' });
  const found = await app.repository.findValidDiscountOffers('card');
  expect(ids(found).sort()).toEqual(['in the app', 'plain', 'used once of three']);
  expect(found[0]?.discount?.qualifiers).toEqual({ redeem: {} });
});

it('finds the ticket that a code at the door is for', async () => {
  const window = { startTime: at(-hour), endTime: at(hour) };
  await app.give({ id: 'on', kind: 'ticket', masterId: 'gala', ...window });
  expect(ids(await app.repository.findActiveTickets(['gala'], undefined, ['club']))).toEqual(['on']);
  await app.give({ id: 'open', kind: 'ticket', masterId: 'gala', checkin: window });
  expect(ids(await app.repository.findActiveTickets(['gala']))).toEqual(['open']);
  expect(await app.repository.findActiveTickets(['gala'], 'another card')).toEqual([]);
});

it('makes offers of its own, changes them and takes them away', async () => {
  const { offers } = app;
  const heard = [Events.OFFER_CREATE, Events.OFFER_UPDATE, Events.OFFER_DELETE].map(hear);
  await expect(offers.createOffer({ masterId: 'cup', cardId: 'card' })).rejects.toMatchObject({
    code: 'INVALID_OFFER_DATA',
    message: 'Invalid offer data: personId is required, title is required, description is required',
  });
  const discount = { kind: 'percentage', value: 0.2 };
  const input = { masterId: 'cup', personId: MIA, cardId: 'card', title: 'Cup', description: 'Any size', discount };
  const { id } = await offers.createOffer(input);
  expect(app.stored(id)).toMatchObject({ name: 'Cup', state: 'pending', visible: true, discount });
  await expect(offers.addOfferDiscount(id, discount)).rejects.toThrow('already has a discount');
  expect(await offers.updateOfferDiscount(id, { value: 0.3 })).toMatchObject({ discount: { value: 0.3 } });
  expect(await offers.removeOfferDiscount(id)).toMatchObject({ discount: null });
  expect(await offers.addOfferDiscount(id, discount)).toMatchObject({ discount });

  await offers.updateOffer(id, { redemption: { limit: 2, remain: 2, channels: [] } });
  await offers.decrementRedemptionRemain(id);
  expect(await offers.getOffers({ ids: [id] })).toMatchObject([{ redemption: { limit: 2, remain: 1 } }]);
  await offers.deleteOffer(id);
  expect([await offers.getOffer(id), app.stored(id).deletedAt]).toEqual([null, expect.any(Date)]);
  await expect(offers.deleteOffer(id)).rejects.toThrow(`Offer with id ${id} not found`);
  expect(heard.map(({ length }) => length)).toEqual([1, 3, 1]);
});

it('lets others ask whether a code, a place and a position would do', async () => {
  const { offers } = app;
  const place = { placeId: 'hall', position: { lat: 1, lng: 103 } };
  const offer = await app.give({ place, redemption: { authorize: 'scan', channels: ['store'] } });
  const authorizationData = { action: 'authorize', data: { masterIds: ['template'] } };
  await offers.validateChannelAuthorization(offer, 'qr', authorizationData);
  await offers.validateOfferLocation(offer, { lat: 1, lng: 103 }, { placeId: 'hall' });
  await expect(offers.validateChannelAuthorization(offer, 'qr')).rejects.toThrow('Authorization required via scan');
  const old = { ...authorizationData, data: { ...authorizationData.data, endTime: '2026-01-01T00:00:00Z' } };
  await expect(offers.validateChannelAuthorization(offer, 'qr', old)).rejects.toThrow('Action has ended');
  await expect(offers.validateAuthorizationScope(offer, { masterIds: ['x'] })).rejects.toThrow('scope mismatch');
  await expect(offers.validateOfferLocation(offer, { lat: 1.1, lng: 103 })).rejects.toThrow('physical presence');
  await expect(offers.validateSpotRequirements(offer, { placeId: 'x' })).rejects.toThrow('specified venue');
});

describe('a request for offers', () => {
  const ask = (offers = app.offers) => offers.requestOffer('club', 'card', 'cup', 2);
  const keys = () => app.backend.received('Offer.request').map(({ headers }) => headers['idempotency-key']);
  beforeEach(() => {
    const { records } = app.backend;
    records.put({ id: 'card', _model: 'card', masterId: 'club', personId: MIA }, MIA);
    const template = { cardMasterId: 'club', kind: 'voucher', title: 'Cup', days: 3 };
    records.put({ id: 'cup', _model: 'offermaster', ...template }, null);
  });

  it('goes out once, however often somebody taps and the answer gets lost', async () => {
    const completed = hear(Events.ACTION_OFFER_REQUEST_COMPLETED);
    app.backend.faults.add({ call: 'Offer.request', times: 1, fault: { kind: 'drop', when: 'after' } });
    const [offers, same] = await Promise.all([ask(), ask()]);
    expect(same).toBe(offers);
    expect([keys().length, new Set(keys()).size, keys()[0]]).toEqual([2, 1, expect.any(String)]);
    expect(offers).toMatchObject([{ title: 'Cup' }, { title: 'Cup' }]);
    expect(completed).toMatchObject([{ offerMasterId: 'cup', offerIds: ids(offers) }]);
    await getSyncEngine().sync('Offer');
  });

  it('is the same one after a restart, until the server has decided', async () => {
    app.backend.faults.add({ call: 'Offer.request', times: 9, fault: { kind: 'drop', when: 'after' } });
    await expect(ask()).rejects.toThrow();
    app.backend.faults.clear();
    const [first] = keys();
    await ask(app.restart());
    expect(keys().at(-1)).toBe(first);
    await ask(app.restart());
    expect(keys().at(-1)).not.toBe(first);
  });
});
