/**
 * The two wire calls of synchronisation: `Sync.sync` carries a model's changes up and brings down
 * what changed since its cursor, `Sync.fetch` brings down records by id.
 *
 * The API client makes a call again that failed, and nobody else does.
 */
import { NETWORK } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Row } from '@/data/records/base/rows';
import type { RetryPolicy } from '@/remote/api/types';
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
  /** The cursor that was asked with; 0 when these are the first rows. */
  since?: number;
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

interface TransportConfig {
  /** Follows partial replies itself. The sync engine does that, and leaves this off. */
  enablePartialSync: boolean;
  retry: RetryPolicy;
}

const DEFAULTS: TransportConfig = {
  enablePartialSync: false,
  retry: {
    maxRetries: 3,
    // Both calls can be made again without harm, so a server's fault is worth another try, too.
    retryableErrors: [NETWORK.NETWORK_OFFLINE, NETWORK.NETWORK_TIMEOUT, NETWORK.REQUEST_SERVER_ERROR],
  },
};
const MAX_PARTIAL_REQUESTS = 10;

const log = logger('SyncTransport');

export function createSyncTransport({
  retry,
  ...overrides
}: Partial<Omit<TransportConfig, 'retry'>> & { retry?: Partial<RetryPolicy> } = {}): SyncTransport {
  return new SyncTransport({ ...DEFAULTS, ...overrides, retry: { ...DEFAULTS.retry, ...retry } });
}

export class SyncTransport {
  constructor(private readonly config: TransportConfig) {}

  sync(request: SyncRequest): Promise<SyncReply> {
    return this.config.enablePartialSync ? this.syncAll(request) : this.syncOnce(request);
  }

  async fetch({ modelType, objectIds, options, syncUntil, abort }: FetchRequest): Promise<FetchReply> {
    const body = { objectIds, options: syncUntil === undefined ? options : { ...options, syncUntil } };
    // The client would let rows under `sync` replace edits that wait for their upload.
    const ownRows = { signal: abort, retry: this.config.retry, storesRows: true };
    const reply = await call('Sync.fetch', modelType.toLowerCase(), body, ownRows);
    const { objects, sync, notFound } = isObject(reply) ? reply : {};
    return {
      objects: [...objectsIn(objects), ...objectsIn(sync)],
      notFound: Array.isArray(notFound) ? notFound.map(String) : [],
    };
  }

  private async syncOnce({ modelType, abort, ...body }: SyncRequest): Promise<SyncReply> {
    const { retry } = this.config;
    const reply = await call('Sync.sync', modelType.toLowerCase(), body, { signal: abort, retry });
    return readSyncReply(reply, body.syncUntil);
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
}

function readSyncReply(reply: unknown, cursor: number): SyncReply {
  const refuse = (reason: string): never => {
    throw new Error(`Sync error: Invalid sync response: ${reason}`);
  };
  if (!isObject(reply)) return refuse('response must be an object');
  const { objects, syncUntil = cursor, partial } = reply;
  if (objects !== undefined && objects !== null && !Array.isArray(objects)) refuse('objects must be an array');
  if (typeof syncUntil !== 'number') return refuse('syncUntil must be a number');
  return { objects: objectsIn(objects), syncUntil, partial: partial === true };
}
