/**
 * A registry for the providers of one purpose: it checks what is registered, knows
 * who serves which region, and remembers how each provider was doing.
 */

import { AppError, Source } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { PROVIDER } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { clock } from '@/platform/clock';
import { type LivingProvider, type ProviderMaker, ProviderShelf } from '../registry/shelf';
import { ProviderStatus } from './baseProvider';

export interface ProviderDescriptor<Provider extends LivingProvider = LivingProvider> extends ProviderMaker<Provider> {
  /** Every region without it. */
  regions?: readonly string[];
  capabilities?: readonly string[];
}

export interface ProviderHealthCheck {
  provider: string;
  status: ProviderStatus;
  /** Milliseconds. */
  responseTime?: number;
  lastCheck: number;
  error?: AppError;
}

export type ProviderConfigs = Readonly<Partial<Record<string, PlainObject>>>;

const registryError = (code: string, message: string, provider?: string, cause?: unknown): AppError =>
  new AppError({
    code,
    message,
    source: Source.SDK,
    details: { ...(provider && { provider }), category: 'registry' },
    cause,
  });

/** In the order in which they are reported. */
function problemOf({ name, factory, priority }: ProviderMaker<unknown>): string | null {
  if (typeof name !== 'string' || !name) return 'Provider name is required and must be a string';
  if (typeof factory !== 'function') return 'Provider factory is required and must be a function';
  return priority >= 0 ? null : 'Provider priority must be a non-negative number';
}

export class ProviderRegistry<Provider extends LivingProvider = LivingProvider> extends ProviderShelf<
  Provider,
  ProviderDescriptor<Provider>
> {
  private readonly healthChecks = new Map<string, ProviderHealthCheck>();

  constructor() {
    super(logger('ProviderRegistry'));
  }

  override register(descriptor: ProviderDescriptor<Provider>): void {
    const problem = problemOf(descriptor);
    if (problem) throw registryError(PROVIDER.PROVIDER_INVALID_CONFIG, problem, descriptor.name);
    super.register(descriptor);
    this.healthChecks.delete(descriptor.name);
  }

  unregister(name: string): void {
    this.registrations.delete(name);
    this.healthChecks.delete(name);
    this.discard(name, 'Failed to dispose provider');
  }

  /** Null for an unknown name; fails when the provider cannot be built. */
  getProvider(name: string, config?: PlainObject): Provider | null {
    try {
      return this.obtain(name, config);
    } catch (cause) {
      const message = `Failed to create provider ${name}: ${messageOr(cause)}`;
      throw registryError(PROVIDER.PROVIDER_UNAVAILABLE, message, name, cause);
    }
  }

  getPrioritizedProviders(region?: string): string[] {
    return this.byPriority(({ regions }) => !region || !regions || regions.includes(region));
  }

  getDefaultProviders(): string[] {
    return this.byPriority(({ isDefault }) => isDefault === true);
  }

  getProvidersWithCapability(capability: string): string[] {
    return this.byPriority(({ capabilities = [] }) => capabilities.includes(capability));
  }

  async isProviderAvailable(name: string, config?: PlainObject): Promise<boolean> {
    try {
      return (await this.getProvider(name, config)?.isAvailable()) ?? false;
    } catch (cause) {
      this.log.warn(`Provider availability check failed for ${name}`, {}, cause);
      return false;
    }
  }

  async getAvailableProviders(configs: ProviderConfigs = {}): Promise<string[]> {
    const names = this.getRegisteredProviders();
    const available = await Promise.all(names.map((name) => this.isProviderAvailable(name, configs[name])));
    return names.filter((_, index) => available[index]);
  }

  async performHealthCheck(name: string, config?: PlainObject): Promise<ProviderHealthCheck> {
    const check = { provider: name, ...(await this.examine(name, config)), lastCheck: Date.now() };
    this.healthChecks.set(name, check);
    return check;
  }

  getHealthCheck(name: string): ProviderHealthCheck | null {
    return this.healthChecks.get(name) ?? null;
  }

  getAllHealthChecks(): ProviderHealthCheck[] {
    return [...this.healthChecks.values()];
  }

  async clearAll(): Promise<void> {
    await this.discardAll('Failed to dispose provider');
    this.registrations.clear();
    this.healthChecks.clear();
  }

  getStatistics() {
    const statuses = this.getAllHealthChecks().map(({ status }) => status);
    return {
      totalRegistered: this.registrations.size,
      totalInstantiated: this.instances.size,
      availableProviders: statuses.filter((status) => status !== ProviderStatus.ERROR).length,
      healthyProviders: statuses.filter((status) => status === ProviderStatus.AVAILABLE).length,
    };
  }

  private async examine(
    name: string,
    config?: PlainObject,
  ): Promise<Pick<ProviderHealthCheck, 'status' | 'responseTime' | 'error'>> {
    const startedAt = clock.monotonic();
    try {
      const provider = this.getProvider(name, config);
      if (!provider) {
        const error = registryError(PROVIDER.PROVIDER_NOT_FOUND, `Provider ${name} not found`, name);
        return { status: ProviderStatus.UNAVAILABLE, error };
      }
      const status = (await provider.isAvailable()) ? ProviderStatus.AVAILABLE : ProviderStatus.UNAVAILABLE;
      return { status, responseTime: clock.monotonic() - startedAt };
    } catch (cause) {
      const message = `Health check failed: ${messageOr(cause)}`;
      const error = registryError(PROVIDER.PROVIDER_UNAVAILABLE, message, name, cause);
      return { status: ProviderStatus.ERROR, responseTime: clock.monotonic() - startedAt, error };
    }
  }
}
