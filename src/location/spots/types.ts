/** Points of service inside a place, such as a vending machine, and who is checked in there. */
import type { Coordinates } from '../types';

/** Codes whose value is their own name. */
const codes = <Code extends string>(...names: readonly Code[]): { readonly [Name in Code]: Name } =>
  Object.fromEntries(names.map((name) => [name, name])) as { [Name in Code]: Name };

export const SpotValidationErrorCode = codes(
  'INVALID_JSON',
  'MISSING_REQUIRED_FIELD',
  'INVALID_FIELD_TYPE',
  'INVALID_FIELD_VALUE',
  'INVALID_PLACE_ID',
  'INVALID_SPOT_ID',
  'INVALID_COORDINATES',
  'INVALID_SPOT_TYPE',
  'SPOT_EXPIRED',
  'SPOT_UNAVAILABLE',
  'PLACE_CLOSED',
  'CARD_NOT_ELIGIBLE',
  'TOO_MANY_SESSIONS',
  'SPOT_CAPACITY_EXCEEDED',
  'GPS_VALIDATION_FAILED',
  'USER_TOO_FAR',
  'GPS_ACCURACY_TOO_LOW',
  'PLACE_NOT_FOUND',
  'PLACE_INACTIVE',
  'CARD_NOT_ALLOWED',
  'GPS_UNAVAILABLE',
  'GPS_DISTANCE_HIGH',
  'NETWORK_ERROR',
  'UNKNOWN_ERROR',
);

export const SpotValidationWarningCode = codes(
  'DEPRECATED_VERSION',
  'UNKNOWN_SPOT_TYPE',
  'MISSING_OPTIONAL_FIELD',
  'GPS_ACCURACY_LOW',
  'GPS_DISTANCE_HIGH',
  'SPOT_EXPIRES_SOON',
  'PLACE_CLOSING_SOON',
  'HIGH_CAPACITY',
  'SESSION_REFRESHED',
);

export const SpotErrorCode = codes(
  'SESSION_NOT_FOUND',
  'SESSION_ALREADY_EXISTS',
  'SESSION_EXPIRED',
  'INVALID_SPOT_DATA',
  'GPS_OUT_OF_RANGE',
  'GPS_UNAVAILABLE',
  'PLACE_NOT_FOUND',
  'PLACE_CLOSED',
  'PLACE_INACTIVE',
  'MAX_SESSIONS_REACHED',
  'SPOT_CAPACITY_EXCEEDED',
  'CARD_NOT_ALLOWED',
  'CARD_NOT_ELIGIBLE',
  'STORAGE_ERROR',
  'NETWORK_ERROR',
  'UNKNOWN_ERROR',
);

/** How a check-in or a redemption was made. */
export const CheckinMethodType = { QR: 'qr', NFC: 'nfc', MANUAL: 'manual' } as const;
export type CheckinMethodType = (typeof CheckinMethodType)[keyof typeof CheckinMethodType];

/** A labelled value that locates the spot inside its place: table 12, row B. */
export interface SpotPosition {
  key: string;
  /** The key in the words of the place. */
  label?: string;
  value: string | number;
}

/** What a code, a tag or an action says about a spot. */
export interface SpotData {
  placeId: string;
  type?: string;
  position?: SpotPosition[];
  name?: string;
  /** Minutes that a check-in lasts. */
  ttl?: number;
  /** Metres. */
  radius?: number;
  /** The spot's own id inside the place. */
  resourceId?: string;
  coordinates?: Coordinates;
  /** Longitude first. */
  geo?: { coordinates: number[] };
}

export interface SpotIssue {
  code: string;
  message: string;
  field?: string;
  details?: unknown;
}

/** Warnings never stop anything. */
export interface SpotValidation {
  valid: boolean;
  errors: SpotIssue[];
  warnings: SpotIssue[];
}

export interface UserPosition extends Coordinates {
  accuracy?: number;
}

export interface GPSOptions {
  /** Without it nobody looks where the person is. */
  requireValidation?: boolean;
  userPosition?: UserPosition;
  /** Metres. */
  maxDistance?: number;
  /** The largest accepted radius of uncertainty, in metres. */
  minAccuracy?: number;
  /** A person too far away, or a spot without a position, is then only worth a warning. */
  allowFallback?: boolean;
}

export interface CheckInOptions {
  cardId: string;
  fulfillments?: string[];
  /** The card programs that the sign names: their cards may check in, and no others. */
  admittedMasterIds?: readonly string[];
  gpsValidation?: GPSOptions;
  sessionOptions?: {
    /** Minutes. */
    customTTL?: number;
    cardMasterIds?: string[];
  };
}

export const SessionStatus = {
  ACTIVE: 'active',
  EXPIRED: 'expired',
  CHECKED_OUT: 'checked_out',
  TERMINATED: 'terminated',
} as const;
export type SessionStatus = (typeof SessionStatus)[keyof typeof SessionStatus];

export const SessionType = { SHIFT: 'shift', SPOT: 'spot' } as const;
export type SessionType = (typeof SessionType)[keyof typeof SessionType];

/** What widgets, bags and pages get to know of a check-in or a shift. Times are milliseconds since the epoch. */
export interface Spot {
  id: string;
  placeId: string;
  cardId: string;
  type: string;
  name: string;
  position: SpotPosition[];
  radius: number;
  /** Minutes. */
  ttl: number;
  expiresAt: number;
  createdAt: number;
  sessionId: string;
  status: SessionStatus;
  fulfillments: string[];
  /** An open widget shows it. */
  inUse: boolean;
  /** Milliseconds since the shift began; filled in when a shift is looked up. */
  duration: number;
  coordinates?: Coordinates;
  businessContext?: { cardMasterIds: string[] };
}

export interface SpotSession {
  sessionId: string;
  /** Empty for a check-in at a spot without an id of its own. */
  spotId: string;
  placeId: string;
  cardId: string;
  checkedInAt: number;
  /** 0 never expires. */
  expiresAt: number;
  status: SessionStatus;
  ttl: number;
  fulfillments: string[];
  sessionType: SessionType;
  /** How many open widgets hold it. */
  useCount: number;
  duration: number;
  /** A position since the check-in lay close to the place. */
  wasSeenNear?: boolean;
  spot: Spot;
  metadata: {
    checkInMethod: CheckinMethodType;
    name: string;
    type: string;
    position: SpotPosition[];
    radius: number;
    widgetContext?: Record<string, unknown>;
    inUse?: unknown;
  };
}
