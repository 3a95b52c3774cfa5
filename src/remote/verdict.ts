import { toAppError } from '@/core/errors/appError';

/**
 * Whether a failed call has been decided: a refusal says that nothing was done. Silence, a cut line and a broken
 * server say nothing, and whoever sent money or an order has to ask before they try again.
 */
export function isVerdict(cause: unknown): boolean {
  const { statusCode = 0 } = toAppError(cause);
  return statusCode >= 400 && statusCode < 500 && statusCode !== 408 && statusCode !== 429;
}

const UNAUTHORIZED = 401;

/**
 * The same for work that was sent before, and perhaps done. A server that doesn't know any more who asks has not
 * looked at the question: that is no answer to the first try, which stays unsure until somebody knows.
 */
export const isVerdictOnEarlier = (cause: unknown): boolean =>
  isVerdict(cause) && toAppError(cause).statusCode !== UNAUTHORIZED;

/** What a caller hears after several tries: the last one's failure, unless that leaves an earlier one unsure. */
export const lastWord = <Failure>(earlier: Failure | undefined, last: Failure): Failure =>
  earlier !== undefined && isVerdict(last) && !isVerdictOnEarlier(last) ? earlier : last;
