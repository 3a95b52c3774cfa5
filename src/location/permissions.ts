/** What the app may find out by itself or must ask the person for. Nothing here fails: a failure counts as a no. */
import { logger } from '@/core/log/logger';
import { permissions } from '@/platform/permissions';
import type { SystemPermissionStatus } from '@/platform/permissions/types';

const log = logger('Permissions');

const isGiven = (status: SystemPermissionStatus): boolean => status === 'granted' || status === 'limited';

const isTrue = (answer: Promise<boolean>): Promise<boolean> => answer.catch(() => false);

async function askForPosition(): Promise<boolean> {
  const precise = await permissions.request('locationWhenInUse');
  if (isGiven(precise)) return true;
  if (precise === 'unavailable' || (await permissions.request('locationCoarse')) !== 'granted') return false;
  log.debug('Location: Granted approximate location (COARSE) after fine location denied');
  return true;
}

/** Asks for the exact position, and when that is refused, for the approximate one. */
export const requestLocationPermission = (): Promise<boolean> => isTrue(askForPosition());

export const checkCameraPermission = (): Promise<boolean> => isTrue(permissions.check('camera').then(isGiven));

export const requestCameraPermission = (): Promise<boolean> => isTrue(permissions.request('camera').then(isGiven));
