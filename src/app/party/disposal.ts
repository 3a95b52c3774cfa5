/**
 * The end of the signed-in mode: first what its areas have begun, then its services, then what the process has
 * only one of and the next mode starts anew. The order matters, and no step may keep the others from running:
 * what one person's mode leaves behind would go on working for the next person.
 */
import { ErrorHandler } from '@/core/errors/errorHandler';
import { clearPartyServices, getPartyServices, hasPartyServices } from '@/core/services';
import { disposeNavigationService } from '@/location/navigation';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { resetCapabilitiesCache } from '@/settings/installation/facts';
import { disposeServices, runAll } from '../services/lifetime';
import { resetPartyBootstrap } from './bootstrap';

const disposePartySingletons = (): Promise<void> =>
  runAll([
    resetSyncEngine,
    resetSyncOrchestrator,
    resetCapabilitiesCache,
    () => DeferredOperationsService.cleanup(),
    () => DeferredOperationsService.clearAll(),
    () => getUploadQueue().dispose(),
    () => ErrorHandler.dispose(),
    disposeNavigationService,
  ]);

export async function disposePartyServices(): Promise<void> {
  if (!hasPartyServices()) return resetPartyBootstrap();
  const services = Object.values(getPartyServices());
  try {
    await runAll([
      resetPartyBootstrap,
      () => disposeServices(services, 'Failed to dispose Party service'),
      disposePartySingletons,
    ]);
  } finally {
    clearPartyServices();
  }
}
