import { RepositoryPerformanceMetrics } from './metrics';
import { OperationHistory, type OperationRecord } from './operationHistory';

let metrics: RepositoryPerformanceMetrics;
let history: OperationHistory;
beforeEach(() => {
  history = new OperationHistory();
  metrics = new RepositoryPerformanceMetrics(history);
});

function record(times: number, operation: Partial<OperationRecord> = {}): void {
  for (let index = 0; index < times; index++) {
    metrics.recordOperation({
      operationType: 'find',
      schemaName: 'Card',
      serviceName: 'Cards',
      startTime: Date.now(),
      endTime: Date.now(),
      duration: 1,
      success: true,
      ...operation,
    });
  }
}
const raised = () => metrics.getAlerts().map(({ type, severity }) => `${type} ${severity}`);

it.each([
  { operation: { duration: 100 }, alerts: [] },
  { operation: { duration: 101 }, alerts: ['slow_operation warning'] },
  { operation: { duration: 501 }, alerts: ['slow_operation error'] },
  { operation: { recordCount: 1000 }, alerts: [] },
  { operation: { recordCount: 1001 }, alerts: ['large_result_set warning'] },
])('answers $operation with $alerts', ({ operation, alerts }) => {
  record(1, operation);
  expect(raised()).toEqual(alerts);
});

it.each([
  { failures: 1, calls: 4, alerts: ['high_error_rate critical'] },
  { failures: 1, calls: 10, alerts: ['high_error_rate error'] },
  { failures: 1, calls: 20, alerts: ['low_cache_hit_rate warning'] },
])('answers $failures failures in $calls calls with $alerts', ({ failures, calls, alerts }) => {
  record(failures, { success: false });
  record(calls - failures);
  metrics.getSnapshot();
  expect(raised()).toEqual(alerts);
});

it('forgets the oldest beyond 500 and ranks the rest by group', () => {
  record(1, { operationType: 'old', duration: 90 });
  record(499, { duration: 10 });
  record(1, { operationType: 'create', duration: 30, success: false });
  const snapshot = metrics.getSnapshot('tomorrow');
  expect(snapshot).toMatchObject({ period: 'tomorrow', totalOperations: 500, totalDuration: 5020 });
  expect(snapshot.topSlowestOperations.map(({ operation }) => operation)).toEqual(['create', 'find']);
  expect(snapshot.topErrorProne).toEqual([{ operation: 'create', schema: 'Card', service: 'Cards', errorRate: 1 }]);
  expect(snapshot.operationBreakdown['find:Card:Cards']).toMatchObject({ totalCalls: 499, p95Duration: 10 });
});

it('reports in sections, of which an empty recorder has none', () => {
  expect(metrics.generateReport('5m').split('\n')).toHaveLength(7);
  record(1, { duration: 501, success: false });
  const report = metrics.generateReport();
  expect(report).toContain('- **Critical:** 1 alerts\n- **Error:** 1 alerts\n\n');
  expect(report).toContain('1. **find** on Card (Cards): 501.0ms avg');
  expect(report).toContain('1. **find** on Card (Cards): 100.0% error rate');
});

it('times interleaved operations apart, and none while it is off', () => {
  const first = metrics.startOperation('find', 'Card', 'Cards');
  const second = metrics.startOperation('find', 'Card', 'Cards');
  metrics.endOperation(second, 'find', 'Card', 'Cards', true);
  metrics.endOperation(second, 'find', 'Card', 'Cards', true);
  metrics.endOperation(first, 'find', 'Card', 'Cards', true);
  expect(metrics.getSnapshot().totalOperations).toBe(2);
  metrics.setEnabled(false);
  expect(metrics.startOperation('find', 'Card', 'Cards')).toBe('');
});

it('knows what happened before anybody asked', () => {
  record(1, { duration: 101 });
  metrics = new RepositoryPerformanceMetrics(history);
  expect(raised()).toEqual(['slow_operation warning']);
});
