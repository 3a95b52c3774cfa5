/**
 * The end of the signed-in mode: first its services, then what the process has only one of and
 * the next mode starts anew. The order matters, and no step may keep the others from running:
 * what one person's mode leaves behind would go on working for the next person.
 */
import { ErrorHandler } from '@/core/errors/errorHandler';
import { logger } from '@/core/log/logger';
import { clearPartyServices, getPartyServices, hasPartyServices } from '@/core/services';
import { disposeNavigationService } from '@/location/navigation';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { resetCapabilitiesCache } from '@/settings/installation/facts';
import { disposeServices, runAll } from '../services/lifetime';
import {
  cancelAllReminders,
  disposeCommerceServices,
  disposeSharingServices,
  notificationManager,
  resetNotificationPayloadHandler,
} from '../services/pending';
import { resetPartyBootstrap } from './bootstrap';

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
    resetCapabilitiesCache,
    () => DeferredOperationsService.cleanup(),
    () => DeferredOperationsService.clearAll(),
    () => getUploadQueue().dispose(),
    () => ErrorHandler.dispose(),
    tolerated('Failed to cleanup NotificationManager during party dispose', endNotifications),
    tolerated('Failed to reset notification payload handler', resetNotificationPayloadHandler),
    disposeNavigationService,
  ]);

export async function disposePartyServices(): Promise<void> {
  if (!hasPartyServices()) return resetPartyBootstrap();
  disposeServices(Object.values(getPartyServices()), 'Failed to dispose Party service');
  try {
    await disposePartySingletons();
  } finally {
    clearPartyServices();
  }
}
