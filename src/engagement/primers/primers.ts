/** Says what a permission is good for before the system asks for it: its own question can be asked only once. */
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { PermissionStatus } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { links } from '@/platform/links';
import { askInSheet } from '@/shared/ui/modals/askInSheet';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { type Explained, primerStates } from '../primerState';
import { EXPLANATIONS } from './explanations';
import { SheetQuestion } from './SheetQuestion';

const { ALLOWED, BLOCKED, DENIED, UNKNOWN } = PermissionStatus;
const REFUSED: readonly string[] = [BLOCKED, DENIED];
const log = logger('permissionPrimer');

export const isExplained = (permission: unknown): permission is Explained =>
  permission === 'notifications' || permission === 'location';

/** Whether the person has something to decide. A place finder may ask again for what was refused. */
export async function isPrimerNeeded(permission: Explained, isForced: boolean): Promise<boolean> {
  const { status } = await getPartyServices().permissionRepository.checkPermission(permission);
  const state = primerStates[permission];
  if (status === ALLOWED) {
    state.markCompleted();
    return false;
  }
  if (isForced) return true;
  return !state.isInCooldown() && (permission === 'notifications' || status === UNKNOWN);
}

/**
 * Whether the person has allowed it. Every other end counts as a no, also a visit to the settings, unless
 * `wasWithdrawn` says that something else took the question away.
 */
export async function explainPermission(permission: Explained, wasWithdrawn: () => boolean): Promise<boolean> {
  const state = primerStates[permission];
  try {
    const { permissionRepository } = getPartyServices();
    const isRefused = REFUSED.includes((await permissionRepository.checkPermission(permission)).status);
    const explanation = EXPLANATIONS[permission]();
    const question = isRefused ? { ...explanation, button: translate('permissions.openSettings') } : explanation;
    const isWanted = await askInSheet(SheetQuestion, question, { title: explanation.title, hideHandle: false });
    if (isWanted && isRefused) await links.openAppSettings();
    else if (isWanted && (await permissionRepository.requestPermission(permission))) {
      state.markCompleted();
      return true;
    }
  } catch (cause) {
    log.warn('Asking failed', { permission }, cause);
  }
  if (!wasWithdrawn()) state.recordDismissal();
  return false;
}

/** People know what a camera is for. */
export async function askForCamera(): Promise<void> {
  const { permissionRepository } = getPartyServices();
  const { status } = await permissionRepository.checkPermission('camera');
  if (status === ALLOWED) return;
  if (status !== BLOCKED) {
    await permissionRepository.requestPermission('camera');
    return;
  }
  const feature = translate('permissions.features.camera');
  const answer = await showSystemDialog({
    title: translate('permissions.titleTemplate', { feature }),
    message: translate('permissions.descriptions.camera'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('permissions.openSettings') },
    ],
  });
  if (answer === 1) await links.openAppSettings();
}
