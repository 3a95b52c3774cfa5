/** For code that reads or hands on what was caught, which can be anything. */
import { isError } from '@/core/util/objects';

export const messageOf = (cause: unknown): string => (isError(cause) ? cause.message : String(cause));

/** For results that need a sentence: also for an error without one. */
export const messageOr = (cause: unknown, otherwise = 'Unknown error'): string =>
  (isError(cause) && cause.message) || otherwise;

export const asError = (cause: unknown): Error => (isError(cause) ? cause : new Error(String(cause)));
