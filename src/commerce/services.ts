/** How the engine is put together. Each service is built when it is first asked for, and goes with the sign-out. */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import type { WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import type { RemoteService } from '@/remote/service';
import { BagService } from './bagService';
import { OfferIntegrationService } from './discounts/offerIntegrationService';
import { OpenOrders } from './openOrders';
import type { OrderService } from './orderService';
import type { BagServices } from './service/keptBags';
import { createWidgetDataPersistence } from './storage/widgetPersistence';

interface Surroundings extends BagServices {
  readonly widgetDataRepository: WidgetDataRepositoryService;
}

/** For the bags of cards. A message that sells something keeps its own bag, and a service over that. */
export function createBagService(services: Surroundings): BagService {
  const bags = new BagService(createWidgetDataPersistence(services.widgetDataRepository), services);
  void bags.initialize();
  return bags;
}

/** Encrypted, and a person's. */
const openNotes = () => openStore(MMKV_INSTANCE_IDS.OFFER_RESERVATIONS);

export const createOfferIntegration = (
  services: ConstructorParameters<typeof OfferIntegrationService>[0],
): OfferIntegrationService => new OfferIntegrationService(services, openNotes());

interface Followers extends Pick<BagServices, 'eventEmitter' | 'personService'> {
  readonly remoteService: RemoteService;
  readonly bagService: Pick<BagService, 'completeOrder' | 'learnFromRefusal'>;
}

export function createOpenOrders(services: Followers): OpenOrders {
  const { eventEmitter, personService, remoteService } = services;
  return new OpenOrders({
    eventEmitter,
    personService,
    remoteService,
    store: openNotes(),
    // Read only then: the bags need the open orders, too.
    onAccepted: (note) => services.bagService.completeOrder(note),
    onRefused: (note, cause) => void services.bagService.learnFromRefusal(note, cause),
  });
}

declare module '@/core/services' {
  interface PartyServices {
    bagService: BagService;
    orderService: OrderService;
    openOrders: OpenOrders;
  }
}
