/** Has the app look for something to interrupt the person with, also for an update that doesn't exist. */
import { useCallback } from 'react';
import { app } from '@/core/device/deviceFacts';
import { messageOf } from '@/core/errors/caught';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { PermissionPrimerModal } from '@/engagement/PermissionPrimerModal';
import { type Explained, primerStates } from '@/engagement/primerState';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, KeyValueRow, Note } from '../parts/frame';
import { useLoaded } from '../parts/useLoaded';

/** Newer than any app. */
const LATEST = '99.0.0';
const MINUTE_MS = 60_000;

const discover = () =>
  attempt(
    async () => {
      const { success, reason } = await getPartyServices().engageService.nextEngage('*', { includeCards: true });
      if (!success) tell('Nothing is shown', reason ?? 'Nothing is due');
    },
    'Error',
    messageOf,
  );

async function tellStatus(): Promise<void> {
  const { engageService } = getPartyServices();
  const { message } = await engageService.getEngageStatus('*');
  const { status, details } = engageService.getHealth();
  const facts = Object.entries({ status, ...details }).filter(([, value]) => value !== undefined);
  tell(message, facts.map(([name, value]) => `${name}: ${value}`).join('\n'));
}

const endHolds = (): void => {
  getPartyServices().engageService.forceUnlockAll();
  tell('Holds ended', 'Whatever asked not to be disturbed is disturbed from now on.');
};

const resetEngagement = (): void => tell('Engagement', getPartyServices().engageService.emergencyReset().message);

function announceUpdate(type: 'force' | 'recommended'): Promise<void> {
  const minimum = type === 'force' ? { minimum: LATEST } : {};
  globalEventEmitter.emit(
    Events.UPDATE_AVAILABLE,
    { type, current: app.version, latest: LATEST, ...minimum },
    'PrimerTab',
  );
  return discover();
}

/** As whoever needs one permission more would. */
const explainContacts = () =>
  PermissionPrimerModal.show({
    permission: PermissionFeature.CONTACTS,
    onGrant: () => void getPartyServices().permissionRepository.requestPermission(PermissionFeature.CONTACTS),
    onDismiss: () => undefined,
  });

/** What it remembers of the person's answers, and a way to make it forget. */
function PrimerStatus({ permission }: { readonly permission: Explained }) {
  const primer = primerStates[permission];
  const read = useCallback(
    () => ({ ...primer.getState(), waitsFor: Math.ceil(primer.getRemainingCooldown() / MINUTE_MS) }),
    [primer],
  );
  const [state, refresh] = useLoaded(read);
  if (!state) return null;
  const { completed, lastDismissedAt, waitsFor } = state;
  const status = completed
    ? 'Completed (Permission Granted)'
    : waitsFor > 0
      ? `In Cooldown (${waitsFor} min remaining)`
      : 'Ready to Show';
  const reset = async () => {
    primer.reset();
    await refresh();
  };
  return (
    <DebugSection defaultExpanded title={`Primer: ${permission}`}>
      <KeyValueRow label="Status" value={status} />
      <KeyValueRow
        label="Last Dismissed"
        value={lastDismissedAt === null ? 'Never' : new Date(lastDismissedAt).toLocaleString()}
      />
      <ActionRow
        actions={[
          { label: 'Refresh', run: refresh },
          { label: 'Reset Cooldown', run: reset },
        ]}
      />
    </DebugSection>
  );
}

export function PrimerTab() {
  return (
    <DebugPage>
      <PrimerStatus permission="notifications" />
      <PrimerStatus permission="location" />
      <DebugSection defaultExpanded title="Engagement">
        <Note text="Shows what is due: an explained permission that was not allowed yet, then cards, rewards and offers. Not while something holds interruptions back." />
        <ActionRow
          actions={[
            { label: 'Discover', run: discover },
            { label: 'Status', run: tellStatus },
            { label: 'Ask for Contacts', run: explainContacts },
          ]}
        />
        <ActionRow
          actions={[
            { label: 'End Holds', run: endHolds },
            { label: 'Reset', run: resetEngagement },
          ]}
        />
      </DebugSection>
      <DebugSection defaultExpanded title="App update">
        <Note text="A required update can't be closed. A recommended one stays away for a week once it was." />
        <ActionRow
          actions={[
            { label: 'Force Update', run: () => announceUpdate('force') },
            { label: 'Recommended Update', run: () => announceUpdate('recommended') },
          ]}
        />
      </DebugSection>
    </DebugPage>
  );
}
