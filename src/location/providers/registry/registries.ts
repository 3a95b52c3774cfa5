/** The registries of remote and of native providers. */

import { OS } from '@/core/device/deviceFacts';
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { NativeProviderSubcategory, ProviderCategory, RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import { type LivingProvider, namesOf, type ProviderMaker, ProviderShelf } from './shelf';

export interface ProviderRegistration extends ProviderMaker<LivingProvider> {
  subcategory: string;
  /** Names of the platforms that have it; every one without the list. */
  supportedPlatforms?: readonly string[];
}

export interface ProviderHealthEntry {
  name: string;
  isAvailable: boolean;
  subcategory?: string;
  supportedPlatforms?: readonly string[];
  error?: string;
}

export interface RegistryHealthStatus {
  category: ProviderCategory;
  totalProviders: number;
  availableProviders: number;
  providers: ProviderHealthEntry[];
}

const runsHere = ({ supportedPlatforms }: ProviderRegistration): boolean => supportedPlatforms?.includes(OS) ?? true;

class CategoryRegistry extends ProviderShelf<LivingProvider, ProviderRegistration> {
  protected constructor(
    readonly category: ProviderCategory,
    /** The category as the log calls it. */
    private readonly label: string,
    private readonly subcategories: Readonly<Record<string, string>>,
  ) {
    super(logger(`${label}ProviderRegistry`));
  }

  async initialize(): Promise<void> {
    this.log.debug(`Starting the ${this.label} provider registry`);
  }

  /** Ends the living providers; their makers stay. */
  async shutdown(): Promise<void> {
    await this.discardAll(`Failed to dispose ${this.category} provider`);
  }

  unregister(name: string): void {
    this.registrations.delete(name);
    this.discard(name, 'Failed to dispose provider during unregister');
  }

  /** Null for a provider that is unknown or cannot be built now; the next call tries again. */
  getProvider(name: string, config?: PlainObject): LivingProvider | null {
    const registration = this.registrations.get(name);
    if (registration && !runsHere(registration)) {
      const { supportedPlatforms } = registration;
      this.log.warn('Provider not supported on current platform', { name, currentPlatform: OS, supportedPlatforms });
      return null;
    }
    try {
      return this.obtain(name, config);
    } catch (cause) {
      this.log.error(`Failed to create ${this.label} provider`, { name }, cause);
      return null;
    }
  }

  getProvidersBySubcategory(subcategory: string): string[] {
    return namesOf(this.select((registration) => registration.subcategory === subcategory));
  }

  getPrioritizedProviders(subcategory: string): string[] {
    return this.byPriority((registration) => registration.subcategory === subcategory && runsHere(registration));
  }

  getDefaultProvider(subcategory: string): string | null {
    const [first] = this.select(
      (registration) => registration.subcategory === subcategory && !!registration.isDefault && runsHere(registration),
    );
    return first?.name ?? null;
  }

  /** Builds the providers that nobody has used yet, too. */
  async getHealthStatus(): Promise<RegistryHealthStatus> {
    const providers = await Promise.all(this.select(() => true).map((registration) => this.check(registration)));
    return {
      category: this.category,
      totalProviders: providers.length,
      availableProviders: providers.filter(({ isAvailable }) => isAvailable).length,
      providers,
    };
  }

  getStatistics() {
    const counts = Object.values(this.subcategories).map((name) => [name, this.getProvidersBySubcategory(name).length]);
    return {
      category: this.category,
      totalProviders: this.registrations.size,
      activeInstances: this.instances.size,
      subcategoryCounts: Object.fromEntries(counts) as Record<string, number>,
      registeredProviders: this.getRegisteredProviders(),
    };
  }

  private async check(registration: ProviderRegistration): Promise<ProviderHealthEntry> {
    const { name, subcategory, supportedPlatforms } = registration;
    try {
      const isAvailable = (await this.getProvider(name)?.isAvailable()) ?? false;
      return { name, isAvailable, subcategory, ...(supportedPlatforms && { supportedPlatforms }) };
    } catch (cause) {
      this.log.warn(`Health check failed for ${this.label} provider`, { name }, cause);
      return { name, isAvailable: false, error: messageOr(cause) };
    }
  }
}

export class RemoteProviderRegistry extends CategoryRegistry {
  constructor() {
    super(ProviderCategory.REMOTE, 'Remote', RemoteProviderSubcategory);
  }

  /** The next lookup builds a new one, for example with a new key. */
  evictProvider(name: string): void {
    this.discard(name, 'Failed to dispose provider during eviction');
  }
}

export class NativeProviderRegistry extends CategoryRegistry {
  constructor() {
    super(ProviderCategory.NATIVE, 'Native', NativeProviderSubcategory);
  }

  getPlatformSupportedProviders(): string[] {
    return namesOf(this.select(runsHere));
  }

  override getStatistics() {
    const platformSupportedProviders = this.getPlatformSupportedProviders().length;
    return { ...super.getStatistics(), currentPlatform: OS, platformSupportedProviders };
  }
}
