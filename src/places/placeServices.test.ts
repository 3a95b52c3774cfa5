import { globalEventEmitter, OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { createPlaceListService, type PlaceListService } from './placeListService';
import { createPlaceRepositoryService, type PlaceRepositoryService } from './placeRepository';
import { createPlaceService } from './placeService';

const NOW = new Date();
const PERSON = 'aaaaaaaaaaaaaaaaaaaaaaaa';
/** Metres north of 1.3, 103.8. */
const north = (metres: number) => ({ lat: 1.3 + metres / 111_195, lng: 103.8 });
const HERE = north(0);

let remote: TestRemote;
let places: PlaceRepositoryService;
let lists: PlaceListService;
let regions: string[];

function put(type: string, row: Row): void {
  const times = { createdAt: NOW, modifiedAt: NOW };
  remote.database.write(() => remote.database.create(type, { ...times, ...row }, 'modified'));
}

async function findMaster(id: string): Promise<CardMaster | null> {
  const master = remote.database.objectForPrimaryKey<CardMaster>('CardMaster', id);
  if (master) CardMasterModel.setupStringifyObjectsWrappers(master);
  return master;
}

const placeNamed = (id: string, more: Row = {}): Row => ({ id, name: id, brand: {}, locale: {}, tags: {}, ...more });
const addPlace = (id: string, more: Row = {}): void => {
  remote.database.write(() => PlaceModel.create(remote.database, { createdAt: NOW, ...placeNamed(id, more) }));
};
const idsOf = (found: readonly Place[]): string[] => found.map(({ id }) => id).sort();

beforeEach(async () => {
  remote = await startTestRemote({
    world: [{ owner: PERSON, row: { id: 'account', _model: 'account', personId: PERSON } }],
  });
  await remote.signIn(PERSON);
  places = createPlaceRepositoryService(globalEventEmitter);
  regions = [];
  lists = createPlaceListService(
    {
      placeListRepository: createPlaceListRepositoryService(globalEventEmitter),
      placeRepository: places,
      cardRepository: { findById: async (id) => remote.database.objectForPrimaryKey<Card>('Card', id) },
      cardMasterRepository: { findById: findMaster },
      userSettingsRepository: { getDiscoverRegions: async () => regions },
    },
    globalEventEmitter,
  );
});
afterEach(() => {
  lists.dispose();
  resetSyncEngine();
});

describe('the repository', () => {
  it('finds places around a position, and no others', async () => {
    addPlace('near', { geo: { coordinates: [103.8, north(999).lat] } });
    addPlace('far', { geo: { coordinates: [103.8, north(1002).lat] } });
    addPlace('nowhere');
    expect(idsOf(await places.findNearbyPlaces(HERE))).toEqual(['near']);
    expect(await places.findNearbyPlaces({ lat: Number.NaN, lng: 0 })).toEqual([]);
  });

  it('knows in which place a machine stands', async () => {
    const machine = (vending: object) => ({ external: { vending } });
    addPlace('longer', machine({ machineId: 'V-10' }));
    addPlace('old', { ...machine({ machineIds: ['V-2', 'V-1'] }), modifiedAt: new Date(0) });
    addPlace('new', { ...machine({ machineId: 'V-1' }), modifiedAt: NOW });
    expect((await places.findByMachineId('V-1'))?.id).toBe('new');
    expect(await places.findByMachineId('V-')).toBeNull();
  });

  it('notes whose an own place is, and where, and moves both coordinates with it', async () => {
    put('Person', { id: PERSON });
    const made = await places.create(
      placeNamed('home', { custom: true, cardId: 'card', geo: { coordinates: [103.8, 1.3] } }),
    );
    expect(made).toMatchObject({ personId: PERSON, lat: 1.3, lng: 103.8 });
    await places.update('home', { geo: { type: 'Point', coordinates: [104, 2] } });
    expect((await places.findByCardId('card'))[0]).toMatchObject({ lat: 2, lng: 104 });
    await places.delete('home');
    expect(await places.findByCardId('card')).toEqual([]);
  });
});

it('tells whether a place is open, and that an unknown one is not', async () => {
  const monday = { periods: [{ open: { day: 1, time: '0900' }, close: { day: 1, time: '1700' } }] };
  addPlace('office', { openingHours: monday, locale: { timeZone: 'Asia/Singapore' } });
  const service = createPlaceService({
    placeRepository: places,
    placeListService: lists,
    personRepository: { getPerson: () => null },
    eventEmitter: globalEventEmitter,
  });
  const noon = Date.parse('2026-06-08T12:00:00+08:00');
  expect(await service.isPlaceOpenById('office', noon)).toBe(true);
  expect(await service.isPlaceOpenById('office', noon + 43_200_000)).toBe(false);
  expect(await service.isPlaceOpenById('gone', noon)).toBe(false);
});

describe("a card's stores", () => {
  beforeEach(() => {
    put('Card', { id: 'card', personId: PERSON, masterId: 'master', state: 'active' });
    put('CardMaster', { id: 'master', placeListIds: ['sg', 'my'] });
    put('PlaceList', { id: 'sg', regions: ['SG'], ids: ['orchard', 'bugis', 'both'] });
    put('PlaceList', { id: 'my', regions: ['MY'], ids: ['johor', 'both'] });
    for (const id of ['orchard', 'johor', 'both']) addPlace(id);
    addPlace('bugis', { visible: false });
  });
  const find = async (country?: string) => idsOf(await lists.getPlacesForCard('card', country));

  it('are asked for by list, by id, by distance and by what they offer', async () => {
    addPlace('near', { geo: { coordinates: [103.8, north(500).lat] }, pickup: { available: true } });
    addPlace('nearer', { geo: { coordinates: [103.8, north(400).lat] } });
    put('PlaceList', { id: 'my', regions: ['MY'], ids: ['near', 'nearer'] });
    expect((await lists.getPlaceListsForCard('card', 'MY')).map(({ id }) => id)).toEqual(['my']);
    expect((await lists.getFallbackPlaceLists(['sg', 'my'], 'master', 'MY')).map(({ id }) => id)).toEqual(['my']);
    expect(await lists.getPlaceIdsForCard('card', 'MY')).toEqual(['near', 'nearer']);
    expect([await lists.hasOfficialPlaces('card'), await lists.hasOfficialPlaces('gone')]).toEqual([true, false]);
    expect((await lists.getCardNearestPlace('card', HERE))?.id).toBe('nearer');
    const ways = ['pickup', 'dinein'].map((way) => lists.checkPlaceAvailability('card', 'master', way));
    expect(await Promise.all(ways)).toEqual([true, false]);
  });

  it.each([
    { why: 'of a country', country: 'MY', ids: ['both', 'johor'] },
    { why: 'of all countries', country: undefined, ids: ['both', 'johor', 'orchard'] },
    { why: "of the brand's first region elsewhere", country: 'JP', ids: ['both', 'orchard'] },
    {
      why: 'of nowhere when the brand wants none elsewhere',
      country: 'JP',
      master: { options: { noDefaultPlaceList: true } },
      ids: [],
    },
    {
      why: 'of a region that the person likes',
      country: 'JP',
      master: { placeListIds: ['gone', 'my'] },
      likes: ['KR', 'MY'],
      ids: ['both', 'johor'],
    },
  ])('are those $why', async ({ country, master, likes = [], ids }) => {
    regions = likes;
    if (master) put('CardMaster', { id: 'master', ...master });
    expect(await find(country)).toEqual(ids);
  });

  it('come and go with their times, also while the answer is known', async () => {
    jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'], now: NOW });
    try {
      addPlace('popUp', { endTime: new Date(NOW.getTime() + 60_000) });
      put('PlaceList', { id: 'sg', ids: ['popUp', 'orchard'] });
      expect(await find('SG')).toEqual(['orchard', 'popUp']);
      jest.setSystemTime(NOW.getTime() + 60_000);
      expect(await find('SG')).toEqual(['orchard']);
    } finally {
      jest.useRealTimers();
    }
  });

  it('are read again after a synchronisation, also when it overtook the reading', async () => {
    const isRead = find('SG');
    put('PlaceList', { id: 'sg', ids: ['orchard'] });
    globalEventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models: ['PlaceList'], success: true });
    await isRead;
    expect(await find('SG')).toEqual(['orchard']);
  });

  it('offer what their card master lets them', async () => {
    const open = { available: true };
    addPlace('machine', { pickup: open, external: { vending: { machineId: 'V-1' } } });
    addPlace('shop', { pickup: open, dinein: open });
    addPlace('kiosk', { pickup: open });
    addPlace('closed', { pickup: { available: false } });
    const fulfillments = { pickup: { excludePlaces: ['kiosk'] }, store: { include: ['kiosk', 'closed'] } };
    remote.database.write(() => {
      remote.database.create('CardMaster', { id: 'master', _fulfillments: JSON.stringify(fulfillments) }, 'modified');
    });
    const all = await places.findByIds(['machine', 'shop', 'kiosk', 'closed']);
    const offering = async (...ways: [string, string?]) =>
      idsOf(await lists.filterPlacesForFulfillment(all, 'master', ...ways));
    expect(await offering('pickup')).toEqual(['machine', 'shop']);
    expect(await offering('pickup', 'vending')).toEqual(['machine']);
    expect(await offering('store', 'store')).toEqual(['kiosk']);
    expect(await offering('dinein')).toEqual(['shop']);
    expect(await offering('digital')).toEqual(['closed', 'kiosk', 'machine', 'shop']);
  });

  it('come with their missing lists, which are counted, and a failure is told', async () => {
    const { records } = remote.backend;
    records.put({ id: 'jp', _model: 'placelist', regions: ['JP'], ids: ['ginza'] }, null);
    records.put({ id: 'ginza', _model: 'place', name: 'Ginza' }, null);
    expect(await lists.fetchMissingPlaceLists()).toBe(0);
    put('CardMaster', { id: 'master', placeListIds: ['sg', 'my', 'jp'] });
    expect(await Promise.all([lists.fetchMissingPlaceLists(), lists.fetchMissingPlaceLists()])).toEqual([1, 1]);
    expect(await find('JP')).toEqual(['ginza']);
    jest.spyOn(remote.database, 'objects').mockImplementationOnce(() => {
      throw new Error('The database is closed');
    });
    await expect(lists.fetchMissingPlaceLists()).rejects.toThrow('closed');
  });

  it('are others in another country, which everybody hears of at once, and fetched when they are missing', async () => {
    const { records } = remote.backend;
    records.put({ id: 'jp', _model: 'placelist', regions: ['JP'], ids: ['ginza'] }, null);
    records.put({ id: 'ginza', _model: 'place', name: 'Ginza' }, null);
    put('CardMaster', { id: 'master', placeListIds: ['sg', 'my', 'jp'] });
    expect(await find('JP')).toEqual(['both', 'orchard']);
    let news = 0;
    const stop = globalEventEmitter.on(Events.PROXIMITY_DATA_CHANGED, () => (news += 1));
    const arrive = () => globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country: 'JP' });
    arrive();
    arrive();
    expect(news).toBe(1);
    await until(() => news === 2);
    stop();
    expect(await find('JP')).toEqual(['ginza']);
  });
});

it('follows nothing after its end', async () => {
  const bus = new OrvikEventEmitter();
  const sources = { userSettingsRepository: { getDiscoverRegions: async () => [] } };
  const service = createPlaceListService(sources as unknown as Parameters<typeof createPlaceListService>[0], bus);
  service.dispose();
  const heard = jest.fn();
  bus.on(Events.PLACELIST_UPDATED, heard);
  bus.emit(Events.LOCATION_COUNTRY_CHANGED, { country: 'JP' });
  expect(heard).not.toHaveBeenCalled();
});
