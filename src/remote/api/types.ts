/**
 * The records that a remote call is made of. A call names its API group and resource; the
 * endpoint catalogue turns that into a request, which goes to the active host of its group.
 */
import type { AppError } from '@/core/errors/appError';
import type { EndpointDescriptor } from '@/core/settings/endpoints';
import type { PlainObject } from '@/core/util/objects';
import type { DeferOptions } from '@/settings/deferredOperations';
import type { HostGroup } from '@/settings/service/hostPools';

export type { EndpointDescriptor, HostGroup };

export interface RetryPolicy {
  /** Tries after the first one. */
  maxRetries: number;
  /** Milliseconds before the next try; `attempt` counts the failed one from 0. */
  backoff?: (attempt: number, error: AppError) => number;
  shouldRetry?: (error: AppError, attempt: number) => boolean;
  /** Error codes that the usual rule retries. */
  retryableErrors?: readonly string[];
  /** Told before each wait; `attempt` counts the coming retry from 1. */
  onRetry?: (attempt: number, error: AppError, delayMs: number) => void;
}

/** What the queue of deferred operations does later in place of a call that cannot be made now. */
export interface Deferrable {
  operation: string;
  data: PlainObject;
  options?: DeferOptions;
}

export interface RateLimit {
  requestsPerSecond: number;
  /** How many may start at once; as many as in a second without it. */
  burstSize?: number;
}

export interface RemoteRequest {
  method: string;
  /** A path on the active host of the group, or a full address. */
  uri: string;
  body?: unknown;
  /** Milliseconds; 20 seconds without it. */
  timeout?: number;
  crm?: boolean;
  staff?: boolean;
  formData?: boolean;
  options?: EndpointDescriptor['options'];
  /** By which the server knows a repetition. The client makes one where the sender has none. */
  idempotencyKey?: string;
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

export interface RemoteCallOptions {
  /** How long to go on where a call may be repeated at all; false gives up at the first failure. */
  retry?: RetryPolicy | false;
  /** The name that the work has brought along, of an order or a brand's command, in place of the client's key. */
  idempotencyKey?: string;
  /** What the phone showed when the person decided. By the same words they mean something else once that has changed. */
  seen?: string;
  /** Names the circuit breaker and the rate limiter; `call` sets it. */
  endpointKey?: string;
  deferrable?: Deferrable;
  rateLimit?: RateLimit;
  /** Whose records the reply may bring. */
  personId?: string;
  /** The caller stores the reply's rows itself, also those under `sync`. */
  storesRows?: boolean;
  tenant?: string;
  /** The caller has settled the tenant, so none is assumed. */
  tenantResolved?: boolean;
  card?: { id: string };
  /** The check-in that the request belongs to. */
  spot?: object;
  /** Leaves out everything that tells who and where the person is; for addresses of others. */
  skipAppAuth?: boolean;
  /** It holds what the person has confided to this one server: no other hears of it, wherever this one leads. */
  isPersonal?: boolean;
  /** The phone's owner has agreed to it already: it is a repetition, or was asked about on its way. */
  isConfirmed?: boolean;
  /** Signs as this installation although somebody is signed in. */
  forceSignatureAuth?: boolean;
  /** Win over every other header. */
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

/** Fields by name, a `MultipartForm`, a list or a text. */
export type RemoteBody = object | string;

/** Successful results in place of a reply; who reads fields of a reply must bear their absence. */
export const CallResult = {
  /** The same transaction is on its way already; nothing was sent. */
  IN_FLIGHT: { code: 102 },
  /** Handed to the queue of deferred operations. */
  DEFERRED: { code: 103 },
} as const;

/** A record as the server sends it: fields of the model that `_model` names. */
export type SyncRow = PlainObject;

export interface Reply {
  /** The body as read. */
  data: unknown;
  status: number;
  headers: Readonly<Record<string, string>>;
}

/** A reply as the rows in it are applied. */
export interface SyncReply extends Reply {
  sync?: unknown;
}

/** What the remote calls ask of the settings service. */
export interface RemoteSettings {
  getAPIs(): object;
  hostPool(group: HostGroup): string[];
  getActiveApiHost(group: HostGroup): { host: string; index: number };
  failoverApiHost(group: HostGroup, observedIndex: number): boolean;
  resetApiHosts(): void;
}
