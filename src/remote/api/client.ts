/**
 * The one client of the product's backend. A call passes, in this order: the guard against a
 * second submission and the sharing of equal GETs, the choice of the host and of a second one
 * when the first is gone, the circuit breaker of the endpoint on that host, and the retries.
 *
 * Calls can outlive the session that made them. After a sign-out, or the end of the client, a late
 * reply stores nothing and its caller gets a failure, because the data is no longer wanted here.
 */

import { AppError, toAppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { Repeat } from '@/core/settings/endpoints';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { isRemoteUrl } from '@/core/util/url';
import { type Address, addressOf } from '@/platform/address';
import { clock } from '@/platform/clock';
import { HttpFailure } from '@/platform/http/types';
import { deferOperation } from '@/settings/deferredOperations';
import { overtakenCalls, type SyncedMeanwhile } from '../sync/engine/overtaken';
import { isVerdict, lastWord } from '../verdict';
import { exchange, ReplyError } from './attempt';
import { CircuitBreaker, type CircuitBreakerConfig, type CircuitState } from './circuitBreaker';
import { syncTime, updateTimeFromHeader } from './clock';
import { requireOwner } from './owner';
import { RateLimiter } from './rateLimiter';
import { repeatOfCall, repeatOfRaw, sendWithKey } from './repetition';
import type { SyncProcessor } from './replySync';
import { buildRequest, findEndpoint } from './request/endpoints';
import type { ContextInjector } from './request/headers';
import { readOwnCall } from './request/ownCalls';
import { isApiServer, isOrvikEndpoint } from './request/ownHosts';
import {
  canFailover,
  isConnectionLevelError,
  isSingleTry,
  isWorthRetrying,
  RetryPresets,
  retryDelay,
  shouldAutoDefer,
  shouldTripCircuitBreaker,
} from './retry';
import { AccessToken } from './token';
import {
  CallResult,
  type Deferrable,
  type HostGroup,
  type RemoteBody,
  type RemoteCallOptions,
  type RemoteRequest,
  type RemoteSettings,
  type Reply,
  type RetryPolicy,
  type SyncRow,
} from './types';

const BREAKER_CONFIG: CircuitBreakerConfig = { failureThreshold: 5, recoveryTimeout: 60_000, successThreshold: 3 };

const log = logger('HttpClient');

const groupOf = ({ staff, crm }: RemoteRequest): HostGroup => {
  if (staff) return 'staff';
  return crm ? 'crm' : 'orvik';
};

const join = (host: string, path: string): string => `${host.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;

/** The text that tells one submission from another, where the endpoint asks for that. */
function transactionOf({ body, options }: RemoteRequest): string | null {
  const reqId = options?.transaction && isObject(body) ? body.reqId : null;
  return typeof reqId === 'string' && reqId ? reqId : null;
}

/** Everything that the answer depends on: two cards or tenants asking the same path get their own replies. */
function getDedupeKey(request: RemoteRequest, options: RemoteCallOptions): string {
  const { method, uri, body = {}, headers } = request;
  const { tenant, tenantResolved, card, personId, spot, skipAppAuth, forceSignatureAuth } = options;
  const caller = [tenant, tenantResolved, card?.id, personId, spot, skipAppAuth, forceSignatureAuth, options.headers];
  return JSON.stringify([method, uri, body, groupOf(request), headers, caller]);
}

/** The options of a call on its way, with the session that it belongs to. */
interface Underway extends RemoteCallOptions {
  repeat: Repeat;
  /** Its name in the catalogue. Without one, on the same hosts, a service of some brand answers. */
  listedAs?: string;
  session: AbortSignal;
}

function requireLive({ session }: Underway): void {
  if (session.aborted) throw new AppError({ code: NETWORK.REQUEST_INVALID, message: 'The session has ended' });
}

/** A Wi-Fi that wants a sign-in first answers every request with its page: nothing of the call was done. */
function requireBackend({ headers, data }: Reply): void {
  // Servers also call an empty answer a page when nobody has told them what it is.
  const isPage = typeof data === 'string' && headers['content-type']?.includes('text/html');
  if (isPage) throw new HttpFailure('unreachable', 'A page answered instead');
}

export class HttpClient {
  private readonly transactionCache = new Set<string>();
  private readonly pendingRequests = new Map<string, Promise<unknown>>();
  private readonly rateLimiters = new Map<string, RateLimiter>();
  private readonly circuitBreakers = new Map<string, CircuitBreaker>();
  private readonly accessToken = new AccessToken(() => this.requestToken());
  private readonly subscriptions: readonly string[];
  private contextInjector: ContextInjector | null = null;
  /** Aborted when its person signs out. */
  private session = new AbortController();
  private isDisposed = false;
  private timeCheck: Promise<void> | null = null;

  constructor(
    private readonly settings: RemoteSettings,
    private readonly syncProcessor: SyncProcessor,
  ) {
    const startAfresh = (reason: string): void => {
      this.resetCircuitBreaker();
      log.debug('http.host.reset', { reason });
    };
    this.subscriptions = [
      onSystemEvent(Events.NETWORK_ONLINE, () => startAfresh('network_online')),
      onSystemEvent(Events.APP_FOREGROUNDED, ({ networkAvailable }) => {
        if (networkAvailable) startAfresh('app_foregrounded');
      }),
    ];
  }

  /** The headers need this client's token, so their maker comes after it. */
  setContextInjector(injector: ContextInjector): void {
    this.contextInjector = injector;
  }

  dispose(): void {
    this.isDisposed = true;
    this.session.abort();
    for (const subscription of this.subscriptions) offSystemEvent(subscription);
    this.accessToken.forget();
    this.transactionCache.clear();
    this.pendingRequests.clear();
    this.rateLimiters.clear();
    this.circuitBreakers.clear();
  }

  async call(apiPath: string, resource: string, body?: RemoteBody, options: RemoteCallOptions = {}): Promise<unknown> {
    const endpointKey = `${apiPath}.${resource}`;
    const { idempotencyKey } = options;
    const endpoint = findEndpoint(this.settings.getAPIs(), apiPath, resource);
    const request = { ...buildRequest(endpoint, body), ...(idempotencyKey && { idempotencyKey }) };
    return this.submit(request, repeatOfCall(endpointKey, request), {
      ...options,
      endpointKey,
      listedAs: endpointKey,
    });
  }

  /** Yields the reply's body, or one of `CallResult`; every failure is an `AppError`. */
  async callRaw(request: RemoteRequest, options: RemoteCallOptions = {}): Promise<unknown> {
    const address = this.addressOf(request);
    const isOwn = isOrvikEndpoint(address, this.settings);
    const listedAs = isOwn ? readOwnCall(address, request.method.toUpperCase(), this.settings).name : undefined;
    return this.submit(request, repeatOfRaw(request, isOwn), { ...options, listedAs });
  }

  private addressOf(request: RemoteRequest): Address {
    const { uri } = request;
    return addressOf(isRemoteUrl(uri) ? uri : join(this.settings.getActiveApiHost(groupOf(request)).host, uri));
  }

  private async submit(
    request: RemoteRequest,
    repeat: Repeat,
    given: Omit<Underway, 'repeat' | 'session'>,
  ): Promise<unknown> {
    const options: Underway = { ...given, repeat, session: this.session.signal };
    if (!options.isConfirmed) await requireOwner(options.listedAs);
    requireLive(options);
    if (repeat === 'free') return this.runTransaction(request, options);
    return sendWithKey(request, (keyed) => this.runTransaction(keyed, options), options);
  }

  private async runTransaction(request: RemoteRequest, options: Underway): Promise<unknown> {
    const transaction = transactionOf(request);
    if (transaction === null) return this.share(request, options);
    if (this.transactionCache.has(transaction)) return CallResult.IN_FLIGHT;
    this.transactionCache.add(transaction);
    try {
      return await this.share(request, options);
    } finally {
      // Not between two tries: the second submission would slip in there.
      this.transactionCache.delete(transaction);
    }
  }

  initializeToken = (): Promise<void> => this.accessToken.initialize();
  getToken = (allowInvalidToken?: boolean): Promise<string | null> => this.accessToken.get(allowInvalidToken);
  setAuthToken = (token: string): Promise<void> => this.accessToken.set(token);

  clearAuthToken = (): Promise<void> => {
    this.session.abort();
    this.pendingRequests.clear();
    if (!this.isDisposed) this.session = new AbortController();
    return this.accessToken.clear();
  };

  /** Asks for a new token and keeps it. Fails as the server refuses, which it does when the account is gone. */
  renewToken = async (): Promise<void> => void (await this.accessToken.exchange());
  forceTokenRefresh = async (): Promise<boolean> => (await this.accessToken.renew()) !== null;

  /** By endpoint and host: which are spared after failures. */
  getCircuitStates(): Readonly<Record<string, CircuitState>> {
    return Object.fromEntries([...this.circuitBreakers].map(([key, breaker]) => [key, breaker.getState()]));
  }

  /** Gives every endpoint and every primary host a new chance. */
  resetCircuitBreaker(): void {
    for (const breaker of this.circuitBreakers.values()) breaker.reset();
    this.settings.resetApiHosts();
  }

  async applyErrorSync(rows: readonly SyncRow[] | undefined, personId?: string): Promise<void> {
    if (!rows?.length) return;
    const reply = { data: { sync: rows }, status: 400, headers: {} };
    await this.applySync(reply, { personId, session: this.session.signal });
  }

  private requestToken(): Promise<unknown> {
    const { uri } = findEndpoint(this.settings.getAPIs(), 'Accounts', 'refreshToken');
    const request = { method: 'POST', uri, body: {}, options: { allowInvalidToken: true } };
    return this.submit(request, 'free', { listedAs: 'Accounts.refreshToken' });
  }

  /** Equal GETs that are under way at once are one. Whoever can call his off has one of his own. */
  private share(request: RemoteRequest, options: Underway): Promise<unknown> {
    if (request.method !== 'GET' || options.signal || request.signal) return this.executeRequest(request, options);
    const key = getDedupeKey(request, options);
    const pending = this.pendingRequests.get(key);
    if (pending) return pending;
    const started = this.executeRequest(request, options).finally(() => {
      if (this.pendingRequests.get(key) === started) this.pendingRequests.delete(key);
    });
    this.pendingRequests.set(key, started);
    return started;
  }

  /** Uses two hosts at most; the group stays on the second for the calls to come. */
  private async executeRequest(request: RemoteRequest, options: Underway): Promise<unknown> {
    if (isRemoteUrl(request.uri)) return this.executeRequestInner(request, options);
    const group = groupOf(request);
    const { index } = this.settings.getActiveApiHost(group);
    const moveOn = (errorCode: string): boolean => {
      if (!canFailover(options.repeat, errorCode) || !this.settings.failoverApiHost(group, index)) return false;
      const { host, index: toIndex } = this.settings.getActiveApiHost(group);
      log.warn('http.host.failover', { group, fromIndex: index, toIndex, newHost: host, errorCode });
      return true;
    };
    const { endpointKey } = options;
    if (endpointKey && this.getBreaker(endpointKey, index).isOpen() && moveOn(NETWORK.REQUEST_CIRCUIT_OPEN)) {
      return this.executeRequestInner(request, options);
    }
    try {
      return await this.executeRequestInner(request, options);
    } catch (cause) {
      const error = toEnrichedError(cause, options);
      if (options.session.aborted || !isConnectionLevelError(error) || !moveOn(error.code)) throw error;
      return this.executeRequestInner(request, options).catch((last: unknown) => {
        throw lastWord(error, toEnrichedError(last, options));
      });
    }
  }

  private getBreaker(endpointKey: string, hostIndex: number): CircuitBreaker {
    const key = `${endpointKey}:${hostIndex}`;
    const known = this.circuitBreakers.get(key);
    if (known) return known;
    const breaker = new CircuitBreaker(BREAKER_CONFIG);
    this.circuitBreakers.set(key, breaker);
    return breaker;
  }

  private async executeRequestInner(request: RemoteRequest, options: Underway): Promise<unknown> {
    const { endpointKey, deferrable } = options;
    if (!endpointKey) return this.executeWithRetry(request, options);
    const hostIndex = isRemoteUrl(request.uri) ? 0 : this.settings.getActiveApiHost(groupOf(request)).index;
    const breaker = this.getBreaker(endpointKey, hostIndex);
    if (breaker.isOpen() && deferrable && defer(deferrable)) return CallResult.DEFERRED;
    try {
      return await breaker.execute(
        () => this.executeWithRetry(request, options),
        (cause) => cause instanceof AppError && shouldTripCircuitBreaker(cause),
      );
    } catch (cause) {
      throw toEnrichedError(cause, options);
    }
  }

  private async executeWithRetry(request: RemoteRequest, options: Underway): Promise<unknown> {
    const { retry, repeat, deferrable, signal = request.signal, session } = options;
    const isSingle = repeat === 'never' || isSingleTry(retry);
    const policy: RetryPolicy = retry || RetryPresets.DEFAULT;
    let unsure: AppError | undefined;
    for (let attempt = 0; ; attempt += 1) {
      try {
        return await this.performRequest(request, options);
      } catch (cause) {
        const error = toEnrichedError(cause, options);
        if (isSingle || session.aborted) throw error;
        if (!isVerdict(error)) unsure = error;
        if (deferrable && shouldAutoDefer(error) && defer(deferrable)) {
          log.info('http.auto_defer.queued', { operation: deferrable.operation, error: error.code });
          return CallResult.DEFERRED;
        }
        if (attempt >= policy.maxRetries || !isWorthRetrying(policy, error, attempt)) throw lastWord(unsure, error);
        const delayMs = Math.max(0, retryDelay(policy, attempt, error));
        policy.onRetry?.(attempt + 1, error, delayMs);
        await delay(delayMs, signal ?? session);
      }
    }
  }

  private async performRequest(request: RemoteRequest, options: Underway): Promise<unknown> {
    const sent = this.accessToken.trusted;
    try {
      return await this.performOnce(request, options);
    } catch (cause) {
      const isTokenSent = !isRemoteUrl(request.uri) && !options.skipAppAuth && !options.forceSignatureAuth;
      if (!isTokenSent || request.options?.allowInvalidToken || !(await this.isForOldToken(cause, sent))) throw cause;
      return this.performOnce(request, options);
    }
  }

  /**
   * Whether there is another token than the one that was refused. A phone whose clock is behind takes one for good
   * that has lapsed, which only the server's time can tell, and the server can end one early.
   */
  private async isForOldToken(cause: unknown, sent: string | null): Promise<boolean> {
    if (!sent || !(cause instanceof ReplyError) || cause.response.status !== 401) return false;
    // With another token in use by now, a call beside this one has already found the old one refused.
    if (this.accessToken.trusted === sent) {
      this.timeCheck ??= syncTime().finally(() => {
        this.timeCheck = null;
      });
      await this.timeCheck.catch(() => undefined);
    }
    return this.accessToken.replace(sent);
  }

  private async performOnce(request: RemoteRequest, options: Underway): Promise<unknown> {
    await this.waitForTurn(options);
    if (!this.contextInjector) throw new Error('ContextInjector not initialized - call setContextInjector() first');
    const url = this.addressOf(request);
    const isOwn = isOrvikEndpoint(url, this.settings);
    // Who calls, and from where, is for the product alone, whatever has put the address together.
    if (!isOwn && !options.skipAppAuth) {
      throw new AppError({ code: NETWORK.REQUEST_INVALID, message: 'The call leads to somebody else' });
    }
    const ready = await this.contextInjector.injectAll(request, options);
    requireLive(options);
    const { listedAs, signal = request.signal, isPersonal } = options;
    const writesRows = listedAs !== undefined && isApiServer(url, this.settings);
    const overtaken: SyncedMeanwhile = [];
    overtakenCalls.add(overtaken);
    const askedAt = clock.deviceNow();
    try {
      const reply = await exchange(ready, url, { signal, isOwn, isPersonal });
      if (isOwn) {
        requireBackend(reply);
        updateTimeFromHeader(reply.headers.date, askedAt);
        if (writesRows && !options.storesRows) await this.applySync(reply, options, overtaken);
      }
      return reply.data;
    } catch (cause) {
      if (writesRows && cause instanceof ReplyError) await this.applySync(cause.response, options, overtaken);
      throw cause;
    } finally {
      overtakenCalls.delete(overtaken);
      // Refusals too: some hold records, which the caller would store for whoever is signed in now.
      requireLive(options);
    }
  }

  private async applySync(
    reply: Reply,
    { personId, session }: Pick<Underway, 'personId' | 'session'>,
    overtaken?: SyncedMeanwhile,
  ): Promise<void> {
    const sync = getValue(reply.data, 'sync');
    await this.syncProcessor.process({ ...reply, sync }, personId, () => !session.aborted, overtaken);
  }

  private async waitForTurn({ rateLimit, endpointKey = 'raw' }: RemoteCallOptions): Promise<void> {
    if (!rateLimit) return;
    const { requestsPerSecond, burstSize = requestsPerSecond } = rateLimit;
    const key = `${endpointKey}-${requestsPerSecond}-${burstSize}`;
    const limiter = this.rateLimiters.get(key) ?? new RateLimiter(rateLimit);
    this.rateLimiters.set(key, limiter);
    await limiter.waitIfNeeded();
  }
}

/** False when the queue is full; the call has then failed like any other. */
const defer = ({ operation, data, options }: Deferrable): boolean => deferOperation(operation, data, options);

/** Tells later readers of the failure which call it was. */
function toEnrichedError(cause: unknown, { tenant, personId, endpointKey }: RemoteCallOptions): AppError {
  const details: PlainObject = {
    ...(tenant && { tenant }),
    ...(personId && { personId }),
    ...(endpointKey && { endpointKey }),
  };
  if (!(cause instanceof AppError)) return toAppError(cause, { details });
  Object.assign(cause.details, details);
  return cause;
}
