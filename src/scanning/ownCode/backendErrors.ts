import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { getText } from '@/core/util/objects';

const REFUSALS: readonly string[] = Object.values(Service.ACTION);

/** Some servers name their refusal in the message alone. */
export function mapBackendActionError(error: unknown, codeId: string): unknown {
  if (!(error instanceof AppError)) return error;
  const message = getText(error.details, 'responseData.message');
  if (!message || !REFUSALS.includes(message)) return error;
  const { statusCode, details, source } = error;
  return new AppError({
    code: message,
    message,
    statusCode,
    details: { qrcodeId: codeId, ...details },
    cause: error,
    source,
  });
}

/** Asks the server, and fails in its words. */
export async function inItsWords<T>(codeId: string, ask: () => Promise<T>): Promise<T> {
  try {
    return await ask();
  } catch (cause) {
    throw mapBackendActionError(cause, codeId);
  }
}
