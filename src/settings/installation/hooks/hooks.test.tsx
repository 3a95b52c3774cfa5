import { act, renderHook } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Permission } from '@/data/records/device/permission';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { setDeferredOperations } from '../../deferredOperations';
import { PERMISSION_CONSTANTS, PermissionError } from '../../permissions/permissionRepository';
import { createInstallationRepositoryService, type InstallationRepositoryService } from '../installationRepository';
import { useInstallationCapabilities } from './useInstallationCapabilities';
import { useInstallationData } from './useInstallationData';
import { useInstallationPermissions } from './useInstallationPermissions';

const facts = { deviceUuid: 'd1', device: { brand: 'X' }, os: {}, app: {}, payments: {} };
const defer = jest.fn(() => 'o1');

let installations: InstallationRepositoryService;
let statuses: Record<string, string>;
const requestPermission = jest.fn<Promise<boolean>, [string]>();

beforeEach(async () => {
  jest.useFakeTimers();
  await openTestDatabase();
  setDeferredOperations({ add: defer });
  installations = createInstallationRepositoryService(globalEventEmitter, { getApp: (() => ({})) as never });
  statuses = { location: 'unknown', camera: 'unknown', contacts: 'denied', notifications: 'allowed' };
  const recordOf = (feature: string) => ({ feature, status: statuses[feature] }) as Permission;
  requestPermission.mockReset().mockImplementation(async (feature) => {
    statuses[feature] = 'allowed';
    return true;
  });
  const permissionRepository = {
    requestPermission,
    checkPermission: async (feature: string) => recordOf(feature),
    refreshPermissions: async () => Object.keys(statuses).map(recordOf),
  };
  setPartyServices({ installationRepository: installations, permissionRepository } as unknown as PartyServices);
});
afterEach(() => {
  clearPartyServices();
  jest.useRealTimers();
});

/** Draws a hook and lets it load. */
async function show<T>(useHook: () => T) {
  const shown = renderHook(useHook);
  await act(async () => jest.advanceTimersByTimeAsync(0));
  return shown;
}
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));

describe('capabilities', () => {
  const capabilities = ['payment', 'biometrics', 'performance'].map((type) => ({ type, available: true }));

  it('sorts them by kind', async () => {
    await installations.create({ ...facts, capabilities });
    const { result } = await show(useInstallationCapabilities);
    const { data, actions } = result.current;
    expect(data.paymentCapabilities).toMatchObject([{ type: 'payment' }]);
    expect(data.biometricCapabilities).toMatchObject([{ type: 'biometrics' }]);
    expect([data.nfcCapabilities, data.cameraCapabilities, data.locationCapabilities]).toEqual([[], [], []]);
    expect(actions.getCapabilitiesByType('PAYMENT')).toHaveLength(1);
    expect(actions.getCapabilitiesByType('perf')).toHaveLength(1);
    expect(actions.getCapabilitiesByType('Perf')).toHaveLength(0);
    expect([actions.hasCapability('payment'), actions.hasCapability('nfc')]).toEqual([true, false]);
  });

  it('changes one, on two screens at once, and has the backend learn of it', async () => {
    const screens = [await show(useInstallationCapabilities), await show(useInstallationCapabilities)];
    await act(async () => screens[0]?.result.current.actions.updateCapability('nfc', { available: false }));
    expect(screens[0]?.result.current.error).toBe('No installation found');
    await installations.create({ ...facts, capabilities });
    await act(async () => screens[0]?.result.current.actions.updateCapability('nfc', { available: false }));
    for (const { result } of screens) {
      expect(result.current).toMatchObject({ error: null, isLoading: false });
      expect(result.current.actions.checkCapability('nfc')).toMatchObject({ available: false });
    }
    expect(defer).toHaveBeenCalledTimes(1);
  });
});

describe('the installation', () => {
  it('waits for the signed-in mode', async () => {
    clearPartyServices();
    const { result } = await show(useInstallationData);
    expect(result.current.error).toBe('Services not initialized - waiting for Party bootstrap');
    expect(result.current.data.isInitialized).toBe(false);
  });

  it('shows the record once there is one, and changes it', async () => {
    const { result } = await show(useInstallationData);
    expect(result.current.data).toMatchObject({ installation: null, isInitialized: true, state: 'unknown' });
    const { actions } = result.current;
    await act(() => actions.createInstallation(facts));
    await act(() => actions.updateDevice({ model: 'Y' }));
    await act(() => actions.updateAuthState({ loggedIn: true, personId: 'p1', accountId: '' }));
    await act(() => actions.updateInstallationState('inactive'));
    await act(() => actions.updateLocale({ country: 'SG' }));
    expect(result.current.error).toContain('currency is missing');
    await act(() => actions.updateLocale({ country: 'SG', currency: 'SGD' }));
    expect(result.current).toMatchObject({
      error: null,
      data: {
        device: { brand: 'X', model: 'Y' },
        loggedIn: true,
        personId: 'p1',
        accountId: null,
        state: 'inactive',
        locale: { languages: ['en'], country: 'SG', currency: 'SGD', timeZone: 'UTC' },
      },
    });
  });

  it('loads again a moment after a refresh was asked for, not once the screen has gone', async () => {
    const { result, unmount } = await show(useInstallationData);
    const load = jest.spyOn(installations, 'getCurrentInstallation');
    act(() => result.current.actions.refreshDevice());
    await wait(100);
    expect(load).toHaveBeenCalledTimes(1);
    act(() => result.current.actions.refreshCapabilities());
    unmount();
    await wait(100);
    expect(load).toHaveBeenCalledTimes(1);
  });
});

describe('permissions', () => {
  it('sums them up', async () => {
    const { result } = await show(useInstallationPermissions);
    expect(result.current.summary).toEqual({
      total: 4,
      granted: 1,
      denied: 1,
      unknown: 2,
      criticalMissing: ['location', 'camera'],
      hasAllCritical: false,
      grantedPercentage: 25,
    });
    expect(result.current.actions.hasPermission('notifications')).toBe(true);
    expect(result.current.actions.hasPermission('nfc')).toBe(false);
  });

  it('asks for the critical ones one after the other, with a pause', async () => {
    const requested: unknown[] = [];
    const stop = globalEventEmitter.on(Events.PERMISSIONS_CRITICAL_REQUESTED, (event: unknown) =>
      requested.push(event),
    );
    const { result } = await show(useInstallationPermissions);
    act(() => void result.current.actions.requestCriticalPermissions());
    await wait(499);
    expect(requestPermission.mock.calls).toEqual([['location']]);
    await wait(501);
    expect(requestPermission.mock.calls).toEqual([['location'], ['camera']]);
    expect(requested).toEqual([{ requestedCount: 2 }]);
    expect(result.current.summary.hasAllCritical).toBe(true);
    stop();
  });

  it.each([
    {
      cause: new PermissionError('away', PERMISSION_CONSTANTS.ERRORS.APP_BACKGROUNDED),
      text: 'Cannot request permissions while app is backgrounded',
    },
    { cause: new PermissionError('no prompt', 'X'), text: 'no prompt' },
    { cause: new Error('broken'), text: 'broken' },
  ])('answers "denied" and says "$text"', async ({ cause, text }) => {
    const { result } = await show(useInstallationPermissions);
    requestPermission.mockRejectedValueOnce(cause);
    await act(async () => expect(await result.current.actions.requestPermission('camera')).toBe('denied'));
    expect(result.current.error).toBe(text);
  });
});
