/** Counts what each provider did, how long it took and how often it failed. */
import type { PlainObject } from '@/core/util/objects';

const MAX_BUFFERED = 1000;
const FLUSH_INTERVAL_MS = 30_000;

/** Durations in milliseconds. */
export interface OperationMetrics {
  totalOperations: number;
  successCount: number;
  errorCount: number;
  totalDuration: number;
  averageDuration: number;
  successRate: number;
  /** When the last one ended. */
  lastOperation: number;
  /** 0 while there is none. */
  minDuration: number;
  maxDuration: number;
}

export interface MetricEntry {
  providerName: string;
  operation: string;
  duration: number;
  success: boolean;
  timestamp: number;
  errorCode?: string;
  metadata?: PlainObject;
}

interface SystemMetrics {
  totalProviders: number;
  totalOperations: number;
  overallSuccessRate: number;
  averageResponseTime: number;
  activeProviders: string[];
  lastUpdated: number;
}

const NONE: OperationMetrics = {
  totalOperations: 0,
  successCount: 0,
  errorCount: 0,
  totalDuration: 0,
  averageDuration: 0,
  successRate: 0,
  lastOperation: 0,
  minDuration: 0,
  maxDuration: 0,
};

const ratio = (part: number, whole: number): number => (whole === 0 ? 0 : part / whole);

function count(known: OperationMetrics, duration: number, success: boolean): OperationMetrics {
  const totalOperations = known.totalOperations + 1;
  const successCount = known.successCount + (success ? 1 : 0);
  const totalDuration = known.totalDuration + duration;
  return {
    totalOperations,
    successCount,
    errorCount: totalOperations - successCount,
    totalDuration,
    averageDuration: totalDuration / totalOperations,
    successRate: successCount / totalOperations,
    lastOperation: Date.now(),
    minDuration: known.minDuration === 0 ? duration : Math.min(known.minDuration, duration),
    maxDuration: Math.max(known.maxDuration, duration),
  };
}

export class Monitoring {
  private readonly metrics = new Map<string, OperationMetrics>();
  /** The latest operations one by one, for whoever looks into a running app. */
  metricsBuffer: MetricEntry[] = [];
  private flushTimer: ReturnType<typeof setInterval> | undefined;

  async initialize(): Promise<void> {
    this.flushTimer ??= setInterval(() => this.flushMetrics(), FLUSH_INTERVAL_MS);
  }

  async dispose(): Promise<void> {
    clearInterval(this.flushTimer);
    this.flushTimer = undefined;
    this.flushMetrics();
  }

  recordOperation(
    providerName: string,
    operation: string,
    duration: number,
    success: boolean,
    errorCode?: string,
    metadata?: PlainObject,
  ): void {
    const key = `${providerName}.${operation}`;
    this.metrics.set(key, count(this.metrics.get(key) ?? NONE, duration, success));
    this.metricsBuffer.push({ providerName, operation, duration, success, timestamp: Date.now(), errorCode, metadata });
    if (this.metricsBuffer.length >= MAX_BUFFERED) this.flushMetrics();
  }

  /** Of one operation, or of all the provider's by their names. */
  getMetrics(providerName: string): Record<string, OperationMetrics>;
  getMetrics(providerName: string, operation: string): OperationMetrics;
  getMetrics(providerName: string, operation?: string): OperationMetrics | Record<string, OperationMetrics> {
    const prefix = `${providerName}.`;
    if (operation) return { ...(this.metrics.get(prefix + operation) ?? NONE) };
    const own = [...this.metrics].filter(([key]) => key.startsWith(prefix));
    return Object.fromEntries(own.map(([key, metrics]) => [key.slice(prefix.length), metrics]));
  }

  getSystemMetrics(): SystemMetrics {
    const all = [...this.metrics.values()];
    const sum = (field: keyof OperationMetrics): number => all.reduce((total, metrics) => total + metrics[field], 0);
    const activeProviders = [...new Set([...this.metrics.keys()].map((key) => key.slice(0, key.indexOf('.'))))];
    const totalOperations = sum('totalOperations');
    return {
      totalProviders: activeProviders.length,
      totalOperations,
      overallSuccessRate: ratio(sum('successCount'), totalOperations),
      averageResponseTime: ratio(sum('totalDuration'), totalOperations),
      activeProviders,
      lastUpdated: Date.now(),
    };
  }

  getHealthStatus(): { isHealthy: boolean; metricsCount: number; lastMetricTime: number } {
    const { totalProviders, totalOperations } = this.getSystemMetrics();
    return {
      isHealthy: this.flushTimer !== undefined && totalProviders > 0,
      metricsCount: totalOperations,
      lastMetricTime: Math.max(0, ...[...this.metrics.values()].map(({ lastOperation }) => lastOperation)),
    };
  }

  clearMetrics(): void {
    this.metrics.clear();
    this.flushMetrics();
  }

  /** The counts stay. */
  flushMetrics(): void {
    this.metricsBuffer = [];
  }
}
