/**
 * The base of the providers in the remote registry: a checked configuration, the shared utilities,
 * and a way to send requests through their client.
 */
import { messageOr } from '@/core/errors/caught';
import { type Logger, logger } from '@/core/log/logger';
import { ProviderCategory } from '@/core/providers/vocabulary';
import { clock } from '@/platform/clock';
import type { RemoteProviderConfig } from './errors';
import type { ProviderRequest } from './http';
import type { LivingProvider } from './registry/shelf';
import { type QueryValue, resolveUrl } from './requests';
import type { ProviderUtilities } from './utilities';

export interface RemoteProviderCapabilities {
  features: readonly string[];
  [detail: string]: unknown;
}

export abstract class BaseRemoteProvider<Data, Result> implements LivingProvider {
  readonly category = ProviderCategory.REMOTE;
  protected readonly config: RemoteProviderConfig;
  protected readonly log: Logger;

  constructor(
    readonly name: string,
    config: RemoteProviderConfig,
    protected readonly sharedUtilities: ProviderUtilities,
  ) {
    this.config = sharedUtilities.configValidator.validateRemoteConfig(config);
    this.log = logger(`RemoteProvider:${name}`);
  }

  abstract isAvailable(): Promise<boolean>;
  abstract getCapabilities(): Promise<RemoteProviderCapabilities>;
  protected abstract buildRequest(data: Data): ProviderRequest;
  protected abstract parseResponse(data: unknown): Result;

  async makeRequest(data: Data): Promise<Result> {
    const { httpClient, errorHandler } = this.sharedUtilities;
    return this.measure('api_request', async () => {
      try {
        const response = await httpClient.makeRequest(this.buildRequest(data), this.config, this.name);
        return this.parseResponse(response.data);
      } catch (cause) {
        this.log.error('Remote request failed', {}, cause);
        return errorHandler.handleProviderError(cause, {
          providerName: this.name,
          category: this.category,
          operation: 'api_request',
        });
      }
    });
  }

  async dispose(): Promise<void> {}

  getConfig(): RemoteProviderConfig {
    return { ...this.config };
  }

  supportsFeature(_feature: string): boolean {
    return false;
  }

  getEnvironmentConfig(): Pick<RemoteProviderConfig, 'environment' | 'timeout' | 'maxRetries'> {
    const { environment = 'production', timeout, maxRetries } = this.config;
    return { environment, timeout, maxRetries };
  }

  protected createError(message: string, code?: string): Error {
    return Object.assign(new Error(`[${this.name}] ${message}`), code === undefined ? {} : { code });
  }

  protected getBaseUrl(): string {
    if (this.config.baseUrl) return this.config.baseUrl;
    throw this.createError('Base URL is required for this provider');
  }

  protected getApiKey(): string {
    if (this.config.apiKey) return this.config.apiKey;
    throw this.createError('API key is required for this provider');
  }

  protected buildUrl(path: string, params?: Readonly<Record<string, QueryValue>>): string {
    return resolveUrl(this.getBaseUrl(), path, params);
  }

  protected buildCommonHeaders(): Record<string, string> {
    const { apiKey } = this.config;
    return {
      'Content-Type': 'application/json',
      'User-Agent': 'OrvikApp/1.0',
      ...(apiKey && { Authorization: `Bearer ${apiKey}` }),
    };
  }

  /** Counts the work in the shared monitoring, however it ends. */
  protected async measure<Answer>(operation: string, work: () => Promise<Answer>): Promise<Answer> {
    const startedAt = clock.monotonic();
    const record = (success: boolean, failure?: string): void =>
      this.sharedUtilities.monitoring.recordOperation(
        this.name,
        operation,
        clock.monotonic() - startedAt,
        success,
        failure,
      );
    try {
      const answer = await work();
      record(true);
      return answer;
    } catch (cause) {
      record(false, messageOr(cause));
      throw cause;
    }
  }
}
