import { getPartyServices, hasPartyServices } from '@/core/services';
import { getField } from '@/core/util/objects';

/** The person's own choice goes before that of the app's settings. */
export function isScannerOffered(): boolean {
  // The last frame of a sign-out is drawn without them.
  if (!hasPartyServices()) return false;
  const { settingsService } = getPartyServices();
  const own = settingsService.getUser('scan');
  return typeof own === 'boolean' ? own : getField(settingsService.getApp('preference'), 'scan', 'flag') === true;
}
