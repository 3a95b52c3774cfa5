import { logger } from '@/core/log/logger';
import { CapabilityType, type SupportLevels } from './vocabulary';

type Support<Type extends CapabilityType> = ReadonlyArray<SupportLevels[Type]>;

interface MutableEntry {
  data: Support<CapabilityType>;
  timestamp: number;
}

/** What the hardware has stays; what depends on apps, settings and permissions is asked for again soon. */
const IMMUTABLE_CAPABILITIES: readonly CapabilityType[] = [
  CapabilityType.BIOMETRICS,
  CapabilityType.NFC,
  CapabilityType.PERFORMANCE,
];
const MUTABLE_CAPABILITIES: readonly CapabilityType[] = [
  CapabilityType.CAMERA,
  CapabilityType.LOCATION,
  CapabilityType.PAYMENT,
];
const MUTABLE_TTL = 30_000;

const log = logger('TwoTierCapabilityCache');

const isFresh = ({ timestamp }: MutableEntry): boolean => Date.now() - timestamp <= MUTABLE_TTL;

export class TwoTierCapabilityCache {
  private readonly immutableCache = new Map<CapabilityType, Support<CapabilityType>>();
  private readonly mutableCache = new Map<CapabilityType, MutableEntry>();

  get<Type extends CapabilityType>(type: Type): Support<Type> | null {
    // Only `set` writes, under the kind's own name.
    return this.read(type) as Support<Type> | null;
  }

  set<Type extends CapabilityType>(type: Type, support: Support<Type>): void {
    // What is switched off or not set up yet looks as if it were missing.
    if (support.length === 0) return;
    if (IMMUTABLE_CAPABILITIES.includes(type)) this.immutableCache.set(type, support);
    else this.mutableCache.set(type, { data: support, timestamp: Date.now() });
  }

  has(type: CapabilityType): boolean {
    if (IMMUTABLE_CAPABILITIES.includes(type)) return this.immutableCache.has(type);
    const entry = this.mutableCache.get(type);
    return entry !== undefined && isFresh(entry);
  }

  invalidate(type: CapabilityType): void {
    this.immutableCache.delete(type);
    this.mutableCache.delete(type);
  }

  clear(): void {
    this.immutableCache.clear();
    this.mutableCache.clear();
  }

  clearMutableCache(): void {
    this.mutableCache.clear();
  }

  getStats() {
    const timestamps = [...this.mutableCache.values()].map(({ timestamp }) => timestamp);
    return {
      immutableCacheSize: this.immutableCache.size,
      mutableCacheSize: this.mutableCache.size,
      totalEntries: this.immutableCache.size + this.mutableCache.size,
      lastUpdated: Math.max(0, ...timestamps),
    };
  }

  /** Expected rates, not measured ones. */
  getCacheHitRate() {
    return { immutable: 1, mutable: 0.8 };
  }

  getConfiguration() {
    return {
      mutableTTL: MUTABLE_TTL,
      immutableCapabilities: [...IMMUTABLE_CAPABILITIES],
      mutableCapabilities: [...MUTABLE_CAPABILITIES],
    };
  }

  private read(type: CapabilityType): Support<CapabilityType> | null {
    if (IMMUTABLE_CAPABILITIES.includes(type)) return this.immutableCache.get(type) ?? null;
    if (!MUTABLE_CAPABILITIES.includes(type)) log.warn(`Unknown capability type: ${type}, treating as mutable`);
    const entry = this.mutableCache.get(type);
    if (!entry) return null;
    if (isFresh(entry)) return entry.data;
    this.mutableCache.delete(type);
    return null;
  }
}
