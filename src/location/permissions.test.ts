import type { SystemPermissionStatus } from '@/platform/permissions/types';
import { standIns } from '@/platform/standIns';
import { checkCameraPermission, requestCameraPermission, requestLocationPermission } from './permissions';

afterEach(() => standIns.reset());

it.each<{ precise: SystemPermissionStatus; coarse: SystemPermissionStatus; expected: boolean }>([
  { precise: 'limited', coarse: 'blocked', expected: true },
  { precise: 'blocked', coarse: 'granted', expected: true },
  { precise: 'blocked', coarse: 'limited', expected: false },
  { precise: 'unavailable', coarse: 'granted', expected: false },
])('precise $precise, approximate $coarse: $expected', async ({ precise, coarse, expected }) => {
  standIns.setPermission('locationWhenInUse', precise);
  standIns.setPermission('locationCoarse', coarse);
  expect(await requestLocationPermission()).toBe(expected);
});

it('asks for the camera only when told to', async () => {
  standIns.answerPermission('camera', 'granted');
  expect(await checkCameraPermission()).toBe(false);
  expect(await requestCameraPermission()).toBe(true);
  expect(await checkCameraPermission()).toBe(true);
});
