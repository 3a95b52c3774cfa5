/**
 * What the start of the app needs of areas that are not built yet, in the smallest honest form:
 * records can be read, lists that only their area can make are empty, and what only it can do is
 * refused.
 *
 * Everything is named and called like the real thing. When an area arrives, its callers import
 * from there, and its lines here go.
 */
import type { CardPayments } from '@/cards/purchase/payments';
import type { CardSharing } from '@/cards/sharing';
import { AppError, Source } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { translate } from '@/core/i18n/translate';
import { DatabaseManager } from '@/data/database/manager';
import { type Message, MessageModel } from '@/data/records/message';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { type Reward, RewardModel } from '@/data/records/rewards/reward';
import { type ModelOf, ModelRepository, type RepositoryRecord } from '@/data/repository/modelRepository';
import { localNotifications } from '@/platform/notifications';
import type { CodeService } from '@/scanning/codeService';
import type { DiscoverMessages } from '@/settings/discover/discoverService';
import type { BagService } from '@/shared/bag/bagService';
import type { ProductConfigurator } from '@/shared/bag/productConfigurator';
import { showInfoToast } from '@/shared/ui/overlays/toasts';

type Given = readonly unknown[];

/** There is nothing to start, to tidy or to end. */
const nothing = async (..._given: Given): Promise<void> => undefined;

async function refuse(..._given: Given): Promise<never> {
  throw new AppError({ code: ACTION.ACTION_INVALID_OBJECT, message: 'Not built yet', source: Source.DEVICE });
}

/** A factory that takes what the real one is built from, and needs none of it. */
const factoryOf =
  <Service extends object>(service: Service) =>
  (..._given: Given): Service =>
    service;

class RecordRepository<T extends RepositoryRecord> extends ModelRepository<T> {
  constructor(model: ModelOf<T>, eventEmitter: EventBus) {
    super(DatabaseManager.getInstance(), model, `${model.className}RepositoryService`, eventEmitter);
  }

  protected getCreateEventType(): string {
    return `${this.schemaName.toLowerCase()}.created`;
  }
  protected getUpdateEventType(): string {
    return `${this.schemaName.toLowerCase()}.updated`;
  }
  protected getDeleteEventType(): string {
    return `${this.schemaName.toLowerCase()}.deleted`;
  }
}

const repositoryOf =
  <T extends RepositoryRecord>(model: ModelOf<T>) =>
  (eventEmitter: EventBus, ..._given: Given): RecordRepository<T> =>
    new RecordRepository<T>(model, eventEmitter);

// --- offers, rewards, messages

class OfferRepository extends RecordRepository<Offer> {
  readonly findActiveTickets = async (..._given: Given): Promise<Offer[]> => [];
}
export const createOfferRepositoryService = (eventEmitter: EventBus, ..._given: Given) =>
  new OfferRepository(OfferModel, eventEmitter);
export const createOfferService = factoryOf({
  initialize: nothing,
  markOfferAsViewed: refuse,
  redeemOffer: refuse,
  markOffersAsNotified: refuse,
  cleanupOffers: nothing,
});

export const createRewardRepositoryService = repositoryOf<Reward>(RewardModel);
export const createRewardService = factoryOf({ notifyStamps: refuse, cleanupRewards: nothing });

class MessageRepository extends RecordRepository<Message> implements DiscoverMessages {
  readonly getDiscoverSystemTagCounts = async () => new Map<string, number>();
  readonly getDiscoverTopicCounts = async () => new Map<string, number>();
  readonly findDiscoverBySystemTag = async () => [];
  readonly findDiscoverByCategory = async () => [];
  readonly findDiscoverMessages = async () => [];
  readonly clearTopicCountCache = (): void => undefined;
}
export const createMessageRepositoryService = (eventEmitter: EventBus, ..._given: Given) =>
  new MessageRepository(MessageModel, eventEmitter);
export const createMessageService = factoryOf({ updateRemote: refuse, cleanupMessages: nothing });
export const createMessageResourceService = factoryOf({ removeMessageResources: nothing, fetchResources: nothing });

// --- commerce

/** No card has a bag yet. Whoever wants one hears that it was no fault of theirs. */
async function refuseBag(..._given: Given): Promise<never> {
  void showInfoToast(translate('actions.notYet.message'));
  return refuse();
}
export const bagService: BagService = {
  getBagByName: async () => null,
  getCurrentBag: async () => null,
  isLocked: () => false,
  createBag: refuseBag,
  buildTransientBag: refuseBag,
  switchCurrentBag: refuseBag,
  // Also asked for while nobody looks.
  clearBag: refuse,
  applyPolicyToBag: refuse,
  addItem: refuseBag,
  updateItem: refuseBag,
  updateItemQuantity: refuseBag,
  removeItem: refuseBag,
  setAddon: refuseBag,
};

/** Only what goes into a bag is configured. */
export const productConfigurator: ProductConfigurator = {
  prepare: () => ({ fields: [], initialValues: {}, itemConfig: {} }),
  show: async () => null,
  readChoice: () => ({}),
};

// --- places and scanning

const findNearbyPlaces = async (..._given: Given): Promise<Place[]> => [];

class PlaceRepository extends RecordRepository<Place> {
  readonly findNearbyPlaces = findNearbyPlaces;
  readonly findByMachineId = async (..._given: Given): Promise<Place | null> => null;
  readonly findByCardId = async (cardId: string): Promise<Place[]> => [
    ...this.records().filtered('cardId == $0', cardId),
  ];
}
export const createPlaceRepositoryService = (eventEmitter: EventBus) => new PlaceRepository(PlaceModel, eventEmitter);
export const createPlaceService = factoryOf({ findNearbyPlaces, isPlaceOpenById: refuse });
/** Opens the scanner and does what the code is for. */
const scanAnything = (): Promise<unknown> => showInfoToast(translate('actions.notYet.message'));
export const createOrvikCodeService = factoryOf<CodeService>({
  scanAnything,
  handleCode: refuse,
  readCommand: () => undefined,
});

// --- engagement

export const createEngageService = factoryOf({
  setPresenter: (_presenter: object): void => undefined,
  start: (): void => undefined,
  nextEngage: async (..._given: Given) => ({ success: false, reason: 'not_available' }),
  queueEngage: (..._given: Given): void => undefined,
  isEngaging: (): boolean => false,
  clearUpdateDismissal: (): void => undefined,
  triggerDeferredDiscovery: (): void => undefined,
  /** The card on screen, whose pop-ups come first; none when it leaves. */
  setFocusedCard: (_cardId?: string): void => undefined,
});
export const createEngagementPresenter = factoryOf({});

// --- sharing

/** Gifts are neither taken back nor looked up among the contacts. */
export const cardSharing: CardSharing = {
  cancelSharing: async () => ({ success: false }),
  getContactByMobile: async () => undefined,
};

// --- notifications

/** Sets the badge already; nothing else arrives or waits. */
export const notificationManager = {
  isInitialized: false,
  async initialize(): Promise<void> {
    notificationManager.isInitialized = true;
  },
  async cleanup(): Promise<void> {
    notificationManager.isInitialized = false;
  },
  setBadgeCount: (count: number): Promise<void> => localNotifications.setBadge(count),
  /** The id of the notification whose press brought the person here, unless it is older than that. */
  consumeLaunchTap: (_boundary?: number): string | null => null,
};

// --- payments

/** There is no way to pay yet, and whoever sells says so. */
export const cardPayments: CardPayments = { getAvailableMethods: async () => [], show: refuse };
export const registerPaymentRedirectFallback = factoryOf((): void => undefined);

// --- links

/** The link that launched the app. */
export const initialUrlPromise = Promise.resolve<string | null>(null);
export const startDeepLinkProcessing = factoryOf((): void => undefined);

export const SpotlightService = { start: nothing, stop: nothing };

// --- what else the modes start and end

export const getUserImageManager = async () => ({ uploadPendingImages: async (): Promise<number> => 0 });

/** Hooks and components that follow along without being seen. */
const unseen = (..._given: Given): null => null;

export {
  // commerce
  nothing as disposeCommerceServices,
  // media
  nothing as initImageWarmup,
  nothing as cleanupImageWarmup,
  // payments
  nothing as cleanupStalePendingPayments,
  // notifications
  nothing as recordRecentMixedPayload,
  nothing as handleNotifeeBackgroundEvent,
  nothing as initReminders,
  nothing as cleanupNotificationEventListeners,
  nothing as resetNotificationPayloadHandler,
  nothing as cancelAllReminders,
  nothing as cleanupReminders,
  // sharing
  nothing as disposeSharingServices,
  // links
  nothing as initializeNotificationSplashHold,
  nothing as fetchRemoteOrvikCodeIfNeeded,
  // engagement
  unseen as useEngagement,
  unseen as usePaymentMethodSetup,
  unseen as usePaymentRecoveryListener,
};

declare module '@/core/services' {
  interface PartyServices {
    offerRepository: OfferRepository;
    offerService: ReturnType<typeof createOfferService>;
    rewardRepository: ReturnType<typeof createRewardRepositoryService>;
    rewardService: ReturnType<typeof createRewardService>;
    messageRepository: MessageRepository;
    messageService: ReturnType<typeof createMessageService>;
    messageResourceService: ReturnType<typeof createMessageResourceService>;
    placeRepository: PlaceRepository;
    placeService: ReturnType<typeof createPlaceService>;
    engageService: ReturnType<typeof createEngageService>;
  }
}
