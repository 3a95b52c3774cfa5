import { type ActionError, createActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import { getText, getValue, isError } from '@/core/util/objects';
import { CommandError } from '../command/commandError';

const isActionError = (value: unknown): value is ActionError => getText(value, 'category') !== undefined;

/** What was thrown during a run, in the one form in which callers hear of failures. */
export function toActionError(cause: unknown): ActionError {
  const code = getText(cause, 'code');
  const message = getText(cause, 'message');
  if (code !== undefined && message !== undefined) {
    if (cause instanceof CommandError) return createActionError(code, message, {}, cause);
    if (isActionError(cause)) return cause;
    const error = createActionError(code, message, getValue(cause, 'details') ?? {}, cause);
    // Errors of the app that won't pass by themselves count as refusals.
    return error.retryable ? error : { ...error, category: 'permission', severity: 'high' };
  }
  if (isError(cause)) return createActionError(ACTION.ACTION_FAILED, cause.message, undefined, cause);
  return createActionError(ACTION.ACTION_UNKNOWN, typeof cause === 'object' ? undefined : String(cause));
}
