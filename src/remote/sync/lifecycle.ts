/**
 * Catches up when the app comes back, leaves, or finds the network again, without any screen
 * asking for it.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { syncTime } from '../api/clock';
import { NetworkMonitor } from '../network/networkMonitor';
import type { SyncEngine } from './engine/engine';
import { nextSyncTick } from './engine/pacing';
import { getBackgroundSyncModels } from './models/models';
import type { SyncOrchestrator } from './orchestrator';

const log = logger('SyncHelpers');

type Work = () => Promise<unknown>;

/** Services of higher floors, as far as they are used here. */
interface EntityServices {
  offerService: { cleanupOffers: Work };
  rewardService: { cleanupRewards: Work };
  messageService: { cleanupMessages: Work };
  actionService: { cleanupActions: Work };
  cardService: { refreshState: Work };
}

/** Runs all of it side by side and tells in one warning how much has failed. */
async function settleAll(warning: string, work: readonly Work[]): Promise<void> {
  const outcomes = await Promise.allSettled(work.map((run) => run()));
  const failed = outcomes.filter(({ status }) => status === 'rejected').length;
  if (failed > 0) log.warn(warning, { failed, total: work.length });
}

/** Removes what has served its time, and makes active what has come into it. */
async function refreshEntities(warning: string): Promise<void> {
  if (!hasPartyServices()) return;
  try {
    // The phone's clock may have been set meanwhile, and what is removed here never comes again.
    await syncTime();
  } catch (cause) {
    log.warn('entity.refresh.no_time', {}, cause);
    return;
  }
  if (!hasPartyServices()) return;
  const services: Partial<EntityServices> = getPartyServices();
  await settleAll(warning, [
    async () => services.offerService?.cleanupOffers(),
    async () => services.rewardService?.cleanupRewards(),
    async () => services.messageService?.cleanupMessages(),
    async () => services.actionService?.cleanupActions(),
    async () => services.cardService?.refreshState(),
  ]);
}

export const refreshEntityStates = (): Promise<void> => refreshEntities('entity.refresh.partial');
export const runBackgroundCleanup = (): Promise<void> => refreshEntities('background.cleanup.partial');

export const syncBackgroundResources = (engine: SyncEngine): Promise<void> =>
  settleAll(
    'background.sync.partial',
    getBackgroundSyncModels().map(
      ({ modelType }) =>
        () =>
          engine.sync(modelType, { background: true }),
    ),
  );

interface DeferredActions {
  processDeferredActions(): Promise<unknown>;
}
interface AppEvents {
  checkAndTriggerSync(reason: 'app_background'): Promise<unknown>;
}

/** The phone's own search, where it has one. */
interface SearchIndex {
  reconcileUrgentOnly(): Promise<unknown>;
}

/** Whatever goes wrong here is made good by the next occasion. */
const start = (work: Promise<unknown>): void => void work.catch(() => undefined);

export class AppLifecycleSyncCoordinator {
  private subscriptions: ReadonlyArray<() => void> = [];
  private isLeaving = false;

  constructor(
    private readonly orchestrator: SyncOrchestrator,
    private readonly actions: DeferredActions,
    private readonly appEvents: AppEvents,
    private readonly searchIndex?: SearchIndex,
  ) {}

  initialize(): void {
    this.cleanup();
    this.subscriptions = [
      globalEventEmitter.on(Events.APP_FOREGROUNDED, this.onForeground),
      globalEventEmitter.on(Events.NETWORK_ONLINE, this.onOnline),
      globalEventEmitter.on(Events.APP_BACKGROUNDED, this.onBackground),
    ];
  }

  cleanup(): void {
    for (const unsubscribe of this.subscriptions) unsubscribe();
    this.subscriptions = [];
  }

  private readonly onForeground = ({ networkAvailable }: { networkAvailable: boolean }): void => {
    if (!networkAvailable) return;
    start(this.actions.processDeferredActions());
    start(this.orchestrator.syncBackground());
    start(refreshEntityStates());
  };

  private readonly onOnline = (): void => {
    start(this.orchestrator.syncBackground());
    start(this.actions.processDeferredActions());
  };

  private readonly onBackground = (): void => {
    if (this.isLeaving) return;
    this.isLeaving = true;
    const end = (): void => {
      this.isLeaving = false;
    };
    this.leave().then(end, end);
  };

  private async leave(): Promise<void> {
    // The writes of the last touch come first. A pause would last until the app is back: its timers rest now.
    await nextSyncTick();
    await this.appEvents.checkAndTriggerSync('app_background').catch(() => undefined);
    if (!NetworkMonitor.isNetworkAvailable()) return;
    await this.orchestrator.syncBackground();
    if (this.searchIndex) start(this.searchIndex.reconcileUrgentOnly());
  }
}
