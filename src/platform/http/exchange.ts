import type { Address } from '../address';
import {
  HttpFailure,
  type HttpFailureKind,
  type HttpForm,
  type HttpReply,
  type HttpRequest,
  type SendHttp,
} from './types';

/** A request as it goes out. */
interface OutgoingRequest {
  readonly method: string;
  readonly url: Address;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: string | FormData | undefined;
  /** Goes on to where the server leads. */
  readonly follows: boolean;
}

/** Where the two platforms differ. */
export interface HttpDifferences {
  /**
   * Sends one request and reads its whole reply, whatever its status. Never out of a cache. Fails
   * when the reply breaks off, and when the signal is given, before or meanwhile. Compresses a text
   * that has the header for it.
   */
  exchange(request: OutgoingRequest, signal: AbortSignal): Promise<HttpReply>;
  toForm(form: HttpForm): Promise<FormData>;
  isOffline(): Promise<boolean>;
  /** Calls back when the network goes away during a request, where nothing else would end it. */
  watchLoss?(onLoss: () => void): () => void;
}

const isQuestion = (method: string): boolean => /^(?:GET|HEAD)$/i.test(method);

const isForm = (body: HttpRequest['body']): body is HttpForm => typeof body === 'object' && 'fields' in body;

/** Only the sender knows the boundary between a form's parts, so the caller's type of it goes. */
function withoutContentType(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'content-type'));
}

export function createSendHttp({ exchange, toForm, isOffline, watchLoss }: HttpDifferences): SendHttp {
  return async ({ method, url, headers = {}, body, timeout, signal, isPersonal }) => {
    // Outside the guard below: a file that cannot be read is no failure of the network.
    // A GET may not even carry an empty text.
    const payload = isForm(body) ? await toForm(body) : body || undefined;
    const controller = new AbortController();
    let failure: HttpFailure | undefined;
    const end = (kind: HttpFailureKind, message: string) => {
      failure ??= new HttpFailure(kind, message);
      controller.abort();
    };
    const cancel = () => end('aborted', 'Request cancelled');

    if (signal?.aborted) cancel();
    signal?.addEventListener('abort', cancel);
    const stopWatching = watchLoss?.(() => end('offline', 'Network lost'));
    // Runs until the body is read: a reply can also get stuck after its headers.
    const timer = timeout ? setTimeout(() => end('timeout', `No reply within ${timeout} ms`), timeout) : undefined;
    try {
      return await exchange(
        {
          method,
          url,
          headers: isForm(body) ? withoutContentType(headers) : headers,
          body: payload,
          follows: !isPersonal && !payload && isQuestion(method),
        },
        controller.signal,
      );
    } catch (cause) {
      if (failure) throw failure;
      if (await isOffline()) throw new HttpFailure('offline', 'No network', cause);
      throw new HttpFailure('unreachable', cause instanceof Error ? cause.message : String(cause), cause);
    } finally {
      clearTimeout(timer);
      stopWatching?.();
      signal?.removeEventListener('abort', cancel);
    }
  };
}
