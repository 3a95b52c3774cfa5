/**
 * What the app knows about a failure from its code alone: its kind, how grave it is, whether
 * trying again can help, and whether it is worth a record.
 */
import { getField, getText, getValue, isError } from '@/core/util/objects';
import {
  ACTION,
  COMMERCE,
  LOCATION,
  NETWORK,
  OFFER,
  PASSKEY,
  PROVIDER,
  RECEPTION,
  SCAN,
  Service,
  SHARING,
  UNKNOWN,
} from './codes';

export type ActionErrorCategory =
  'network' | 'timeout' | 'system' | 'validation' | 'permission' | 'business' | 'unknown';
export type ActionErrorSeverity = 'low' | 'medium' | 'high' | 'critical';

/** Whoever repeats, queues or words a failure asks these, never where it comes from. */
interface ErrorTraits {
  readonly category: ActionErrorCategory;
  readonly severity: ActionErrorSeverity;
  readonly retryable: boolean;
}

export interface ActionError extends ErrorTraits {
  readonly code: string;
  readonly message: string;
  readonly details?: unknown;
  readonly originalError?: unknown;
  /** The person has read of it where it happened: nobody says it again. */
  readonly isTold?: boolean;
  readonly timestamp: Date;
}

/** The action framework's name for its own codes. */
export const ACTION_ERRORS = ACTION;
export const DEFAULT_ACTION_TIMEOUT = 30_000;
export const MAX_DEFERRED_ACTIONS = 100;
export const MAX_RETRY_ATTEMPTS = 3;
export const DEFAULT_RETRY_DELAY = 1000;

const KNOWN_ERRORS: readonly (ErrorTraits & { readonly codes: readonly string[] })[] = [
  {
    category: 'network',
    severity: 'low',
    retryable: true,
    codes: [NETWORK.NETWORK_OFFLINE, NETWORK.NETWORK_TIMEOUT, NETWORK.NETWORK_REQUIRED],
  },
  {
    category: 'network',
    severity: 'medium',
    retryable: true,
    codes: [
      NETWORK.REQUEST_SERVER_ERROR,
      NETWORK.REQUEST_RATE_LIMITED,
      PROVIDER.PROVIDER_RATE_LIMITED,
      PROVIDER.PROVIDER_NETWORK_ERROR,
      PROVIDER.PROVIDER_UNAVAILABLE,
      LOCATION.LOCATION_NETWORK_ERROR,
      ACTION.ACTION_NETWORK_ERROR,
      ACTION.ACTION_TIMEOUT,
      ACTION.ACTION_SOCKET_NOT_FOUND,
    ],
  },
  {
    category: 'timeout',
    severity: 'medium',
    retryable: true,
    codes: [PROVIDER.PROVIDER_TIMEOUT, LOCATION.LOCATION_TIMEOUT, ACTION.ACTION_EXECUTION_TIMEOUT],
  },
  {
    category: 'timeout',
    severity: 'low',
    retryable: false,
    codes: [PASSKEY.PASSKEY_TIMEOUT],
  },
  {
    category: 'system',
    severity: 'low',
    retryable: true,
    codes: [ACTION.ACTION_PROCESSING],
  },
  {
    category: 'system',
    severity: 'low',
    retryable: false,
    codes: [
      SCAN.SCAN_READ_FAILED,
      SCAN.SCAN_NOT_SUPPORTED,
      SCAN.SCAN_DISABLED,
      PASSKEY.PASSKEY_USER_CANCELLED,
      PASSKEY.PASSKEY_NO_CREDENTIALS,
      PASSKEY.PASSKEY_NOT_FOUND,
      PASSKEY.PASSKEY_IN_PROGRESS,
      PASSKEY.PASSKEY_NOT_REGISTERED,
      COMMERCE.CHECKOUT_CANCELLED,
      SHARING.SHARING_CANCELLED,
      Service.PAYMENT.PAYMENT_CANCELED,
      ACTION.ACTION_CANCELLED,
    ],
  },
  {
    category: 'system',
    severity: 'medium',
    retryable: false,
    codes: [
      ACTION.ACTION_FAILED,
      ACTION.ACTION_UNKNOWN,
      ACTION.ACTION_DEFERRED_LIMIT_EXCEEDED,
      ACTION.ACTION_CONTEXT_RESOLUTION_FAILED,
      ACTION.ACTION_SYSTEM_ERROR,
    ],
  },
  {
    category: 'system',
    severity: 'high',
    retryable: false,
    codes: [UNKNOWN.UNKNOWN_GENERIC, ACTION.ACTION_JOURNEY_FAILED, ACTION.ACTION_EXECUTION_FAILED],
  },
  {
    category: 'validation',
    severity: 'low',
    retryable: false,
    codes: [
      SCAN.SCAN_TAG_INVALID,
      PASSKEY.PASSKEY_INVALID,
      RECEPTION.ACCOUNT_VCODE_EXPIRED,
      RECEPTION.PHONE_INVALID,
      RECEPTION.CODE_INVALID,
    ],
  },
  {
    category: 'validation',
    severity: 'medium',
    retryable: false,
    codes: [
      ACTION.ACTION_INVALID_OBJECT,
      ACTION.ACTION_INVALID_ACTION,
      ACTION.ACTION_MISSING_PARAM,
      ACTION.ACTION_INVALID,
      ACTION.ACTION_VALIDATION_ERROR,
      ACTION.ACTION_CONTEXT_INVALID,
      ACTION.ACTION_TEMPLATE_RENDER_ERROR,
      ACTION.ACTION_CONTEXT_REQUIRED,
    ],
  },
  {
    category: 'permission',
    severity: 'medium',
    retryable: false,
    codes: [ACTION.ACTION_OBJECT_ILLEGAL, ACTION.ACTION_ILLEGAL],
  },
  {
    category: 'permission',
    severity: 'high',
    retryable: false,
    codes: [Service.PAYMENT.PAYMENT_NOT_AUTHORIZED],
  },
  {
    category: 'permission',
    severity: 'critical',
    retryable: false,
    codes: [RECEPTION.ACCOUNT_SUSPENDED, ACTION.ACTION_NO_PERMISSION, ACTION.ACTION_PERMISSION_DENIED],
  },
  {
    category: 'business',
    severity: 'low',
    retryable: false,
    codes: [Service.PAYMENT.AMOUNT_TOO_SMALL, Service.ORDER.DISCOUNT_CANNOT_USE, Service.ORDER.FULFILLMENT_UNAVAILABLE],
  },
  {
    category: 'business',
    severity: 'medium',
    retryable: false,
    codes: [
      Service.PAYMENT.PAYMENT_DECLINED,
      Service.PAYMENT.PAYMENT_CARD_DECLINED,
      Service.PAYMENT.PAYMENT_CARD_EXPIRED,
      Service.PAYMENT.PAYMENT_INSUFFICIENT_FUNDS,
      Service.PAYMENT.PAYMENT_TYPE_NOT_SUPPORTED,
      Service.ORDER.ITEM_NO_STOCK,
      Service.ORDER.ITEM_NOT_FOUND,
      ACTION.ACTION_BUSINESS_RULE_VIOLATION,
      ACTION.ACTION_NOT_FOUND,
      ACTION.ACTION_CARD_REQUIRED,
      OFFER.OFFER_WAS_REDEEMED,
      OFFER.OFFER_WAS_DELETED,
      OFFER.OFFER_EXCEEDED_LIMIT,
      OFFER.OFFER_FULLY_ISSUED,
      OFFER.OFFER_HAS_END,
    ],
  },
  {
    category: 'business',
    severity: 'high',
    retryable: false,
    codes: [
      Service.PAYMENT.PAYMENT_FAILED,
      Service.ORDER.ORDER_FAILED,
      Service.CARD.CARD_NOT_FOUND,
      ACTION.ACTION_CARDMASTER_NOT_FOUND,
    ],
  },
];

const traitsByCode: ReadonlyMap<string, ErrorTraits> = new Map(
  KNOWN_ERRORS.flatMap((traits) => traits.codes.map((code) => [code, traits] as const)),
);

const UNLISTED: ErrorTraits = { category: 'unknown', severity: 'medium', retryable: false };

/** Failures that belong to normal use: the person changed their mind, or the phone is offline. */
const NOISY_CODES: ReadonlySet<string> = new Set([
  NETWORK.NETWORK_OFFLINE,
  NETWORK.NETWORK_TIMEOUT,
  PASSKEY.PASSKEY_USER_CANCELLED,
  PASSKEY.PASSKEY_TIMEOUT,
  COMMERCE.CHECKOUT_CANCELLED,
  SHARING.SHARING_CANCELLED,
  SCAN.SCAN_READ_FAILED,
  Service.PAYMENT.PAYMENT_CANCELED,
]);

const DEFAULT_MESSAGES: ReadonlyMap<string, string> = new Map([
  [ACTION.ACTION_INVALID_OBJECT, 'Invalid action object'],
  [ACTION.ACTION_INVALID_ACTION, 'Invalid action type'],
  [ACTION.ACTION_CARDMASTER_NOT_FOUND, 'Card master not found'],
  [ACTION.ACTION_NO_PERMISSION, 'Permission denied'],
  [ACTION.ACTION_MISSING_PARAM, 'Missing required parameter'],
  [ACTION.ACTION_FAILED, 'Action execution failed'],
  [ACTION.ACTION_CANCELLED, 'Action was cancelled'],
  [ACTION.ACTION_TIMEOUT, 'Request timed out'],
  [ACTION.ACTION_UNKNOWN, 'Unknown error occurred'],
]);

const traitsOf = (code: string): ErrorTraits => traitsByCode.get(code) ?? UNLISTED;

export const getErrorCategory = (code: string): ActionErrorCategory => traitsOf(code).category;
export const getErrorSeverity = (code: string): ActionErrorSeverity => traitsOf(code).severity;
export const isRetryable = (code: string): boolean => traitsOf(code).retryable;
export const isNoisy = (code: string): boolean => NOISY_CODES.has(code);

/** What a failure was made of, under the names that errors and records of errors have for it. */
export const causeOf = (failure: unknown): unknown =>
  getValue(failure, 'originalError') ?? getValue(failure, 'cause') ?? undefined;

/** Says nothing about the request itself: the server is down, slow, or asked too much. */
const isServerBusy = (failure: object): boolean => {
  const status = getField(failure, 'statusCode', 'number') ?? 0;
  return status >= 500 || status === 408 || status === 429 || codeOf(failure) === NETWORK.REQUEST_CIRCUIT_OPEN;
};

/**
 * The traits of a failure that may be over another time, such as a dead network, however often it was wrapped on its
 * way up. Whoever wraps it can forbid to try again: a payment may have arrived although no answer came.
 */
export function passingTraitsOf(failure: unknown): ErrorTraits | undefined {
  if (typeof failure !== 'object' || failure === null || getValue(failure, 'retryable') === false) return undefined;
  const own = traitsOf(getText(failure, 'code') ?? '');
  if (own.retryable) return own;
  const isNetwork = ['network', 'timeout'].includes(getText(failure, 'category') ?? '');
  const hasSaidSo = isNetwork && getValue(failure, 'retryable') === true;
  if (hasSaidSo || isServerBusy(failure)) return traitsOf(NETWORK.REQUEST_SERVER_ERROR);
  return passingTraitsOf(causeOf(failure));
}

/** With a cause that may pass the whole failure may, whatever code it has been given. */
export function createActionError(
  code: string,
  message?: string | null,
  details?: unknown,
  originalError?: unknown,
): ActionError {
  const own = traitsOf(code);
  const { category, severity, retryable } = own.retryable ? own : (passingTraitsOf(originalError) ?? own);
  return {
    code,
    message: message ?? DEFAULT_MESSAGES.get(code) ?? `Error: ${code}`,
    category,
    severity,
    retryable,
    details,
    originalError,
    timestamp: new Date(),
  };
}

export function throwActionError(
  code: string,
  message?: string | null,
  details?: unknown,
  originalError?: unknown,
): never {
  const record = createActionError(code, message, details, originalError);
  throw Object.assign(new Error(record.message), record);
}

/** The code of a failure given as the code itself or as anything that carries one. */
const codeOf = (codeOrError: unknown): string | undefined =>
  typeof codeOrError === 'string' ? codeOrError : getText(codeOrError, 'code');

const testTraits =
  (test: (traits: ErrorTraits) => boolean) =>
  (codeOrError: unknown): boolean => {
    const code = codeOf(codeOrError);
    return code !== undefined && test(passingTraitsOf(codeOrError) ?? traitsOf(code));
  };

const mayPass = testTraits(({ retryable }) => retryable);
export const isRetryableError = (codeOrError: unknown): boolean =>
  mayPass(codeOrError) && getValue(codeOrError, 'retryable') !== false;
export const isNetworkError = testTraits(({ category }) => category === 'network' || category === 'timeout');
export const isPermissionError = testTraits(({ category }) => category === 'permission');
export const isValidationError = testTraits(({ category }) => category === 'validation');

/** Offer calls answer for thrown errors only: a plain record with a code is data, not a failure. */
const thrownCode = (failure: unknown): string | undefined => (isError(failure) ? codeOf(failure) : undefined);

export const isRetryableOfferError = (failure: unknown): boolean =>
  thrownCode(failure) !== undefined && isRetryableError(failure);

export const isNonRetryableOfferError = (failure: unknown): boolean =>
  thrownCode(failure) !== undefined && !isRetryableError(failure);

/** Also of a failure that others have put into words of their own. */
export const isOfflineOfferError = (failure: unknown): boolean =>
  isError(failure) && (codeOf(failure) === NETWORK.NETWORK_OFFLINE || isOfflineOfferError(causeOf(failure)));
