/** Asks for the camera before a screen gives way to the scanner. */
import { translate } from '@/core/i18n/translate';
import { PermissionFeature, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { links } from '@/platform/links';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

const { CAMERA } = PermissionFeature;

/** Says why the scanner stays closed, and where that can be changed. Nobody waits for it. */
export function explainRefusedCamera(isBlocked: boolean): void {
  const feature = translate('permissions.features.camera');
  void showSystemDialog({
    title: translate(isBlocked ? 'permissions.blocked.title' : 'permissions.titleTemplate', { feature }),
    message: isBlocked
      ? translate('permissions.blocked.message', { feature })
      : translate('permissions.cameraScanMessage'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('permissions.openSettings'), onPress: () => void links.openAppSettings() },
    ],
  });
}

/** Whether the scanner may open. When not, the person has been told. */
export async function scannerBeforeNavigate(): Promise<boolean> {
  const { permissionRepository } = getPartyServices();
  if (PermissionStatusUtils.isGranted((await permissionRepository.checkPermission(CAMERA)).status)) return true;
  if (await permissionRepository.requestPermission(CAMERA)) return true;
  const { status } = await permissionRepository.checkPermission(CAMERA);
  explainRefusedCamera(PermissionStatusUtils.isBlocked(status));
  return false;
}
