/** Runs one operation over providers in order, until one of them carries it out. */
import { isRetryableError } from '@/core/errors/actionErrors';
import { AppError, Source } from '@/core/errors/appError';
import { PROVIDER, UNKNOWN } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isError, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import type { LivingProvider } from '../registry/shelf';
import type { ProviderPurpose } from './baseProvider';
import { type ProviderConfigs, type ProviderHealthCheck, ProviderRegistry } from './providerRegistry';

export interface ProviderManagerOptions<Provider extends LivingProvider> {
  fallbackChain?: readonly string[];
  preferredProvider?: string;
  enableRegionalOptimization?: boolean;
  providerConfigs?: ProviderConfigs;
  customRegistry?: ProviderRegistry<Provider>;
}

export interface ProviderResult<Result> {
  success: boolean;
  data?: Result;
  error?: AppError;
  provider: string;
  timestamp: number;
}

const log = logger('ProviderManager');

export abstract class ProviderManager<Provider extends LivingProvider = LivingProvider> {
  protected readonly registry: ProviderRegistry<Provider>;
  private readonly providerConfigs: ProviderConfigs;

  constructor(private readonly options: ProviderManagerOptions<Provider> = {}) {
    this.registry = options.customRegistry ?? new ProviderRegistry<Provider>();
    this.providerConfigs = options.providerConfigs ?? {};
  }

  abstract getManagerType(): ProviderPurpose;

  /** Where the person is, for managers whose providers serve single regions. */
  protected detectRegion(): string | undefined {
    return undefined;
  }

  /** Goes on to the next provider after a failure that may pass, and ends with any other. */
  async executeWithFallback<Result>(
    operation: (provider: Provider) => Promise<Result>,
    chain: readonly string[] = this.getProviderChain(),
  ): Promise<Result> {
    if (chain.length === 0) throw this.unavailable('No providers available for operation');
    let lastError: AppError | undefined;
    for (const name of chain) {
      try {
        const provider = await this.findUsable(name);
        if (provider) return await operation(provider);
      } catch (cause) {
        lastError = this.handleProviderError(cause, name);
        log.warn(`Operation failed with ${name} provider`, {}, lastError);
        if (!isRetryableError(lastError)) throw lastError;
      }
    }
    throw this.unavailable(`All providers failed. Last error: ${lastError?.message || 'Unknown error'}`, lastError);
  }

  async executeWithResult<Result>(
    operation: (provider: Provider) => Promise<Result>,
    chain?: readonly string[],
  ): Promise<ProviderResult<Result>> {
    try {
      return this.createResult(true, await this.executeWithFallback(operation, chain));
    } catch (cause) {
      return this.createResult<Result>(false, undefined, this.handleProviderError(cause, 'unknown'));
    }
  }

  getProvider(name: string, config: PlainObject | undefined = this.providerConfigs[name]): Provider | null {
    return this.registry.getProvider(name, config);
  }

  getAvailableProviders(): Promise<string[]> {
    return this.registry.getAvailableProviders(this.providerConfigs);
  }

  performHealthChecks(): Promise<ProviderHealthCheck[]> {
    const names = this.registry.getRegisteredProviders();
    return Promise.all(names.map((name) => this.registry.performHealthCheck(name, this.providerConfigs[name])));
  }

  /** The preferred one, those of the region, the fallbacks, then everybody else. */
  getProviderChain(): string[] {
    const { preferredProvider = '', enableRegionalOptimization, fallbackChain = [] } = this.options;
    const region = enableRegionalOptimization ? this.detectRegion() : undefined;
    const groups = [
      this.registry.isRegistered(preferredProvider) ? [preferredProvider] : [],
      region ? this.registry.getPrioritizedProviders(region) : [],
      fallbackChain,
      this.registry.getPrioritizedProviders(),
    ];
    const chain: string[] = [];
    for (const names of groups) chain.push(...names.filter((name) => !chain.includes(name)));
    return chain;
  }

  handleProviderError(failure: unknown, providerName: string): AppError {
    if (failure instanceof AppError) return failure;
    const details = { provider: providerName, category: this.getManagerType() };
    if (isError(failure)) {
      const { message } = failure;
      return new AppError({
        code: PROVIDER.PROVIDER_UNAVAILABLE,
        message,
        source: Source.SDK,
        details,
        cause: failure,
      });
    }
    const message = `Unknown error: ${toDisplayString(failure)}`;
    return new AppError({ code: UNKNOWN.UNKNOWN_GENERIC, message, source: Source.SDK, details });
  }

  getStatistics(): ReturnType<ProviderRegistry['getStatistics']> {
    return this.registry.getStatistics();
  }

  /** Forgets what is registered, too. */
  dispose(): Promise<void> {
    return this.registry.clearAll();
  }

  protected createResult<Result>(
    success: boolean,
    data?: Result,
    error?: AppError,
    provider?: string,
  ): ProviderResult<Result> {
    return { success, data, error, provider: provider || 'unknown', timestamp: Date.now() };
  }

  private async findUsable(name: string): Promise<Provider | null> {
    const provider = this.getProvider(name);
    if (!provider) log.warn(`Provider ${name} not found, skipping`);
    else if (await provider.isAvailable()) return provider;
    else log.warn(`Provider ${name} is not available, skipping`);
    return null;
  }

  private unavailable(message: string, cause?: AppError): AppError {
    return new AppError({
      code: PROVIDER.PROVIDER_UNAVAILABLE,
      message,
      source: Source.SDK,
      details: { category: this.getManagerType() },
      cause,
    });
  }
}
