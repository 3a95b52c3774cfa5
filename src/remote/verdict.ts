import { toAppError } from '@/core/errors/appError';

/**
 * Whether a failed call has been decided: a refusal says that nothing was done. Silence, a cut line and a broken
 * server say nothing, and whoever sent money or an order has to ask before they try again.
 */
export function isVerdict(cause: unknown): boolean {
  const { statusCode = 0 } = toAppError(cause);
  return statusCode >= 400 && statusCode < 500 && statusCode !== 408 && statusCode !== 429;
}
