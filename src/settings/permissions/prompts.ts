import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { CRITICAL_PERMISSIONS } from '@/core/permissions/vocabulary';
import { getPartyServices, hasPartyServices } from '@/core/services';

const log = logger('permissions');

/**
 * Reads the system's answers again at the start of the signed-in mode: all of them on the first
 * launch, later only those that everything depends on. Nobody waits for it.
 */
export function initializePermissions({ isFirstLaunch = false }: { isFirstLaunch?: boolean } = {}): void {
  void refresh(isFirstLaunch).catch((cause: unknown) => log.debug('Start-up refresh failed', {}, cause));
}

async function refresh(isFirstLaunch: boolean): Promise<void> {
  if (!hasPartyServices()) return;
  const { permissionRepository } = getPartyServices();
  if (!permissionRepository) return;
  await permissionRepository.refreshPermissions(isFirstLaunch ? undefined : CRITICAL_PERMISSIONS);
  emitSystemEvent(Events.PERMISSIONS_UPDATED, {});
}
