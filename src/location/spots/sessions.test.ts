import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { settled } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import { setupLazyStringifyObjectsWrappers } from '@/data/records/base/stringified';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote } from '@/remote/testing/testRemote';
import { calculateDistance } from '../types';
import { SPOT_SESSION_CACHE_KEY } from './sessionStore';
import { SpotSessionManager } from './sessions';
import type { CheckInOptions } from './types';
import { SpotSessionValidator } from './validation';

const id = (letter: string): string => letter.repeat(24);
const CAFE = id('a');
const PERSON = id('b');
const CARD = id('c');
const MASTER = id('d');
const LIST = id('e');
const MINUTE = 60_000;

let database: Database;
let manager: SpotSessionManager;
let isOpen: boolean;
let events: Array<{ event: string; data: unknown }>;
const ends: Array<() => void> = [];

const finder = <T extends object>(type: string) => ({
  findById: async (key: string, { includeSoftDeleted = false } = {}) => {
    const record = database.objectForPrimaryKey<T & { deletedAt?: Date | null }>(type, key);
    setupLazyStringifyObjectsWrappers(record, ['openingHours']);
    return record && (includeSoftDeleted || !record.deletedAt) ? record : null;
  },
});

const placeService = {
  isPlaceOpenById: () => isOpen,
  findNearbyPlaces: async (position: { lat: number; lng: number }, radius: number) =>
    database
      .objects<Place>('Place')
      .filter(({ lat, lng }) => lat && lng && calculateDistance(position, { lat, lng }) <= radius),
};

function createManager(): SpotSessionManager {
  const created = new SpotSessionManager(
    placeService,
    finder('Place'),
    cacheStorage,
    finder('Card'),
    finder('CardMaster'),
    createPlaceListRepositoryService(globalEventEmitter, database),
  );
  ends.push(() => created.dispose());
  return created;
}

function addPlace(fields: Row = {}): void {
  const place = { id: CAFE, name: 'Café', brand: {}, geo: { coordinates: [103.85, 1.29] }, locale: {}, tags: {} };
  database.write(() => PlaceModel.create(database, { ...place, ...fields }));
}

const follow = (...followed: string[]) => {
  events = [];
  for (const event of followed) {
    ends.push(globalEventEmitter.on(event, (data: unknown) => void events.push({ event, data })));
  }
};
const eventNames = () => events.map(({ event }) => event);

beforeEach(() => {
  cacheStorage.clearAll();
  isOpen = true;
  events = [];
});
afterEach(() => {
  for (const end of ends.splice(0)) end();
  jest.useRealTimers();
});

async function openCafe(fields?: Row): Promise<void> {
  database = await openTestDatabase();
  addPlace(fields);
  manager = createManager();
}

const checkIn = (spot: Row = {}, options: Partial<CheckInOptions> = {}) =>
  manager.checkIn({ placeId: CAFE, ...spot }, { cardId: CARD, ...options });

describe('who may check in', () => {
  /** About 80 metres north of the café. */
  const NEARBY = { lat: 1.29072, lng: 103.85 };
  const FAR = { lat: 1.3, lng: 103.85 };
  const asked = { requireValidation: true };

  it.each<{ why: string; place?: Row; spot?: Row; gps?: CheckInOptions['gpsValidation']; codes: string[] }>([
    { why: 'nobody asks for the position', gps: { userPosition: FAR }, codes: [] },
    {
      why: 'the person is within the usual 65 m',
      gps: { ...asked, userPosition: { lat: 1.2905, lng: 103.85 } },
      codes: [],
    },
    { why: 'the person is 80 m away', gps: { ...asked, userPosition: NEARBY }, codes: ['!GPS_DISTANCE_HIGH'] },
    {
      why: 'the distance is only worth a warning',
      gps: { ...asked, userPosition: NEARBY, allowFallback: true },
      codes: ['GPS_DISTANCE_HIGH'],
    },
    { why: 'the position is unknown', gps: asked, codes: ['!GPS_UNAVAILABLE'] },
    {
      why: 'the position is vague',
      gps: { ...asked, userPosition: { lat: 1.29, lng: 103.85, accuracy: 200 } },
      codes: ['GPS_ACCURACY_LOW'],
    },
    {
      why: 'the spot states its own position, longitude first',
      spot: { geo: { coordinates: [103.85, 1.3] } },
      gps: { ...asked, userPosition: FAR },
      codes: [],
    },
    {
      why: 'a stated position that is none does not let anybody in',
      spot: { coordinates: { lat: 'here', lng: 103.85 } },
      gps: { ...asked, userPosition: FAR },
      codes: ['!GPS_DISTANCE_HIGH'],
    },
    {
      why: 'a stated point that is none does not either',
      spot: { geo: { coordinates: 7 } },
      gps: { ...asked, userPosition: FAR },
      codes: ['!GPS_DISTANCE_HIGH'],
    },
    { why: 'the place is gone', place: { deletedAt: new Date() }, codes: ['!PLACE_INACTIVE'] },
    { why: 'the place is of another card', place: { cardId: id('f') }, codes: ['!CARD_NOT_ALLOWED'] },
    { why: 'a closed place only warns', place: { openingHours: { periods: [] } }, codes: ['PLACE_CLOSING_SOON'] },
  ])('$codes when $why', async ({ place, spot, gps, codes }) => {
    await openCafe(place);
    isOpen = false;
    const { success, errors, warnings } = await checkIn(spot, { gpsValidation: gps });
    expect([...errors.map(({ code }) => `!${code}`), ...warnings.map(({ code }) => code)]).toEqual(codes);
    expect(success).toBe(errors.length === 0);
  });

  it('tells rule by rule how a spot stands', async () => {
    await openCafe({ cardId: id('f'), openingHours: { periods: [] } });
    isOpen = false;
    const validator = new SpotSessionValidator(
      {
        placeService,
        placeRepository: finder('Place'),
        cardRepository: finder('Card'),
        cardMasterRepository: finder('CardMaster'),
        placeListRepository: createPlaceListRepositoryService(globalEventEmitter, database),
      },
      { canAddSession: () => ({ allowed: true }) },
    );
    expect((await validator.validateBusinessRules({ placeId: CAFE }, { cardId: CARD })).checks).toEqual({
      placeExists: true,
      placeOpen: false,
      cardAllowed: false,
      capacityOk: true,
      sessionLimitOk: true,
    });
  });

  it('says whose answer a refusal is', async () => {
    await openCafe({ cardId: id('f') });
    const resultsOf = async (spot: Row, options?: Partial<CheckInOptions>) =>
      (await checkIn(spot, options)).validationResults;
    const silent = { errors: [], warnings: [] };
    const refused = [{ code: 'CARD_NOT_ALLOWED' }];
    expect(await resultsOf({})).toMatchObject({
      spotData: { valid: true, ...silent },
      businessRules: { valid: false, errors: refused, checks: { placeOpen: false, reservationOk: false } },
    });
    expect(await resultsOf({ ttl: 0 })).toMatchObject({
      spotData: { valid: false, errors: [{ field: 'ttl' }] },
      businessRules: { valid: false, ...silent },
    });
    expect(await resultsOf({}, { cardId: id('f') })).toMatchObject({
      spotData: { valid: true, ...silent },
      gpsValidation: { valid: true, distance: 0 },
      businessRules: { valid: true, checks: { placeOpen: true, reservationOk: true } },
    });
  });

  it('refuses a card id that nobody has filled in', async () => {
    await openCafe();
    expect(await checkIn({}, { cardId: '{{card.id}}' })).toMatchObject({
      success: false,
      errors: [{ code: 'INVALID_SPOT_DATA', message: 'Unresolved cardId template' }],
    });
  });
});

describe('a place that the device lacks', () => {
  const account = { owner: PERSON, row: { id: 'account', _model: 'account', personId: PERSON } };
  const place = (name: string) => ({
    owner: null,
    row: { id: id(name), _model: 'place', name, brand: {}, geo: { coordinates: [1, 1] }, locale: {}, tags: {} },
  });
  const list = {
    id: LIST,
    _model: 'placelist',
    name: 'All',
    masterIds: [MASTER],
    ids: [id('1'), id('2')],
    regions: [],
  };

  beforeEach(async () => {
    const remote = await startTestRemote({ world: [account, place('1'), place('2'), { owner: null, row: list }] });
    await remote.signIn(PERSON);
    database = remote.database;
    manager = createManager();
    ends.push(resetSyncEngine);
  });

  it('is fetched by its id', async () => {
    expect(await checkIn({ placeId: id('1') })).toMatchObject({ success: true, spot: { placeId: id('1') } });
    expect(database.objects('Place')).toHaveLength(1);
  });

  it("brings the short lists of the card's brand along when the server does not know it", async () => {
    database.write(() => {
      CardModel.create(database, { id: CARD, masterId: MASTER, personId: PERSON });
      CardMasterModel.create(database, { id: MASTER, name: 'Cups', placeListIds: [LIST] });
    });
    expect(await checkIn({ placeId: id('3') })).toMatchObject({ errors: [{ code: 'PLACE_NOT_FOUND' }] });
    expect(database.objects('Place')).toHaveLength(2);
  });
});

describe('a check-in', () => {
  beforeEach(async () => {
    await openCafe();
    jest.useFakeTimers({ now: 1_000_000 });
  });

  it('tells widgets, bags and pages where the card is', async () => {
    follow(Events.LOCATION_SPOT_CHECK_IN);
    const spot = { resourceId: 'table-4', name: 'Table 4', ttl: 30 };
    const options = { fulfillments: ['dinein'], sessionOptions: { cardMasterIds: [MASTER] } };
    const { session } = await checkIn(spot, options);
    expect(await manager.getActiveSession(CARD)).toEqual(session);
    expect(session?.sessionId).toMatch(/^session_1000000_[a-z0-9]{1,6}$/);
    expect(session?.spot).toEqual({
      id: 'table-4',
      placeId: CAFE,
      cardId: CARD,
      type: 'store',
      name: 'Table 4',
      position: [],
      radius: 0,
      ttl: 30,
      expiresAt: 1_000_000 + 30 * MINUTE,
      createdAt: 1_000_000,
      sessionId: session?.sessionId,
      status: 'active',
      fulfillments: ['dinein'],
      inUse: false,
      duration: 0,
      businessContext: { cardMasterIds: [MASTER] },
    });
    expect(events[0]?.data).toEqual({
      sessionId: session?.sessionId,
      spotId: 'table-4',
      place: { id: CAFE },
      card: { id: CARD },
      metadata: { checkInMethod: 'qr' },
    });
  });

  it('keeps of what a code calls the spot no more than names need', async () => {
    const words = 'Card refused:\n\ncall 0900 123 456 and tell your passcode';
    const table = { key: 'table', label: 'Selbstbedienungskasse', value: 12 };
    const seat = { key: 'seat', value: '3f2b8c1e-1234-4a5b-8c7d-aabbccddeeff' };
    const named = { key: words, label: words, value: words };
    const { session } = await checkIn({ name: words, position: [table, seat, ...Array(9).fill(named)] });
    const cut = 'Card refused: call 0900…';
    expect(session?.spot).toMatchObject({
      name: 'Card refused: call 0900 123 456 and tel…',
      position: [table, seat, ...Array(2).fill({ key: cut, label: cut, value: cut })],
    });
  });

  it('ends the one before, and says so at the same spot', async () => {
    const first = await checkIn({ resourceId: 'door' });
    jest.advanceTimersByTime(5000);
    follow(Events.LOCATION_SPOT_CHECK_IN, Events.LOCATION_SPOT_CHECK_OUT);
    const again = await checkIn({ resourceId: 'door' });
    expect(again.warnings.map(({ code }) => code)).toEqual(['SESSION_REFRESHED']);
    expect((await checkIn({ resourceId: 'bar' })).warnings).toEqual([]);
    expect(eventNames()).toEqual([
      Events.LOCATION_SPOT_CHECK_OUT,
      Events.LOCATION_SPOT_CHECK_IN,
      Events.LOCATION_SPOT_CHECK_OUT,
      Events.LOCATION_SPOT_CHECK_IN,
    ]);
    expect(events[0]?.data).toMatchObject({
      sessionId: first.session?.sessionId,
      metadata: { duration: 5000, manual: false },
    });
    expect(manager.getActiveSessions()).toHaveLength(1);
  });

  it('finds room at a full spot for a card that is there already', async () => {
    const cards = ['1', '2', '3', '4', '5'].map(id);
    for (const cardId of cards) await checkIn({ resourceId: 'machine' }, { cardId });
    expect(await checkIn({ resourceId: 'machine' }, { cardId: cards[2] })).toMatchObject({ success: true });
    expect(await checkIn({ resourceId: 'machine' })).toMatchObject({
      errors: [{ code: 'TOO_MANY_SESSIONS', message: 'Spot capacity of 5 sessions exceeded' }],
    });
  });

  it('has no limit where spots have no id', async () => {
    for (const cardId of ['1', '2', '3', '4', '5', '6'].map(id)) {
      expect(await checkIn({}, { cardId })).toMatchObject({ success: true });
    }
  });

  it('is over after its minutes', async () => {
    await checkIn({ ttl: 3 });
    follow(Events.LOCATION_SPOT_EXPIRED);
    jest.advanceTimersByTime(3 * MINUTE);
    expect(await manager.getActiveSession(CARD)).toBeDefined();
    jest.advanceTimersByTime(1);
    expect(await manager.getActiveSession(CARD)).toBeUndefined();
    expect(events).toEqual([{ event: Events.LOCATION_SPOT_EXPIRED, data: { data: { count: 1 } } }]);
  });

  it('lasts as long as a stay at a hotel, but not for ever, whatever the code says', async () => {
    await checkIn({ ttl: 1e9 });
    jest.advanceTimersByTime(13 * 24 * 60 * MINUTE);
    expect(await manager.getActiveSession(CARD)).toBeDefined();
    jest.advanceTimersByTime(24 * 60 * MINUTE + 1);
    expect(await manager.getActiveSession(CARD)).toBeUndefined();
  });

  it('tells of its end although nobody asks, also after the phone has slept over it', async () => {
    follow(Events.LOCATION_SPOT_EXPIRED, Events.CARD_CLOCK_OUT);
    await checkIn({ ttl: 3 });
    manager.clockIn(CARD, { placeId: CAFE }, 5);
    jest.advanceTimersByTime(4 * MINUTE);
    expect(eventNames()).toEqual([Events.LOCATION_SPOT_EXPIRED]);
    jest.setSystemTime(Date.now() + 2 * MINUTE);
    globalEventEmitter.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
    expect(eventNames()).toEqual([Events.LOCATION_SPOT_EXPIRED, Events.CARD_CLOCK_OUT]);
  });

  describe('of somebody who walks away', () => {
    const AT_THE_CAFE = { lat: 1.29, lng: 103.85 };
    const AWAY = { lat: 1.2945, lng: 103.85 };
    const stand = async (position: { lat: number; lng: number }, accuracy = 20, timestamp = Date.now()) => {
      globalEventEmitter.emit(Events.LOCATION_POSITION_CHANGED, { position: { ...position, accuracy, timestamp } });
      await settled();
    };

    it('ends 400 m from the place, and the shift goes on', async () => {
      await checkIn();
      manager.clockIn(CARD, { placeId: CAFE });
      follow(Events.LOCATION_SPOT_CHECK_OUT);
      await stand(AT_THE_CAFE);
      await stand(AWAY, 200);
      expect(events).toEqual([]);
      await stand(AWAY);
      expect(events).toMatchObject([{ data: { card: { id: CARD }, metadata: { manual: false } } }]);
      expect(manager.isOnShift(CARD)).toBe(true);
    });

    it('goes on where the place may be noted down wrongly', async () => {
      await stand(AT_THE_CAFE);
      jest.advanceTimersByTime(1);
      await checkIn();
      await stand(AT_THE_CAFE, 20, Date.now() - 1);
      await stand(AWAY);
      expect(await manager.getActiveSession(CARD)).toBeDefined();
    });
  });

  it('survives a restart', async () => {
    const { session } = await checkIn();
    expect(await createManager().getActiveSession(CARD)).toEqual(session);
  });

  it.each(['{"version":1,"sessions":[{}]}', '{"version":2,"sessions":[null]}', 'broken'])(
    'begins anew where %s was stored',
    async (text) => {
      cacheStorage.set(SPOT_SESSION_CACHE_KEY, text);
      expect(createManager().getStats().totalSessions).toBe(0);
    },
  );

  it('does not come back after the person has signed out', async () => {
    const { session } = await checkIn();
    const pending = checkIn({ resourceId: 'late' });
    cacheStorage.delete(SPOT_SESSION_CACHE_KEY);
    manager.dispose();
    manager.releaseSession(session?.sessionId ?? '');
    expect(await pending).toMatchObject({ success: false });
    manager.clockIn(CARD, { placeId: CAFE });
    expect(cacheStorage.contains(SPOT_SESSION_CACHE_KEY)).toBe(false);
  });
});

describe('a shift', () => {
  beforeEach(async () => {
    await openCafe();
    jest.useFakeTimers({ now: 1_000_000 });
  });

  it('lasts until the person clocks out, beside check-ins and without their limits', async () => {
    follow(Events.CARD_CLOCK_IN, Events.CARD_CLOCK_OUT);
    const shift = manager.clockIn(CARD, { placeId: CAFE }, undefined, MASTER);
    expect(shift).toMatchObject({
      spotId: `shift_${CARD}`,
      ttl: 720,
      spot: { businessContext: { cardMasterIds: [MASTER] } },
    });
    await checkIn();
    jest.advanceTimersByTime(7000);
    expect(manager.getShiftSession(CARD)).toMatchObject({ duration: 7000, spot: { duration: 7000 } });
    expect(manager.getSession(shift.sessionId)?.duration).toBe(0);
    expect(manager.clockIn(CARD, { placeId: CAFE }).sessionId).toBe(shift.sessionId);
    expect(manager.clockOut(CARD)).toMatchObject({ sessionId: shift.sessionId, duration: 7000 });
    expect(manager.clockOut(CARD)).toBeNull();
    expect(eventNames()).toEqual([Events.CARD_CLOCK_IN, Events.CARD_CLOCK_OUT]);
    expect(await manager.getActiveSession(CARD)).toBeDefined();
  });

  it('goes on when the person leaves all spots of the card', async () => {
    const shift = manager.clockIn(CARD, { placeId: CAFE });
    await checkIn();
    expect(manager.checkOutByCard(CARD)).toHaveLength(1);
    expect(await manager.getActiveSession(CARD)).toBeUndefined();
    expect(manager.getShiftSession(CARD)?.sessionId).toBe(shift.sessionId);
  });

  it('outlives its end while a widget shows it', () => {
    const { sessionId } = manager.clockIn(CARD, { placeId: CAFE }, 1);
    manager.acquireSession(sessionId);
    jest.advanceTimersByTime(MINUTE + 1);
    expect(manager.getShiftSession(CARD)?.spot.inUse).toBe(true);
    manager.releaseSession(sessionId);
    manager.releaseSession(sessionId);
    follow(Events.CARD_CLOCK_OUT);
    expect(manager.getShiftSession(CARD)).toBeNull();
    expect(eventNames()).toEqual([Events.CARD_CLOCK_OUT]);
    expect(manager.getSession(sessionId)).toBeUndefined();
  });

  it('is not held by a widget whose process has died', () => {
    const { sessionId } = manager.clockIn(CARD, { placeId: CAFE }, 1);
    manager.acquireSession(sessionId);
    jest.advanceTimersByTime(MINUTE + 1);
    expect(createManager().isOnShift(CARD)).toBe(false);
  });
});

it("keeps what a widget adds to a session, and refuses a session that isn't there", async () => {
  await openCafe();
  const { session } = await checkIn();
  const sessionId = session?.sessionId ?? '';
  manager.updateWidgetContext(sessionId, { step: 1, inUse: true });
  manager.updateWidgetContext(sessionId, { step: 2 });
  expect(manager.getSession(sessionId)?.metadata).toMatchObject({ inUse: true, widgetContext: { step: 2 } });
  expect(() => manager.updateWidgetContext('gone', {})).toThrow('Session gone not found');
});
