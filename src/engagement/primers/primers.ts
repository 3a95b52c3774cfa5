/** Says what a permission is good for before the system asks for it: its own question can be asked only once. */

import type { Asker } from '@/actions/asker';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { PermissionStatus } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { isAppAddress } from '@/core/settings/appAddresses';
import { getField } from '@/core/util/objects';
import { readAddress } from '@/platform/address';
import { links } from '@/platform/links';
import { openLink } from '@/shared/openLink';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { PermissionPrimerModal } from '../PermissionPrimerModal';
import { type Explained, primerStates } from '../primerState';

const { ALLOWED, BLOCKED, DENIED, UNKNOWN } = PermissionStatus;
const REFUSED: readonly string[] = [BLOCKED, DENIED];
const EMITTER = 'permissionPrimer';
const log = logger(EMITTER);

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
  return state.shouldShowPrimer() && (permission === 'notifications' || status === UNKNOWN);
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
    const isWanted = await new Promise<boolean>((resolve, reject) => {
      PermissionPrimerModal.show({
        permission,
        ctaMode: isRefused ? 'settings' : 'grant',
        onGrant: () => resolve(true),
        onDismiss: () => resolve(false),
      }).catch(reject);
    });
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

/** Whether the person has allowed it. They know what a camera is for. */
async function mayUseCamera(): Promise<boolean> {
  const { permissionRepository } = getPartyServices();
  const { status } = await permissionRepository.checkPermission('camera');
  if (status === ALLOWED) return true;
  if (status !== BLOCKED) return permissionRepository.requestPermission('camera');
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
  return false;
}

/** `resumeAction` says where the person wanted to go with it. A link into the app does there what `asker` may. */
export async function askForCamera(resumeAction?: unknown, asker?: Asker): Promise<void> {
  const payload = getField(resumeAction, 'payload', 'object');
  if (!(await mayUseCamera()) || !payload) return;
  const { route, screen, url } = payload;
  const link = !route && !screen && typeof url === 'string' ? readAddress(url) : undefined;
  if (link && isAppAddress(link)) await openLink(link, { asker });
  else globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { ...payload, asker }, EMITTER);
}
