/*
 * Runs the recording and uploading of app events on a test database and a real event bus, while
 * the upload engine, card lookup, permission and location are mocked. Events go in through the bus
 * or straight into handleEvent, and the stored rows are read back through the repository. The
 * setup before each test lets uploads fail as offline, so records stay in the table to be looked
 * at; the tests of repeated batches replace that answer. The last test needs no service and reads
 * the enrichment table alone.
 */
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { settled } from '@/core/testing/until';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { type AppEventRepositoryService, createAppEventRepositoryService } from './appEventRepository';
import { type AppEventService, type AppEventSync, createAppEventService } from './appEventService';
import { ENRICHMENT_CONFIGS } from './enrichment';

let database: Database;
let bus: OrvikEventEmitter;
let repository: AppEventRepositoryService;
let service: AppEventService;
/**
 * Read at each permission lookup, so a test may change it after the setup has run.
 */
let locationStatus: string;
const findCard = jest.fn();
const sync = jest.fn<ReturnType<AppEventSync['sync']>, ['AppEvent']>();

/**
 * Emitting does not wait for the handlers, so this lets them settle before it reads. The time of
 * an event is left out of the result.
 */
async function recorded() {
  await settled();
  const events = await repository.findAllForSync();
  return events.map(({ object, action, data, location }) => ({ name: `${object}|${action}`, data, location }));
}
/**
 * Writes rows directly instead of through the repository's create, dated 0, 1, 2 and so on
 * milliseconds after the epoch.
 */
const fill = (count: number, object = 'card') =>
  database.write(() => {
    for (let index = 0; index < count; index += 1) {
      const occurredAt = new Date(index);
      database.create('AppEvent', { object, action: 'x', _data: '{}', occurredAt, createdAt: occurredAt });
    }
  });
/** What the synchronisation does after the server has taken a batch. */
const upload = (batch: number) => async () => {
  // A slice past the end takes what is there: with 5 rows left, a batch of 20 removes 5.
  database.write(() => database.delete(database.objects('AppEvent').slice(0, batch)));
  return { success: true };
};

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  repository = createAppEventRepositoryService(bus);
  service = createAppEventService(repository, bus, () => ({ sync }));
  // The mocks outlive a single test, so calls and answers of the one before must be cleared. A
  // failed answer ends an upload after one call, which makes the call counts below count uploads.
  sync.mockReset().mockResolvedValue({ success: false, appError: { code: 'network_offline', message: '' } });
  findCard.mockReset().mockResolvedValue({ id: 'c1', masterId: 'm1', number: '4711' });
  locationStatus = 'allowed';
  setPartyServices({
    cardRepository: { findById: findCard },
    permissionRepository: { findByFeature: async () => ({ status: locationStatus }) },
    locationService: {
      getLocationContext: () => ({ position: { lat: 1.3, lng: 103.8, accuracy: 20, speed: 3 }, country: 'SG' }),
    },
  } as unknown as PartyServices);
});
// Disposing does nothing where a test never initialised the service. Real timers come back here,
// so a test that fails halfway does not leave the fake clock to the next one.
afterEach(() => {
  service.dispose();
  clearPartyServices();
  jest.useRealTimers();
});

describe('recording', () => {
  beforeEach(() => service.initialize());

  it('stores what the table wants of an event, and no more', async () => {
    bus.emit(Events.WIDGET_PRESSED, { cardId: 'c1', name: 'bag', kind: 'shop', source: 'user' });
    // The card's number, the event's source and the speed of the position are all in the input and
    // must be missing here.
    expect(await recorded()).toEqual([
      {
        name: 'widget|pressed',
        data: { card: { id: 'c1', masterId: 'm1' }, widget: { key: 'bag', kind: 'shop' } },
        location: { lat: 1.3, lng: 103.8, accuracy: 20, country: 'SG' },
      },
    ]);
  });

  it('reads a card once for a burst of events, and none by an id that is no text', async () => {
    await service.handleEvent(Events.CARD_ACCEPT, { cardId: 'c1' });
    await service.handleEvent(Events.CARD_SHARE, { cardId: 'c1', mode: 'invite', recipient: { name: 'Anna' } });
    await service.handleEvent(Events.CARD_ACCEPT, { cardId: 7 });
    // The second event finds the card already read, and the id 7 leads to no lookup at all. That
    // third event is still recorded, only without a card.
    expect(findCard).toHaveBeenCalledTimes(1);
    const [, shared, unknown] = await recorded();
    expect(shared?.data).toEqual({ context: { mode: 'invite' }, card: { id: 'c1', masterId: 'm1' } });
    expect(unknown?.data).toEqual({});
  });

  it('leaves the position out unless the exact one may be read', async () => {
    locationStatus = 'limited';
    bus.emit(Events.APP_READY);
    expect(await recorded()).toEqual([{ name: 'app|ready', data: {}, location: null }]);
  });

  // A skip rule compares by strict equality, so a missing sourceType equals the undefined in the
  // table and drops the event. The toast has no entry in the table and therefore leaves no record.
  it.each([
    { event: Events.CARD_CREATED, payload: { masterId: 'm', source: 'api' }, count: 0 },
    { event: Events.CARD_CREATED, payload: { masterId: 'm', source: 'realm' }, count: 1 },
    { event: Events.MESSAGE_SEEN, payload: { id: 'm', first: false }, count: 0 },
    { event: Events.SHARING_ACCEPTED, payload: { personId: 'p' }, count: 0 },
    { event: Events.SHARING_ACCEPTED, payload: { personId: 'p', sourceType: 'card' }, count: 1 },
    { event: Events.UI_TOAST_SHOW, payload: {}, count: 0 },
  ])('makes $count records of $event with $payload', async ({ event, payload, count }) => {
    await service.handleEvent(event, payload);
    expect(await recorded()).toHaveLength(count);
  });

  it('records a change of country once a minute, whoever announces it', async () => {
    // The fake clock also covers Date.now, which then moves only when the test advances it.
    jest.useFakeTimers({ now: 1_000_000, doNotFake: ['setImmediate'] });
    const change = (data: object) => service.handleEvent(Events.LOCATION_COUNTRY_CHANGED, data);
    await change({ country: 'MY', previousCountry: 'SG' });
    // The added position makes no difference, since only the two countries are compared.
    await change({ country: 'MY', previousCountry: 'SG', position: {} });
    expect(await recorded()).toHaveLength(1);
    await change({ country: 'SG', previousCountry: 'MY' });
    // Recorded although the same change came earlier: only the latest change is remembered, and
    // that was MY to SG.
    await change({ country: 'MY', previousCountry: 'SG' });
    expect(await recorded()).toHaveLength(3);
    jest.advanceTimersByTime(60_000);
    await change({ country: 'MY', previousCountry: 'SG' });
    // Without a country there is nothing to compare, so both empty events are recorded: 3, one
    // after the minute, and these two make 6.
    await change({});
    await change({});
    expect(await recorded()).toHaveLength(6);
  });

  it('drops an error that happens while another one is recorded, and only then', async () => {
    // Not awaited on purpose: the error flag is set before the first wait inside, so the next two
    // calls meet it. Once the first has ended, the fourth is recorded.
    const first = service.handleEvent(Events.APP_ERROR, { feature: 'payment', reason: 'Card of Anna declined' });
    await service.handleEvent(Events.SYSTEM_ERROR, { feature: 'log' });
    await service.handleEvent(Events.SYSTEM_ERROR, { feature: 'log' });
    await first;
    await service.handleEvent(Events.SYSTEM_ERROR, { feature: 'sync' });
    expect((await recorded()).map(({ data }) => data)).toEqual([
      { context: { feature: 'payment' } },
      { context: { feature: 'sync' } },
    ]);
  });

  it('takes the time from the event, and never fails', async () => {
    const redeemedAt = '2026-01-02T03:04:05.000Z';
    await service.handleEvent(Events.OFFER_REDEEM, { offerId: 'o', redeemedAt });
    expect((await repository.findRecent())[0]?.occurredAt.toISOString()).toBe(redeemedAt);
    // With the database closed the record cannot be stored; a rejection from the next call would
    // fail the test.
    database.close();
    await service.handleEvent(Events.APP_READY);
  });

  it('stops with the signed-in mode, also for an event under way', async () => {
    // This event is still waiting for its lookups when the service is disposed, and the one after
    // dispose finds no listener.
    bus.emit(Events.APP_READY);
    service.dispose();
    bus.emit(Events.APP_READY);
    expect(await recorded()).toEqual([]);
    service.initialize();
    bus.emit(Events.APP_READY);
    expect(await recorded()).toHaveLength(1);
  });
});

describe('uploading', () => {
  it('waits for fifty records, not counting errors of the log', async () => {
    service.initialize();
    for (let index = 0; index < 49; index += 1) await repository.create({ object: 'card', action: 'x' });
    // Stored but not counted: the counter stays at 49, and the next record makes it 50 although
    // the table then holds 51.
    await repository.create({ object: 'system', action: 'error.high' });
    expect(sync).not.toHaveBeenCalled();
    await repository.create({ object: 'notify', action: 'received' });
    await settled();
    expect(sync).toHaveBeenCalledTimes(1);
  });

  it.each([
    { stored: 49, reason: 'threshold', starts: false },
    { stored: 50, reason: 'threshold', starts: true },
    { stored: 1, reason: 'app_background', starts: true },
    { stored: 0, reason: 'network_reconnect', starts: false },
  ] as const)('starts with $stored records for "$reason": $starts', async ({ stored, reason, starts }) => {
    fill(stored);
    await service.checkAndTriggerSync(reason);
    // The check does not wait for the upload that it starts.
    await settled();
    expect(sync).toHaveBeenCalledTimes(starts ? 1 : 0);
  });

  it('starts when the network returns, and at once after what is marked for it', async () => {
    service.initialize();
    await service.handleEvent(Events.RATING_REVIEWED, { rating: 2, feedback: 'More cards!' });
    // No settling needed, for handleEvent waits for an immediate upload. That upload fails, so one
    // record is left to give the returning network a reason.
    expect(sync).toHaveBeenCalledTimes(1);
    bus.emit(Events.NETWORK_ONLINE);
    await settled();
    expect(sync).toHaveBeenCalledTimes(2);
  });

  it.each([
    { why: 'everything is gone', batch: upload(20), runs: 3 },
    { why: 'a batch removes nothing', batch: async () => ({ success: true }), runs: 1 },
    { why: 'a batch fails', batch: async () => ({ success: false }), runs: 1 },
    { why: 'the engine breaks', batch: () => Promise.reject(new Error('no engine')), runs: 1 },
  ])('goes on until $why, one run at a time', async ({ batch, runs }) => {
    fill(45);
    sync.mockImplementation(batch);
    // The second call arrives while the first is running and is dropped, so the count of runs
    // belongs to one upload.
    await Promise.all([service.triggerSync('threshold'), service.triggerSync('immediate')]);
    expect(sync).toHaveBeenCalledTimes(runs);
    // Shows that the running flag is released after each kind of ending: a further upload must
    // start and empty the table.
    sync.mockImplementation(upload(100));
    fill(1);
    await service.triggerSync('threshold');
    expect(await repository.count()).toBe(0);
  });
});

it('records no one by name, number or address', () => {
  const personal = /person|name$|phone|mobile|email|address|barcode|number|recipient|last4|qrcode|payload|url$/i;
  // Takes the quoted strings of an entry, keys and paths alike. The skip rules are left out
  // because they copy nothing. An entry without strings gives null, which the filter below passes
  // over.
  const paths = Object.values(ENRICHMENT_CONFIGS).flatMap(({ skip, widget, ...config }) =>
    JSON.stringify(Object.values(config)).match(/(?<=[":])[\w.]+(?=")/g),
  );
  // The name under which a mini-app reports its use.
  expect(paths.filter((path) => path && path !== 'name' && personal.test(path))).toEqual([]);
});
