import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { PermissionModel } from '@/data/records/device/permission';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { PermissionModal, type PermissionModalProps } from './PermissionModal';

const repository = { requestPermission: jest.fn(), refreshPermissions: jest.fn() };
let database: Database;

const store = (feature: PermissionFeature, status: PermissionStatus) =>
  database.write(() => {
    database.delete(database.objects('Permission'));
    PermissionModel.createPermission(database, feature, status);
  });

function show(props: PermissionModalProps): void {
  draw(<PermissionModal {...props} />, { database });
}
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

beforeEach(async () => {
  database = await openTestDatabase();
  await globalI18nManager.init();
  resetGlobalThrottle();
  repository.requestPermission.mockReset().mockResolvedValue(true);
  repository.refreshPermissions.mockReset().mockResolvedValue([]);
  setPartyServices({ permissionRepository: repository } as unknown as PartyServices);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

it('explains the permission and asks for it', async () => {
  show({ permission: 'location' });
  expect(screen.getByText('Location Required')).toBeTruthy();
  expect(
    screen.getByText('Enable Precise Location for place discovery, check-ins and smart sorting', { exact: true }),
  ).toBeTruthy();
  await press('Allow Location');
  expect(repository.requestPermission).toHaveBeenCalledWith('location');
});

it.each([
  { permission: 'camera', opened: 'app-settings:' },
  { permission: 'nfc', opened: 'intent:android.settings.NFC_SETTINGS' },
] as const)(
  'leads to the settings while $permission is blocked, and follows the answer from there',
  async ({ permission, opened }) => {
    store(permission, 'blocked');
    show({ permission });
    await press('Open Settings');
    expect(standIns.openedLinks).toEqual([opened]);

    repository.refreshPermissions.mockImplementation(async () => store(permission, 'allowed'));
    await act(async () => {
      standIns.sendToBackground();
      standIns.bringToForeground();
    });
    expect(repository.refreshPermissions).toHaveBeenCalledWith([permission]);
    expect(screen.getByRole('button', { name: /^Allow / })).toBeTruthy();
  },
);

it('says when more than the permission is needed', async () => {
  show({ permission: 'camera', widget: 'inventory-scanner' });
  expect(screen.getByText(/Additional access privileges may be required/)).toBeTruthy();
});
