import { act, fireEvent, screen } from '@testing-library/react-native';
import { crashReporter } from '@/core/crash/crashReporter';
import { globalI18nManager } from '@/core/i18n/manager';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { CameraCapture } from './CameraCapture';

const given = { title: 'Take a photo', firstSide: 'back', onPhoto: jest.fn(), onFailure: jest.fn() } as const;

beforeAll(() => globalI18nManager.init());
afterEach(() => {
  resetGlobalThrottle();
  standIns.reset();
  jest.restoreAllMocks();
});

async function openCamera(status: PermissionStatus, onClose = jest.fn()) {
  const database = await openTestDatabase();
  const now = new Date();
  const permission = {
    id: 'p',
    feature: PermissionFeature.CAMERA,
    status,
    lastChecked: now.toISOString(),
    createdAt: now,
    modifiedAt: now,
  };
  database.write(() => database.create('Permission', permission, 'all'));
  draw(<CameraCapture {...given} onClose={onClose} />, { database });
  await act(async () => undefined);
  return onClose;
}

it('says what it lacks when the person has taken back their permission, and can be left', async () => {
  const onClose = await openCamera(PermissionStatus.BLOCKED);
  screen.getByText('Please allow access to the camera to continue.');
  expect(screen.queryByRole('button', { name: 'Take photo' })).toBeNull();
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  expect(onClose).toHaveBeenCalledTimes(1);
});

it('leaves a trace of all that a crash in the camera could follow, by the number of the camera', async () => {
  const left = jest.spyOn(crashReporter, 'breadcrumb');
  await openCamera(PermissionStatus.ALLOWED);
  screen.getByRole('button', { name: 'Take photo' });
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  screen.unmount();
  const events = left.mock.calls.map(([event]) => event.replace('Camera ', ''));
  const live = ['mount', 'device resolved', 'initialized', 'session started', 'preview started', 'close requested'];
  expect(events.slice(0, live.length).sort()).toEqual([...live].sort());
  expect(events.slice(live.length).sort()).toEqual(['preview stopped', 'session stopped', 'unmount']);
  expect(new Set(left.mock.calls.map(([, facts]) => facts?.seq)).size).toBe(1);
});
