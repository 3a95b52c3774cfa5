/**
 * The registries of the app's pluggable providers: remote ones, such as geocoders, and those of the
 * phone. Whoever starts a mode fills them with makers; a provider is built when it is first needed.
 *
 * Those that are tried one after the other have a base and a registry of their own kind, in `../chain`.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { ProviderCategory } from '@/core/providers/vocabulary';
import { ProviderUtilities } from '../utilities';
import { NativeProviderRegistry, type RegistryHealthStatus, RemoteProviderRegistry } from './registries';
import type { LivingProvider } from './shelf';

export interface SystemHealthStatus {
  timestamp: number;
  overallStatus: 'healthy' | 'degraded' | 'unhealthy';
  categories: RegistryHealthStatus[];
  summary: { totalProviders: number; availableProviders: number };
}

type Registry = RemoteProviderRegistry | NativeProviderRegistry;

export interface ProviderLookup {
  name: string;
  category: ProviderCategory;
  provider: LivingProvider | null;
  registry: Registry;
}

const lookUp = (registry: Registry, name: string): ProviderLookup => ({
  name,
  category: registry.category,
  provider: registry.getProvider(name),
  registry,
});

/** By the share of providers that can be used. */
function rate(available: number, total: number): SystemHealthStatus['overallStatus'] {
  if (total === 0 || available / total < 0.5) return 'unhealthy';
  return available / total < 0.9 ? 'degraded' : 'healthy';
}

export class ProviderRegistryManager {
  private isInitialized = false;
  private readonly sharedUtilities: ProviderUtilities;

  constructor(
    private readonly registries: ReadonlyMap<ProviderCategory, Registry> = new Map(),
    sharedUtilities?: ProviderUtilities,
  ) {
    if (!sharedUtilities) {
      throw new Error('ProviderRegistryManager requires sharedUtilities - use createProviderRegistryManager() factory');
    }
    this.sharedUtilities = sharedUtilities;
  }

  /** Providers can be registered and used without it; it only starts what runs on a timer. */
  async initialize(): Promise<void> {
    if (this.isInitialized) return;
    await this.sharedUtilities.initialize();
    await Promise.all(this.all().map((registry) => registry.initialize()));
    this.isInitialized = true;
  }

  async shutdown(): Promise<void> {
    if (!this.isInitialized) return;
    await Promise.all(this.all().map((registry) => registry.shutdown()));
    await this.sharedUtilities.dispose();
    this.isInitialized = false;
  }

  isReady(): boolean {
    return this.isInitialized;
  }

  getRegistry(category: ProviderCategory): Registry | undefined {
    return this.registries.get(category);
  }

  getRemoteRegistry(): RemoteProviderRegistry {
    const registry = this.getRegistry(ProviderCategory.REMOTE);
    if (registry instanceof RemoteProviderRegistry) return registry;
    throw new Error('Remote provider registry not found');
  }

  getNativeRegistry(): NativeProviderRegistry {
    const registry = this.getRegistry(ProviderCategory.NATIVE);
    if (registry instanceof NativeProviderRegistry) return registry;
    throw new Error('Native provider registry not found');
  }

  getSharedUtilities(): ProviderUtilities {
    return this.sharedUtilities;
  }

  findProvider(name: string): ProviderLookup | null {
    const registry = this.all().find((candidate) => candidate.isRegistered(name));
    return registry ? lookUp(registry, name) : null;
  }

  getAllProviders(): Map<string, ProviderLookup> {
    return new Map(
      this.all().flatMap((registry) =>
        registry.getRegisteredProviders().map((name) => [name, lookUp(registry, name)] as const),
      ),
    );
  }

  async getSystemHealthStatus(): Promise<SystemHealthStatus> {
    const categories = await Promise.all(this.all().map((registry) => registry.getHealthStatus()));
    const sum = (field: 'totalProviders' | 'availableProviders'): number =>
      categories.reduce((total, status) => total + status[field], 0);
    const summary = { totalProviders: sum('totalProviders'), availableProviders: sum('availableProviders') };
    const overallStatus = rate(summary.availableProviders, summary.totalProviders);
    return { timestamp: Date.now(), overallStatus, categories, summary };
  }

  getStatistics(): Record<string, unknown> {
    const counts = [...this.registries].map(([category, registry]) => [
      `${category}ProviderCount`,
      registry.getRegisteredProviders().length,
    ]);
    return {
      isInitialized: this.isInitialized,
      registryCount: this.registries.size,
      categories: [...this.registries.keys()],
      ...Object.fromEntries(counts),
    };
  }

  private all(): Registry[] {
    return [...this.registries.values()];
  }
}

/** A new one each time, with registries and utilities of its own. */
export function createProviderRegistryManager(): ProviderRegistryManager {
  const registries = new Map<ProviderCategory, Registry>([
    [ProviderCategory.REMOTE, new RemoteProviderRegistry()],
    [ProviderCategory.NATIVE, new NativeProviderRegistry()],
  ]);
  return new ProviderRegistryManager(registries, new ProviderUtilities(globalEventEmitter));
}

/** Over the registries that a test brings. */
export const createProviderRegistryManagerForTesting = (
  registries: ReadonlyMap<ProviderCategory, Registry>,
  sharedUtilities = new ProviderUtilities(globalEventEmitter),
): ProviderRegistryManager => new ProviderRegistryManager(registries, sharedUtilities);

declare module '@/core/services' {
  interface PartyServices {
    registryManager: ProviderRegistryManager;
  }
}
