/** Somebody of the invented world with a card, its bags, and a backend that sells. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { cacheStorage, openStore } from '@/core/storage/stores';
import { isObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import type { Place } from '@/data/records/places/place';
import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { createWidgetDataRepositoryService, type WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { SpotSessionManager } from '@/location/spots/sessions';
import { createOfferRepositoryService } from '@/offers/offerRepository';
import { createOfferService } from '@/offers/offerService';
import { createPlaceRepositoryService } from '@/places/placeRepository';
import { createPlaceService } from '@/places/placeService';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { createRewardRepositoryService } from '@/rewards/rewardRepository';
import { createRewardService } from '@/rewards/rewardService';
import { createUserSettingsRepositoryService } from '@/settings/user/userSettingsRepository';
import type { BrandKey } from '../../../tools/backend/world/brands';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId as cardIdOf, personId as personIdOf } from '../../../tools/backend/world/people';
import { Bag } from '../bag';
import type { BagService } from '../bagService';
import type { OfferIntegrationService } from '../discounts/offerIntegrationService';
import type { OpenOrders } from '../openOrders';
import { OrderService } from '../orderService';
import { createPolicyEngine } from '../policyEngine';
import { createBagService, createOfferIntegration, createOpenOrders } from '../services';

export interface TestShop extends TestRemote {
  cardId: string;
  personId: string;
  bags: BagService;
  openOrders: OpenOrders;
  orders: OrderService;
  reservations: OfferIntegrationService;
  spots: SpotSessionManager;
  widgetData: WidgetDataRepositoryService;
  /** The brand's stores. */
  places(): Promise<Place[]>;
  /** Everything that was published, in order. */
  heard(event?: string): readonly { event: string; data: unknown }[];
  signOut(): void;
  /** As after a killed process: nothing is left but what was stored. */
  restart(): TestShop;
}

const cleanups: Array<() => void> = [];

export async function startTestShop(brand: BrandKey = 'morrowbean'): Promise<TestShop> {
  const remote = await startTestRemote();
  const { database, service: remoteService } = remote;
  const personId = personIdOf('mira');
  await remote.signIn(personId);
  await NetworkMonitor.initialize();
  for (const model of ['CardMaster', 'Card', 'Offer', 'Reward', 'PlaceList', 'Place'])
    await getSyncEngine().sync(model);

  let person: { id: string } | null = { id: personId };
  const held = () => database.objects<Card>('Card').filtered('deletedAt == null');
  const cardRepository = {
    findById: async (id: string) => held().filtered('id == $0', id)[0] ?? null,
    findOneActiveById: async (id: string) => held().filtered('id == $0 && state == "active"', id)[0] ?? null,
    findByMasterIds: async (ids: readonly string[]) => [...held().filtered('masterId IN $0', ids)],
    findByMasterId: async (id: string) => [...held().filtered('masterId == $0', id)],
  };
  const cardMasterRepository = {
    findById: async (id: string) => {
      const master = database.objectForPrimaryKey<CardMaster>('CardMaster', id);
      if (master) CardMasterModel.setupStringifyObjectsWrappers(master);
      return master;
    },
  };
  const offerRepository = createOfferRepositoryService(bus, cardRepository as never);
  const offerService = createOfferService(
    offerRepository,
    cardRepository as never,
    cardMasterRepository as never,
    bus,
    remoteService,
  );
  const placeRepository = createPlaceRepositoryService(bus);
  const placeListRepository = createPlaceListRepositoryService(bus);
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', masterId(brand));
  const placeListService = {
    getPlacesForCard: async (): Promise<Place[]> => {
      const lists = await placeListRepository.findByIds(master?.placeListIds ?? []);
      return placeRepository.findByIds(lists.flatMap(({ ids }) => [...ids]));
    },
  };
  const placeService = createPlaceService({
    placeRepository,
    placeListService: placeListService as never,
    personRepository: { getPerson: () => null },
    eventEmitter: bus,
  });
  const spots = new SpotSessionManager(
    placeService,
    placeRepository,
    cacheStorage,
    cardRepository,
    cardMasterRepository,
    placeListRepository,
  );
  const rewardService = createRewardService(
    createRewardRepositoryService(bus),
    cardRepository,
    cardMasterRepository,
    bus,
    remoteService,
    (bag) => isObject(bag) && new Bag(bag).canShip,
  );
  const widgetDataRepository = createWidgetDataRepositoryService(bus);
  const published: Array<{ event: string; data: unknown }> = [];
  const emit = bus.emit.bind(bus);
  bus.emit = (event, data, emitter) => {
    published.push({ event, data });
    emit(event, data, emitter);
  };

  const start = (): TestShop => {
    const services = {
      eventEmitter: bus,
      personService: { getPerson: () => person },
      cardRepository,
      cardMasterRepository,
      offerRepository,
      offerService,
      placeService,
      placeListService,
      spotSessionManager: spots,
      userSettingsRepository: createUserSettingsRepositoryService(bus),
      policyEngine: createPolicyEngine(cardMasterRepository, bus),
      rewardService,
      widgetDataRepository,
      remoteService,
    };
    const orderService = new OrderService(services);
    const openOrders: OpenOrders = createOpenOrders({
      ...services,
      bagService: {
        completeOrder: (note) => bags.completeOrder(note),
        learnFromRefusal: (note, cause) => bags.learnFromRefusal(note, cause),
      },
    });
    const offerIntegrationService = createOfferIntegration({ ...services, openOrders });
    const bags: BagService = createBagService({
      ...{ ...services, orderService, openOrders, offerIntegrationService },
      paymentService: { getSupportedMethods: async (types = []) => types.filter((type) => type === 'card') },
      paymentSheet: { payWith: async () => ({ status: 'cancelled' }) },
    });
    const end = (): void => {
      bags.dispose();
      openOrders.dispose();
      offerIntegrationService.dispose();
    };
    cleanups.push(end);
    return {
      ...remote,
      cardId: cardIdOf('mira', brand),
      personId,
      bags,
      openOrders,
      orders: orderService,
      reservations: offerIntegrationService,
      spots,
      widgetData: widgetDataRepository,
      places: placeListService.getPlacesForCard,
      heard: (event) => published.filter((entry) => !event || entry.event === event),
      signOut: () => {
        person = null;
      },
      restart: () => {
        end();
        return start();
      },
    };
  };
  cleanups.push(
    () => {
      bus.emit = emit;
    },
    () => offerService.dispose(),
    () => spots.dispose(),
  );
  return start();
}

afterEach(() => {
  for (const end of cleanups.splice(0)) end();
  cacheStorage.clearAll();
  openStore(MMKV_INSTANCE_IDS.OFFER_RESERVATIONS).clearAll();
  queue.cleanup();
  queue.clearAll();
  NetworkMonitor.cleanup();
  resetSyncEngine();
});
