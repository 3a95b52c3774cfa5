/**
 * Sends the JSON requests of remote providers. Not the client of the product's backend: no tokens,
 * no other hosts to turn to, and the limits are each provider's own.
 */

import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import { addressOf } from '@/platform/address';
import { clock } from '@/platform/clock';
import type { HttpReply } from '@/platform/http/types';
import { RateLimiter } from '@/remote/api/rateLimiter';
import type { RemoteProviderConfig } from './errors';
import type { Monitoring } from './monitoring';
import { HttpStatusError, isTimeout, type QueryValue, request, tryRepeatedly, withQuery } from './requests';

export interface ProviderRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  params?: Readonly<Record<string, QueryValue>>;
  data?: unknown;
  /** Milliseconds, in place of the provider's own limit. */
  timeout?: number;
}

export interface ProviderResponse {
  status: number;
  statusText: string;
  headers: Record<string, string>;
  data: unknown;
  /** With the query. */
  url: string;
  /** Milliseconds of the try that succeeded. */
  duration: number;
}

/** Refusals that the same request would only meet again. */
const FINAL_STATUSES = [400, 401, 403, 404];

const isFinal = (failure: unknown): boolean =>
  failure instanceof HttpStatusError && FINAL_STATUSES.includes(failure.reply.status);

const hasBody = (data: unknown): boolean => isObject(data) || Array.isArray(data);

const readData = ({ headers, text }: HttpReply): unknown =>
  headers['content-type']?.includes('application/json') ? JSON.parse(text) : text;

const log = logger('HttpClient');

export class HttpClient {
  private readonly rateLimiters = new Map<string, RateLimiter>();
  private isInitialized = false;
  private monitoring: Monitoring | undefined;

  async initialize(): Promise<void> {
    this.isInitialized = true;
  }

  async dispose(): Promise<void> {
    this.rateLimiters.clear();
    this.isInitialized = false;
  }

  setMonitoring(monitoring: Monitoring): void {
    this.monitoring = monitoring;
  }

  getHealthStatus(): { isHealthy: boolean; activeConnections: number; averageResponseTime: number } {
    return { isHealthy: this.isInitialized, activeConnections: 0, averageResponseTime: 0 };
  }

  /** `maxRetries` of the configuration counts the tries after the first. */
  async makeRequest(
    options: ProviderRequest,
    config: RemoteProviderConfig,
    providerName = '',
  ): Promise<ProviderResponse> {
    const startedAt = clock.monotonic();
    const record = (success: boolean, errorCode?: string, facts?: PlainObject): void => {
      if (!providerName) return;
      const metadata = { url: options.url, method: options.method, ...facts };
      const duration = clock.monotonic() - startedAt;
      this.monitoring?.recordOperation(providerName, 'http_request', duration, success, errorCode, metadata);
    };
    await this.limiterOf(providerName, config)?.waitIfNeeded();
    try {
      const response = await tryRepeatedly(
        config.maxRetries + 1,
        (attempt) => this.executeRequest(options, config, providerName, attempt),
        isFinal,
      );
      record(true, undefined, { status: response.status });
      return response;
    } catch (cause) {
      record(false, messageOr(cause));
      throw cause;
    }
  }

  private async executeRequest(
    { url: address, method, headers, params = {}, data, timeout }: ProviderRequest,
    config: RemoteProviderConfig,
    providerName: string,
    attempt: number,
  ): Promise<ProviderResponse> {
    const startedAt = clock.monotonic();
    const limit = timeout && timeout > 0 ? timeout : config.timeout;
    const url = withQuery(address, Object.entries(params));
    try {
      const reply = await request({
        method,
        url: addressOf(url),
        headers: { 'Content-Type': 'application/json', 'User-Agent': 'OrvikApp/1.0', ...headers },
        body: method !== 'GET' && hasBody(data) ? JSON.stringify(data) : undefined,
        timeout: limit,
      });
      const { status, statusText, headers: received } = reply;
      const duration = clock.monotonic() - startedAt;
      return { status, statusText, headers: received, data: readData(reply), url, duration };
    } catch (cause) {
      const failure = isTimeout(cause) ? new Error(`Request timeout after ${limit}ms`, { cause }) : cause;
      log.warn(`HTTP request failed (attempt ${attempt})`, { url: address, providerName }, failure);
      throw failure;
    }
  }

  /** One for each provider, with the rate that it first came with. */
  private limiterOf(providerName: string, { rateLimitPerSecond = 0 }: RemoteProviderConfig): RateLimiter | undefined {
    if (rateLimitPerSecond <= 0) return undefined;
    const key = providerName || 'default';
    const limiter = this.rateLimiters.get(key) ?? new RateLimiter({ requestsPerSecond: rateLimitPerSecond });
    this.rateLimiters.set(key, limiter);
    return limiter;
  }
}
