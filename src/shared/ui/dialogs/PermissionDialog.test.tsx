import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PermissionStatus } from '@/core/permissions/vocabulary';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { PermissionModel } from '@/data/records/device/permission';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { PermissionDialog, type PermissionDialogOptions } from './PermissionDialog';

let database: Database;
const repository = {
  checkPermission: jest.fn(async () => ({ status: 'unknown' })),
  requestPermission: jest.fn(),
  refreshPermissions: jest.fn(),
};

const store = (status: PermissionStatus) =>
  database.write(() => {
    database.delete(database.objects('Permission'));
    PermissionModel.createPermission(database, 'camera', status);
  });
const ask = (options?: PermissionDialogOptions) => startShowing(() => PermissionDialog.show('camera', options));
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

beforeEach(async () => {
  database = await openTestDatabase();
  await globalI18nManager.init();
  resetGlobalThrottle();
  setPartyServices({ permissionRepository: repository } as unknown as PartyServices);
  draw(null, { database });
});
afterEach(() => {
  clearPartyServices();
  jest.clearAllMocks();
  standIns.reset();
});

it.each([
  { granted: true, status: 'allowed' },
  { granted: false, status: 'denied' },
] as const)('answers with what the system was told: $status', async ({ granted, status }) => {
  repository.requestPermission.mockImplementation(async () => {
    store(status);
    return granted;
  });
  const onDismiss = jest.fn();
  const { answer } = await ask({ mode: 'rationale', onDismiss });
  await press('Turn on');
  expect(await answer).toEqual({ granted, dismissed: false, status });
  expect(onDismiss).toHaveBeenCalledTimes(1);
});

it('leads to the settings while the permission is blocked, and closes when it was given there', async () => {
  store('blocked');
  const { answer } = await ask();
  await press('Open Settings');
  expect(standIns.openedLinks).toEqual(['app-settings:']);

  repository.refreshPermissions.mockImplementation(async () => store('allowed'));
  await act(async () => {
    standIns.sendToBackground();
    standIns.bringToForeground();
  });
  expect(await answer).toEqual({ granted: true, dismissed: false, status: 'allowed' });
  expect(repository.requestPermission).not.toHaveBeenCalled();
});

it('asks nothing of the system when the reason was shown for a permission out of reach', async () => {
  repository.checkPermission.mockResolvedValueOnce({ status: 'unavailable' });
  await ask({ mode: 'rationale' });
  await press('Turn on');
  expect(standIns.openedLinks).toEqual(['app-settings:']);
  expect(repository.requestPermission).not.toHaveBeenCalled();
});

it.each([
  { way: 'its button', close: () => press('Not now') },
  { way: 'the way back', close: () => act(async () => void standIns.pressBack()) },
])('is dismissed by $way', async ({ close }) => {
  const { answer } = await ask({ dismissable: true });
  await close();
  expect(await answer).toEqual({ granted: false, dismissed: true, status: 'unknown' });
});
