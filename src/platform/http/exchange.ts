import {
  HttpFailure,
  type HttpFailureKind,
  type HttpForm,
  type HttpReply,
  type HttpRequest,
  type SendHttp,
} from './types';

/** Where the two platforms differ. */
export interface HttpDifferences {
  toForm(form: HttpForm): Promise<FormData>;
  isOffline(): Promise<boolean>;
  /** Keeps the system from answering out of its own cache. */
  uncached: { cache?: RequestCache; headers?: Record<string, string> };
  /** Calls back when the network goes away during a request, where nothing else would end it. */
  watchLoss?(onLoss: () => void): () => void;
}

const isForm = (body: HttpRequest['body']): body is HttpForm => typeof body === 'object' && 'fields' in body;

async function toBody(body: HttpRequest['body'], toForm: HttpDifferences['toForm']): Promise<BodyInit | undefined> {
  if (isForm(body)) return toForm(body);
  // A GET may not even carry an empty text.
  return typeof body === 'object' ? new Uint8Array(body) : body || undefined;
}

/** Only the sender knows the boundary between a form's parts, so the caller's type of it goes. */
function withoutContentType(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'content-type'));
}

async function readReply(response: Response): Promise<HttpReply> {
  const headers: Record<string, string> = {};
  response.headers.forEach((value, name) => {
    headers[name.toLowerCase()] = value;
  });
  return { status: response.status, statusText: response.statusText, headers, text: await response.text() };
}

export function createSendHttp({ toForm, isOffline, uncached, watchLoss }: HttpDifferences): SendHttp {
  return async ({ method, url, headers = {}, body, timeout, signal }) => {
    // Outside the guard below: a file that cannot be read is no failure of the network.
    const payload = await toBody(body, toForm);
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
      const response = await fetch(url, {
        method,
        cache: uncached.cache,
        headers: { ...uncached.headers, ...(isForm(body) ? withoutContentType(headers) : headers) },
        body: payload,
        signal: controller.signal,
      });
      return await readReply(response);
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
