/**
 * Size and health of the shared stores, for sign-out and diagnostics. Readings walk every cache
 * entry, so nothing here runs on a timer.
 */
import { logger } from '@/core/log/logger';
import type { KeyValueStore } from '@/platform/keyValue/types';
import { cacheUtilities } from './cache';
import { cacheStorage, eventStorage, reduxStorage } from './stores';

const KIB = 1024;
const MIB = 1024 * KIB;
const TREND_READINGS = 10;
const RECENT_READINGS = 3;
const LARGE_ENTRY = MIB;

const thresholds = {
  warningSize: 50 * MIB,
  criticalSize: 100 * MIB,
  maxCacheEntries: 1000,
  cleanupInterval: 300_000,
} as const;

interface StoreStats {
  keys: number;
  size: number;
}
interface StoreUsage extends StoreStats {
  averageSize: number;
}
interface StorageStats {
  redux: StoreStats;
  events: StoreStats;
  cache: StoreStats;
  total: StoreStats;
}
interface MemoryUsage {
  redux: StoreUsage;
  events: StoreUsage;
  cache: StoreUsage & { largestEntry: { key: string; size: number } };
  total: StoreUsage;
  thresholds: typeof thresholds;
  alerts: string[];
}
interface MemoryTrend {
  trend: 'insufficient_data' | 'stable' | 'increasing' | 'decreasing';
  /** Per cent, to two decimals. */
  change: number;
  dataPoints?: number;
}

const log = logger('storage');

const freshState = () => ({
  lastCleanup: Date.now(),
  totalCleanups: 0,
  memoryPressureWarnings: 0,
  criticalAlerts: 0,
  memoryTrend: [] as number[],
});
let state = freshState();

const whole = (bytes: number, unit: number): number => Math.round(bytes / unit);
const mean = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;
const statsOf = (store: KeyValueStore): StoreStats => ({ keys: store.getAllKeys().length, size: store.size });
const usageOf = ({ keys, size }: StoreStats): StoreUsage => ({ size, keys, averageSize: keys ? size / keys : 0 });

function getStorageStats(): StorageStats {
  const redux = statsOf(reduxStorage);
  const events = statsOf(eventStorage);
  const cache = statsOf(cacheStorage);
  return {
    redux,
    events,
    cache,
    total: { keys: redux.keys + events.keys + cache.keys, size: redux.size + events.size + cache.size },
  };
}

function measureCache(): StoreStats & { largestEntry: { key: string; size: number } } {
  const encoder = new TextEncoder();
  const keys = cacheStorage.getAllKeys();
  let size = 0;
  let largestEntry = { key: '', size: 0 };
  for (const key of keys) {
    const bytes = encoder.encode(cacheStorage.getString(key) ?? '').length;
    size += bytes;
    if (bytes > largestEntry.size) largestEntry = { key, size: bytes };
  }
  return { keys: keys.length, size, largestEntry };
}

function checkMemoryAlerts(): string[] {
  const { total, cache } = getStorageStats();
  const exceeds = (limit: number): string =>
    `Total storage size ${whole(total.size, MIB)}MB exceeds ${whole(limit, MIB)}MB limit`;
  const alerts: string[] = [];
  if (total.size > thresholds.criticalSize) {
    state.criticalAlerts += 1;
    alerts.push(`🚨 CRITICAL: ${exceeds(thresholds.criticalSize)}`);
  } else if (total.size > thresholds.warningSize) {
    state.memoryPressureWarnings += 1;
    alerts.push(`⚠️ WARNING: ${exceeds(thresholds.warningSize)}`);
  }
  if (cache.keys > thresholds.maxCacheEntries) {
    alerts.push(`⚠️ WARNING: Cache entries ${cache.keys} exceeds ${thresholds.maxCacheEntries} limit`);
  }
  return alerts;
}

function getMemoryUsage(): MemoryUsage {
  const { redux, events, total } = getStorageStats();
  const cache = measureCache();
  state.memoryTrend = [...state.memoryTrend, total.size].slice(-TREND_READINGS);
  return {
    redux: usageOf(redux),
    events: usageOf(events),
    cache: { ...usageOf(cache), largestEntry: cache.largestEntry },
    total: usageOf(total),
    thresholds,
    alerts: checkMemoryAlerts(),
  };
}

function getMemoryTrend(): MemoryTrend {
  const readings = state.memoryTrend;
  const older = readings.slice(0, -RECENT_READINGS);
  const before = older.length ? mean(older) : 0;
  // Without earlier readings, or with empty ones, there is nothing to compare with.
  if (before === 0) return { trend: 'insufficient_data', change: 0 };
  const change = Math.round(((mean(readings.slice(-RECENT_READINGS)) - before) / before) * 10_000) / 100;
  const direction = change > 0 ? 'increasing' : 'decreasing';
  return { trend: Math.abs(change) < 5 ? 'stable' : direction, change, dataPoints: readings.length };
}

function getMemoryRecommendations(): string[] {
  const { total, cache } = getMemoryUsage();
  const { key, size } = cache.largestEntry;
  return [
    ...(total.size > thresholds.warningSize
      ? ['Consider clearing expired cache entries', 'Review large objects in the state store']
      : []),
    ...(cache.keys > thresholds.maxCacheEntries ? ['Reduce number of cached items'] : []),
    ...(size > LARGE_ENTRY ? [`Review large cache entry: ${key} (${whole(size, KIB)}KB)`] : []),
  ];
}

function getMemoryHealth() {
  const usage = getMemoryUsage();
  const { alerts } = usage;
  const worst = alerts.some((alert) => alert.includes('CRITICAL')) ? 'critical' : 'warning';
  const status: 'healthy' | 'warning' | 'critical' = alerts.length ? worst : 'healthy';
  return {
    status,
    usage,
    alerts,
    recommendations: getMemoryRecommendations(),
    trend: getMemoryTrend(),
  };
}

function forceMemoryCleanup() {
  const beforeUsage = getMemoryUsage();
  cacheUtilities.clearExpiredCache();
  for (const key of eventStorage.getAllKeys()) {
    if (key.includes('metrics') && key.includes('old')) eventStorage.delete(key);
  }
  const afterUsage = getMemoryUsage();
  const freedMemory = beforeUsage.total.size - afterUsage.total.size;
  state.lastCleanup = Date.now();
  state.totalCleanups += 1;
  log.debug('Memory cleanup completed', {
    freedKB: whole(freedMemory, KIB),
    beforeMB: whole(beforeUsage.total.size, MIB),
    afterMB: whole(afterUsage.total.size, MIB),
  });
  return { freedMemory, beforeUsage, afterUsage };
}

function resetMemoryStats(): void {
  state = freshState();
  log.debug('Memory monitoring stats reset');
}

export const memoryMonitor = {
  getMemoryUsage,
  checkMemoryAlerts,
  getMemoryHealth,
  getMemoryTrend,
  getMemoryRecommendations,
  forceMemoryCleanup,
  getMemoryStats: () => ({ ...state, currentUsage: getMemoryUsage(), health: getMemoryHealth() }),
  resetMemoryStats,
  clearMemoryState: resetMemoryStats,
};

export const storageHealth = {
  getStorageStats,
  cleanup(): void {
    cacheUtilities.clearExpiredCache();
    forceMemoryCleanup();
  },
  resetAll(): void {
    for (const store of [reduxStorage, eventStorage, cacheStorage]) store.clearAll();
    resetMemoryStats();
    log.debug('All storage instances reset');
  },
  getHealthReport() {
    const memory = getMemoryHealth();
    return {
      storage: getStorageStats(),
      memory,
      alerts: memory.alerts,
      recommendations: memory.recommendations,
    };
  },
};
