/** Every enumeration of offers and tickets. */

/** The stored state of an offer. */
export const OfferState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  AUTHORIZED: 'authorized',
  REDEEMED: 'redeemed',
  FULLY_REDEEMED: 'fullyredeemed',
  TRANSFERRED: 'transferred',
  TRANSFERRING: 'transferring',
  CANCELLED: 'cancelled',
} as const;
export type OfferState = (typeof OfferState)[keyof typeof OfferState];

/** States that are only ever derived from an offer's times, never stored. */
export const OfferComputedState = {
  UPCOMING: 'upcoming',
  SCHEDULED: 'scheduled',
  EXPIRED: 'expired',
  CHECKEDIN: 'checkedin',
  TOCHECKIN: 'tocheckin',
  INPROGRESS: 'inprogress',
  USED: 'used',
} as const;
export type OfferComputedState = (typeof OfferComputedState)[keyof typeof OfferComputedState];

/** What an offer or a ticket shows at a given time. */
export type OfferDisplayState = OfferState | OfferComputedState;

/** Nothing can be done any more with an offer or a ticket in one of these. */
const INACTIVE_STATES: readonly OfferDisplayState[] = [
  OfferState.REDEEMED,
  OfferState.FULLY_REDEEMED,
  OfferState.TRANSFERRED,
  OfferState.CANCELLED,
  OfferComputedState.EXPIRED,
  OfferComputedState.USED,
];

export const isInactiveState = (state: string | null | undefined): boolean =>
  (INACTIVE_STATES as readonly (string | null | undefined)[]).includes(state);

/** Order of the state groups in ticket lists, smallest first. States without a number come last. */
export const OFFER_STATUS_PRIORITY: Readonly<Partial<Record<OfferDisplayState, number>>> = {
  tocheckin: 1,
  checkedin: 2,
  inprogress: 3,
  active: 3,
  scheduled: 4,
  upcoming: 4,
  transferring: 5,
  transferred: 6,
  redeemed: 7,
  used: 7,
  fullyredeemed: 8,
  cancelled: 9,
  expired: 10,
};

export const OfferKind = {
  ACTION: 'action',
  DISCOUNT: 'discount',
  VOUCHER: 'voucher',
  TICKET: 'ticket',
  PICKUP: 'pickup',
} as const;
export type OfferKind = (typeof OfferKind)[keyof typeof OfferKind];

export const RedemptionChannelType = {
  STORE: 'store',
  ONLINE: 'online',
  ORVIK: 'orvik',
  MOBILE: 'mobile',
  KIOSK: 'kiosk',
  PHONE: 'phone',
} as const;
export type RedemptionChannelType = (typeof RedemptionChannelType)[keyof typeof RedemptionChannelType];

export const TouchPointType = {
  APP: 'app',
  KIOSK: 'kiosk',
  POS: 'pos',
  MOBILE: 'mobile',
  WEB: 'web',
  ONLINE: 'online',
} as const;
export type TouchPointType = (typeof TouchPointType)[keyof typeof TouchPointType];

export const AuthorizationMethodType = { SCAN: 'scan', NFC: 'nfc', MANUAL: 'manual', QR: 'qr' } as const;
export type AuthorizationMethodType = (typeof AuthorizationMethodType)[keyof typeof AuthorizationMethodType];

export const AuthorizationAction = { AUTHORIZE: 'authorize', VERIFY: 'verify', VALIDATE: 'validate' } as const;
export type AuthorizationAction = (typeof AuthorizationAction)[keyof typeof AuthorizationAction];

export const OfferInteractionType = {
  VIEW: 'view',
  INTERACT: 'interact',
  REDEEM: 'redeem',
  SHARE: 'share',
  SAVE: 'save',
  CLICK: 'click',
} as const;
export type OfferInteractionType = (typeof OfferInteractionType)[keyof typeof OfferInteractionType];

export const CodeType = {
  BARCODE: 'barcode',
  QR: 'qr',
  TEXT: 'text',
  NUMERIC: 'numeric',
  ALPHANUMERIC: 'alphanumeric',
  UUID: 'uuid',
} as const;
export type CodeType = (typeof CodeType)[keyof typeof CodeType];

export const VenueType = {
  STORE: 'store',
  RESTAURANT: 'restaurant',
  ONLINE: 'online',
  EVENT: 'event',
  SERVICE: 'service',
} as const;
export type VenueType = (typeof VenueType)[keyof typeof VenueType];

export const VenueFeature = { PARKING: 'parking', WIFI: 'wifi', DELIVERY: 'delivery', PICKUP: 'pickup' } as const;
export type VenueFeature = (typeof VenueFeature)[keyof typeof VenueFeature];

export const AccessibilityFeature = {
  WHEELCHAIR_ACCESSIBLE: 'wheelchair_accessible',
  HEARING_ASSISTANCE: 'hearing_assistance',
  VISUAL_ASSISTANCE: 'visual_assistance',
  BRAILLE_MENU: 'braille_menu',
  SIGN_LANGUAGE: 'sign_language',
} as const;
export type AccessibilityFeature = (typeof AccessibilityFeature)[keyof typeof AccessibilityFeature];

export const NotificationStatusType = {
  PENDING: 'pending',
  SENT: 'sent',
  DELIVERED: 'delivered',
  VIEWED: 'viewed',
  FAILED: 'failed',
} as const;
export type NotificationStatusType = (typeof NotificationStatusType)[keyof typeof NotificationStatusType];

/** What a discount takes off: a share of the price (0.2 is 20%), or money. */
export const DiscountKind = { PERCENTAGE: 'percentage', FIXED: 'fixed' } as const;
export type DiscountKind = (typeof DiscountKind)[keyof typeof DiscountKind];

export const DiscountTargetType = { ITEM: 'item', ADDON: 'addon', SHIPPING: 'shipping' } as const;
export type DiscountTargetType = (typeof DiscountTargetType)[keyof typeof DiscountTargetType];

/** How a discount gets on with others in one bag. */
export const DiscountUse = {
  ALWAYS: 'always',
  ALONE: 'alone',
  ONE: 'one',
  COMBINE: 'combine',
  SINGLE: 'single',
} as const;
export type DiscountUse = (typeof DiscountUse)[keyof typeof DiscountUse];

/** For each item anew, or once over all of them. */
export const DiscountAllocationMethod = { EACH: 'each', ACROSS: 'across' } as const;
export type DiscountAllocationMethod = (typeof DiscountAllocationMethod)[keyof typeof DiscountAllocationMethod];

export const DiscountTargetSelection = { ALL: 'all' } as const;
export type DiscountTargetSelection = (typeof DiscountTargetSelection)[keyof typeof DiscountTargetSelection];
