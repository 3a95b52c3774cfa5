/**
 * What the signed-in mode begins when its first screen is drawn: the log of events, synchronisation,
 * the search index, put-off work and the search for something to engage the person with.
 */
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices, type PartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { DatabaseManager } from '@/data/database/manager';
import { FULL_SYNC_MODELS } from '@/data/database/syncCursors';
import { markFullSyncStarted } from '@/data/database/unsent';
import { setStoredActionsForSync } from '@/remote/api/replySync';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import type { SyncEngine } from '@/remote/sync/engine/engine';
import { getSyncEngine } from '@/remote/sync/models/models';
import type { Lifetime } from '../services/lifetime';
import { initImageWarmup, SpotlightService } from '../services/pending';
import { uploadKeptRecords } from '../upgrade/unsentUpload';

const EMITTER = 'bootstrapParty';
const AFTER_ONBOARDING_MS = 1000;
const AFTER_REINSTALL_MS = 2000;

const log = logger(EMITTER);

/** For work that reports its own failures, or whose next occasion makes them good. */
const begin = (work: Promise<unknown>): void => void work.catch(() => undefined);

/** A replaced database is filled again from the first record on. */
function beginFullSync(engine: SyncEngine): void {
  if (!DatabaseManager.upgradeOccurred) return;
  for (const model of FULL_SYNC_MODELS) engine.resetCursor(model);
  DatabaseManager.upgradeOccurred = false;
  begin(markFullSyncStarted());
  log.info('Schema upgrade: cursors reset, full sync will run');
}

function followRegions({ discoverService }: PartyServices, engine: SyncEngine, lifetime: Lifetime): void {
  const refresh = async (): Promise<void> => {
    try {
      discoverService.clearCache();
      engine.resetCursor('DiscoverMessage');
      await engine.sync('DiscoverMessage');
    } catch (cause) {
      log.debug('DiscoverMessage refresh failed', {}, cause);
    }
  };
  lifetime.atEnd(globalEventEmitter.on(Events.SETTINGS_REGIONS_UPDATED, refresh));
}

function scheduleDiscovery(isReinstall: boolean, lifetime: Lifetime): void {
  const discoverAfter = async (ms: number): Promise<void> => {
    await delay(ms, lifetime.signal);
    if (lifetime.isOver || !hasPartyServices()) return;
    await getPartyServices().engageService.nextEngage('*', { includeCards: true });
  };
  lifetime.atEnd(globalEventEmitter.once(Events.RECEPTION_COMPLETED, () => discoverAfter(AFTER_ONBOARDING_MS)));
  if (isReinstall) begin(discoverAfter(AFTER_REINSTALL_MS));
  else {
    const follow = () => discoverAfter(AFTER_REINSTALL_MS);
    lifetime.atEnd(globalEventEmitter.once(Events.APP_REINSTALL_AUTHENTICATED, follow));
  }
}

/** Settles when the records that an earlier database left have been sent, or can't be sent now. Never fails. */
export async function startBackground(
  services: PartyServices,
  lifetime: Lifetime,
  isReinstall: boolean,
): Promise<void> {
  try {
    services.appEventService.initialize();
    setStoredActionsForSync(services.actionService);
    lifetime.atEnd(() => setStoredActionsForSync(null));
    const engine = getSyncEngine();
    const uploaded = uploadKeptRecords(engine.getTransport(), lifetime.signal);
    beginFullSync(engine);
    followRegions(services, engine, lifetime);
    const { cardMasterRepository } = services;
    begin(SpotlightService.start({ cardMasterRepository }));
    begin(initImageWarmup({ cardMasterRepository }));
    begin(services.messageRepository.initialize());
    begin(services.contextDetectionService.initialize());
    begin(services.offerService.initialize());
    begin(DeferredOperationsService.initialize());
    scheduleDiscovery(isReinstall, lifetime);
    emitSystemEvent(Events.APP_READY, { timestamp: String(Date.now()), phase: 'party-phase3' }, undefined, EMITTER);
    await uploaded;
  } catch (cause) {
    log.debug('Background initialization encountered an error', {}, cause);
  }
}
