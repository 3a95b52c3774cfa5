/**
 * The end of each mode: first its services, then what the process has only one of and the next
 * mode starts anew. The order matters, and no step may keep the others from running: what one
 * person's mode leaves behind would go on working for the next person.
 */
import { ErrorHandler } from '@/core/errors/errorHandler';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import {
  clearPartyServices,
  clearReceptionServices,
  getPartyServices,
  getReceptionServices,
  hasPartyServices,
  hasReceptionServices,
} from '@/core/services';
import { disposeNavigationService } from '@/location/navigation';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { resetCapabilitiesCache } from '@/settings/installation/facts';
import { resetPartyBootstrap } from '../party/bootstrap';
import { resetReceptionBootstrap } from '../reception/bootstrap';
import { disposeServices, runAll } from './lifetime';
import {
  cancelAllReminders,
  cleanupNotificationEventListeners,
  disposeCommerceServices,
  disposeSharingServices,
  notificationManager,
  resetNotificationPayloadHandler,
  resetWidgetService,
} from './pending';

const log = logger('ServiceDisposal');

/** For steps whose failure the caller need not know of. */
const tolerated = (failureMessage: string, step: () => unknown) => async (): Promise<void> => {
  try {
    await step();
  } catch (cause) {
    log.warn(failureMessage, {}, cause);
  }
};

async function endNotifications(): Promise<void> {
  if (notificationManager.isInitialized) await cancelAllReminders(notificationManager);
  await notificationManager.cleanup();
}

const disposePartySingletons = (): Promise<void> =>
  runAll([
    resetPartyBootstrap,
    tolerated('Failed to dispose commerce services', disposeCommerceServices),
    tolerated('Failed to dispose sharing services', disposeSharingServices),
    resetSyncEngine,
    resetSyncOrchestrator,
    resetWidgetService,
    resetCapabilitiesCache,
    () => DeferredOperationsService.cleanup(),
    () => DeferredOperationsService.clearAll(),
    () => getUploadQueue().dispose(),
    () => ErrorHandler.dispose(),
    tolerated('Failed to cleanup NotificationManager during party dispose', endNotifications),
    tolerated('Failed to reset notification payload handler', resetNotificationPayloadHandler),
    disposeNavigationService,
  ]);

const disposeReceptionSingletons = (): Promise<void> =>
  runAll([
    () => globalI18nManager.dispose(),
    () => NetworkMonitor.cleanup(),
    () => getUploadQueue().dispose(),
    () => ErrorHandler.dispose(),
    cleanupNotificationEventListeners,
    resetReceptionBootstrap,
  ]);

export async function disposeReceptionServices(): Promise<void> {
  if (!hasReceptionServices()) return;
  disposeServices(Object.values(getReceptionServices()), 'Failed to dispose Reception service');
  try {
    await disposeReceptionSingletons();
  } finally {
    clearReceptionServices();
  }
}

export async function disposePartyServices(): Promise<void> {
  if (!hasPartyServices()) return resetPartyBootstrap();
  disposeServices(Object.values(getPartyServices()), 'Failed to dispose Party service');
  try {
    await disposePartySingletons();
  } finally {
    clearPartyServices();
  }
}
