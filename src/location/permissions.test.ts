import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { SystemPermissionStatus } from '@/platform/permissions/types';
import { standIns } from '@/platform/standIns';
import {
  createPermissionRepositoryService,
  type PermissionRepositoryService,
} from '@/settings/permissions/permissionRepository';
import { checkCameraPermission, requestCameraPermission, requestLocationPermission } from './permissions';

let repository: PermissionRepositoryService;
const heard = jest.fn();

beforeEach(async () => {
  await openTestDatabase();
  const bus = new OrvikEventEmitter();
  repository = createPermissionRepositoryService(bus);
  await repository.waitForPendingBackgroundTasks();
  bus.on(Events.PERMISSION_REQUESTED, heard);
  heard.mockClear();
  const remoteService = { call: async () => ({}) };
  setPartyServices({ permissionRepository: repository, remoteService } as unknown as PartyServices);
});
afterEach(async () => {
  await repository.dispose();
  clearPartyServices();
  standIns.reset();
});

it.each<{ precise: SystemPermissionStatus; coarse: SystemPermissionStatus; expected: boolean }>([
  { precise: 'limited', coarse: 'blocked', expected: true },
  { precise: 'blocked', coarse: 'granted', expected: true },
  { precise: 'blocked', coarse: 'limited', expected: false },
])('precise $precise, approximate $coarse: $expected', async ({ precise, coarse, expected }) => {
  standIns.setPermission('locationWhenInUse', precise);
  standIns.setPermission('locationCoarse', coarse);
  expect(await requestLocationPermission()).toBe(expected);
});

it('asks for the camera only when told to, and tells everybody the answer', async () => {
  standIns.answerPermission('camera', 'granted');
  expect(await checkCameraPermission()).toBe(false);
  expect(heard).not.toHaveBeenCalled();
  expect(await requestCameraPermission()).toBe(true);
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ feature: 'camera', granted: true }));
  expect(await checkCameraPermission()).toBe(true);
  expect((await repository.findByFeature('camera'))?.status).toBe('allowed');
});

it('takes a phone that nobody is signed in on for a no', async () => {
  clearPartyServices();
  expect(await requestCameraPermission()).toBe(false);
});
