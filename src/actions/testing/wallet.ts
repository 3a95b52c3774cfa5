/**
 * A signed-in person with cards, over a real database. It stands for the services of higher floors,
 * which the framework only knows by what it asks of them.
 */
import { OrvikEventEmitter } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { PersonModel } from '@/data/records/person/person';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import type { CommandServices } from '../command/services';

export interface TestWallet {
  database: Database;
  bus: OrvikEventEmitter;
  services: CommandServices;
  /** Everything that was published, in order. */
  heard(event: string): unknown[];
  addCard(id: string, masterId: string, fields?: PlainObject): Stored<Card>;
  addMaster(id: string, fields?: PlainObject): Stored<CardMaster>;
  addPlace(id: string, fields?: PlainObject): Stored<Place>;
  signOut(): void;
}

export const PERSON_ID = 'anna';

export async function openWallet(): Promise<TestWallet> {
  const database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  const published: Array<{ event: string; data: unknown }> = [];
  const emit = bus.emit.bind(bus);
  bus.emit = (event, data, emitter) => {
    published.push({ event, data });
    emit(event, data, emitter);
  };

  const person = database.write(() => PersonModel.create(database, { id: PERSON_ID, givenName: 'Anna' }));
  let isSignedIn = true;
  const find = <T>(type: string, id: string): Stored<T> | null => database.objectForPrimaryKey<T>(type, id);
  const newestFirst = (cards: readonly Stored<Card>[]) =>
    [...cards].sort((one, other) => other.createdAt.getTime() - one.createdAt.getTime());

  return {
    database,
    bus,
    heard: (event) => published.filter((entry) => entry.event === event).map(({ data }) => data),
    addCard: (id, masterId, fields) =>
      database.write(() => {
        const card = CardModel.create(database, { id, masterId, personId: PERSON_ID, ...fields });
        CardModel.setupStringifyObjectsWrappers(card);
        return card;
      }),
    addMaster: (id, fields) =>
      database.write(() => CardMasterModel.create(database, { id, name: id, features: { managed: true }, ...fields })),
    addPlace: (id, fields) => database.write(() => PlaceModel.create(database, { id, name: id, ...fields })),
    signOut() {
      isSignedIn = false;
    },
    services: {
      eventEmitter: bus,
      personService: { getPerson: () => (isSignedIn ? person : null) },
      cardRepository: {
        findById: async (id) => find<Card>('Card', id),
        findByMasterIds: async (masterIds, includeAll = false) =>
          newestFirst([...database.objects<Card>('Card').filtered('masterId IN $0', masterIds)]).filter(
            ({ deletedAt, hiddenAt }) => includeAll || (!deletedAt && !hiddenAt),
          ),
        update: async (id, changes) => {
          const card = find<Card>('Card', id);
          if (!card) throw new Error(`No card ${id}`);
          return database.write(() => CardModel.update(database, card, changes));
        },
      },
      cardMasterService: { findById: async (id) => find<CardMaster>('CardMaster', id) },
      cardService: { requestCard: jest.fn(async () => undefined) },
      merchantRepository: { findById: async () => null },
      placeRepository: { findById: async (id) => find<Place>('Place', id), findByMachineId: async () => null },
      spotSessionManager: { getActiveSession: async () => undefined, getShiftSession: () => null },
    },
  };
}
