/** The signed-in mode's way to its first screen, and what begins once that is shown. */

import { initializeErrorHandler } from '@/core/errors/errorHandler';
import { globalEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { getCountry, setupLocaleChangeListener } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices, type PartyServices } from '@/core/services';
import { getSyncConfig } from '@/core/settings/baseSettings';
import { CURRENT_SCHEMA_VERSION, DatabaseManager } from '@/data/database/manager';
import { initializeStore } from '@/data/store/store';
import { initializeLocationMonitoring } from '@/location/countryMonitor';
import type { Database } from '@/platform/database/types';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { adoptResidence } from '@/remote/sync/models/strategies';
import {
  getInstallationContext,
  initializeInstallationRegions,
  setupInstallationContextSync,
} from '@/settings/installation/context';
import { initializePermissions } from '@/settings/permissions/prompts';
import { cleanupUIEventListeners, initializeUIEventListeners } from '@/shared/ui/listener/uiEventListener';
import { backgroundTaskManager, initializeBackgroundTasks } from '../background/tasks';
import { ERROR_HANDLING } from '../failures';
import type { Lifetime } from '../services/lifetime';
import { executePostAuthUpgrade } from '../upgrade/postAuthUpgrade';
import { getVersionTracker, type VersionInfo } from '../upgrade/versions';
import { beginAreas, type ModeStart } from './areas/begin';
import { modals } from './areas/list';
import { bootstrapParty, getPendingUpgradeUpload, takeScreens } from './bootstrap';
import { triggerPartySyncPhases } from './syncPhases';

const log = logger('PartyApp');

interface PartyStart extends ModeStart {
  readonly database: Database;
  readonly services: PartyServices;
}

async function openDatabase(): Promise<Database> {
  try {
    return await DatabaseManager.initialize();
  } catch (cause) {
    log.error('PartyApp: Database initialization failed', cause);
    throw cause;
  }
}

async function buildServices(isReinstall: boolean): Promise<PartyServices> {
  await NetworkMonitor.initialize();
  const services = await bootstrapParty({ isReinstall });
  void services.installationRepository.startAppStateMonitoring();
  return services;
}

export async function startParty(lifetime: Lifetime, isReinstall: boolean, isNewSignIn = false): Promise<PartyStart> {
  const database = await openDatabase();
  try {
    const services = await buildServices(isReinstall);
    const start = { database, services, lifetime, isReinstall, isNewSignIn };
    await takeScreens(lifetime);
    if (lifetime.isOver) return start;
    initializeUIEventListeners(modals);
    lifetime.atEnd(cleanupUIEventListeners);
    await Promise.all([globalI18nManager.init(), initializeStore(), beginAreas('beforeScreens', start, services)]);
    return start;
  } catch (cause) {
    log.error('PartyApp: Bootstrap failed', cause);
    throw cause;
  }
}

/** The system's runs are set up once a process, and ask for the service of whoever is signed in by then. */
const storedActions = {
  processDeferredActions: async (): Promise<number> =>
    hasPartyServices() ? getPartyServices().actionService.processDeferredActions() : 0,
};

/** Nobody waits for these, and none holds up another. */
function startUpkeep(services: PartyServices, versionInfo: VersionInfo): void {
  const { installationRepository, locationService, personService } = services;
  const { isFirstLaunch } = versionInfo;
  const { minInterval } = getSyncConfig().backgroundFetch;
  const steps: ReadonlyArray<() => unknown> = [
    () => initializeErrorHandler(ERROR_HANDLING),
    () => getVersionTracker(globalEventEmitter).trackSchemaVersion(CURRENT_SCHEMA_VERSION),
    () =>
      executePostAuthUpgrade({ versionInfo, personId: personService.getPersonId(), eventEmitter: globalEventEmitter }),
    setupInstallationContextSync,
    setupLocaleChangeListener,
    adoptResidence,
    () => initializeLocationMonitoring(getCountry(), locationService),
    initializeInstallationRegions,
    getInstallationContext,
    () => initializePermissions({ isFirstLaunch }),
    () =>
      backgroundTaskManager.isInitialized ||
      initializeBackgroundTasks(
        { minimumFetchInterval: minInterval, stopOnTerminate: false, startOnBoot: true, enableHeadless: true },
        storedActions,
      ),
    () => installationRepository.refreshAppList(),
    () => installationRepository.refreshCapabilities(),
  ];
  for (const step of steps) {
    const run = async (): Promise<unknown> => step();
    run().catch((cause: unknown) => log.warn('A step after the start failed', {}, cause));
  }
}

/** Brings the person's data up to date, after what an earlier database left has been uploaded. */
export async function goOn(start: PartyStart, versionInfo: VersionInfo): Promise<void> {
  const { services } = start;
  // Taken before the wait: after a sign-out there would be another one, for nobody.
  const engine = getSyncEngine();
  startUpkeep(services, versionInfo);
  void beginAreas('settled', start, services);
  try {
    await getPendingUpgradeUpload();
    await triggerPartySyncPhases(services, engine, () => void beginAreas('synced', start, services));
  } catch (cause) {
    log.error('Phase 3+ initialization failed', cause);
  }
}
