import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { settled } from '@/core/testing/until';
import { initializePermissions } from './prompts';

const refreshPermissions = jest.fn();
const updated = jest.fn();
let stop: () => void;

beforeEach(() => {
  refreshPermissions.mockReset().mockResolvedValue([]);
  updated.mockReset();
  stop = globalEventEmitter.on(Events.PERMISSIONS_UPDATED, updated);
});
afterEach(() => {
  stop();
  clearPartyServices();
});

it.each([
  { isFirstLaunch: true, features: undefined },
  { isFirstLaunch: false, features: ['notifications', 'biometrics'] },
])('reads $features at a start with isFirstLaunch $isFirstLaunch', async ({ isFirstLaunch, features }) => {
  setPartyServices({ permissionRepository: { refreshPermissions } } as unknown as PartyServices);
  initializePermissions({ isFirstLaunch });
  await settled();
  expect(refreshPermissions).toHaveBeenCalledWith(features);
  expect(updated).toHaveBeenCalledTimes(1);
});

it('does nothing before sign-in, and says nothing after a failure', async () => {
  initializePermissions();
  await settled();
  refreshPermissions.mockRejectedValue(new Error('closed'));
  setPartyServices({ permissionRepository: { refreshPermissions } } as unknown as PartyServices);
  initializePermissions();
  await settled();
  expect(refreshPermissions).toHaveBeenCalledTimes(1);
  expect(updated).not.toHaveBeenCalled();
});
