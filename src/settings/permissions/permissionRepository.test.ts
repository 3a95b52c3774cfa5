import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { selectIsGloballyLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import { eventBuffer } from './eventBuffer';
import { createPermissionRepositoryService, type PermissionRepositoryService } from './permissionRepository';

const FOLLOWED = [
  Events.PERMISSION_CREATED,
  Events.PERMISSION_STATUS_CHANGED,
  Events.PERMISSION_REQUESTED,
  Events.PERMISSIONS_REFRESHED,
  Events.LOCATION_PERMISSION_GRANTED,
  Events.LOCATION_PERMISSION_DENIED,
];

let database: Database;
let repository: PermissionRepositoryService;
let events: Array<[name: string, data: unknown]>;
let bus: OrvikEventEmitter;
const register = jest.fn();

const dates = (value: unknown): string => (value ? 'set' : 'none');
const statusOf = async (feature: PermissionFeature) => (await repository.findByFeature(feature))?.status;
const namesOfEvents = () => events.map(([name]) => name);

async function start(): Promise<void> {
  repository = createPermissionRepositoryService(bus);
  await repository.waitForPendingBackgroundTasks();
  events.length = 0;
  register.mockClear();
}

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  events = [];
  for (const name of FOLLOWED) bus.on(name, (data) => events.push([name, data]));
  register.mockReset().mockResolvedValue({});
  setPartyServices({ remoteService: { call: register } } as unknown as PartyServices);
});
afterEach(async () => {
  await repository.dispose();
  clearPartyServices();
  eventBuffer.clear();
  standIns.reset();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

describe('a check', () => {
  beforeEach(start);

  it.each(['photos', 'biometrics', 'nfc', 'cellulardata'] as const)('allows %s without asking', async (feature) => {
    const asked = jest.spyOn(permissions, 'check');
    expect((await repository.checkPermission(feature)).status).toBe('allowed');
    expect(asked).not.toHaveBeenCalled();
  });

  it('makes the first record without telling the server', async () => {
    await repository.checkPermission('calendar');
    expect(namesOfEvents()).toEqual([Events.PERMISSION_CREATED]);
    expect(register).not.toHaveBeenCalled();
  });

  it('announces a change, and tells the server all statuses', async () => {
    standIns.setPermission('locationWhenInUse', 'granted');
    await repository.checkPermission('location');
    await repository.waitForPendingBackgroundTasks();
    expect(events).toMatchObject([
      [Events.PERMISSION_STATUS_CHANGED, { feature: 'location', status: 'allowed', previousStatus: 'unknown' }],
      [Events.LOCATION_PERMISSION_GRANTED, { permission: { granted: true, status: 'allowed', precise: true } }],
    ]);
    const [group, method, { permissions: sent }] = register.mock.calls[0];
    expect([group, method]).toEqual(['Installations', 'register']);
    expect(sent).toHaveLength(7);
    expect(sent).toContainEqual({
      feature: 'location',
      status: 'allowed',
      options: [],
      grantedAt: expect.any(String),
      revokedAt: null,
    });
  });

  it('writes nothing when nothing changed', async () => {
    const before = (await repository.findByFeature('camera'))?.lastChecked;
    await repository.checkPermission('camera');
    expect((await repository.findByFeature('camera'))?.lastChecked).toBe(before);
    expect(events).toEqual([]);
  });

  it('notices notification settings that changed under the same status', async () => {
    const answer = (badge: boolean) => ({ status: 'granted' as const, settings: { alert: true, badge } });
    const check = jest.spyOn(permissions, 'checkNotifications').mockResolvedValue(answer(true));
    await repository.checkPermission('notifications');
    check.mockResolvedValue(answer(false));
    expect((await repository.checkPermission('notifications')).options).toEqual(['alert']);
    expect(events.at(-1)).toMatchObject([Events.PERMISSION_STATUS_CHANGED, { options: ['alert'] }]);
  });

  it('keeps when access was given, and forgets a block that is undone', async () => {
    const timesAfter = async (answer: 'granted' | 'blocked' | 'denied') => {
      standIns.setPermission('contacts', answer);
      const { status, grantedAt, revokedAt } = await repository.checkPermission('contacts');
      return [status, dates(grantedAt), dates(revokedAt)];
    };
    expect(await timesAfter('granted')).toEqual(['allowed', 'set', 'none']);
    expect(await timesAfter('blocked')).toEqual(['blocked', 'set', 'set']);
    expect(await timesAfter('denied')).toEqual(['unknown', 'set', 'none']);
  });

  it('answers without a database, too', async () => {
    database.close();
    const { id, status } = await repository.checkPermission('photos');
    expect(id).toMatch(/^temp_photos_\d+$/);
    expect(status).toBe('allowed');
  });
});

describe('a request', () => {
  beforeEach(start);

  it.each([
    { feature: 'contacts', permission: 'contacts', answer: 'denied', status: 'denied', granted: false },
    { feature: 'contacts', permission: 'contacts', answer: 'limited', status: 'limited', granted: true },
    { feature: 'bluetooth', permission: 'bluetooth', answer: 'denied', status: 'denied', granted: false },
    { feature: 'notifications', permission: 'notifications', answer: 'blocked', status: 'denied', granted: false },
  ] as const)(
    'for $feature answered "$answer" stores $status',
    async ({ feature, permission, answer, ...expected }) => {
      standIns.answerPermission(permission, answer);
      expect(await repository.requestPermission(feature)).toBe(expected.granted);
      expect(await statusOf(feature)).toBe(expected.status);
      expect(events.at(-1)).toMatchObject([Events.PERMISSION_REQUESTED, { feature, ...expected }]);
      expect(eventBuffer.getEvents().map(({ event }) => event)).toEqual([
        Events.PERMISSION_STATUS_CHANGED,
        Events.PERMISSION_REQUESTED,
      ]);
    },
  );

  it('reads a refusal as undecided at the next check', async () => {
    standIns.answerPermission('calendar', 'denied');
    await repository.requestPermission('calendar');
    await repository.checkPermission('calendar');
    expect(events.at(-1)).toMatchObject([
      Events.PERMISSION_STATUS_CHANGED,
      { status: 'unknown', previousStatus: 'denied' },
    ]);
  });

  it('shows no prompt for what was given before', async () => {
    standIns.setPermission('camera', 'granted');
    const prompt = jest.spyOn(permissions, 'request');
    expect(await repository.requestPermission('camera')).toBe(true);
    expect(prompt).not.toHaveBeenCalled();
    expect(await statusOf('camera')).toBe('allowed');
  });

  it('only reads the state of background fetch', async () => {
    standIns.setBackgroundFetchStatus('restricted');
    expect(await repository.requestPermission('backgroundfetch')).toBe(false);
    expect(events).toEqual([]);
  });

  it('holds pop-ups back while the prompt is up, also when it fails', async () => {
    const isHeld = () => selectIsGloballyLocked(store.getState());
    jest.spyOn(permissions, 'request').mockImplementation(async () => {
      expect(isHeld()).toBe(true);
      throw new Error('prompt crashed');
    });
    await expect(repository.requestPermission('camera')).rejects.toMatchObject({ code: 'PERMISSION_REQUEST_FAILED' });
    expect(isHeld()).toBe(false);
  });
});

describe('by itself', () => {
  it('reads the statuses at its start and whenever the app comes to the front', async () => {
    await start();
    expect(await repository.count()).toBe(7);
    standIns.setPermission('contacts', 'granted');
    standIns.sendToBackground();
    standIns.bringToForeground();
    await repository.waitForPendingBackgroundTasks();
    expect(await statusOf('contacts')).toBe('allowed');
  });

  it('keeps one record a feature, whatever else is read or asked for during its start', async () => {
    repository = createPermissionRepositoryService(bus);
    await Promise.all([
      repository.refreshPermissions(['notifications', 'biometrics']),
      repository.requestPermission('calendar'),
      repository.requestPermission('calendar'),
    ]);
    await repository.waitForPendingBackgroundTasks();
    const features = (await repository.find()).map(({ feature }) => feature);
    expect(features).toHaveLength(8);
    expect(new Set(features).size).toBe(8);
  });

  it('reads and reports notifications after a new push token', async () => {
    await start();
    bus.emit(Events.NOTIFICATION_TOKEN_UPDATED, { provider: 'fcm', token: 'a', deviceId: 'b', timestamp: '' });
    await repository.waitForPendingBackgroundTasks();
    expect(events).toMatchObject([[Events.PERMISSIONS_REFRESHED, { features: ['notifications'], count: 1 }]]);
    expect(register).toHaveBeenCalledTimes(1);
  });

  it('ends within its time, and writes nothing afterwards', async () => {
    jest.useFakeTimers();
    let answer: (status: 'granted') => void = () => undefined;
    jest.spyOn(permissions, 'checkNotifications').mockReturnValue(
      new Promise((resolve) => {
        answer = (status) => resolve({ status, settings: {} });
      }),
    );
    repository = createPermissionRepositoryService(bus);
    const disposed = repository.dispose();
    jest.advanceTimersByTime(1500);
    await disposed;
    answer('granted');
    await repository.waitForPendingBackgroundTasks();
    expect(database.objects('Permission')).toHaveLength(0);
  });
});

it('refuses features and statuses that do not exist', async () => {
  await start();
  const invalid = { code: 'PERMISSION_INVALID_DATA' };
  await expect(repository.create({ feature: 'mind', status: 'allowed' })).rejects.toMatchObject(invalid);
  const { id } = await repository.checkPermission('camera');
  await expect(repository.update(id, { status: 'perhaps' })).rejects.toMatchObject(invalid);
});
