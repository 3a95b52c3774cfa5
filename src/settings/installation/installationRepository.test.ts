import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { settled } from '@/core/testing/until';
import type { Installation } from '@/data/records/device/installation';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { setDeferredOperations } from '../deferredOperations';
import { setPositionReader } from '../positions';
import { detectCapabilities, resetCapabilitiesCache } from './facts';
import { createInstallationRepositoryService, type InstallationRepositoryService } from './installationRepository';

const apps: Record<string, string[]> = { '*': ['grab', 'uber'] };
const defer = jest.fn<string | null, unknown[]>();

let database: Database;
let bus: OrvikEventEmitter;
let installations: InstallationRepositoryService;
let states: unknown[];

beforeEach(async () => {
  standIns.reset();
  resetCapabilitiesCache();
  defer.mockReset().mockReturnValue('o1');
  setDeferredOperations({ add: defer });
  setPositionReader(null);
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  installations = createInstallationRepositoryService(bus, { getApp: (() => apps) as never });
  states = [];
  bus.on(Events.INSTALLATION_STATE_CHANGED, (event: unknown) => states.push(event));
});

afterEach(() => installations.dispose());

const current = (): Stored<Installation> => {
  const [record] = database.objects<Installation>('Installation');
  if (!record) throw new Error('No installation');
  return record;
};
/** What follows an event without being waited for. */

describe('the first start', () => {
  it('records the phone once, and has the backend learn what it can do', async () => {
    standIns.setDevice({ uniqueId: async () => 'd1' });
    standIns.installScheme('uber:');
    setPositionReader(async () => ({ lat: 1, lng: 103 }));
    await installations.initializeRecord('p1');
    await installations.initializeRecord('p1');
    await settled();
    expect(database.objects('Installation')).toHaveLength(1);
    expect(current().toJSON()).toMatchObject({
      deviceUuid: 'd1',
      device: { uuid: 'd1', ip: '' },
      app: { env: 'prod' },
      locale: { languages: ['en-US'] },
      payments: { biometric: {} },
      appList: ['uber'],
      geo: { type: 'Point', coordinates: [103, 1] },
      state: 'active',
      loggedIn: true,
      personId: 'p1',
    });
    const capabilities = await detectCapabilities();
    expect(current().toJSON().capabilities).toEqual(capabilities);
    expect(defer.mock.calls).toEqual([['capability_sync', { capabilities }, { priority: 'low' }]]);
  });

  it('goes on without a record', async () => {
    standIns.setDevice({ uniqueId: () => Promise.reject(new Error('no answer')) });
    await installations.initializeRecord();
    await installations.startAppStateMonitoring();
    await installations.refreshCapabilities();
    await installations.refreshAppList();
    expect(await installations.getCurrentInstallation()).toBeNull();
    expect(defer).not.toHaveBeenCalled();
  });
});

describe('while the app runs', () => {
  beforeEach(() => installations.initializeRecord());

  it('follows the state of the app with one subscription, until the mode ends', async () => {
    await Promise.all([installations.startAppStateMonitoring(), installations.startAppStateMonitoring()]);
    standIns.sendToBackground();
    await settled();
    const { id } = current();
    expect(current().state).toBe('background');
    expect(states).toEqual([expect.objectContaining({ id, oldState: 'active', newState: 'background' })]);
    await installations.dispose();
    standIns.bringToForeground();
    await settled();
    expect(current().state).toBe('background');
  });

  it('does not begin to follow once the mode has ended', async () => {
    const starting = installations.startAppStateMonitoring();
    await installations.dispose();
    await starting;
    standIns.sendToBackground();
    await settled();
    expect(current().state).toBe('active');
  });

  it('takes a state that it does not know for unknown', async () => {
    await installations.handleAppStateChange(current().id, 'extension');
    expect(current().state).toBe('unknown');
  });

  it('remembers where the phone has moved', async () => {
    await installations.startAppStateMonitoring();
    bus.emit(Events.LOCATION_SIGNIFICANT_CHANGE, { position: { lat: 1, lng: 103 } });
    await settled();
    expect(current().toJSON().geo).toMatchObject({ coordinates: [103, 1] });
  });

  it.each([
    { why: 'nothing for another order', change: (known: unknown[]) => [...known].reverse(), isSent: false },
    { why: 'the list for a lost ability', change: (known: unknown[]) => known.slice(1), isSent: true },
    {
      why: 'the list for another order of support',
      change: (known: Array<{ details: { support: string[] } }>) =>
        known.map((entry) => ({ ...entry, details: { support: [...entry.details.support].reverse() } })),
      isSent: true,
    },
  ])('sends $why', async ({ change, isSent }) => {
    const { id, capabilities } = current().toJSON() as { id: string; capabilities: never[] };
    await installations.update(id, { capabilities: change(capabilities) });
    defer.mockClear();
    // A full queue: the record has the news all the same.
    defer.mockReturnValue(null);
    await installations.refreshCapabilities();
    expect(defer).toHaveBeenCalledTimes(isSent ? 1 : 0);
    if (isSent) expect(current().toJSON().capabilities).toEqual(await detectCapabilities());
  });

  it('notices apps that came and went, not their order', async () => {
    standIns.installScheme('grab:');
    standIns.installScheme('uber:');
    await installations.refreshAppList();
    expect([...current().appList]).toEqual(['grab', 'uber']);
    await installations.update(current().id, { appList: ['uber', 'grab'] });
    await installations.refreshAppList();
    expect([...current().appList]).toEqual(['uber', 'grab']);
  });
});

describe('finding and checking', () => {
  const facts = { deviceUuid: 'd1', device: {}, os: {}, app: {}, payments: {} };

  it('takes the latest record for the current one', async () => {
    await installations.create({ ...facts, createdAt: new Date(2) });
    await installations.create({ ...facts, deviceUuid: 'd2', createdAt: new Date(1) });
    expect((await installations.getCurrentInstallation())?.deviceUuid).toBe('d1');
    expect((await installations.findByDeviceUuid('d2'))?.deviceUuid).toBe('d2');
  });

  it.each([
    { ask: () => installations.create({ ...facts, deviceUuid: ' ' }), message: 'Invalid device UUID' },
    { ask: () => installations.create({ ...facts, payments: null }), message: 'payments info is required' },
    { ask: () => installations.create({ ...facts, payments: null, os: null }), message: 'os info is required' },
    { ask: () => installations.findByDeviceUuid(''), message: 'Invalid device UUID' },
    { ask: () => installations.updateState('x', 'asleep' as never), message: 'Invalid state: asleep. Must be one of:' },
    { ask: () => installations.updateState('x', 'active'), message: 'Installation not found' },
  ])('refuses: $message', async ({ ask, message }) => {
    await expect(ask()).rejects.toMatchObject({
      name: 'InstallationError',
      message: expect.stringContaining(message),
    });
  });

  it.each([
    { changes: {}, message: 'Validation failed: Update data is required' },
    {
      changes: { deviceUuid: '', state: 'asleep' },
      message: 'Validation failed: Invalid device UUID, Invalid state: asleep',
    },
  ])('refuses the change $changes', async ({ changes, message }) => {
    const { id } = await installations.create(facts);
    await expect(installations.update(id, changes)).rejects.toThrow(message);
  });
});
