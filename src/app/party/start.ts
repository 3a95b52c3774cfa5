/** The signed-in mode's way to its first screen, and what begins once that is shown. */

import { resumePhotoUploads } from '@/cards/images/photoUploads';
import { followDeletionRequests } from '@/cards/list/behaviour/deletionRequests';
import { setCardPictureEditor } from '@/cards/pictureEditor';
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
import { trackAppLaunch } from '../background/launchReport';
import { backgroundTaskManager, initializeBackgroundTasks } from '../background/tasks';
import { ERROR_HANDLING } from '../failures';
import { chooseCardPicture } from '../interim/pictureEditor';
import type { Lifetime } from '../services/lifetime';
import {
  cleanupStalePendingPayments,
  initialUrlPromise,
  initReminders,
  notificationManager,
  registerPaymentRedirectFallback,
  startDeepLinkProcessing,
} from '../services/pending';
import { VersionTracker } from '../upgrade/versions';
import { connectAppletLibrary } from './applets';
import { bootstrapParty, getPendingUpgradeUpload } from './bootstrap';
import { modals } from './modals';
import { triggerPartySyncPhases } from './syncPhases';

const log = logger('PartyApp');

interface PartyStart {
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
  // A link that launched the app is known before the first screen, which it may keep covered.
  const [services] = await Promise.all([bootstrapParty({ isReinstall }), initialUrlPromise]);
  void services.installationRepository.startAppStateMonitoring();
  return services;
}

function followLinks(services: PartyServices, lifetime: Lifetime): void {
  try {
    lifetime.atEnd(startDeepLinkProcessing(services));
  } catch (cause) {
    log.debug('[DEEPLINK] PartyApp: startDeepLinkProcessing() error', {}, cause);
  }
}

export async function startParty(lifetime: Lifetime, isReinstall: boolean): Promise<PartyStart> {
  const database = await openDatabase();
  try {
    const services = await buildServices(isReinstall);
    if (lifetime.isOver) return { database, services };
    initializeUIEventListeners(modals);
    setCardPictureEditor(chooseCardPicture);
    lifetime.atEnd(
      cleanupUIEventListeners,
      followDeletionRequests(),
      connectAppletLibrary(services),
      registerPaymentRedirectFallback(services.eventEmitter, services.remoteService),
    );
    cleanupStalePendingPayments();
    followLinks(services, lifetime);
    await Promise.all([globalI18nManager.init(), initializeStore()]);
    return { database, services };
  } catch (cause) {
    log.error('PartyApp: Bootstrap failed', cause);
    throw cause;
  }
}

async function startNotifications(services: PartyServices): Promise<void> {
  try {
    await notificationManager.initialize();
    initReminders(services, notificationManager);
  } catch (cause) {
    log.error('Failed to initialize notification system:', cause);
  }
  await trackAppLaunch();
}

/** The system's runs are set up once a process, and ask for the service of whoever is signed in by then. */
const storedActions = {
  processDeferredActions: async (): Promise<number> =>
    hasPartyServices() ? getPartyServices().actionService.processDeferredActions() : 0,
};

/** Nobody waits for these, and none holds up another. */
function startUpkeep(services: PartyServices, isFirstLaunch: boolean): void {
  const { installationRepository, locationService } = services;
  const { minInterval } = getSyncConfig().backgroundFetch;
  const steps: ReadonlyArray<() => unknown> = [
    () => initializeErrorHandler(ERROR_HANDLING),
    () => new VersionTracker(globalEventEmitter).trackSchemaVersion(CURRENT_SCHEMA_VERSION),
    setupInstallationContextSync,
    setupLocaleChangeListener,
    adoptResidence,
    () => initializeLocationMonitoring(getCountry(), locationService),
    initializeInstallationRegions,
    getInstallationContext,
    () => initializePermissions({ isFirstLaunch }),
    () => startNotifications(services),
    () =>
      backgroundTaskManager.isInitialized ||
      initializeBackgroundTasks(
        { minimumFetchInterval: minInterval, stopOnTerminate: false, startOnBoot: true, enableHeadless: true },
        storedActions,
      ),
    resumePhotoUploads,
    () => installationRepository.refreshAppList(),
    () => installationRepository.refreshCapabilities(),
  ];
  for (const step of steps) {
    const run = async (): Promise<unknown> => step();
    run().catch((cause: unknown) => log.warn('A step after the start failed', {}, cause));
  }
}

/** Brings the person's data up to date, after what an earlier database left has been uploaded. */
export async function goOn({ services }: PartyStart, isFirstLaunch: boolean): Promise<void> {
  // Taken before the wait: after a sign-out there would be another one, for nobody.
  const engine = getSyncEngine();
  startUpkeep(services, isFirstLaunch);
  try {
    await getPendingUpgradeUpload();
    await triggerPartySyncPhases(services, engine);
  } catch (cause) {
    log.error('Phase 3+ initialization failed', cause);
  }
}
