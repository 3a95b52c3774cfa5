/**
 * Which events of the app are recorded, and what of them. An event that is not in this table
 * leaves no trace.
 *
 * The records leave the phone. They say what was used, by ids and plain facts: no names, numbers,
 * addresses or texts of a person, nothing scanned and no payment details. Exceptions are what the
 * server wrote itself (a push) and what the person wrote to us (a review).
 */
import { EventSource } from '@/core/events/bus';
import { type EventName, Events } from '@/core/events/catalogue';

/** Where a value stands in the event's data: "cardId", "place.id", "payments.0.method". */
type Path = string;

/** A record that the event names, and what is copied of it. */
export interface RelatedRecord {
  id: Path;
  fields: readonly Path[];
}
export const RELATED_RECORDS = ['card', 'cardMaster', 'offer', 'reward', 'message', 'place'] as const;
export type RelatedRecordName = (typeof RELATED_RECORDS)[number];

export interface EnrichmentConfig extends Partial<Record<RelatedRecordName, RelatedRecord>> {
  /** Events whose data has all these values are not recorded. */
  skip?: Readonly<Record<string, unknown>>;
  context?: Readonly<Record<string, Path>>;
  /** How it was done or paid. */
  method?: Readonly<Record<string, Path>>;
  tags?: Path;
  widget?: { key: Path; kind: Path };
  /** Without it, an event happened when it was announced. */
  occurredAt?: Path;
  /** Uploaded at once instead of with the next batch. */
  sync?: true;
}

const same = (...names: string[]): Record<string, Path> => Object.fromEntries(names.map((name) => [name, name]));

const card = (id: Path = 'cardId') => ({ card: { id, fields: ['id', 'masterId', 'state'] } });
const cardMaster = (id: Path = 'masterId') => ({ cardMaster: { id, fields: ['id', 'merchantId', 'brand.key'] } });
const offer = (id: Path = 'offerId') => ({ offer: { id, fields: ['id', 'masterId', 'merchantId', 'kind', 'state'] } });
const reward = (id: Path = 'rewardId') => ({ reward: { id, fields: ['id', 'masterId', 'merchantId', 'state'] } });
const message = (id: Path = 'id') => ({ message: { id, fields: ['id', 'templateId', 'kind'] } });
/** Not its name: people call their own places "Home". */
const place = (id: Path) => ({ place: { id, fields: ['id', 'officialId', 'type', 'custom'] } });

export const ENRICHMENT_CONFIGS: Readonly<Partial<Record<EventName, EnrichmentConfig>>> = {
  // The app itself
  [Events.APP_READY]: {},
  [Events.APP_RESUME]: { context: same('away') },
  // Where people meet errors. What went wrong is in the log's own records.
  [Events.APP_ERROR]: { context: same('feature') },
  [Events.SYSTEM_ERROR]: { context: same('feature') },
  [Events.I18N_LANGUAGE_CHANGED]: { context: same('language', 'previousLanguage') },
  [Events.LOCATION_COUNTRY_CHANGED]: { context: same('country', 'previousCountry') },
  // The permission screen announces once more what the permissions' repository has announced.
  [Events.PERMISSION_REQUESTED]: { skip: { source: undefined }, context: same('feature', 'granted', 'status') },
  [Events.SETTINGS_REGIONS_UPDATED]: { context: same('regions') },
  [Events.USER_SETTINGS_BIOAUTH_CHANGED]: { context: same('enabled') },
  [Events.USER_SETTINGS_CARD_VIEW_CHANGED]: { context: same('view') },
  [Events.PASSKEY_REGISTRATION_SUCCESS]: { context: same('success') },
  [Events.PASSKEY_DELETED]: {},
  [Events.UPDATE_ENGAGE_SHOWN]: { context: same('engageAction', 'currentVersion', 'latestVersion') },
  [Events.UPDATE_ENGAGED]: { context: same('engageAction', 'currentVersion', 'latestVersion') },
  [Events.UPDATE_DISMISSED]: { context: same('engageAction', 'currentVersion', 'latestVersion') },
  [Events.RATING_RATED]: { context: same('rating') },
  // The only way that the person's words take to us.
  [Events.RATING_REVIEWED]: { context: same('rating', 'feedback'), sync: true },

  // Cards. Each reply of the server announces its cards as created once more.
  [Events.CARD_CREATED]: { skip: { source: EventSource.API }, ...card(), ...cardMaster() },
  [Events.CARD_ACCEPT]: card(),
  [Events.CARD_DECLINE]: { context: same('cardId') },
  [Events.CARD_ACTIVATED]: { ...card(), occurredAt: 'activatedAt' },
  [Events.CARD_DELETE]: { context: same('cardId'), ...cardMaster() },
  [Events.CARD_RESTORED]: { ...card(), ...cardMaster() },
  [Events.CARD_FLOW_PROGRESSED]: { context: same('previousStep', 'currentStep'), ...card() },
  [Events.CARD_CLOCK_IN]: { ...card(), ...place('placeId') },
  [Events.CARD_CLOCK_OUT]: { context: same('duration'), ...card(), ...place('placeId') },
  [Events.CARD_SHARE]: { context: same('mode'), ...card() },
  [Events.CARD_SHARE_CANCELLED]: { context: same('sharingId'), ...card() },
  [Events.CARD_TRANSFERRED]: { context: same('sharingId'), ...card() },
  [Events.CARD_REGISTRATION_FORM_VIEW]: { context: same('trigger'), ...cardMaster() },
  [Events.CARD_REGISTRATION_COMPLETE]: { context: same('trigger', 'durationMs'), ...card(), ...cardMaster() },
  [Events.CARD_REGISTRATION_ABANDON]: { context: same('stage', 'durationMs'), ...cardMaster() },
  [Events.CARD_REGISTRATION_FAILED]: { context: same('cardId', 'errorCode'), ...cardMaster() },
  [Events.CARD_ZARBO_VIEW]: { context: same('trigger', 'hasWelcomeOffer', 'hasSocialProof'), ...cardMaster() },
  [Events.CARD_ZARBO_ACCEPT]: { context: same('trigger', 'mode'), ...cardMaster() },
  [Events.CARD_ZARBO_DECLINE]: cardMaster(),
  [Events.CARD_ZARBO_DISMISS]: { context: same('durationMs'), ...cardMaster() },
  [Events.CARDLIBRARY_OPENED]: { context: same('trigger') },
  [Events.CARDLIBRARY_CATEGORY_VIEWED]: { context: same('categoryKey') },
  [Events.CARDLIBRARY_FEATURED_TAPPED]: cardMaster(),
  [Events.CARDLIBRARY_PREVIEW_OPENED]: { context: same('trigger'), ...cardMaster('cardMasterId') },
  [Events.BRAND_LIKED]: { context: same('brandId', 'liked') },

  // Offers and rewards
  [Events.OFFER_VIEW]: { context: same('first'), ...offer('id') },
  [Events.OFFER_REDEEM]: { context: same('channel'), ...offer(), occurredAt: 'redeemedAt', sync: true },
  [Events.OFFER_MULTICHANNEL_REDEEM_FAILED]: { context: same('channel'), ...offer() },
  [Events.OFFER_SHARED]: { context: same('mode'), ...offer() },
  [Events.OFFER_SHARE_CANCELLED]: { context: same('mode', 'sharingId'), ...offer() },
  [Events.OFFER_TRANSFERRED]: { context: same('sharingId'), ...offer() },
  [Events.ACTION_OFFER_REQUEST_COMPLETED]: { context: same('offerMasterId', 'quantity'), ...card() },
  [Events.REWARD_VIEW]: { context: same('level'), ...reward('id') },
  [Events.REWARD_STAMP_PROCESSED]: { context: same('level'), ...reward() },
  [Events.REWARD_COMPLETED]: { ...reward(), occurredAt: 'completedAt' },
  [Events.ACTION_REWARD_REQUEST_COMPLETED]: { context: same('quantity'), ...card() },
  // Announced a second time with the kind of thing that was shared.
  [Events.SHARING_ACCEPTED]: { skip: { sourceType: undefined }, context: same('sourceType') },
  [Events.SHARING_DECLINED]: { skip: { sourceType: undefined }, context: same('sourceType') },

  // Messages and notifications
  [Events.MESSAGE_SEEN]: { skip: { first: false }, ...message(), occurredAt: 'when.seen' },
  [Events.MESSAGE_VIEWED]: { ...message(), occurredAt: 'when.viewed' },
  [Events.MESSAGE_LIKED]: { context: same('liked'), tags: 'tags', ...message() },
  [Events.MESSAGE_DISLIKED]: { context: same('disliked'), tags: 'tags', ...message() },
  [Events.DISCOVER_VIEW]: { occurredAt: 'at' },
  [Events.DISCOVER_IMPRESSION]: { context: same('sectionId'), ...message('messageId'), occurredAt: 'at' },
  [Events.DISCOVER_ACTION]: {
    context: same('actionType', 'actionTarget'),
    ...message('messageId'),
    occurredAt: 'at',
  },
  // The same facts as of a push that comes while the app is behind.
  [Events.NOTIFY_RECEIVED]: { context: same('id', 'title', 'body', 'data', 'inApp', 'silent') },
  [Events.NOTIFICATION_OPENED]: { context: same('notificationId', 'initial') },
  [Events.NOTIFICATION_DISMISSED]: { context: same('notificationId', 'actionId') },
  [Events.ENGAGEMENT_ACCEPTED]: { context: same('engageId') },
  [Events.ENGAGEMENT_DECLINED]: { context: same('engageId') },

  // Shopping and paying
  [Events.BAG_ADD_ITEMS]: { context: { ...same('first'), totalPrice: 'bag.totalPrice' }, ...card() },
  [Events.BAG_ITEM_REMOVED]: { context: same('totalItems'), ...card() },
  [Events.BAG_CLEARED]: card(),
  [Events.COMMERCE_FULFILLMENT_SET]: { context: same('types'), ...place('placeId') },
  [Events.MEMBERSHIP_REQUIRED]: cardMaster('cardMaster.id'),
  [Events.CHECKOUT_INITIATED]: {
    context: same('checkoutId', 'totalAmount', 'mode'),
    method: { type: 'paymentMethodType' },
    ...card(),
  },
  [Events.CHECKOUT_COMPLETED]: {
    context: same('checkoutId', 'orderId', 'finalAmount', 'duration'),
    ...card(),
    sync: true,
  },
  [Events.CHECKOUT_CANCELLED]: { context: same('checkoutId', 'reason') },
  [Events.CHECKOUT_FAILED]: { context: same('checkoutId', 'stage') },
  [Events.CHECKOUT_BUSINESS_ERROR]: { context: same('checkoutId', 'errorCode', 'stage') },
  [Events.ORDER_PAID]: { context: same('orderId', 'totalPrice'), method: { type: 'paymentMethod' }, ...card() },
  [Events.PAYMENT_STARTED]: { context: { amount: 'payments.0.amount' }, method: { type: 'payments.0.method' } },
  [Events.PAYMENT_COMPLETED]: { context: { status: 'results.0.status' } },
  [Events.PAYMENT_PREFLIGHT_AUTHORIZED]: { method: { type: 'method' }, ...cardMaster(), ...place('storeId') },
  [Events.PAYMENT_REDIRECT_RECEIVED]: { context: same('success'), method: { type: 'method', provider: 'provider' } },
  [Events.PAYMENT_RECOVERY_COMPLETED]: { context: same('success', 'recoverySource') },
  [Events.PAYMENT_METHOD_ADDED]: { method: { type: 'method', provider: 'provider' } },
  [Events.PAYMENT_METHOD_REMOVED]: { method: { type: 'method', provider: 'provider' } },

  // Places
  [Events.PLACE_VIEW]: { ...place('id'), ...card() },
  [Events.PLACE_NAVIGATE]: { context: same('mode'), ...place('id'), ...card() },
  [Events.LOCATION_SPOT_CHECK_IN]: {
    method: { type: 'metadata.checkInMethod' },
    ...place('place.id'),
    ...card('card.id'),
  },
  [Events.LOCATION_SPOT_CHECK_OUT]: {
    context: { duration: 'metadata.duration', manual: 'metadata.manual' },
    ...place('place.id'),
    ...card('card.id'),
  },

  // Widgets and codes
  [Events.WIDGET_VIEW]: { widget: { key: 'key', kind: 'kind' }, ...card() },
  [Events.WIDGET_PRESSED]: { widget: { key: 'name', kind: 'kind' }, ...card() },
  [Events.WIDGET_USAGE]: { context: same('name'), widget: { key: 'key', kind: 'kind' }, ...card() },
  [Events.WIDGET_CONNECT_WIFI]: { widget: { key: 'key', kind: 'kind' }, ...card() },
  [Events.SCAN_SCANNED]: { context: same('format', 'type', 'scanSource', 'scanBoundary') },
  [Events.ORVIKCODE_SCAN]: { context: same('id', 'object', 'action', 'scanSource') },
  [Events.ORVIKCODE_DECODE_FAILURE]: { context: same('reason') },
};

export function getEnrichmentConfig(event: string): EnrichmentConfig | undefined {
  const table: Readonly<Record<string, EnrichmentConfig | undefined>> = ENRICHMENT_CONFIGS;
  return Object.hasOwn(table, event) ? table[event] : undefined;
}

export function shouldSkipEvent({ skip }: EnrichmentConfig, payload: Readonly<Record<string, unknown>>): boolean {
  return skip !== undefined && Object.entries(skip).every(([field, value]) => payload[field] === value);
}

export const shouldSyncImmediately = ({ sync }: EnrichmentConfig): boolean => sync === true;
