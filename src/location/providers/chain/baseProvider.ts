/**
 * The base of the providers of one purpose that a manager tries one after the other.
 * They send their own requests; those of the app's registries, in `../registry`, share one client.
 */

import { AppError, Source } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { NETWORK, PROVIDER } from '@/core/errors/codes';
import { type Logger, logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import { addressOf } from '@/platform/address';
import type { HttpReply, HttpRequest } from '@/platform/http/types';
import { HttpStatusError, isTimeout, type QueryValue, request, resolveUrl, tryRepeatedly } from '../requests';

export const ProviderPurpose = {
  GEOCODING: 'geocoding',
  PAYMENT: 'payment',
  MAP: 'map',
  ANALYTICS: 'analytics',
  NOTIFICATION: 'notification',
} as const;
export type ProviderPurpose = (typeof ProviderPurpose)[keyof typeof ProviderPurpose];

export const ProviderStatus = {
  AVAILABLE: 'available',
  UNAVAILABLE: 'unavailable',
  ERROR: 'error',
  INITIALIZING: 'initializing',
} as const;
export type ProviderStatus = (typeof ProviderStatus)[keyof typeof ProviderStatus];

export interface ProviderCapabilities {
  features: readonly string[];
  regions: readonly string[];
  metadata: PlainObject;
}

export interface ProviderConfig {
  /** Milliseconds for each try. */
  timeout?: number;
  /** How often a request is tried, the first time counted. */
  maxRetries?: number;
  baseUrl?: string;
  apiKey?: string;
}

export interface ProviderRequestOptions extends Partial<Omit<HttpRequest, 'url'>> {
  maxRetries?: number;
}

const DEFAULT_TIMEOUT_MS = 5000;
const DEFAULT_TRIES = 3;

/** Zero stands for "not set". */
const orDefault = (value: number | undefined, fallback: number): number => (value && value > 0 ? value : fallback);

const isRefusal = (failure: unknown): boolean =>
  failure instanceof HttpStatusError && failure.reply.status >= 400 && failure.reply.status < 500;

const isFinal = (failure: unknown): boolean => isTimeout(failure) || isRefusal(failure);

export abstract class BaseProvider<Config extends ProviderConfig = ProviderConfig> {
  readonly timeout: number;
  readonly maxRetries: number;
  readonly baseUrl: string | undefined;
  protected readonly apiKey: string | undefined;
  protected readonly logger: Logger;

  constructor(
    readonly name: string,
    protected readonly config: Config,
  ) {
    this.logger = logger(name);
    this.timeout = orDefault(config.timeout, DEFAULT_TIMEOUT_MS);
    this.maxRetries = orDefault(config.maxRetries, DEFAULT_TRIES);
    this.baseUrl = config.baseUrl;
    this.apiKey = config.apiKey;
    this.validateConfig();
  }

  abstract isAvailable(): Promise<boolean>;
  abstract getCapabilities(): Promise<ProviderCapabilities>;
  /** Named in the details of every error; also asked while the base is still being built. */
  abstract getProviderType(): string;

  getConfig(): Config {
    return { ...this.config };
  }

  async dispose(): Promise<void> {}

  async supportsFeature(feature: string): Promise<boolean> {
    try {
      return (await this.getCapabilities()).features.includes(feature);
    } catch (cause) {
      this.logger.warn(`Failed to check feature support for ${feature}`, {}, cause);
      return false;
    }
  }

  async getStatus(): Promise<ProviderStatus> {
    try {
      return (await this.isAvailable()) ? ProviderStatus.AVAILABLE : ProviderStatus.UNAVAILABLE;
    } catch {
      return ProviderStatus.ERROR;
    }
  }

  /** Answers successful replies only. A refusal and a time-out are final, anything else is tried again. */
  protected async makeRequest(
    url: string,
    { timeout, maxRetries, headers, ...options }: ProviderRequestOptions = {},
  ): Promise<HttpReply> {
    const limit = orDefault(timeout, this.timeout);
    const tries = orDefault(maxRetries, this.maxRetries);
    const send = () =>
      request({
        method: 'GET',
        ...options,
        url: addressOf(url),
        headers: { 'Content-Type': 'application/json', ...headers },
        timeout: limit,
      });
    try {
      return await tryRepeatedly(tries, send, isFinal);
    } catch (cause) {
      const message = messageOr(cause);
      if (isRefusal(cause)) throw this.createError(NETWORK.REQUEST_INVALID, message, cause);
      if (isTimeout(cause)) {
        throw this.createError(PROVIDER.PROVIDER_TIMEOUT, `Request timed out after ${limit}ms`, cause);
      }
      const text = `Request failed after ${tries} attempts: ${message}`;
      throw this.createError(PROVIDER.PROVIDER_NETWORK_ERROR, text, cause);
    }
  }

  protected parseJsonResponse({ text }: HttpReply): unknown {
    try {
      return JSON.parse(text);
    } catch (cause) {
      throw this.createError(PROVIDER.PROVIDER_UNAVAILABLE, 'Failed to parse JSON response', cause);
    }
  }

  protected buildUrl(baseUrl: string, path: string, params?: Readonly<Record<string, QueryValue>>): string {
    return resolveUrl(baseUrl, path, params);
  }

  protected getCommonHeaders(): Record<string, string> {
    return {
      'Content-Type': 'application/json',
      'User-Agent': `OrvikApp/1.0 (${this.name})`,
      ...(this.apiKey && { Authorization: `Bearer ${this.apiKey}` }),
    };
  }

  protected createError(code: string, message: string, cause?: unknown, context?: unknown): AppError {
    const given = context === undefined || context === null ? {} : { context };
    return new AppError({
      code,
      message,
      source: Source.SDK,
      details: { provider: this.name, category: this.getProviderType(), ...(isObject(context) ? context : given) },
      cause,
    });
  }

  /** Configurations come from settings, which hold what the server sent. */
  private validateConfig(): void {
    const problems: ReadonlyArray<readonly [isValid: boolean, problem: string]> = [
      [typeof this.name === 'string' && this.name !== '', 'Provider name is required and must be a string'],
      [typeof this.timeout === 'number', 'Timeout must be a positive number'],
      [typeof this.maxRetries === 'number', 'Max retries must be a non-negative number'],
    ];
    const problem = problems.find(([isValid]) => !isValid);
    if (problem) throw this.createError(PROVIDER.PROVIDER_INVALID_CONFIG, problem[1]);
  }
}
