/** What the signed-in mode begins when its first screen is drawn: the log of events, synchronisation, put-off work. */
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import { FULL_SYNC_MODELS } from '@/data/database/syncCursors';
import { markFullSyncStarted } from '@/data/database/unsent';
import { setStoredActionsForSync } from '@/remote/api/replySync';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import type { SyncEngine } from '@/remote/sync/engine/engine';
import { getSyncEngine } from '@/remote/sync/models/models';
import type { Lifetime } from '../services/lifetime';
import { uploadKeptRecords } from '../upgrade/unsentUpload';
import { beginAreas, type ModeStart } from './areas/begin';

const EMITTER = 'bootstrapParty';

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
      engine.resetCursor('DiscoverMessage');
      await discoverService.refresh();
    } catch (cause) {
      log.debug('DiscoverMessage refresh failed', {}, cause);
    }
  };
  lifetime.atEnd(globalEventEmitter.on(Events.SETTINGS_REGIONS_UPDATED, refresh));
}

/** Settles when the records that an earlier database left have been sent, or can't be sent now. Never fails. */
export async function startBackground(services: PartyServices, start: ModeStart): Promise<void> {
  const { lifetime } = start;
  try {
    services.appEventService.initialize();
    setStoredActionsForSync(services.actionService);
    lifetime.atEnd(() => setStoredActionsForSync(null));
    const engine = getSyncEngine();
    const uploaded = uploadKeptRecords(engine.getTransport(), lifetime.signal);
    beginFullSync(engine);
    followRegions(services, engine, lifetime);
    void beginAreas('drawn', start, services);
    begin(DeferredOperationsService.initialize());
    emitSystemEvent(Events.APP_READY, { timestamp: String(Date.now()), phase: 'party-phase3' }, undefined, EMITTER);
    await uploaded;
  } catch (cause) {
    log.debug('Background initialization encountered an error', {}, cause);
  }
}
