/** Which failures of a call are worth another try, after what wait, and on which host. */
import type { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import type { Repeat } from '@/core/settings/endpoints';
import type { RemoteCallOptions, RetryPolicy } from './types';

const BASE_DELAY_MS = 1000;
const MAX_DELAY_MS = 30_000;
const JITTER = 0.25;
/** The longest that a server can make a caller wait. */
const MAX_ORDERED_DELAY_MS = 60_000;

const CONNECTION_ERRORS: readonly string[] = [NETWORK.NETWORK_OFFLINE, NETWORK.NETWORK_TIMEOUT];

const isRefusal = (status = 0): boolean => status >= 400 && status < 500;

export const RetryPresets = {
  DEFAULT: { maxRetries: 3 },
  AGGRESSIVE: {
    maxRetries: 5,
    shouldRetry: ({ code, statusCode }) => code !== NETWORK.REQUEST_UNAUTHORIZED && !isRefusal(statusCode),
  },
  NONE: { maxRetries: 0 },
} as const satisfies Record<string, RetryPolicy>;

/** 1, 2, 4 … seconds up to 30, each an eighth more or less, so that devices don't return all at once. */
export function backoffDelay(attempt: number): number {
  const base = Math.min(BASE_DELAY_MS * 2 ** attempt, MAX_DELAY_MS);
  return base + base * JITTER * (Math.random() - 0.5);
}

export function retryDelay({ backoff }: RetryPolicy, attempt: number, error: AppError): number {
  if (backoff) return backoff(attempt, error);
  const { retryAfterMs } = error.details;
  return typeof retryAfterMs === 'number' ? Math.min(retryAfterMs, MAX_ORDERED_DELAY_MS) : backoffDelay(attempt);
}

export function isWorthRetrying(policy: RetryPolicy, error: AppError, attempt: number): boolean {
  if (policy.shouldRetry) return policy.shouldRetry(error, attempt);
  const { code, statusCode } = error;
  if (code === NETWORK.REQUEST_UNAUTHORIZED) return false;
  if (code === NETWORK.REQUEST_RATE_LIMITED || statusCode === 429 || statusCode === 503) return true;
  return !isRefusal(statusCode) && (policy.retryableErrors ?? CONNECTION_ERRORS).includes(code);
}

export const isSingleTry = (retry: RemoteCallOptions['retry']): retry is false | RetryPolicy =>
  retry === false || retry?.maxRetries === 0;

/** The host was not reached or did not answer in time. */
export const isConnectionLevelError = ({ code }: AppError): boolean => CONNECTION_ERRORS.includes(code);

/**
 * Whether the request may go to a second host. The first may have carried it out although no answer came, unless
 * it was spared and nothing has been sent yet.
 */
export const canFailover = (repeat: Repeat, errorCode: string): boolean =>
  repeat !== 'never' || errorCode === NETWORK.REQUEST_CIRCUIT_OPEN;

/** A refusal says nothing against the host. */
export function shouldTripCircuitBreaker({ code, statusCode = 0 }: AppError): boolean {
  if (isRefusal(statusCode) || code === NETWORK.REQUEST_UNAUTHORIZED) return false;
  return CONNECTION_ERRORS.includes(code) || code === NETWORK.REQUEST_SERVER_ERROR || statusCode >= 500;
}

/** Failures after which the same work can succeed later. */
export function shouldAutoDefer({ code, statusCode = 0 }: AppError): boolean {
  return CONNECTION_ERRORS.includes(code) || statusCode >= 500 || statusCode === 429 || statusCode === 408;
}
