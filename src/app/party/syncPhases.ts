/**
 * Brings the person's records up to date when the first screen stands: first what the wallet shows
 * the cards with, then what hangs off them.
 */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import type { SyncEngine } from '@/remote/sync/engine/engine';
import type { SyncModel } from '@/remote/sync/models/models';
import { getPlaceSyncCoordinator } from '@/remote/sync/models/places';

const EMITTER = 'SyncPhases';
const WALLET: readonly SyncModel[] = ['Settings', 'CardMaster', 'Card', 'Person', 'UserSettings'];
const CONTENT: readonly SyncModel[] = [
  'Offer',
  'Reward',
  'Message',
  'WidgetData',
  'Action',
  'DiscoverMessage',
  'Merchant',
];

const log = logger(EMITTER);

type SyncedServices = Pick<PartyServices, 'personService' | 'personRepository' | 'actionService'>;

/** Never fails. Ends without a word when the person signs out: what follows would be for somebody else. */
export async function triggerPartySyncPhases(
  services: SyncedServices,
  engine: SyncEngine,
  onSynced: () => void,
): Promise<void> {
  const phase = 'high-priority-sync';
  const announce = (event: string, data: object): void => emitSystemEvent(event, data, undefined, EMITTER);
  const getPersonId = (): string => services.personRepository.getPerson()?.id ?? services.personService.getPersonId();
  const syncAll = (models: readonly SyncModel[]) => Promise.all(models.map((model) => engine.sync(model)));
  let isRestored = false;
  if (engine.disposed) return;
  try {
    announce(Events.PARTY_CARD_RESTORATION_STARTED, { phase });
    await syncAll(WALLET);
    if (engine.disposed) return;
    log.info('Phase 1 complete', { models: WALLET });
    isRestored = true;
    announce(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: getPersonId(), phase });
    services.actionService
      .processDeferredActions()
      .catch((cause: unknown) => log.debug('Deferred actions failed (non-fatal)', {}, cause));

    await syncAll(CONTENT);
    if (engine.disposed) return;
    log.info('Phase 2 complete', { models: CONTENT });
    onSynced();

    await getPlaceSyncCoordinator(engine).sync();
    log.info('All sync phases complete');
  } catch (cause) {
    if (engine.disposed) return;
    log.debug('Sync phase failed (non-fatal)', {}, cause);
    if (isRestored) return;
    announce(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: getPersonId(), phase, failed: true });
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Also when it failed. */
    [Events.PARTY_CARD_RESTORATION_COMPLETED]: { personId: string; phase?: string; failed?: boolean };
  }
}
