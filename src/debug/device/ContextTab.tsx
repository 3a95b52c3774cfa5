/** What the app knows of its installation, the phone and the place, and whether its failures reach us. */
import { useState } from 'react';
import { crashReporter } from '@/core/crash/crashReporter';
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { getValue, textsIn } from '@/core/util/objects';
import { deviceFacts } from '@/platform/device';
import { getCurrentLocation, getInstallationContext } from '@/settings/installation/context';
import { useInstallationCapabilities } from '@/settings/installation/hooks/useInstallationCapabilities';
import { useInstallationData } from '@/settings/installation/hooks/useInstallationData';
import { useInstallationPermissions } from '@/settings/installation/hooks/useInstallationPermissions';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { PermissionModal } from '@/shared/ui/permissions/PermissionModal';
import { attempt, chooseAction, shareText, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, KeyValueRow, Note, StatRow } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useLoaded } from '../parts/useLoaded';

const log = logger('DebugDashboard');

function sendTestLog(): void {
  log.error('Test of the log', { trigger: 'manual', timestamp: new Date().toISOString() });
  tell('Logged', 'Stored as an AppEvent, unless there was one within five minutes. The next upload sends it.');
}

function sendTestReport(): void {
  crashReporter.notify(new Error('Crash reporting test from the debug dashboard'), (report) => {
    report.metadata.debug = { source: 'debug_dashboard', timestamp: new Date().toISOString() };
  });
  // The reporter drops what it gets before its start.
  if (crashReporter.isReady()) tell('Sent', 'Wait a minute, then look at the crash service.');
  else tell('Not sent', 'The crash reporter has not started: the build has no key.');
}

export function ContextTab() {
  return (
    <DebugPage>
      <Installation />
      <InstallationRecord />
      <Capabilities />
      <Permissions />
      <Device />
      <Location />
      <DebugSection
        defaultExpanded
        title="Failures"
        badge={crashReporter.isReady() ? 'Reporter ready' : 'Reporter not ready'}
      >
        <Note text="A logged error becomes an AppEvent, which is uploaded. A report goes to the crash service." />
        <ActionRow
          actions={[
            { label: 'Log an error', run: sendTestLog },
            { label: 'Send a report', run: sendTestReport },
          ]}
        />
      </DebugSection>
    </DebugPage>
  );
}

function Installation() {
  const [context] = useLoaded(getInstallationContext);
  if (!context) return <Note text="Loading context data..." />;
  const { id, app, os, locale } = context;
  return (
    <DebugSection defaultExpanded title="Installation">
      <KeyValueRow monospace label="ID" value={id} />
      <KeyValueRow label="Version" value={`${app.version} (${app.env})`} />
      <KeyValueRow label="OS" value={`${os.name} ${os.version}`} />
      <KeyValueRow label="Language" value={locale.languages[0] ?? 'Unknown'} />
      <KeyValueRow label="Locale" value={`${locale.country || 'Unknown'} • ${locale.currency || 'N/A'}`} />
      <KeyValueRow label="Measurement" value={locale.useMetric ? 'Metric' : 'Imperial'} />
      <KeyValueRow monospace label="Timezone" value={locale.timeZone || 'Unknown'} />
      <JSONViewer
        title="Installation data"
        data={context}
        onShare={(text) => shareText('context-installation', text)}
      />
    </DebugSection>
  );
}

/** As it is stored and told to the server. */
function InstallationRecord() {
  const { data, actions, error } = useInstallationData();
  return (
    <DebugSection title="Stored record" badge={data.installation ? data.state : 'None'}>
      {error ? <Note color="error" text={error} /> : null}
      <KeyValueRow label="Signed in" value={data.loggedIn} />
      <KeyValueRow monospace label="Person" value={data.personId ?? '—'} />
      <KeyValueRow label="Changed" value={data.lastUpdated ? new Date(data.lastUpdated).toLocaleString() : '—'} />
      <JSONViewer title="Installation record" data={data.installation} />
      <ActionRow actions={[{ label: 'Refresh', run: actions.refreshInstallation }]} />
    </DebugSection>
  );
}

function Capabilities() {
  const { data, actions, error } = useInstallationCapabilities();
  return (
    <DebugSection title="Capabilities" badge={data.capabilities.length}>
      {error ? <Note color="error" text={error} /> : null}
      {data.capabilities.map(({ type, available, details }) => (
        <KeyValueRow
          key={type}
          label={type ?? 'unknown'}
          value={available ? describeSupport(details) : 'No'}
          valueColor={available ? undefined : 'secondary'}
        />
      ))}
      <ActionRow actions={[{ label: 'Ask the phone again', run: actions.refreshCapabilities }]} />
    </DebugSection>
  );
}

const describeSupport = (details: unknown): string => textsIn(getValue(details, 'support')).join(', ') || 'Yes';

/** What a screen shows that can't go on without the permission. */
const explainPermission = () =>
  chooseAction(
    'Explain',
    Object.values(PermissionFeature).map((permission) => ({
      label: permission,
      run: () => ModalManager.showBottomSheet({ component: PermissionModal, props: { permission } }),
    })),
  );

function Permissions() {
  const { data, summary, actions, error } = useInstallationPermissions();
  const missing = summary.criticalMissing.length;
  return (
    <DebugSection title="Permissions" badge={`${summary.granted} of ${summary.total}`}>
      {error ? <Note color="error" text={error} /> : null}
      {data.permissions.map(({ feature, status }) => (
        <KeyValueRow key={feature} label={feature} value={PermissionStatusUtils.getDisplayText(status)} />
      ))}
      <ActionRow
        actions={[
          { label: 'Refresh', run: actions.refreshPermissions },
          { label: 'Explain one', run: explainPermission },
          ...(missing > 0 ? [{ label: `Request ${missing} missing`, run: actions.requestCriticalPermissions }] : []),
        ]}
      />
    </DebugSection>
  );
}

const BATTERY = { label: 'Battery', value: undefined };

async function readBattery() {
  const level = await deviceFacts.batteryLevel();
  if (level === undefined) return { ...BATTERY, value: 'N/A' };
  const percent = Math.round(level * 100);
  const variant = percent > 50 ? 'success' : percent > 20 ? 'warning' : 'error';
  return { ...BATTERY, value: `${percent}%`, variant } as const;
}

function Device() {
  const { brand, model, osName, osVersion, appVersion, buildNumber, isEmulator, hasNotch } = deviceFacts;
  const [battery = BATTERY] = useLoaded(readBattery);
  return (
    <DebugSection defaultExpanded title="Device">
      <StatRow
        stats={[
          battery,
          { label: 'Type', value: isEmulator ? 'Emulator' : 'Device', variant: isEmulator ? 'warning' : undefined },
          { label: 'Notch', value: hasNotch ? 'Yes' : 'No' },
        ]}
      />
      <KeyValueRow label="Brand" value={brand} />
      <KeyValueRow label="Model" value={model} />
      <KeyValueRow label="System" value={`${osName} ${osVersion}`} />
      <KeyValueRow label="Version" value={`${appVersion} (${buildNumber})`} />
    </DebugSection>
  );
}

type Place = Awaited<ReturnType<typeof getCurrentLocation>>;

function Location() {
  const [place, setPlace] = useState<Place>(null);
  const locate = () =>
    attempt(
      async () => {
        const isAllowed = await getPartyServices().permissionRepository.requestPermission(PermissionFeature.LOCATION);
        if (isAllowed) setPlace(await getCurrentLocation());
        else tell('Permission Required', 'Location permission is required to get location data');
      },
      'Location Error',
      (cause) => messageOr(cause, 'Failed to get location'),
    );
  return (
    <DebugSection defaultExpanded title="Location">
      {place ? <Position {...place} /> : <Note text="No location data" />}
      <ActionRow actions={[{ label: 'Get Location', run: locate }]} />
    </DebugSection>
  );
}

function Position(place: NonNullable<Place>) {
  const { lat, lng, accuracy, speed, altitude, heading } = place;
  const trust = accuracy < 20 ? 'success' : accuracy < 100 ? 'warning' : 'error';
  return (
    <>
      <StatRow
        stats={[
          { label: 'Accuracy', value: `${Math.round(accuracy)}m`, variant: trust },
          { label: 'km/h', value: Math.round(speed * 3.6) },
          { label: 'Altitude', value: `${Math.round(altitude)}m` },
        ]}
      />
      <KeyValueRow monospace label="Latitude" value={lat.toFixed(6)} />
      <KeyValueRow monospace label="Longitude" value={lng.toFixed(6)} />
      <KeyValueRow label="Heading" value={`${Math.round(heading)}°`} />
      <JSONViewer title="Location data" data={place} onShare={(text) => shareText('context-location', text)} />
    </>
  );
}
