/** How the database does: how long repositories took, whether its types fit together, and whether records are damaged. */
import { useCallback, useState } from 'react';
import { DatabaseManager } from '@/data/database/manager';
import { SchemaDependencyValidator } from '@/data/database/schemaDependencies';
import { validateSchemaDependencies } from '@/data/database/schemas';
import { useRealm } from '@/data/hooks/live';
import { getPerformanceMetrics, getPerformanceSnapshot, logPerformanceReport } from '@/data/repositoryBase/metrics';
import type { Database } from '@/platform/database/types';
import { copyText, tell } from '../parts/acts';
import { ActionRow, DebugSection, KeyValueRow, Note, StatRow } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useLoaded } from '../parts/useLoaded';
import { validateCollection } from './validation';

const readTimes = () => ({ ...getPerformanceSnapshot(), report: getPerformanceMetrics().generateReport() });

export function RepositoryReport() {
  const [times, refresh] = useLoaded(readTimes);
  if (!times) return null;
  const { totalOperations, totalDuration, topSlowestOperations, topErrorProne, alerts, report } = times;
  const log = () => {
    logPerformanceReport();
    tell('Logged', 'The report stands in the log.');
  };
  return (
    <DebugSection title="Repositories" badge={`${totalOperations} operations`}>
      <StatRow
        stats={[
          { label: 'Average', value: totalOperations ? `${(totalDuration / totalOperations).toFixed(1)} ms` : '—' },
          { label: 'Failing', value: topErrorProne.length, variant: topErrorProne.length > 0 ? 'error' : 'default' },
          { label: 'Alerts', value: alerts.length },
        ]}
      />
      {topSlowestOperations.map(({ operation, schema, service, averageDuration }) => (
        <KeyValueRow
          key={`${operation} ${schema} ${service}`}
          label={`${schema}.${operation}`}
          value={`${averageDuration.toFixed(1)} ms`}
        />
      ))}
      <ActionRow
        actions={[
          { label: 'Refresh', run: refresh },
          { label: 'Copy report', run: () => copyText(report, 'Report copied to clipboard') },
          { label: 'Log report', run: log },
        ]}
      />
    </DebugSection>
  );
}

async function checkSchemas() {
  const validator = new SchemaDependencyValidator();
  const result = await validator.validateSchemas();
  const { issues = [] } = DatabaseManager.healthCheck();
  return {
    ...result,
    issues: [...issues, ...validateSchemaDependencies().issues],
    report: validator.generateReport(result),
  };
}

/** The order of the types is told as an error and harms nobody: the records come first. */
const ORDER = 'ordering_violation';

export function SchemaReport() {
  const [checked] = useLoaded(checkSchemas);
  if (!checked) return null;
  const { statistics, errors, warnings, issues, report } = checked;
  const faults = [...issues, ...errors.filter(({ type }) => type !== ORDER).map(({ message }) => message)];
  return (
    <DebugSection title="Schemas" badge={faults.length > 0 ? `${faults.length} faults` : 'Sound'}>
      <StatRow
        stats={[
          { label: 'Types', value: statistics.totalSchemas, subtitle: `${statistics.embeddedSchemas} embedded` },
          { label: 'Depth', value: statistics.maxDependencyDepth },
          { label: 'Circles', value: statistics.circularDependencies },
        ]}
      />
      {faults.map((fault) => (
        <Note key={fault} color="error" text={fault} />
      ))}
      <JSONViewer title={`Warnings: ${warnings.length}`} data={warnings.map(({ message }) => message)} />
      <ActionRow actions={[{ label: 'Copy report', run: () => copyText(report, 'Report copied to clipboard') }]} />
    </DebugSection>
  );
}

const checkRecords = (database: Database) =>
  database.schema
    .filter(({ embedded }) => !embedded)
    .map(({ name }) => ({ name, ...validateCollection(name, database) }));

export function RecordReport() {
  const database = useRealm();
  const [checked, setChecked] = useState<ReturnType<typeof checkRecords>>();
  const check = useCallback(() => setChecked(checkRecords(database)), [database]);
  const damaged = checked?.filter(({ invalidCount }) => invalidCount > 0) ?? [];
  const count = damaged.reduce((sum, { invalidCount }) => sum + invalidCount, 0);
  return (
    <DebugSection title="Damage" badge={checked ? `${count} records` : 'Not looked for'}>
      {damaged.map(({ name, validCount, invalidCount, corrupted }) => (
        <JSONViewer
          key={name}
          title={`${name}: ${invalidCount} of ${validCount + invalidCount}`}
          data={corrupted.map(({ errors }) => errors)}
        />
      ))}
      <ActionRow actions={[{ label: 'Check all records', run: check }]} />
    </DebugSection>
  );
}
