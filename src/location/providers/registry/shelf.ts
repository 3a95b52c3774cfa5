/** The makers of providers by name, and at most one living provider of each: what all registries share. */
import type { Logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';

export interface LivingProvider {
  isAvailable(): Promise<boolean>;
  dispose(): Promise<void>;
}

export interface ProviderMaker<Provider> {
  /** Id of the provider. */
  name: string;
  /** May throw, for example without a key. */
  factory: (config?: PlainObject) => Provider;
  /** Smaller ones come first. */
  priority: number;
  isDefault?: boolean;
}

export abstract class ProviderShelf<Provider extends LivingProvider, Maker extends ProviderMaker<Provider>> {
  protected readonly registrations = new Map<string, Maker>();
  protected readonly instances = new Map<string, Provider>();

  protected constructor(protected readonly log: Logger) {}

  /** A living provider of that name is forgotten, not disposed: someone may be using it. */
  register(maker: Maker): void {
    this.registrations.set(maker.name, maker);
    this.instances.delete(maker.name);
  }

  isRegistered(name: string): boolean {
    return this.registrations.has(name);
  }

  getRegisteredProviders(): string[] {
    return [...this.registrations.keys()];
  }

  /** Made when first asked for; a configuration given later changes nothing. */
  protected obtain(name: string, config?: PlainObject): Provider | null {
    const known = this.instances.get(name);
    if (known) return known;
    const maker = this.registrations.get(name);
    if (!maker) return null;
    const provider = maker.factory(config);
    this.instances.set(name, provider);
    return provider;
  }

  protected select(isWanted: (maker: Maker) => boolean): Maker[] {
    return [...this.registrations.values()].filter(isWanted);
  }

  /** Equal priorities stay in the order of registration. */
  protected byPriority(isWanted: (maker: Maker) => boolean): string[] {
    return namesOf(this.select(isWanted).sort((one, other) => one.priority - other.priority));
  }

  /** Nobody waits for the end of a provider; a failure is only logged. */
  protected discard(name: string, warning: string): void {
    const provider = this.instances.get(name);
    this.instances.delete(name);
    if (provider) void this.end(name, provider, warning);
  }

  protected async discardAll(warning: string): Promise<void> {
    const living = [...this.instances];
    await Promise.all(living.map(([name, provider]) => this.end(name, provider, warning)));
    this.instances.clear();
  }

  private async end(name: string, provider: Provider, warning: string): Promise<void> {
    try {
      await provider.dispose();
    } catch (cause) {
      this.log.warn(warning, { name }, cause);
    }
  }
}

export const namesOf = (makers: ReadonlyArray<{ name: string }>): string[] => makers.map(({ name }) => name);
