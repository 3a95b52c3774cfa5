import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { getValue, isError } from '@/core/util/objects';
import { links } from '@/platform/links';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';

const log = logger('pictureFailure');

/** What the phone keeps from the app for good; only its settings can change that. */
async function findBlocked(): Promise<'camera' | 'photos' | undefined> {
  const { permissionRepository } = getPartyServices();
  for (const feature of [PermissionFeature.CAMERA, PermissionFeature.PHOTOS] as const) {
    const { status } = await permissionRepository.checkPermission(feature);
    if (status === PermissionStatus.BLOCKED) return feature;
  }
  return undefined;
}

/** Tells why there is no new picture, and where that can be put right. */
export async function showPictureFailure(cause: unknown): Promise<void> {
  log.warn('No picture', {}, cause);
  if (getValue(cause, 'details.isTold') === true) return;
  const blocked = await findBlocked().catch((failure: unknown) => {
    log.warn('Permission check failed', {}, failure);
    return undefined;
  });
  if (!blocked) {
    await showErrorDialog({ message: isError(cause) ? cause.message : undefined, buttons: 'ok' });
    return;
  }
  const feature = translate(`permissions.features.${blocked}`);
  await showErrorDialog({
    title: translate('permissions.blocked.title', { feature }),
    message: translate('permissions.blocked.message', { feature }),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('permissions.openSettings'), onPress: () => void links.openAppSettings() },
    ],
  });
}
