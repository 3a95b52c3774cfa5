/**
 * The one error type that crosses component borders, and the way there from whatever was caught.
 */
import { getText, getValue, isError, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { HttpFailure, type HttpFailureKind } from '@/platform/http/types';
import { type ErrorCode, isValidErrorCode, NETWORK, PASSKEY, PAYMENT, Service, SYSTEM, UNKNOWN } from './codes';
import { Err } from './err';

/** Where a failure arose. */
export const Source = {
  TRANSPORT: 'transport',
  SDK: 'sdk',
  BACKEND: 'backend',
  VALIDATION: 'validation',
  DEVICE: 'device',
  UNKNOWN: 'unknown',
} as const;
export type Source = (typeof Source)[keyof typeof Source];

interface AppErrorFields {
  /** One outside the catalogue becomes "unknown_generic". */
  code?: string;
  message?: string;
  statusCode?: number;
  details?: PlainObject;
  cause?: unknown;
  source?: Source;
}

interface ConversionOptions {
  /** For a failure that has no code of its own. */
  defaultCode?: string;
  source?: Source;
  details?: PlainObject;
}

export class AppError extends Err {
  override readonly code: ErrorCode;
  /** Later handlers add what they know. */
  override readonly details: PlainObject;
  readonly source: Source;
  readonly timestamp = new Date().toISOString();

  constructor({ code, message, statusCode, details = {}, cause, source = Source.UNKNOWN }: AppErrorFields = {}) {
    const knownCode = isValidErrorCode(code) ? code : UNKNOWN.UNKNOWN_GENERIC;
    super({ code: knownCode, message: message ?? (isError(cause) ? cause.message : ''), statusCode });
    this.code = knownCode;
    this.details = details;
    this.name = 'AppError';
    this.source = source;
    if (cause !== undefined) this.cause = cause;
  }

  static from(value: unknown, options?: ConversionOptions): AppError {
    return toAppError(value, options);
  }

  static is(value: unknown, code: string): value is AppError {
    return value instanceof AppError && value.code === code;
  }

  get i18nKey(): string {
    return `err.${this.code}`;
  }

  /** What the backend says about single fields of a rejected form. */
  get formErrors(): unknown {
    return getValue(this.details, 'responseData.error.details');
  }
}

/** The payment processor's codes, as the backend passes them on. */
const PROCESSOR_CODES: ReadonlyMap<string, ErrorCode> = new Map<string, ErrorCode>([
  ['incorrect_number', PAYMENT.PAYMENT_CARD_INVALID],
  ['invalid_number', PAYMENT.PAYMENT_CARD_INVALID],
  ['incorrect_cvc', PAYMENT.PAYMENT_CARD_INVALID],
  ['invalid_cvc', PAYMENT.PAYMENT_CARD_INVALID],
  ['invalid_expiry_month', PAYMENT.PAYMENT_CARD_INVALID],
  ['invalid_expiry_year', PAYMENT.PAYMENT_CARD_INVALID],
  ['card_declined', Service.PAYMENT.PAYMENT_CARD_DECLINED],
  ['do_not_honor', Service.PAYMENT.PAYMENT_CARD_DECLINED],
  ['transaction_not_allowed', Service.PAYMENT.PAYMENT_CARD_DECLINED],
  ['lost_card', Service.PAYMENT.PAYMENT_CARD_DECLINED],
  ['stolen_card', Service.PAYMENT.PAYMENT_CARD_DECLINED],
  ['expired_card', Service.PAYMENT.PAYMENT_CARD_EXPIRED],
  ['insufficient_funds', Service.PAYMENT.PAYMENT_INSUFFICIENT_FUNDS],
  ['processing_error', PAYMENT.PAYMENT_PROCESSING_ERROR],
  ['rate_limit', NETWORK.REQUEST_RATE_LIMITED],
  ['authentication_error', PAYMENT.PAYMENT_AUTHENTICATION_REQUIRED],
  ['authentication_required', PAYMENT.PAYMENT_AUTHENTICATION_REQUIRED],
]);

export function normalizeErrorCode(code: string): ErrorCode | undefined {
  return isValidErrorCode(code) ? code : PROCESSOR_CODES.get(code);
}

/** Why no reply came, by the codes that HTTP clients have in common. */
const TRANSPORT_CODES: ReadonlyMap<string, ErrorCode> = new Map<string, ErrorCode>([
  ['ERR_NETWORK', NETWORK.NETWORK_OFFLINE],
  ['ENOTFOUND', NETWORK.NETWORK_OFFLINE],
  ['ENETUNREACH', NETWORK.NETWORK_OFFLINE],
  ['ECONNREFUSED', NETWORK.NETWORK_OFFLINE],
  ['ERR_CONNECTION_REFUSED', NETWORK.NETWORK_OFFLINE],
  ['ECONNABORTED', NETWORK.NETWORK_TIMEOUT],
  ['ETIMEDOUT', NETWORK.NETWORK_TIMEOUT],
]);

/** Our own client's kinds in the same terms. One that was called off is no failure of the network. */
const TRANSPORT_CODE_OF_KIND: Readonly<Partial<Record<HttpFailureKind, string>>> = {
  offline: 'ERR_NETWORK',
  unreachable: 'ENETUNREACH',
  timeout: 'ETIMEDOUT',
};

const transportCode = (value: unknown): string | undefined =>
  value instanceof HttpFailure ? TRANSPORT_CODE_OF_KIND[value.kind] : getText(value, 'code');

/** Offline or too slow: nobody can act on a report of it. */
export function isNonActionableError(value: unknown): boolean {
  const code = transportCode(value) ?? '';
  return code === NETWORK.NETWORK_OFFLINE || code === NETWORK.NETWORK_TIMEOUT || TRANSPORT_CODES.has(code);
}

const STATUS_CODES: ReadonlyMap<number, ErrorCode> = new Map<number, ErrorCode>([
  [400, SYSTEM.SYSTEM_ERROR],
  [401, NETWORK.REQUEST_UNAUTHORIZED],
  [402, PAYMENT.PAYMENT_PROCESSING_ERROR],
  [403, NETWORK.REQUEST_FORBIDDEN],
  [404, NETWORK.REQUEST_NOT_FOUND],
  [408, NETWORK.NETWORK_TIMEOUT],
  [409, NETWORK.REQUEST_CONFLICT],
  [422, NETWORK.REQUEST_VALIDATION_ERROR],
  [429, NETWORK.REQUEST_RATE_LIMITED],
  [503, NETWORK.REQUEST_CIRCUIT_OPEN],
]);

function codeOfStatus(status: number | undefined): ErrorCode {
  if (status === undefined) return SYSTEM.SYSTEM_ERROR;
  return STATUS_CODES.get(status) ?? (status >= 500 ? NETWORK.REQUEST_SERVER_ERROR : SYSTEM.SYSTEM_ERROR);
}

/** The header holds seconds or a date. */
function retryAfterMs(status: number | undefined, headers: unknown): number | undefined {
  if (status !== 429 && status !== 503) return undefined;
  const header = getValue(headers, 'retry-after') ?? getValue(headers, 'Retry-After');
  if (typeof header !== 'string' && typeof header !== 'number') return undefined;
  const seconds = Number(header);
  if (seconds >= 0) return seconds * 1000;
  const date = Date.parse(String(header));
  return Number.isNaN(date) ? undefined : Math.max(0, date - Date.now());
}

/** A failed request: a code for the way it failed, and the reply if there was one. */
export interface TransportFailure {
  readonly code: string;
  readonly message: string;
  readonly response?: { readonly status: number; readonly data?: unknown; readonly headers?: unknown };
}

function asTransportFailure(value: unknown): TransportFailure | undefined {
  const code = transportCode(value);
  if (code === undefined) return undefined;
  const status = getValue(value, 'response.status');
  if (typeof status !== 'number' && !TRANSPORT_CODES.has(code)) return undefined;
  return {
    code,
    message: getText(value, 'message') ?? '',
    ...(typeof status === 'number' && {
      response: { status, data: getValue(value, 'response.data'), headers: getValue(value, 'response.headers') },
    }),
  };
}

function fromTransport(failure: TransportFailure, cause: unknown, options: ConversionOptions): AppError {
  const { status, data, headers } = failure.response ?? {};
  const reportedCode = getText(data, 'error.code');
  const reportedMessage = getText(data, 'error.message');
  // The backend wraps the code of the service that refused; the inner one says more.
  const innerCode = getText(data, 'error.details.err.code');
  const backendCode = reportedCode === undefined ? undefined : normalizeErrorCode(innerCode ?? reportedCode);
  const delay = retryAfterMs(status, headers);
  return new AppError({
    code: backendCode ?? TRANSPORT_CODES.get(failure.code) ?? codeOfStatus(status),
    message: reportedMessage?.trim() ? reportedMessage : undefined,
    source: Source.TRANSPORT,
    statusCode: status,
    details: {
      ...options.details,
      ...(backendCode === undefined && { originalCode: failure.code }),
      transportMessage: failure.message,
      responseData: data,
      ...(delay !== undefined && { retryAfterMs: delay }),
    },
    cause,
  });
}

/** By the error names of the WebAuthn standard. */
const WEBAUTHN_CODES: ReadonlyMap<string, ErrorCode> = new Map<string, ErrorCode>([
  // Also what a second request gets while the first still shows its sheet.
  ['NotAllowedError', PASSKEY.PASSKEY_IN_PROGRESS],
  ['NotSupportedError', PASSKEY.PASSKEY_NO_CREDENTIALS],
  ['InvalidStateError', PASSKEY.PASSKEY_INVALID],
  ['TimeoutError', PASSKEY.PASSKEY_TIMEOUT],
  ['SecurityError', PASSKEY.PASSKEY_INVALID],
  ['UnknownError', UNKNOWN.UNKNOWN_GENERIC],
]);

/** Any caught value as an `AppError`; one that is already one stays as it is. */
export function toAppError(value: unknown, options: ConversionOptions = {}): AppError {
  if (value instanceof AppError) return value;

  const transport = asTransportFailure(value);
  if (transport) return fromTransport(transport, value, options);

  const name = getText(value, 'name') ?? '';
  const webauthnCode = WEBAUTHN_CODES.get(name);
  if (webauthnCode) {
    return new AppError({
      code: webauthnCode,
      source: Source.SDK,
      details: { ...options.details, webauthnError: name, sdkName: 'WebAuthn' },
      cause: value,
    });
  }

  const cause = isError(value) ? value : undefined;
  const code = getText(value, 'code');
  if (isValidErrorCode(code) && !getValue(value, 'response')) {
    const status = getValue(value, 'status');
    return new AppError({
      code,
      source: Source.BACKEND,
      statusCode: typeof status === 'number' ? status : undefined,
      details: { ...options.details, endpoint: getValue(value, 'endpoint') },
      cause,
    });
  }

  return new AppError({
    code: options.defaultCode,
    source: options.source,
    details: { ...options.details, errorMessage: cause ? cause.message : toDisplayString(value) },
    cause,
  });
}

/** Throws the error of a code; anything else is converted first. */
export function throwAppError(code: unknown, options: ConversionOptions = {}): never {
  if (!isValidErrorCode(code)) throw toAppError(code, options);
  throw new AppError({ code, source: options.source, details: options.details });
}
