/**
 * What the times of the repositories' operations tell: alerts, figures by operation, a report. Only diagnostics load
 * it. What happened before that, it takes from the history; figures are aggregated only when asked for.
 */

import { logger } from '@/core/log/logger';
import { sumOf } from '@/core/util/numbers';
import { type OperationGroup, type OperationHistory, type OperationRecord, operationHistory } from './operationHistory';

type AlertSeverity = 'critical' | 'error' | 'warning';

interface AggregatedMetrics extends OperationGroup {
  totalCalls: number;
  successfulCalls: number;
  failedCalls: number;
  averageDuration: number;
  minDuration: number;
  maxDuration: number;
  p50Duration: number;
  p95Duration: number;
  p99Duration: number;
  totalRecords: number;
  averageRecordsPerCall: number;
  errorRate: number;
  cacheHitRate: number;
  lastUpdated: number;
}

interface PerformanceAlert extends OperationGroup {
  type: 'slow_operation' | 'large_result_set' | 'high_error_rate' | 'low_cache_hit_rate';
  severity: AlertSeverity;
  message: string;
  value: number;
  threshold: number;
  timestamp: Date;
  suggestion?: string;
}

interface GroupLabel {
  operation: string;
  schema: string;
  service: string;
}

interface PerformanceSnapshot {
  timestamp: Date;
  period: string;
  totalOperations: number;
  totalDuration: number;
  operationBreakdown: Record<string, AggregatedMetrics>;
  topSlowestOperations: Array<GroupLabel & { averageDuration: number }>;
  topErrorProne: Array<GroupLabel & { errorRate: number }>;
  alerts: PerformanceAlert[];
}

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const PERIODS = new Map([
  ['5m', 5 * MINUTE],
  ['15m', 15 * MINUTE],
  ['1h', HOUR],
  ['6h', 6 * HOUR],
  ['24h', 24 * HOUR],
]);
const DEFAULT_PERIOD = '1h';
const MAX_ALERTS = 1000;
const TOP_COUNT = 10;
/** Fewer calls than this say nothing about a cache. */
const MIN_CALLS_FOR_CACHE_RATE = 10;
const CRITICAL_ERROR_RATE = 0.2;

const log = logger('PerformanceMetrics');

const mean = (values: readonly number[]): number => (values.length ? sumOf(values) / values.length : 0);
const percent = (rate: number): string => `${(rate * 100).toFixed(1)}%`;
const groupOf = ({ operationType, schemaName, serviceName }: OperationGroup): OperationGroup => ({
  operationType,
  schemaName,
  serviceName,
});

function grouped(operations: readonly OperationRecord[]): Map<string, [OperationRecord, ...OperationRecord[]]> {
  const groups = new Map<string, [OperationRecord, ...OperationRecord[]]>();
  for (const operation of operations) {
    const key = `${operation.operationType}:${operation.schemaName}:${operation.serviceName}`;
    const group = groups.get(key);
    if (group) group.push(operation);
    else groups.set(key, [operation]);
  }
  return groups;
}

function aggregate(group: readonly [OperationRecord, ...OperationRecord[]]): AggregatedMetrics {
  const durations = group.map(({ duration }) => duration).sort((a, b) => a - b);
  const percentile = (share: number): number => durations[Math.floor(durations.length * share)] ?? 0;
  const counts = group.flatMap(({ recordCount }) => (recordCount === undefined ? [] : [recordCount]));
  const failedCalls = group.filter(({ success }) => !success).length;
  return {
    ...groupOf(group[0]),
    totalCalls: group.length,
    successfulCalls: group.length - failedCalls,
    failedCalls,
    averageDuration: mean(durations),
    minDuration: durations[0] ?? 0,
    maxDuration: durations.at(-1) ?? 0,
    p50Duration: percentile(0.5),
    p95Duration: percentile(0.95),
    p99Duration: percentile(0.99),
    totalRecords: sumOf(counts),
    averageRecordsPerCall: mean(counts),
    errorRate: failedCalls / group.length,
    cacheHitRate: group.filter(({ cacheHit }) => cacheHit === true).length / group.length,
    lastUpdated: Date.now(),
  };
}

export class RepositoryPerformanceMetrics {
  private static instance: RepositoryPerformanceMetrics | null = null;

  private readonly aggregatedMetrics = new Map<string, AggregatedMetrics>();
  private alerts: PerformanceAlert[] = [];
  private loggingEnabled = false;
  private readonly aggregationInterval = MINUTE;
  private readonly defaultThresholds = {
    slowOperationMs: 100,
    verySlowOperationMs: 500,
    maxErrorRate: 0.05,
    minCacheHitRate: 0.8,
    maxRecordsPerQuery: 1000,
  };

  static getInstance(): RepositoryPerformanceMetrics {
    RepositoryPerformanceMetrics.instance ??= new RepositoryPerformanceMetrics(operationHistory);
    return RepositoryPerformanceMetrics.instance;
  }

  constructor(private readonly history: OperationHistory) {
    history.operations.forEach(this.follow);
    history.onRecorded = this.follow;
  }

  private readonly follow = (operation: OperationRecord): void => {
    this.checkForAlerts(operation);
    this.logSlowOperation(operation);
  };

  startOperation(...operation: Parameters<OperationHistory['startOperation']>): string {
    return this.history.startOperation(...operation);
  }

  endOperation(...operation: Parameters<OperationHistory['endOperation']>): void {
    this.history.endOperation(...operation);
  }

  recordOperation(operation: OperationRecord): void {
    this.history.recordOperation(operation);
  }

  checkForAlerts(operation: OperationRecord): void {
    const { slowOperationMs, verySlowOperationMs, maxRecordsPerQuery } = this.defaultThresholds;
    const { duration, recordCount = 0 } = operation;
    const raise = (alert: Omit<PerformanceAlert, keyof OperationGroup | 'timestamp'>): void => {
      this.alerts.push({ ...alert, ...groupOf(operation), timestamp: new Date() });
    };
    if (duration > slowOperationMs) {
      const verySlow = duration > verySlowOperationMs;
      const threshold = verySlow ? verySlowOperationMs : slowOperationMs;
      raise({
        type: 'slow_operation',
        severity: verySlow ? 'error' : 'warning',
        message: `Operation took ${duration}ms (threshold: ${threshold}ms)`,
        value: duration,
        threshold,
        ...(verySlow && {
          suggestion: 'Consider adding database indexes, optimizing queries, or reducing data volume',
        }),
      });
    }
    if (recordCount > maxRecordsPerQuery) {
      raise({
        type: 'large_result_set',
        severity: 'warning',
        message: `Query returned ${recordCount} records (threshold: ${maxRecordsPerQuery})`,
        value: recordCount,
        threshold: maxRecordsPerQuery,
        suggestion: 'Consider adding pagination, filtering, or result limiting',
      });
    }
    this.alerts = this.alerts.slice(-MAX_ALERTS);
  }

  aggregateMetrics(): void {
    const since = Date.now() - this.aggregationInterval;
    for (const [key, group] of grouped(this.history.operations.filter(({ endTime }) => endTime >= since))) {
      const metrics = aggregate(group);
      this.aggregatedMetrics.set(key, metrics);
      this.checkAggregatedAlerts(metrics);
    }
  }

  checkAggregatedAlerts(metrics: AggregatedMetrics): void {
    const { maxErrorRate, minCacheHitRate } = this.defaultThresholds;
    const { errorRate, cacheHitRate, totalCalls } = metrics;
    const common = { ...groupOf(metrics), timestamp: new Date() };
    if (errorRate > maxErrorRate) {
      this.alerts.push({
        ...common,
        type: 'high_error_rate',
        severity: errorRate > CRITICAL_ERROR_RATE ? 'critical' : 'error',
        message: `Error rate is ${percent(errorRate)} (threshold: ${percent(maxErrorRate)})`,
        value: errorRate,
        threshold: maxErrorRate,
        suggestion: 'Investigate failing operations and fix underlying issues',
      });
    }
    if (cacheHitRate < minCacheHitRate && totalCalls > MIN_CALLS_FOR_CACHE_RATE) {
      this.alerts.push({
        ...common,
        type: 'low_cache_hit_rate',
        severity: 'warning',
        message: `Cache hit rate is ${percent(cacheHitRate)} (threshold: ${percent(minCacheHitRate)})`,
        value: cacheHitRate,
        threshold: minCacheHitRate,
        suggestion: 'Review caching strategy and implementation',
      });
    }
  }

  getSnapshot(period = DEFAULT_PERIOD): PerformanceSnapshot {
    this.aggregateMetrics();
    const cutoff = this.getCutoffTime(period);
    const operations = this.history.operations.filter(({ endTime }) => endTime > cutoff);
    const groups = [...grouped(operations).values()].map((group) => ({
      label: { operation: group[0].operationType, schema: group[0].schemaName, service: group[0].serviceName },
      averageDuration: mean(group.map(({ duration }) => duration)),
      errorRate: group.filter(({ success }) => !success).length / group.length,
    }));
    return {
      timestamp: new Date(),
      period,
      totalOperations: operations.length,
      totalDuration: sumOf(operations.map(({ duration }) => duration)),
      operationBreakdown: Object.fromEntries(this.aggregatedMetrics),
      topSlowestOperations: groups
        .map(({ label, averageDuration }) => ({ ...label, averageDuration }))
        .sort((a, b) => b.averageDuration - a.averageDuration)
        .slice(0, TOP_COUNT),
      topErrorProne: groups
        .filter(({ errorRate }) => errorRate > 0)
        .map(({ label, errorRate }) => ({ ...label, errorRate }))
        .sort((a, b) => b.errorRate - a.errorRate)
        .slice(0, TOP_COUNT),
      alerts: this.alerts.filter(({ timestamp }) => timestamp.getTime() > cutoff),
    };
  }

  generateReport(period = DEFAULT_PERIOD): string {
    const snapshot = this.getSnapshot(period);
    const section = (heading: string, lines: readonly string[]): string[] =>
      lines.length ? [heading, ...lines, ''] : [];
    const alertLines = (['critical', 'error', 'warning'] as const).flatMap((severity) => {
      const count = snapshot.alerts.filter((alert) => alert.severity === severity).length;
      const name = severity.charAt(0).toUpperCase() + severity.slice(1);
      return count ? [`- **${name}:** ${count} alerts`] : [];
    });
    const ranked = (entries: ReadonlyArray<GroupLabel & { figure: string }>): string[] =>
      entries.map((entry, index) => {
        const { operation, schema, service, figure } = entry;
        return `${index + 1}. **${operation}** on ${schema} (${service}): ${figure}`;
      });
    return [
      '# Repository Performance Report',
      '',
      `**Period:** ${snapshot.period}`,
      `**Generated:** ${snapshot.timestamp.toISOString()}`,
      `**Total Operations:** ${snapshot.totalOperations}`,
      `**Total Duration:** ${snapshot.totalDuration}ms`,
      '',
      ...section('## 🚨 Alerts', alertLines),
      ...section(
        '## 🐌 Slowest Operations',
        ranked(
          snapshot.topSlowestOperations.map((entry) => ({
            ...entry,
            figure: `${entry.averageDuration.toFixed(1)}ms avg`,
          })),
        ),
      ),
      ...section(
        '## ❌ Most Error-Prone Operations',
        ranked(snapshot.topErrorProne.map((entry) => ({ ...entry, figure: `${percent(entry.errorRate)} error rate` }))),
      ),
    ].join('\n');
  }

  getCutoffTime(period: string): number {
    return Date.now() - (PERIODS.get(period) ?? HOUR);
  }

  getAlerts(severity?: AlertSeverity): PerformanceAlert[] {
    return this.alerts.filter((alert) => !severity || alert.severity === severity);
  }

  setEnabled(enabled: boolean): void {
    this.history.isEnabled = enabled;
  }

  setLoggingEnabled(enabled: boolean): void {
    this.loggingEnabled = enabled;
  }

  clear(): void {
    this.history.operations = [];
    this.aggregatedMetrics.clear();
    this.alerts = [];
  }

  private logSlowOperation({ operationType, schemaName, duration, recordCount, cacheHit }: OperationRecord): void {
    const { slowOperationMs, verySlowOperationMs } = this.defaultThresholds;
    if (!this.loggingEnabled || duration <= slowOperationMs) return;
    const mark = duration > verySlowOperationMs ? '🔴' : '🟡';
    log.debug(`${mark} repo:slow ${operationType} ${schemaName} ${duration}ms`, {
      ...(recordCount !== undefined && { recordCount }),
      ...(cacheHit !== undefined && { cacheHit }),
    });
  }
}

export function getPerformanceMetrics(): RepositoryPerformanceMetrics {
  return RepositoryPerformanceMetrics.getInstance();
}

export function getPerformanceSnapshot(period = DEFAULT_PERIOD): PerformanceSnapshot {
  return getPerformanceMetrics().getSnapshot(period);
}

export function logPerformanceReport(period = DEFAULT_PERIOD): void {
  log.info('Repository Performance Report');
  log.info(getPerformanceMetrics().generateReport(period));
}
