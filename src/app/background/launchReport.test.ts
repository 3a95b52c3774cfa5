import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { verifyAuthState } from '@/data/auth/authState';
import { standIns } from '@/platform/standIns';
import { clearAuthToken } from '@/remote/service';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../../tools/backend/world/people';
import { cleanupLaunchTracker, trackAppLaunch } from './launchReport';

let remote: TestRemote;
let answer: object;
/** Lets the backend answer. */
let release: () => void;
let held: Promise<void>;
const heard: Record<string, unknown[]> = {};
const stops: Array<() => void> = [];

const consumeLaunchTap = jest.fn();

const launches = () => remote.backend.received('Accounts.launch');
/** Every earlier answer has been dealt with when a later call is answered. */
const roundTrip = () => remote.service.call('Accounts', 'refreshToken');
const comeBackAfter = (away: number) => globalEventEmitter.emit(Events.APP_RESUME, { away });

beforeEach(async () => {
  answer = {};
  consumeLaunchTap.mockReturnValue(null);
  held = Promise.resolve();
  remote = await startTestRemote({ handlers: { 'Accounts.launch': () => held.then(() => answer) } });
  await remote.signIn(personId('mira'));
  setPartyServices({ notificationManager: { consumeLaunchTap } } as unknown as PartyServices);
  for (const event of [Events.UPDATE_AVAILABLE, Events.AUTH_USER_LOGOUT]) {
    const found: unknown[] = [];
    heard[event] = found;
    stops.push(globalEventEmitter.on(event, (data) => found.push(data)));
  }
});
afterEach(async () => {
  cleanupLaunchTracker();
  clearPartyServices();
  for (const stop of stops.splice(0)) stop();
  await clearAuthToken();
  jest.restoreAllMocks();
});

it('reports once a start, and again only after a longer absence', async () => {
  standIns.setDevice({ appVersion: '6.1.0' });
  answer = { latestVersion: '6.4.0', minimumVersion: '6.0.0' };
  trackAppLaunch();
  trackAppLaunch();
  await until(() => heard[Events.UPDATE_AVAILABLE]?.length);
  expect(launches().map(({ fields }) => fields)).toEqual([
    {
      at: expect.any(Number),
      installation: expect.objectContaining({ appList: [], geo: null, payments: {}, id: expect.any(String) }),
    },
  ]);
  expect(heard[Events.UPDATE_AVAILABLE]).toEqual([
    { type: 'recommended', current: '6.1.0', latest: '6.4.0', minimum: '6.0.0' },
  ]);

  consumeLaunchTap.mockClear().mockReturnValue('n1');
  comeBackAfter(180_000);
  comeBackAfter(180_001);
  await until(() => launches().length > 1);
  await roundTrip();
  expect(launches()).toHaveLength(2);
  expect(launches()[1]?.fields.initialNotificationId).toBe('n1');
  expect(Date.now() - Number(consumeLaunchTap.mock.calls[0]?.[0])).toBeGreaterThanOrEqual(180_001);
});

it('goes on with a new token where the server has ended the sign-in early', async () => {
  remote.backend.tokens.expireAll();
  trackAppLaunch();
  await until(() => launches().length > 1);
  const [refused, renewed] = launches().map(({ headers }) => headers.authorization);
  expect(renewed).not.toBe(refused);
});

it('ends a session whose new token never ends', async () => {
  answer = { token: 'a.e30.c', latestVersion: '99.0.0' };
  trackAppLaunch();
  await until(() => heard[Events.AUTH_USER_LOGOUT]?.length);
  expect(heard[Events.AUTH_USER_LOGOUT]).toEqual([{ reason: 'invalid_session' }]);
  expect(heard[Events.UPDATE_AVAILABLE]).toEqual([]);
});

it.each([
  { answered: 'a new token', reply: () => ({ token: remote.backend.signIn(personId('mira')) }) },
  { answered: 'a token of no use', reply: () => ({ token: 'a.e30.c', latestVersion: '99.0.0' }) },
])('changes nothing with $answered that comes after the sign-out', async ({ reply }) => {
  answer = reply();
  held = new Promise((resolve) => {
    release = resolve;
  });
  trackAppLaunch();
  await until(() => launches().length);
  globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'test' });
  await clearAuthToken();
  release();
  await remote.service.call('Sync.sync', 'settings', {});
  expect((await verifyAuthState()).isAuthenticated).toBe(false);
  expect(heard[Events.AUTH_USER_LOGOUT]).toHaveLength(1);
  expect(heard[Events.UPDATE_AVAILABLE]).toEqual([]);
});

it('ends a session that is refused at two visits in a row, since once can be a server in trouble', async () => {
  const { faults, received } = remote.backend;
  const visit = async (isRefused: boolean) => {
    const call = isRefused ? 'Accounts.refreshToken' : 'Accounts.launch';
    const before = received(call).length;
    faults.clear();
    for (const refused of isRefused ? ['Accounts.launch', 'Accounts.refreshToken'] : []) {
      faults.add({ call: refused, fault: { kind: 'status', status: 401 } });
    }
    comeBackAfter(200_000);
    await until(() => received(call).length > before);
    faults.clear();
    await roundTrip();
  };
  trackAppLaunch();
  await until(() => launches().length);
  for (const isRefused of [true, false, true]) await visit(isRefused);
  expect(heard[Events.AUTH_USER_LOGOUT]).toEqual([]);
  await visit(true);
  await until(() => heard[Events.AUTH_USER_LOGOUT]?.length);
  expect(heard[Events.AUTH_USER_LOGOUT]).toEqual([{ reason: 'invalid_session' }]);
});
