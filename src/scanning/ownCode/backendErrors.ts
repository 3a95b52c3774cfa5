import { AppError, Source } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { getText } from '@/core/util/objects';
import { NetworkMonitor } from '@/remote/network/networkMonitor';

const REFUSALS: readonly string[] = Object.values(Service.ACTION);

/** Some servers name their refusal in the message alone. */
function mapBackendActionError(error: unknown, codeId: string): unknown {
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

/** Asks the server, and fails in its words; at once without a network, for somebody stands before the code. */
export async function askAbout<T>(codeId: string, ask: () => Promise<T>): Promise<T> {
  if (!NetworkMonitor.isNetworkAvailable()) {
    throw new AppError({ code: NETWORK.NETWORK_OFFLINE, message: 'Network unavailable', source: Source.DEVICE });
  }
  try {
    return await ask();
  } catch (cause) {
    throw mapBackendActionError(cause, codeId);
  }
}
