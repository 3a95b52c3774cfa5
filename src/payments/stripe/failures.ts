/** The processor's failures in the app's words. */
import { AppError, Source } from '@/core/errors/appError';
import { type ErrorCode, NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import { StripeFailure } from '@/platform/stripe/types';

const { PAYMENT_AUTHENTICATION_REQUIRED, PAYMENT_CARD_INVALID, PAYMENT_PROCESSING_ERROR } = PAYMENT;
const { PAYMENT_CANCELED, PAYMENT_CARD_DECLINED, PAYMENT_CARD_EXPIRED, PAYMENT_DECLINED, PAYMENT_INSUFFICIENT_FUNDS } =
  Service.PAYMENT;

const byCode = (code: ErrorCode, ...words: string[]) => words.map((word) => [word, code] as const);

const ERROR_CODES: ReadonlyMap<string, ErrorCode> = new Map([
  ...byCode(PAYMENT_CARD_DECLINED, 'card_declined', 'generic_decline', 'do_not_honor', 'transaction_not_allowed'),
  ...byCode(PAYMENT_CARD_EXPIRED, 'expired_card'),
  ...byCode(PAYMENT_INSUFFICIENT_FUNDS, 'insufficient_funds'),
  ...byCode(PAYMENT_CARD_INVALID, 'incorrect_cvc', 'invalid_cvc', 'invalid_number'),
  ...byCode(PAYMENT_CARD_INVALID, 'invalid_expiry_month', 'invalid_expiry_year'),
  ...byCode(PAYMENT_AUTHENTICATION_REQUIRED, 'authentication_required', 'payment_intent_authentication_failure'),
]);

const DECLINE_CODES: ReadonlyMap<string, ErrorCode> = new Map([
  ['expired_card', PAYMENT_CARD_EXPIRED],
  ['insufficient_funds', PAYMENT_INSUFFICIENT_FUNDS],
]);

/** The bank has not recognised its client, has rejected them or wouldn't try. */
const UNPROVEN = /transaction_status:\s*[nur]\b/;
const CONNECTION = new Set(['api', 'connection', 'apiconnection', 'api_connection_error', 'api_error']);

/** `is3DS`: the bank was asking the person. */
export function resolveSdkErrorCode(failure: Partial<StripeFailure>, { is3DS = false } = {}): ErrorCode {
  const { stripeErrorCode = '', declineCode = '', type = '', code = '', message = '' } = failure;
  const [reason, decline, kind, sdkCode, text] = [stripeErrorCode, declineCode, type, code, message].map((word) =>
    String(word ?? '').toLowerCase(),
  ) as [string, string, string, string, string];
  const known = ERROR_CODES.get(reason);
  if (known) return known;
  if (decline && decline !== 'generic_decline') return DECLINE_CODES.get(decline) ?? PAYMENT_CARD_DECLINED;
  if (sdkCode === 'canceled') return PAYMENT_CANCELED;
  if (sdkCode === 'timeout') return NETWORK.NETWORK_TIMEOUT;
  const isUnproven = UNPROVEN.test(text) || kind.includes('authentication') || reason.startsWith('authentication_');
  if (is3DS || isUnproven) return PAYMENT_AUTHENTICATION_REQUIRED;
  if (sdkCode === 'failed' || sdkCode === 'requirespaymentmethod') return PAYMENT_DECLINED;
  return CONNECTION.has(kind) ? NETWORK.REQUEST_SERVER_ERROR : PAYMENT_PROCESSING_ERROR;
}

/** Other failures stay what they are. */
export function fromStripe(
  cause: unknown,
  details: { readonly is3DS?: boolean; readonly step?: string } = {},
): unknown {
  if (!(cause instanceof StripeFailure)) return cause;
  const { code: sdkCode, type, declineCode, stripeErrorCode, localizedMessage } = cause;
  return new AppError({
    code: resolveSdkErrorCode(cause, details),
    message: localizedMessage.trim() || cause.message || 'Payment failed',
    source: Source.SDK,
    details: { ...details, sdkCode, type, declineCode, stripeErrorCode },
  });
}
