/** For calls that hold somebody up who can do nothing else meanwhile: the client would try for much longer. */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';

const PATIENCE_MS = 10_000;

/** Fails as a network does that is too slow when the time is up. */
export async function withPatience<Answer>(
  ask: (signal: AbortSignal) => Promise<Answer>,
  milliseconds = PATIENCE_MS,
): Promise<Answer> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), milliseconds);
  try {
    return await ask(patience.signal);
  } catch (cause) {
    if (!patience.signal.aborted) throw cause;
    throw new AppError({ code: NETWORK.NETWORK_TIMEOUT, source: Source.TRANSPORT, cause });
  } finally {
    clearTimeout(timer);
  }
}
