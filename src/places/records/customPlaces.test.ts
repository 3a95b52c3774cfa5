import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import type { Row } from '@/data/records/base/rows';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Position } from '@/location/types';
import type { Database } from '@/platform/database/types';
import { forgetOffers } from '../offerMemory';
import { createPlaceRepositoryService } from '../placeRepository';
import { CustomPlaces } from './customPlaces';

/** Metres north of 1.3, 103.8. */
const north = (metres: number): Position => ({ lat: 1.3 + metres / 111_195, lng: 103.8, timestamp: 0 });
const HERE = north(0);

let database: Database;
let bus: OrvikEventEmitter;
let official: Place[];
let home: Position | null;
let places: CustomPlaces;

const addPlace = (id: string, metres: number, more: Row = {}): Place => {
  const { lat, lng } = north(metres);
  const row = { id, name: id, brand: {}, locale: {}, tags: {}, createdAt: new Date(), lat, lng, ...more };
  return database.write(() => PlaceModel.create(database, row)) as unknown as Place;
};
const OWN = { custom: true, cardId: 'card' };

beforeEach(async () => {
  await globalI18nManager.init();
  forgetOffers();
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  official = [];
  home = null;
  places = new CustomPlaces({
    placeRepository: createPlaceRepositoryService(bus, database),
    personRepository: {
      getPerson: () => ({ addressList: home ? [{ geo: { coordinates: [home.lng, home.lat] } }] : [] }) as never,
    },
    placeListService: {
      hasOfficialPlaces: async () => official.length > 0,
      getPlacesForCard: async (_cardId: string, country?: string) =>
        official.filter(({ id }) => !country || id !== 'abroad'),
      getCardNearestPlace: async () => null,
    },
    eventEmitter: bus,
  });
});

describe('a place of their own', () => {
  const ask = (more: object = {}) => places.shouldPromptForCustomPlace({ cardId: 'card', position: HERE, ...more });

  it.each<{
    where: string;
    isOffered: boolean;
    more?: object;
    homeAt?: number;
    storeAt?: number;
    own?: [number, string];
  }>([
    { where: 'where nothing is near', isOffered: true },
    { where: 'with a good position', isOffered: true, more: { position: { ...HERE, accuracy: 199, speed: 19 } } },
    { where: 'without a position', isOffered: false, more: { position: null } },
    { where: 'while another screen is open', isOffered: false, more: { isCurrentlyViewing: false } },
    { where: "for a brand's card", isOffered: false, more: { isCardManaged: true } },
    { where: 'somewhere within 200 metres', isOffered: false, more: { position: { ...HERE, accuracy: 200 } } },
    { where: 'on a train', isOffered: false, more: { position: { ...HERE, speed: 20 } } },
    { where: 'at home', isOffered: false, homeAt: 64 },
    { where: 'near home', isOffered: true, homeAt: 66 },
    { where: 'for a card with stores', isOffered: false, storeAt: 90_000 },
    { where: 'beside one that they have', isOffered: false, own: [199, 'card'] },
    { where: 'far from one that they have', isOffered: true, own: [201, 'card'] },
    { where: 'beside one of another card', isOffered: true, own: [10, 'other'] },
  ])('is offered $where: $isOffered', async ({ isOffered, more, homeAt, storeAt, own }) => {
    if (homeAt) home = north(homeAt);
    if (storeAt) official = [addPlace('store', storeAt)];
    if (own) addPlace('mine', own[0], { custom: true, cardId: own[1] });
    expect(await ask(more)).toBe(isOffered);
  });

  it('is not offered again at once, nor ever at the same spot, until somebody else signs in', async () => {
    const now = jest.spyOn(Date, 'now').mockReturnValue(1_800_000_000_000);
    places.refuseCustomPlaceCreation(HERE);
    const elsewhere = { position: north(500) };
    now.mockReturnValue(1_800_000_599_999);
    expect(await ask(elsewhere)).toBe(false);
    now.mockReturnValue(1_800_000_600_000);
    expect([await ask(elsewhere), await ask({ position: north(64) })]).toEqual([true, false]);
    for (let index = 0; index < 100; index += 1) places.addDNDPosition(north(1000 + index));
    const { dndPositions, promptHistory } = places.getPromptFatigueState();
    expect([dndPositions.length, dndPositions[0]?.lat, promptHistory]).toEqual([
      100,
      north(1000).lat,
      [{ position: HERE, timestamp: 1_800_000_000_000, action: 'refused' }],
    ]);
    forgetOffers();
    expect(await ask()).toBe(true);
    now.mockRestore();
  });

  it('is kept once under one name, and announced', async () => {
    const heard = jest.fn();
    bus.on(Events.PLACE_CUSTOM_CREATED, heard);
    const wish = { position: HERE, cardId: 'card', customName: 'Corner' };
    const place = await places.createCustomPlace({ ...wish, address: { street: 'Hill Street', country: 'SG' } });
    expect(place).toMatchObject({ name: 'Corner', type: 'custom', custom: true, cardId: 'card', lat: HERE.lat });
    expect(place.addressList[0]).toMatchObject({ type: 'store', country: 'SG' });
    expect(heard).toHaveBeenCalledWith(expect.objectContaining({ placeId: place.id, createdBy: 'card' }));
    await expect(places.createCustomPlace(wish)).rejects.toMatchObject({ name: 'PlaceError', code: 'DUPLICATE_PLACE' });
    await expect(places.createCustomPlace({ ...wish, cardId: 'other' })).resolves.toMatchObject({ name: 'Corner' });
  });

  it.each([
    { around: ['Mall', 'Cafe', 'Cafe'], own: [], name: 'Cafe' },
    { around: ['Mall', 'Cafe'], own: [], name: 'Mall' },
    { around: [], own: [], name: 'Custom Place 1' },
    { around: [], own: ['Custom Place'], name: 'Custom Place 2' },
    { around: [], own: ['Custom Place 1', 'Custom Place 3'], name: 'Custom Place 4' },
    { around: ['Cafe', 'unnamed', 'unnamed'], own: [], name: 'Custom Place 1' },
  ])('is called $name among $around', async ({ around, own, name }) => {
    for (const id of own) addPlace(id, 5000, OWN);
    expect(
      await places.generateCustomPlaceName(
        'card',
        around.map((called) => ({ name: called })),
      ),
    ).toBe(name);
  });

  it('has a name also when those of the others can’t be read', async () => {
    database.close();
    expect(await places.generateCustomPlaceName('card', [])).toMatch(/^Custom Place \d{4}$/);
  });
});

it('puts what is the person’s own in the place of the store that it stands for, nearest first', async () => {
  official = [addPlace('far', 150), addPlace('replaced', 20), addPlace('abroad', 90_000)];
  addPlace('mine', 30, { ...OWN, officialId: 'replaced' });
  const idsOf = (found: readonly Place[]) => found.map(({ id }) => id);
  expect(idsOf(await places.getPlacesWithPrecedence(HERE, 'card'))).toEqual(['mine', 'far', 'abroad']);
  expect(idsOf(await places.findPlacesWithContext(HERE, 'card'))).toEqual(['replaced', 'mine', 'far']);
  expect(await places.validatePlaceCreation({ name: ' ', cardId: 'card', ...HERE })).toEqual({
    valid: false,
    errors: ['Place name is required'],
    warnings: ['There are existing places nearby'],
  });
});
