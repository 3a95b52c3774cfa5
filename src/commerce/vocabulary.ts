/**
 * The words of bags, orders and checkouts. Their values are stored and sent, so they stay as they are,
 * uneven ones included.
 */

/** The kinds of rules that a bag can have, in the order in which they are asked. */
export const POLICY_TYPE = {
  COMMERCE: 'commerce',
  FULFILLMENT: 'fulfillment',
  PAYMENT: 'payment',
  DISCOUNT: 'discount',
  ADDON: 'addon',
} as const;
export type PolicyType = (typeof POLICY_TYPE)[keyof typeof POLICY_TYPE];

/** Where rules come from. The first that has active ones of a kind decides. */
export const POLICY_SCOPE = { RUNTIME: 'runtime', CARD_MASTER: 'cardMaster', DEFAULT: 'default' } as const;
export type PolicyScope = (typeof POLICY_SCOPE)[keyof typeof POLICY_SCOPE];

export const POLICY_STATUS = {
  ACTIVE: 'active',
  INACTIVE: 'inactive',
  PENDING: 'pending',
  EXPIRED: 'expired',
} as const;
export type PolicyStatus = (typeof POLICY_STATUS)[keyof typeof POLICY_STATUS];

/** What a rule does where its condition holds. */
export const RuleActionType = { ALLOW: 'allow', DENY: 'deny', MODIFY: 'modify', REQUIRE: 'require' } as const;
export type RuleActionType = (typeof RuleActionType)[keyof typeof RuleActionType];

/** How an order reaches the person. */
export const FulfillmentType = {
  STORE: 'store',
  PICKUP: 'pickup',
  DELIVER: 'deliver',
  DINEIN: 'dinein',
  VENDING: 'vending',
  DIGITAL: 'digital',
} as const;
export type FulfillmentType = (typeof FulfillmentType)[keyof typeof FulfillmentType];

const FULFILLMENT_TYPES: ReadonlySet<unknown> = new Set(Object.values(FulfillmentType));
export const isFulfillmentType = (value: unknown): value is FulfillmentType => FULFILLMENT_TYPES.has(value);

export const FulfillmentStatus = {
  PENDING: 'pending',
  CONFIRMED: 'confirmed',
  PREPARING: 'preparing',
  READY: 'ready',
  IN_TRANSIT: 'in_transit',
  DELIVERED: 'delivered',
  CANCELLED: 'cancelled',
  FAILED: 'failed',
} as const;
export type FulfillmentStatus = (typeof FulfillmentStatus)[keyof typeof FulfillmentStatus];

/** Where something is picked up; "cstore" is a convenience store that takes parcels. */
export const PickupLocationType = { STORE: 'store', CSTORE: 'cstore', VENDING: 'vending' } as const;
export type PickupLocationType = (typeof PickupLocationType)[keyof typeof PickupLocationType];

const PICKUP_LOCATIONS: ReadonlySet<unknown> = new Set(Object.values(PickupLocationType));
export const isPickupLocationType = (value: unknown): value is PickupLocationType => PICKUP_LOCATIONS.has(value);

export const DestinationType = {
  PRIVATE: 'private',
  COMMERCIAL: 'commercial',
  STORE: 'store',
  CSTORE: 'cstore',
  VENDING: 'vending',
  SMARTFRIDGE: 'smartfridge',
  DINEIN: 'dinein',
  PICKUP: 'pickup',
} as const;
export type DestinationType = (typeof DestinationType)[keyof typeof DestinationType];

export const OrderState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  PAID: 'paid',
  EXPIRED: 'expired',
  NOT_STARTED: 'notStarted',
} as const;
export type OrderState = (typeof OrderState)[keyof typeof OrderState];

/** What an order pays for: goods, or a membership card and its renewal. */
export const OrderPaymentType = { PRODUCT: 'product', CARD: 'card' } as const;
export type OrderPaymentType = (typeof OrderPaymentType)[keyof typeof OrderPaymentType];

export const OfferReservationState = {
  RESERVED: 'reserved',
  CONFIRMED: 'confirmed',
  EXPIRED: 'expired',
  CANCELLED: 'cancelled',
} as const;
export type OfferReservationState = (typeof OfferReservationState)[keyof typeof OfferReservationState];

/** Why an offer is free again for another order. */
export const RollbackReason = {
  TIMEOUT: 'timeout',
  VALIDATION_FAILED: 'validation_failed',
  AUTHORIZATION_FAILED: 'authorization_failed',
  PAYMENT_FAILED: 'payment_failed',
  USER_CANCELLED: 'user_cancelled',
  SYSTEM_ERROR: 'system_error',
  NETWORK_ERROR: 'network_error',
  OFFER_EXPIRED: 'offer_expired',
  OFFER_UNAVAILABLE: 'offer_unavailable',
  MANUAL_ROLLBACK: 'manual_rollback',
  CHECKOUT_INITIATION_FAILED: 'checkout_initiation_failed',
} as const;
export type RollbackReason = (typeof RollbackReason)[keyof typeof RollbackReason];

/** "free" takes no payments at all, "zero_total" would if there were anything to pay. */
export const CheckoutType = { FREE: 'free', ZERO_TOTAL: 'zero_total', PAID: 'paid' } as const;
export type CheckoutType = (typeof CheckoutType)[keyof typeof CheckoutType];

export const CheckoutMode = { PAY: 'pay', ORDERPAY: 'orderpay', ORDER: 'order' } as const;
export type CheckoutMode = (typeof CheckoutMode)[keyof typeof CheckoutMode];

/** In the order in which a checkout passes through them. */
export const CheckoutState = {
  INITIATED: 'initiated',
  VALIDATING: 'validating',
  PROCESSING_PAYMENT: 'processing_payment',
  PROCESSING_OFFERS: 'processing_offers',
  CREATING_ORDER: 'creating_order',
  COMPLETING: 'completing',
  COMPLETED: 'completed',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
} as const;
export type CheckoutState = (typeof CheckoutState)[keyof typeof CheckoutState];

/** The system that an order came through, unless somebody says otherwise. */
export const THROUGH_ORVIK = 'orvik';
