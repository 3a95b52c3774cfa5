import { logger } from '@/core/log/logger';
import { permissions } from '@/platform/permissions';

const log = logger('Permissions');

/** Whether the app may read the position at all, exact or approximate. Never fails. */
export async function checkLocationPermission(): Promise<boolean> {
  try {
    const precise = await permissions.check('locationWhenInUse');
    if (precise === 'granted' || precise === 'limited') return true;
    if ((await permissions.check('locationCoarse')) !== 'granted') return false;
    log.debug('Location: Using approximate location (COARSE) instead of fine');
    return true;
  } catch {
    return false;
  }
}
