/** The registries of remote and of native providers: they differ in that a native one runs on some platforms only. */
import { OS } from '@/core/device/deviceFacts';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { messageOf } from './requests';
import { type LivingProvider, namesOf, type ProviderMaker, ProviderShelf } from './shelf';
import { NativeProviderSubcategory, ProviderCategory, RemoteProviderSubcategory } from './vocabulary';

export interface ProviderRegistration extends ProviderMaker<LivingProvider> {
  subcategory: string;
}

export interface NativeProviderRegistration extends ProviderRegistration {
  /** Names of the platforms that have it. */
  supportedPlatforms: readonly string[];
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

abstract class CategoryRegistry<Registration extends ProviderRegistration> extends ProviderShelf<
  LivingProvider,
  Registration
> {
  abstract readonly category: ProviderCategory;
  protected abstract readonly label: string;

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
    return this.byPriority((registration) => registration.subcategory === subcategory && this.runsHere(registration));
  }

  getDefaultProvider(subcategory: string): string | null {
    const [first] = this.select(
      (registration) =>
        registration.subcategory === subcategory && registration.isDefault === true && this.runsHere(registration),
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

  protected abstract runsHere(registration: Registration): boolean;
  protected abstract describe(registration: Registration): Partial<ProviderHealthEntry>;

  protected countBySubcategory(subcategories: readonly string[]): Record<string, number> {
    return Object.fromEntries(subcategories.map((name) => [name, this.getProvidersBySubcategory(name).length]));
  }

  private async check(registration: Registration): Promise<ProviderHealthEntry> {
    const { name } = registration;
    try {
      const isAvailable = (await this.getProvider(name)?.isAvailable()) ?? false;
      return { name, isAvailable, ...this.describe(registration) };
    } catch (cause) {
      this.log.warn(`Health check failed for ${this.label} provider`, { name }, cause);
      return { name, isAvailable: false, error: messageOf(cause) };
    }
  }
}

export class RemoteProviderRegistry extends CategoryRegistry<ProviderRegistration> {
  readonly category = ProviderCategory.REMOTE;
  protected readonly label = 'Remote';

  constructor() {
    super(logger('RemoteProviderRegistry'));
  }

  /** The next lookup builds a new one, for example with a new key. */
  evictProvider(name: string): void {
    this.discard(name, 'Failed to dispose provider during eviction');
  }

  getStatistics() {
    return {
      category: this.category,
      totalProviders: this.registrations.size,
      activeInstances: this.instances.size,
      subcategoryCounts: this.countBySubcategory(Object.values(RemoteProviderSubcategory)),
      registeredProviders: this.getRegisteredProviders(),
    };
  }

  protected runsHere(): boolean {
    return true;
  }

  protected describe({ subcategory }: ProviderRegistration): Partial<ProviderHealthEntry> {
    return { subcategory };
  }
}

export class NativeProviderRegistry extends CategoryRegistry<NativeProviderRegistration> {
  readonly category = ProviderCategory.NATIVE;
  protected readonly label = 'Native';

  constructor() {
    super(logger('NativeProviderRegistry'));
  }

  override getProvider(name: string, config?: PlainObject): LivingProvider | null {
    const registration = this.registrations.get(name);
    if (!registration || this.runsHere(registration)) return super.getProvider(name, config);
    const { supportedPlatforms } = registration;
    this.log.warn('Provider not supported on current platform', { name, currentPlatform: OS, supportedPlatforms });
    return null;
  }

  getPlatformSupportedProviders(): string[] {
    return namesOf(this.select((registration) => this.runsHere(registration)));
  }

  getStatistics() {
    return {
      category: this.category,
      totalProviders: this.registrations.size,
      activeInstances: this.instances.size,
      currentPlatform: OS,
      platformSupportedProviders: this.getPlatformSupportedProviders().length,
      subcategoryCounts: this.countBySubcategory(Object.values(NativeProviderSubcategory)),
      registeredProviders: this.getRegisteredProviders(),
    };
  }

  protected runsHere({ supportedPlatforms }: NativeProviderRegistration): boolean {
    return supportedPlatforms.includes(OS);
  }

  protected describe({ subcategory, supportedPlatforms }: NativeProviderRegistration): Partial<ProviderHealthEntry> {
    return { subcategory, supportedPlatforms };
  }
}
