/** What may become of a card in each of its states, and what may be done with it. */
import { CardState } from '@/data/records/cards/card';
import { FeatureError } from '@/data/repositoryBase/featureError';

export const CARD_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'CARD_NOT_FOUND',
    INVALID_DATA: 'INVALID_CARD_DATA',
    CREATION_FAILED: 'CARD_CREATION_FAILED',
    UPDATE_FAILED: 'CARD_UPDATE_FAILED',
    DELETE_FAILED: 'CARD_DELETE_FAILED',
    QUERY_FAILED: 'CARD_QUERY_FAILED',
    INVALID_STATE_TRANSITION: 'INVALID_STATE_TRANSITION',
    ACTIVATION_FAILED: 'CARD_ACTIVATION_FAILED',
    SUSPENSION_FAILED: 'CARD_SUSPENSION_FAILED',
    OPERATION_NOT_ALLOWED: 'CARD_OPERATION_NOT_ALLOWED',
    ELIGIBILITY_CHECK_FAILED: 'CARD_ELIGIBILITY_CHECK_FAILED',
    METRICS_CALCULATION_FAILED: 'CARD_METRICS_CALCULATION_FAILED',
    TRANSACTION_FAILED: 'CARD_TRANSACTION_FAILED',
    MASTER_COMPATIBILITY_FAILED: 'CARD_MASTER_COMPATIBILITY_FAILED',
    SYNC_FAILED: 'CARD_SYNC_FAILED',
  },
  DEFAULTS: { LIMIT: 50, OFFSET: 0 },
} as const;

export class CardError extends FeatureError {
  override readonly name = 'CardError';
}

export const CardOperation = {
  ACTIVATE: 'activate',
  SUSPEND: 'suspend',
  EXPIRE: 'expire',
  DELETE: 'delete',
  UPDATE: 'update',
  TRANSACTION: 'transaction',
} as const;
export type CardOperation = (typeof CardOperation)[keyof typeof CardOperation];

interface StateRules {
  next: readonly CardState[];
  operations: readonly CardOperation[];
}

const FINAL: StateRules = { next: [], operations: [] };

/** The same for the cards of all brands. What the server decides of a card is not asked here. */
const RULES: Readonly<Record<CardState, StateRules>> = {
  [CardState.PENDING]: {
    next: [CardState.ACTIVE, CardState.EXPIRED, CardState.CANCELLED],
    operations: [CardOperation.ACTIVATE, CardOperation.DELETE],
  },
  [CardState.ACTIVE]: {
    next: [CardState.EXPIRED, CardState.CANCELLED, CardState.TRANSFERRING],
    operations: [CardOperation.EXPIRE, CardOperation.TRANSACTION, CardOperation.UPDATE],
  },
  [CardState.EXPIRED]: { next: [CardState.CANCELLED], operations: [] },
  [CardState.TRANSFERRING]: {
    next: [CardState.TRANSFERRED, CardState.CANCELLED],
    operations: [CardOperation.DELETE],
  },
  [CardState.CANCELLED]: FINAL,
  [CardState.TRANSFERRED]: FINAL,
  [CardState.TERMINATED]: FINAL,
  [CardState.REVOKED]: FINAL,
  [CardState.EXPENDED]: FINAL,
};

/** A state that a later version of the server may know allows nothing. */
export const rulesOf = (state: CardState): StateRules => RULES[state] ?? FINAL;

/** What a till can read, by type name in small letters; all other types go by the rule of Code 128. */
const BARCODE_FORMATS: Readonly<Record<string, RegExp>> = {
  qr: /^.{1,4296}$/s,
  ean13: /^\d{13}$/,
  ean8: /^\d{8}$/,
  codabar: /^[A-DTNE*]?[\d\-$:/.+]+[A-DTNE*]?$/i,
};
const CODE128_FORMAT = /^[\da-z\-.$/+%\s]+$/i;

export function validateBarcodeFormat(value: unknown, type?: string | null): boolean {
  const name = type?.toLowerCase() ?? '';
  const format = Object.hasOwn(BARCODE_FORMATS, name) ? BARCODE_FORMATS[name] : undefined;
  return typeof value === 'string' && (format ?? CODE128_FORMAT).test(value.trim());
}
