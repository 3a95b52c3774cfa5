import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import { standIns } from '@/platform/standIns';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { getSyncEngine } from '@/remote/sync/models/models';
import { MIA, startTestOffers, type TestOffers } from '../testing/offers';

let app: TestOffers;
beforeEach(async () => {
  app = await startTestOffers();
  initDeferredActions(() => ({ offerService: app.offers as never }));
  await queue.initialize();
});
afterEach(() => initDeferredActions(null));

const THREE_USES = { redemption: { limit: 3, remain: 3, channels: ['store'] } };
const ONE_USE = { redemption: { limit: 1, remain: 1, channels: ['store'] } };
const hour = 3_600_000;
const at = (ms: number): string => new Date(Date.now() + ms).toISOString();
const reports = () => app.backend.received('Offer.redeem');
const keyOf = (index: number) => reports().at(index)?.headers['idempotency-key'];
const atServer = (id = 'offer') => app.backend.records.find('offer', id)?.row;

it('uses an offer once, also when two slides meet, and says so to the server', async () => {
  await app.give(THREE_USES);
  const [one, other] = await Promise.all([app.offers.redeemOffer('offer', MIA), app.offers.redeemOffer('offer', MIA)]);
  expect(other).toBe(one);
  expect(app.stored('offer')).toMatchObject({ redemption: { remain: 2 }, state: 'active', _unreported: [] });
  expect(atServer()).toMatchObject({ redemption: { remain: 2 }, when: { redeemed: one.redeemedAt.toISOString() } });
  expect(reports()).toHaveLength(1);
  expect(queue.getPendingCount()).toBe(0);
});

it('counts each use once when the app dies after the answers, with the reports still in the queue', async () => {
  await app.give(THREE_USES);
  const remove = jest.spyOn(queue, 'remove').mockReturnValue(false);
  await app.offers.redeemOffer('offer', MIA);
  await app.offers.redeemOffer('offer', MIA);
  remove.mockRestore();
  await queue.forceProcess();
  expect(reports()).toHaveLength(4);
  expect(atServer()).toMatchObject({ redemption: { remain: 1 } });
});

it('takes the last use, and refuses the next one in words that people can read', async () => {
  await app.give(ONE_USE);
  await app.offers.redeemOffer('offer', MIA);
  expect(app.stored('offer').state).toBe('redeemed');
  await expect(app.offers.redeemOffer('offer', MIA)).rejects.toMatchObject({
    code: 'offer_was_redeemed',
    message: 'Offer is not redeemable. Current state: redeemed',
  });
});

it('works without a network, and reports the use when there is one, with its own time', async () => {
  await app.give(ONE_USE);
  standIns.goOffline();
  const { redeemedAt } = await app.offers.redeemOffer('offer', MIA);
  expect(app.stored('offer')).toMatchObject({ state: 'redeemed', redemption: { remain: 0 } });
  expect(reports()).toHaveLength(0);
  standIns.goOnline();
  await until(() => queue.getPendingCount() === 0);
  expect(reports().map(({ fields }) => fields.at)).toEqual([redeemedAt.getTime()]);
  expect(app.stored('offer')).toMatchObject({ state: 'redeemed', _unreported: [] });
});

it('gives the use back that the server refuses, at once or from the queue, and asks how the offer is now', async () => {
  const asked: unknown[] = [];
  const stop = bus.on(Events.SYNC_FETCH_REQUESTED, (request) => asked.push(request));
  await app.give(ONE_USE);
  // Used at the till meanwhile.
  app.backend.records.put({ id: 'offer', _model: 'offer', state: 'redeemed' }, MIA);
  await expect(app.offers.redeemOffer('offer', MIA)).rejects.toMatchObject({ code: 'offer_was_redeemed' });
  const unused = { state: 'active', redemption: { remain: 1 }, _unreported: [] };
  expect(app.stored('offer')).toMatchObject(unused);
  expect(app.stored('offer').when?.redeemed).toBeNull();

  standIns.goOffline();
  await app.offers.redeemOffer('offer', MIA);
  standIns.goOnline();
  await until(() => queue.getPendingCount() === 0);
  expect(app.stored('offer')).toMatchObject(unused);
  expect(asked).toEqual(Array(2).fill({ model: 'Offer', ids: ['offer'] }));
  stop();
});

it('shows the code before a slow server has answered, and tells of a refusal later', async () => {
  await app.give(ONE_USE);
  app.backend.faults.add({ call: 'Offer.redeem', times: 1, fault: { kind: 'delay', ms: 3300 } });
  app.backend.records.put({ id: 'offer', _model: 'offer', state: 'cancelled' }, MIA);
  const { refusal } = await app.offers.redeemOffer('offer', MIA);
  expect(app.stored('offer').state).toBe('redeemed');
  expect(await refusal).toMatchObject({ code: 'offer_was_deleted' });
  expect(app.stored('offer')).toMatchObject({ state: 'cancelled', when: { redeemed: null } });
});

describe('with a code of the shop', () => {
  const scan = {
    channel: 'qr',
    authorizationData: { method: 'scan', action: 'authorize', data: { through: { id: 'till-4', type: 'pos' } } },
  } as const;

  it('lets the server decide, and tells it which code it was', async () => {
    await app.give(THREE_USES);
    standIns.goOffline();
    await expect(app.offers.redeemOffer('offer', MIA, scan)).rejects.toMatchObject({ code: 'network_required' });
    expect(app.stored('offer').when?.redeemed).toBeNull();
    standIns.goOnline();
    await app.offers.redeemOffer('offer', MIA, scan);
    expect(reports()[0]?.fields.options).toEqual({ through: { id: 'till-4', type: 'pos' } });
    expect(app.stored('offer').redemption?.remain).toBe(2);
  });

  it('costs one use when the answer was lost and the code is scanned again', async () => {
    await app.give(THREE_USES);
    app.backend.faults.add({ call: 'Offer.redeem', times: 4, fault: { kind: 'drop', when: 'after' } });
    await expect(app.offers.redeemOffer('offer', MIA, scan)).rejects.toThrow();
    app.backend.faults.clear();
    await app.offers.redeemOffer('offer', MIA, scan);
    expect(keyOf(-1)).toBe(keyOf(0));
    expect(atServer()).toMatchObject({ redemption: { remain: 2 } });
    expect(app.stored('offer').redemption?.remain).toBe(2);
  });

  it('costs another use when the record has brought the first one, though its answer was lost', async () => {
    await app.give(THREE_USES);
    app.backend.faults.add({ call: 'Offer.redeem', times: 4, fault: { kind: 'drop', when: 'after' } });
    await expect(app.offers.redeemOffer('offer', MIA, scan)).rejects.toThrow();
    app.backend.faults.clear();
    await getSyncEngine().sync('Offer');
    expect(app.stored('offer').redemption?.remain).toBe(2);
    await app.offers.redeemOffer('offer', MIA, scan);
    expect([atServer(), app.stored('offer')]).toMatchObject(Array(2).fill({ redemption: { remain: 1 } }));
  });

  it('needs no answer where the venue has enciphered its consent', async () => {
    await app.give(ONE_USE);
    standIns.goOffline();
    await app.offers.redeemOffer('offer', MIA, { ...scan, isAuthorized: true });
    expect(app.stored('offer').state).toBe('redeemed');
  });
});

const scanned = (data: Row) => ({ channel: 'qr', authorizationData: { action: 'authorize', data } }) as never;
const BY_SCAN = { redemption: { authorize: 'scan', channels: [] } };

it.each<[why: string, offer: Row, options: never, message: string, code: string]>([
  ['it begins later', { startTime: at(hour) }, {} as never, 'Current state: upcoming', 'offer_qualify_failed'],
  ['it is over', { endTime: at(-hour) }, {} as never, 'Current state: expired', 'offer_has_end'],
  ['another code is wanted', BY_SCAN, { channel: 'nfc' } as never, 'requires QR code', 'offer_qualify_failed'],
  [
    'the code has expired',
    BY_SCAN,
    scanned({ endTime: Date.now() - hour }),
    'Action has ended',
    'orvikcode_invalid_period',
  ],
  [
    'its time has become a text, at a door that wants no code',
    {},
    scanned({ endTime: `${Date.now() - hour}` }),
    'has ended',
    'orvikcode_invalid_period',
  ],
  [
    'the code is for a newer app',
    {},
    scanned({ minAppVersion: '999.0.0' }),
    'App update required',
    'app_upgrade_required',
  ],
  ['the code is for others', BY_SCAN, scanned({ masterIds: ['x'] }), 'scope mismatch', 'offer_qualify_failed'],
  [
    'it is the code of another venue',
    { place: { placeId: 'a' } },
    { spot: { placeId: 'b' } } as never,
    'specified venue',
    'offer_qualify_failed',
  ],
  [
    'the person is too far away',
    { redemption: { channels: ['store'] }, place: { position: { lat: 1, lng: 103 } } },
    { location: { lat: 1.001, lng: 103 } } as never,
    'physical presence',
    'offer_qualify_failed',
  ],
  [
    'the person is outside its area',
    { geofence: { lat: 1, lng: 103, radius: 50 } },
    { location: { lat: 1.001, lng: 103 } } as never,
    'current location',
    'offer_qualify_failed',
  ],
  [
    'other things are in the bag',
    { items: [{ sku: 'x' }] },
    { items: [{ sku: 'y' }] } as never,
    'Items do not match',
    'offer_qualify_failed',
  ],
])('refuses when %s', async (_why, offer, options, message, code) => {
  await app.give(offer);
  const redeeming = app.offers.redeemOffer('offer', MIA, options);
  await expect(redeeming).rejects.toMatchObject({ code, message: expect.stringContaining(message) });
  expect(app.stored('offer').when?.redeemed).toBeNull();
  expect(reports()).toHaveLength(0);
});

it('says that a friend has what another phone has given away, and takes the use back', async () => {
  await globalI18nManager.init();
  await app.give({ redemption: { limit: 3, remain: 3 } });
  app.backend.records.put({ id: 'offer', _model: 'offer', state: 'transferring' }, MIA);
  const refusal = await app.offers.redeemOffer('offer', MIA).catch((cause: unknown) => cause);
  expect(errMessage(refusal)).toBe("You've given this to somebody else.");
  expect(app.stored('offer')).toMatchObject({ state: 'transferring', redemption: { remain: 3 } });
});

it('lets five people in with one ticket, as long as the door is open', async () => {
  const checkin = { startTime: at(-hour), endTime: at(hour) };
  await app.give({ kind: 'ticket', endTime: at(hour), checkin, redemption: { limit: 5, remain: 5 } });
  for (let left = 4; left >= 0; left--) {
    await app.offers.redeemOffer('offer', MIA);
    expect(app.stored('offer').redemption?.remain).toBe(left);
  }
  await globalI18nManager.init();
  const refusal = await app.offers.redeemOffer('offer', MIA).catch((cause: unknown) => cause);
  expect(refusal).toMatchObject({ code: 'offer_was_redeemed' });
  // It is no offer for whoever holds it.
  expect(errMessage(refusal)).toBe('This ticket has already been used.');
});
