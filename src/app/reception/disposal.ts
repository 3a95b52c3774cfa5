import { ErrorHandler } from '@/core/errors/errorHandler';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearReceptionServices, getReceptionServices, hasReceptionServices } from '@/core/services';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { disposeServices, runAll } from '../services/lifetime';
import { resetReceptionBootstrap } from './bootstrap';

/** The end of the mode before sign-in: its services, then what the next mode starts anew. */
export async function disposeReceptionServices(): Promise<void> {
  if (!hasReceptionServices()) return;
  disposeServices(Object.values(getReceptionServices()), 'Failed to dispose Reception service');
  try {
    await runAll([
      () => globalI18nManager.dispose(),
      () => NetworkMonitor.cleanup(),
      () => getUploadQueue().dispose(),
      () => ErrorHandler.dispose(),
      resetReceptionBootstrap,
    ]);
  } finally {
    clearReceptionServices();
  }
}
