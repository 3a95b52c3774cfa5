/** Has the app look for something to interrupt the person with, also for an update that doesn't exist. */
import { app } from '@/core/device/deviceFacts';
import { messageOf } from '@/core/errors/caught';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, Note } from '../parts/frame';

const LATEST = '99.0.0';

const discover = () =>
  attempt(
    async () => {
      const { success, reason } = await getPartyServices().engageService.nextEngage('*', { includeCards: true });
      if (!success) tell('Nothing is shown', reason ?? 'Nothing is due');
    },
    'Error',
    messageOf,
  );

function announceUpdate(type: 'force' | 'recommended'): Promise<void> {
  const minimum = type === 'force' ? { minimum: LATEST } : {};
  globalEventEmitter.emit(
    Events.UPDATE_AVAILABLE,
    { type, current: app.version, latest: LATEST, ...minimum },
    'PrimerTab',
  );
  return discover();
}

export function PrimerTab() {
  return (
    <DebugPage>
      <DebugSection title="Engagement">
        <Note text="Shows what is due: an explained permission that was not allowed yet, then cards, rewards and offers. Not while something holds interruptions back." />
        <ActionRow actions={[{ label: 'Discover', run: discover }]} />
      </DebugSection>
      <DebugSection title="App update">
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
