import {
  type ActionErrorCategory,
  type ActionErrorSeverity,
  createActionError,
  passingTraitsOf,
} from '@/core/errors/actionErrors';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { CommandResult } from '../types';

export const done = (data?: PlainObject): CommandResult => ({ success: true, data });

/** For codes of a command's own, which the catalogue of errors doesn't tell anything of. */
export interface FailureTraits {
  readonly category?: ActionErrorCategory;
  readonly severity?: ActionErrorSeverity;
  readonly retryable?: boolean;
  readonly isTold?: boolean;
}

export const failed = (code: string, message: string, data?: PlainObject, traits?: FailureTraits): CommandResult => ({
  success: false,
  error: { ...createActionError(code, message), ...traits },
  data,
});

/**
 * For a failure that a command has put in its own words: the words are new, the kind is that of what failed below.
 * What a dead network has stopped may work another time.
 */
export const keepKind = (result: CommandResult, cause: unknown): CommandResult =>
  result.error ? { ...result, error: { ...result.error, ...passingTraitsOf(cause), originalError: cause } } : result;

/** The action has not run yet: it is kept until the person has the card that it needs. */
export const isDeferred = ({ success, data }: CommandResult): boolean =>
  success && isObject(data) && data.deferred === true;
