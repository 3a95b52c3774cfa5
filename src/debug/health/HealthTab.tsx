/** How the app's machinery does: what waits to be sent, which calls are spared, which services have failed. */
import { useCallback, useState } from 'react';
import { getCountry, getHomeCountry } from '@/core/locale/locale';
import { getPartyServices } from '@/core/services';
import { isObject } from '@/core/util/objects';
import type { ServiceHealth } from '@/data/repositoryBase/baseService';
import { getLocationMonitoringStatus } from '@/location/countryMonitor';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { validateModelConfigurations } from '@/remote/sync/models/configurations';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, KeyValueRow, Note, StatRow } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useLoaded } from '../parts/useLoaded';
import { getShellTools } from '../shell';

const formatTime = (time: number): string => (time > 0 ? new Date(time).toLocaleString() : 'Never');

export function HealthTab() {
  return (
    <DebugPage>
      <Synchronisation />
      <Calls />
      <Services />
      <Providers />
      <Shares />
      <Whereabouts />
      <Shell />
    </DebugPage>
  );
}

const readModels = async () => Object.entries(await getSyncEngine().getSyncStatus());

function Synchronisation() {
  const [models = [], refresh] = useLoaded(readModels);
  const pending = models.reduce((sum, [, { pendingChanges }]) => sum + pendingChanges, 0);
  const { errors } = validateModelConfigurations();
  return (
    <DebugSection defaultExpanded title="Synchronisation" badge={`${pending} unsent`}>
      {errors.map((error) => (
        <Note key={error} color="error" text={error} />
      ))}
      {models.map(([name, { pendingChanges, lastSync }]) => (
        <KeyValueRow
          key={name}
          label={pendingChanges > 0 ? `${name} (${pendingChanges})` : name}
          value={formatTime(lastSync)}
          valueColor={pendingChanges > 0 ? 'warning' : undefined}
        />
      ))}
      <ActionRow actions={[{ label: 'Refresh', run: refresh }]} />
    </DebugSection>
  );
}

const readCalls = () => ({
  isOnline: NetworkMonitor.isNetworkAvailable(),
  spared: Object.entries(getPartyServices().remoteService.getCircuitStates()).filter(([, state]) => state !== 'closed'),
  deferred: DeferredOperationsService.getPendingOperations(),
  uploads: getUploadQueue().getStats(),
});

function Calls() {
  const [calls, refresh] = useLoaded(readCalls);
  if (!calls) return null;
  const { isOnline, spared, deferred, uploads } = calls;
  const goOn = async () => {
    getPartyServices().remoteService.resetCircuitBreaker();
    await DeferredOperationsService.forceProcess();
    await refresh();
  };
  return (
    <DebugSection defaultExpanded title="Calls" badge={isOnline ? 'Online' : 'Offline'}>
      <StatRow
        stats={[
          { label: 'Spared', value: spared.length, variant: spared.length > 0 ? 'error' : 'default' },
          { label: 'Put off', value: deferred.length, variant: deferred.length > 0 ? 'warning' : 'default' },
          { label: 'Uploads', value: uploads.pending + uploads.running + uploads.retrying },
        ]}
      />
      {spared.map(([call, state]) => (
        <KeyValueRow key={call} label={call} value={state} />
      ))}
      {deferred.map(({ id, operation, ...rest }) => (
        <JSONViewer key={id} title={operation} data={rest} />
      ))}
      <ActionRow
        actions={[
          { label: 'Refresh', run: refresh },
          { label: 'Try all now', run: goOn },
        ]}
      />
    </DebugSection>
  );
}

const hasHealth = (service: unknown): service is { getHealth(): ServiceHealth } =>
  typeof service === 'object' && service !== null && 'getHealth' in service && typeof service.getHealth === 'function';

const readServices = () =>
  Object.values(getPartyServices())
    .filter(hasHealth)
    .map((service) => service.getHealth())
    .filter((health) => isObject(health) && typeof health.name === 'string');

function Services() {
  const [services = [], refresh] = useLoaded(readServices);
  const failed = services.filter(({ errorCount }) => errorCount > 0);
  return (
    <DebugSection title="Services" badge={failed.length > 0 ? `${failed.length} with errors` : `${services.length}`}>
      {services.map(({ name, errorCount, details }) => (
        <JSONViewer
          key={name}
          title={`${errorCount > 0 ? `${errorCount} × ` : ''}${name.replace(/(Repository)?Service$/, '')}`}
          data={{ errorCount, ...details }}
        />
      ))}
      <ActionRow actions={[{ label: 'Refresh', run: refresh }]} />
    </DebugSection>
  );
}

type ProviderHealth = Awaited<
  ReturnType<ReturnType<typeof getPartyServices>['registryManager']['getSystemHealthStatus']>
>;

/** Asked on request only: each provider asks its service. */
function Providers() {
  const [health, setHealth] = useState<ProviderHealth>();
  const check = useCallback(
    () =>
      attempt(
        async () => setHealth(await getPartyServices().registryManager.getSystemHealthStatus()),
        'Error',
        () => 'Failed to ask the providers',
      ),
    [],
  );
  return (
    <DebugSection title="Providers" badge={health?.overallStatus ?? 'Not asked'}>
      {health?.categories.map(({ category, ...rest }) => (
        <JSONViewer key={category} title={category} data={rest} />
      ))}
      <ActionRow actions={[{ label: 'Ask all', run: check }]} />
    </DebugSection>
  );
}

const readShares = () => getPartyServices().sharingRepository.getSharingMetrics();

function Shares() {
  const [shares] = useLoaded(readShares);
  if (!shares) return null;
  const { totalShares, pendingShares, acceptedShares, declinedShares, expiredShares } = shares;
  return (
    <DebugSection title="Shares" badge={`${totalShares}`}>
      <StatRow
        stats={[
          { label: 'Not arrived', value: pendingShares },
          { label: 'Accepted', value: acceptedShares },
          { label: 'Declined', value: declinedShares },
          { label: 'Taken back', value: expiredShares },
        ]}
      />
    </DebugSection>
  );
}

function Whereabouts() {
  const { lastKnownCountry, lastUpdateTime, isMonitoring } = getLocationMonitoringStatus();
  return (
    <DebugSection title="Whereabouts" badge={getCountry()}>
      <KeyValueRow label="Home" value={getHomeCountry()} />
      <KeyValueRow label="By position" value={lastKnownCountry ?? 'Unknown'} />
      <KeyValueRow label="Looked at" value={isMonitoring ? formatTime(lastUpdateTime) : 'Not followed'} />
    </DebugSection>
  );
}

const readBackground = async () => (await getShellTools()?.getBackgroundStatus()) ?? 'Unknown';

function Shell() {
  const [background] = useLoaded(readBackground);
  const tools = getShellTools();
  if (!tools) return null;
  const reset = (name: string, run: () => void) => () => {
    run();
    tell(name, 'The next start looks for it again.');
  };
  return (
    <DebugSection title="App" badge={background === 'available' ? 'Runs in the background' : background}>
      {Object.entries(tools.getVersions()).map(([name, value]) => (
        <KeyValueRow key={name} label={name} value={value ?? '—'} />
      ))}
      {tools.takeovers.map(({ name, isDone }) => (
        <KeyValueRow key={name} label={name} value={isDone() ? 'Taken over' : 'Still to be taken over'} />
      ))}
      <ActionRow
        actions={tools.takeovers.map((takeover) => ({
          label: `Redo ${takeover.name.toLowerCase()}`,
          run: reset(takeover.name, takeover.reset),
        }))}
      />
    </DebugSection>
  );
}
