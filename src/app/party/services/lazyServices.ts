/**
 * The repositories and services of the signed-in mode that the bootstrap does not need itself,
 * and how they are wired.
 */

import { ActionService } from '@/actions/service/actionService';
import { createActionRepositoryService } from '@/actions/stored/actionRepository';
import { AppletResourceService } from '@/applets/files/appletResources';
import { createCardMasterRepositoryService } from '@/cards/records/cardMasterRepository';
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { createCardMasterService } from '@/cards/services/cardMasterService';
import { createCardService } from '@/cards/services/cardService';
import { Events } from '@/core/events/catalogue';
import { getPartyServices, type PartyServices } from '@/core/services';
import { cacheStorage } from '@/core/storage/stores';
import { createPlaceListRepositoryService } from '@/data/repositories/placeList';
import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { createRouterService } from '@/links/routerService';
import { SpotSessionManager } from '@/location/spots/sessions';
import { files } from '@/platform/files';
import { AppLifecycleSyncCoordinator } from '@/remote/sync/lifecycle';
import { getSyncOrchestrator } from '@/remote/sync/models/models';
import { downloadFile, fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { createContextDetectionService } from '@/settings/contexts/contextDetection';
import { createDiscoverService } from '@/settings/discover/discoverService';
import { TopicAffinityTracker } from '@/settings/discover/topicAffinity';
import { createMerchantRepositoryService } from '@/settings/merchants/merchantRepository';
import { createPermissionRepositoryService } from '@/settings/permissions/permissionRepository';
import { createUserSettingsRepositoryService } from '@/settings/user/userSettingsRepository';
import { WidgetService } from '@/widgets/service/widgetService';
import { createPlaceListService } from '../../services/cardPlaces';
import type { Lifetime } from '../../services/lifetime';
import {
  bagService,
  cardPayments,
  cardSharing,
  createEngagementPresenter,
  createEngageService,
  createMessageRepositoryService,
  createMessageResourceService,
  createMessageService,
  createOfferRepositoryService,
  createOfferService,
  createOrvikCodeService,
  createPlaceRepositoryService,
  createPlaceService,
  createRewardRepositoryService,
  createRewardService,
  productConfigurator,
} from '../../services/pending';
import { buildCommandTable } from './commands';
import { engagementCallbacks } from './engagements';
import { widgetFactory } from './widgets';

/** Built by the bootstrap, in part before the others can be. */
interface PartyFoundation
  extends Pick<
    PartyServices,
    'eventEmitter' | 'personRepository' | 'personService' | 'remoteService' | 'appEventService'
  > {
  /** Whose token signed this start in; the person's own record may still have to be synchronised. */
  personId: string | null;
  lifetime: Pick<Lifetime, 'atEnd'>;
}

type LazyServices = Omit<
  PartyServices,
  | 'eventEmitter'
  | 'personRepository'
  | 'personService'
  | 'settingsService'
  | 'deviceCapabilityService'
  | 'remoteService'
  | 'appEventRepository'
  | 'appEventService'
  | 'locationService'
  | 'installationRepository'
  | 'registryManager'
>;

type Factories<Services> = { readonly [Name in keyof Services]: () => Services[Name] };

/** Each service is built when it is first read, so that the wiring below need not follow an order. */
function lazily<Services extends object>(factoriesOf: (services: Services) => Factories<Services>): Services {
  const services = {} as Services;
  for (const [name, build] of Object.entries<() => unknown>(factoriesOf(services))) {
    let service: unknown;
    const get = (): unknown => {
      service ??= build();
      return service;
    };
    Object.defineProperty(services, name, { enumerable: true, get });
  }
  return services;
}

function buildCardRepository({ eventEmitter, lifetime }: PartyFoundation) {
  const repository = createCardRepositoryService(eventEmitter);
  lifetime.atEnd(
    eventEmitter.on(Events.CARD_IMAGE_URL_REFRESHED, ({ imageId, urls }) =>
      repository.updateImagePresignedUrls(imageId, urls),
    ),
  );
  return repository;
}

function buildEngageService(services: LazyServices, { eventEmitter, personService }: PartyFoundation) {
  const engageService = createEngageService(
    services.cardRepository,
    services.rewardService,
    services.offerRepository,
    services.actionRepository,
    personService,
    services.cardService,
    services.offerService,
    eventEmitter,
  );
  const navigation = {
    navigate: (route: string, params: object = {}) =>
      eventEmitter.emit(Events.NAVIGATION_REQUESTED, { route, params }, 'lazyServices'),
    goBack: (): void => undefined,
    getCurrentRoute: () => 'unknown',
  };
  const callbacks = engagementCallbacks(services, eventEmitter);
  engageService.setPresenter(createEngagementPresenter({ navigation, callbacks }));
  engageService.start();
  return engageService;
}

function buildActionService({ actionRepository }: LazyServices, { eventEmitter }: PartyFoundation): ActionService {
  // Commands may need any service, so they ask for them when they run.
  const commands = buildCommandTable(getPartyServices);
  return new ActionService({ eventEmitter, actionRepository, commands, servicesOf: getPartyServices });
}

function buildSyncCoordinator({ actionService }: LazyServices, { appEventService, lifetime }: PartyFoundation) {
  const coordinator = new AppLifecycleSyncCoordinator(getSyncOrchestrator(), actionService, appEventService);
  coordinator.initialize();
  lifetime.atEnd(() => coordinator.cleanup());
  return coordinator;
}

const fileOperations = { exists: fileExists, download: downloadFile, removeDirectory };

function buildAppletResources(services: LazyServices, { personService }: PartyFoundation) {
  const operations = { ...fileOperations, move: files.move, list: files.list };
  const { cardRepository, cardMasterRepository } = services;
  return new AppletResourceService(operations, { personService, cardRepository, cardMasterRepository });
}

export function createLazyServiceGetters(foundation: PartyFoundation): LazyServices {
  const { eventEmitter, personRepository, personService, remoteService } = foundation;
  return lazily<LazyServices>((services) => ({
    cardRepository: () => buildCardRepository(foundation),
    cardMasterRepository: () => createCardMasterRepositoryService(eventEmitter),
    offerRepository: () => createOfferRepositoryService(eventEmitter, services.cardRepository),
    userSettingsRepository: () => createUserSettingsRepositoryService(eventEmitter),
    placeRepository: () => createPlaceRepositoryService(eventEmitter),
    placeListRepository: () => createPlaceListRepositoryService(eventEmitter),
    widgetDataRepository: () => createWidgetDataRepositoryService(eventEmitter),
    rewardRepository: () => createRewardRepositoryService(eventEmitter),
    permissionRepository: () => createPermissionRepositoryService(eventEmitter),
    messageRepository: () =>
      createMessageRepositoryService(eventEmitter, services.cardRepository, services.cardMasterRepository),
    merchantRepository: () => createMerchantRepositoryService(eventEmitter),
    actionRepository: () => createActionRepositoryService(eventEmitter, personService),
    cardMasterService: () =>
      createCardMasterService(services.cardMasterRepository, services.cardRepository, eventEmitter),
    cardService: () =>
      createCardService(
        services.cardRepository,
        services.cardMasterRepository,
        eventEmitter,
        remoteService,
        services.spotSessionManager,
        // A new or replaced database has no person yet, and the service keeps what it is given here.
        personService.getPersonId() || (foundation.personId ?? ''),
        services.cardMasterService,
      ),
    placeListService: () =>
      createPlaceListService(
        services.placeListRepository,
        services.placeRepository,
        services.cardRepository,
        services.cardMasterRepository,
      ),
    placeService: () =>
      createPlaceService(
        services.placeRepository,
        personRepository,
        eventEmitter,
        cacheStorage,
        services.placeListService,
      ),
    offerService: () =>
      createOfferService(
        services.offerRepository,
        services.cardRepository,
        services.cardMasterRepository,
        services.cardMasterService,
        eventEmitter,
        remoteService,
      ),
    rewardService: () =>
      createRewardService(
        services.rewardRepository,
        services.cardRepository,
        services.cardMasterRepository,
        services.cardMasterService,
        eventEmitter,
        remoteService,
      ),
    messageResourceService: () =>
      createMessageResourceService({ ...fileOperations, listDirectory: (path: string) => files.list(path) }),
    productConfigurator: () => productConfigurator,
    cardPayments: () => cardPayments,
    cardSharing: () => cardSharing,
    bagService: () => bagService,
    appletResourceService: () => buildAppletResources(services, foundation),
    messageService: () =>
      createMessageService(services.messageRepository, eventEmitter, remoteService, services.messageResourceService),
    discoverService: () => createDiscoverService(services.messageRepository, new TopicAffinityTracker(), eventEmitter),
    actionService: () => buildActionService(services, foundation),
    widgetService: () => new WidgetService(widgetFactory(getPartyServices), services.spotSessionManager),
    orvikCodeService: () =>
      createOrvikCodeService(eventEmitter, services.actionService, {
        cardRepository: services.cardRepository,
        spotSessionManager: services.spotSessionManager,
        cardMasterService: services.cardMasterService,
        personService,
      }),
    engageService: () => buildEngageService(services, foundation),
    routerService: () => createRouterService(eventEmitter),
    appLifecycleSyncCoordinator: () => buildSyncCoordinator(services, foundation),
    spotSessionManager: () =>
      new SpotSessionManager(
        services.placeService,
        services.placeRepository,
        cacheStorage,
        services.cardRepository,
        services.cardMasterRepository,
        services.placeListRepository,
      ),
    contextDetectionService: () => createContextDetectionService(),
  }));
}

declare module '@/core/services' {
  interface PartyServices {
    appLifecycleSyncCoordinator: AppLifecycleSyncCoordinator;
  }
}
