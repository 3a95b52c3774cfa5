/** What the app may find out by itself or must ask the person for. Nothing here fails: a failure counts as a no. */
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { permissions } from '@/platform/permissions';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';

/** As the app asks everywhere: nothing pops up over the question, and whoever needs the answer hears it. */
async function ask(feature: PermissionFeature): Promise<boolean> {
  try {
    return await getPartyServices().permissionRepository.requestPermission(feature);
  } catch {
    return false;
  }
}

/** The approximate position will do. */
export const requestLocationPermission = async (): Promise<boolean> =>
  (await ask(PermissionFeature.LOCATION)) || checkLocationPermission();

export const checkCameraPermission = (): Promise<boolean> =>
  permissions.check('camera').then(
    (status) => status === 'granted' || status === 'limited',
    () => false,
  );

export const requestCameraPermission = (): Promise<boolean> => ask(PermissionFeature.CAMERA);
