/**
 * The two wire calls of synchronisation: `Sync.sync` carries a model's changes up and brings down
 * what changed since its cursor, `Sync.fetch` brings down records by id.
 *
 * A call that failed for want of a working network or server is made again, after longer and
 * longer waits, on top of what the API client itself retries.
 */
import { AppError } from '@/core/errors/appError';
import { logger } from '@/core/log/logger';
import { isError, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import type { Row } from '@/data/records/base/rows';
import { call } from '@/remote/service';

export interface SyncRequest {
  /** Key of the model's configuration. */
  modelType: string;
  objectsUp: readonly Row[];
  /** The cursor, in milliseconds on the server's clock; 0 asks for everything. */
  syncUntil: number;
  limit: number;
  background: boolean;
  contexts?: PlainObject;
  signals?: PlainObject;
  /** Ends the call and its repetitions. */
  abort?: AbortSignal;
}

export interface SyncReply {
  objects: Row[];
  syncUntil: number;
  /** More rows wait. */
  partial: boolean;
}

interface FetchRequest {
  modelType: string;
  objectIds: readonly string[];
  options: PlainObject;
  syncUntil?: number;
  abort?: AbortSignal;
}

interface FetchReply {
  objects: Row[];
  notFound: string[];
}

interface RetryConfig {
  /** Tries after the first one. */
  maxRetries: number;
  baseDelay: number;
  backoffFactor: number;
  maxDelay: number;
  /** Largest share of a delay that chance adds or takes away. */
  jitter: number;
  /** A failure whose code or message has one of these words in it is worth another try. */
  retryableErrors: readonly string[];
}

interface TransportConfig {
  /** Follows partial replies itself. The sync engine does that, and leaves this off. */
  enablePartialSync: boolean;
  retry: RetryConfig;
}

const DEFAULTS: TransportConfig = {
  enablePartialSync: false,
  retry: {
    maxRetries: 3,
    baseDelay: 1000,
    backoffFactor: 2,
    maxDelay: 30_000,
    jitter: 0.2,
    retryableErrors: [
      'network_offline',
      'request_timeout',
      'server_error',
      'service_unavailable',
      'timeout',
      'network_error',
    ],
  },
};
const MAX_PARTIAL_REQUESTS = 10;

const log = logger('SyncTransport');

export function createSyncTransport({
  retry,
  ...overrides
}: Partial<Omit<TransportConfig, 'retry'>> & { retry?: Partial<RetryConfig> } = {}): SyncTransport {
  return new SyncTransport({ ...DEFAULTS, ...overrides, retry: { ...DEFAULTS.retry, ...retry } });
}

export class SyncTransport {
  constructor(private readonly config: TransportConfig) {}

  sync(request: SyncRequest): Promise<SyncReply> {
    return this.config.enablePartialSync ? this.syncAll(request) : this.syncOnce(request);
  }

  fetch({ modelType, objectIds, options, syncUntil, abort }: FetchRequest): Promise<FetchReply> {
    const body = { objectIds, options: syncUntil === undefined ? options : { ...options, syncUntil } };
    return this.withRetries(abort, async () => {
      // The client would let rows under `sync` replace edits that wait for their upload.
      const ownRows = { signal: abort, storesRows: true };
      const reply = await call('Sync.fetch', modelType.toLowerCase(), body, ownRows);
      const { objects, sync, notFound } = isObject(reply) ? reply : {};
      return {
        objects: [...objectsIn(objects), ...objectsIn(sync)],
        notFound: Array.isArray(notFound) ? notFound.map(String) : [],
      };
    });
  }

  private syncOnce({ modelType, abort, ...body }: SyncRequest): Promise<SyncReply> {
    return this.withRetries(abort, async () => {
      const reply = await call('Sync.sync', modelType.toLowerCase(), body, { signal: abort });
      return readSyncReply(reply, body.syncUntil);
    });
  }

  private async syncAll(request: SyncRequest): Promise<SyncReply> {
    const objects: Row[] = [];
    let next = request;
    for (let requests = 1; ; requests++) {
      const reply = await this.syncOnce(next);
      objects.push(...reply.objects);
      const { syncUntil, partial } = reply;
      if (!partial || requests === MAX_PARTIAL_REQUESTS) {
        const { modelType } = request;
        const facts = { modelType, iterations: requests, objectsAccumulated: objects.length, syncUntil };
        if (partial) log.warn('sync.partial.cap_exhausted', facts);
        return { objects, syncUntil, partial: false };
      }
      next = { ...request, objectsUp: [], syncUntil };
    }
  }

  private async withRetries<T>(abort: AbortSignal | undefined, attempt: () => Promise<T>): Promise<T> {
    const { maxRetries, retryableErrors } = this.config.retry;
    for (let retry = 1; ; retry++) {
      try {
        return await attempt();
      } catch (cause) {
        const failure = normalised(cause);
        const text = ('code' in failure ? String(failure.code) : failure.message).toLowerCase();
        const isRetryable = retryableErrors.some((word) => text.includes(word.toLowerCase()));
        if (!isRetryable || retry > maxRetries) throw failure;
        await delay(this.delayBefore(retry), abort);
        // Whoever signed in meanwhile must not send the changes of whoever signed out.
        if (abort?.aborted) throw failure;
      }
    }
  }

  private delayBefore(retry: number): number {
    const { baseDelay, backoffFactor, maxDelay, jitter } = this.config.retry;
    const wait = Math.min(baseDelay * backoffFactor ** (retry - 1), maxDelay);
    return Math.max(0, Math.round(wait + wait * jitter * (Math.random() * 2 - 1)));
  }
}

function readSyncReply(reply: unknown, cursor: number): SyncReply {
  const refuse = (reason: string): never => {
    throw new Error(`Invalid sync response: ${reason}`);
  };
  if (!isObject(reply)) return refuse('response must be an object');
  const { objects, syncUntil = cursor, partial } = reply;
  if (objects !== undefined && objects !== null && !Array.isArray(objects)) refuse('objects must be an array');
  if (typeof syncUntil !== 'number') return refuse('syncUntil must be a number');
  return { objects: objectsIn(objects), syncUntil, partial: partial === true };
}

function normalised(cause: unknown): Error {
  if (cause instanceof AppError) return cause;
  if (isError(cause)) {
    return cause.message.startsWith('Sync error:') ? cause : new Error(`Sync error: ${cause.message}`, { cause });
  }
  const { code, status, message } = isObject(cause) ? cause : {};
  if (code === 'NETWORK_ERROR' || code === 'TIMEOUT') {
    return new Error(`Network error: ${message || 'Unknown network error'}`);
  }
  if (typeof status === 'number' && status >= 500) {
    return new Error(`Server error: ${status} ${message || 'Internal server error'}`);
  }
  return new Error(`Sync error: ${message || 'Unknown error'}`);
}
