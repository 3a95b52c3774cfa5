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
    if (isActionError(cause)) return cause;
    const details = getValue(cause, 'details') ?? {};
    const error = createActionError(code, message, details, cause);
    if (cause instanceof CommandError) return error;
    // Errors of the app say nothing of their kind: they count as refusals.
    return { ...error, category: 'permission', severity: 'high', retryable: false };
  }
  if (isError(cause)) return createActionError(ACTION.ACTION_FAILED, cause.message, undefined, cause);
  return createActionError(ACTION.ACTION_UNKNOWN, typeof cause === 'object' ? undefined : String(cause));
}
