import { type ActionError, createActionError } from '@/core/errors/actionErrors';
import { toAppError } from '@/core/errors/appError';
import { getText, getValue, type PlainObject } from '@/core/util/objects';

/** What a server has refused, as pages read it: with the server's own status, code and body. */
interface RemoteFailure extends ActionError {
  readonly status?: number;
  readonly url: string;
  readonly data?: unknown;
}

export function describeFailure(
  cause: unknown,
  url: string,
): { readonly error: RemoteFailure; readonly log: PlainObject } {
  const error = toAppError(cause);
  const { code, statusCode: status, source, details } = error;
  const data = details.responseData;
  const message = getText(details, 'transportMessage') ?? error.message;
  const told = createActionError(getText(data, 'error.code') ?? code, message, undefined, error);
  return {
    error: { ...told, status, url, data, details: getValue(data, 'error.details') },
    log: { code, source, status },
  };
}
