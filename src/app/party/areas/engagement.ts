import { EngageActionCommand } from '@/actions/commands/engage/engageCommand';
import { Events } from '@/core/events/catalogue';
import { getPartyServices, type PartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { engagementCallbacks } from '@/engagement/answers';
import { createRegistrationHost } from '../../interim/registrationHost';
import type { Area, Mode } from './area';
import { engageService } from './coming/engagement';

const EMITTER = 'engagement';
const AFTER_ONBOARDING_MS = 1000;
const AFTER_REINSTALL_MS = 2000;

function present({ eventEmitter, ...services }: PartyServices): void {
  const navigation = {
    navigate: (route: string, params: object = {}) =>
      eventEmitter.emit(Events.NAVIGATION_REQUESTED, { route, params }, EMITTER),
    goBack: (): void => undefined,
    getCurrentRoute: () => 'unknown',
  };
  services.engageService.setPresenter({ navigation, callbacks: engagementCallbacks(services, eventEmitter) });
  services.engageService.start();
}

/** Looks for something to engage the person with, once they have had a look at their cards. */
function scheduleDiscovery(services: PartyServices, { signal, isReinstall }: Mode): () => void {
  const discoverAfter = async (ms: number): Promise<void> => {
    await delay(ms, signal);
    if (!signal.aborted) await services.engageService.nextEngage('*', { includeCards: true });
  };
  const { eventEmitter } = services;
  const stops = [eventEmitter.once(Events.RECEPTION_COMPLETED, () => discoverAfter(AFTER_ONBOARDING_MS))];
  if (isReinstall) discoverAfter(AFTER_REINSTALL_MS).catch(() => undefined);
  else stops.push(eventEmitter.once(Events.APP_REINSTALL_AUTHENTICATED, () => discoverAfter(AFTER_REINSTALL_MS)));
  return () => {
    for (const stop of stops) stop();
  };
}

export const engagement = {
  services: { engageService: () => engageService },
  begin: {
    ready: present,
    beforeScreens: () => {
      const host = createRegistrationHost();
      return () => host.dispose();
    },
    drawn: scheduleDiscovery,
    synced: async (services) => {
      await services.engageService.nextEngage('*', { includeCards: true });
    },
  },
  commands: { engage: () => new EngageActionCommand(getPartyServices) },
} satisfies Area;
