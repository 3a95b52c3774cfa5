import { until } from '@/core/testing/until';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { network } from '@/platform/network';
import { standIns } from '@/platform/standIns';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../../tools/backend/world/people';
import { backgroundTaskManager, initializeBackgroundTasks } from './tasks';

let remote: TestRemote;
const actions = { processDeferredActions: jest.fn(async () => 0) };
const synced = () => remote.backend.received().map(({ name }) => name);

beforeEach(async () => {
  remote = await startTestRemote();
  await initializeBackgroundTasks({}, actions);
  standIns.sendToBackground();
});
afterEach(async () => {
  await backgroundTaskManager.cleanup();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token']);
  resetSyncEngine();
  jest.clearAllMocks();
  jest.useRealTimers();
});

it('brings the records forward and runs what waits, for a person who is signed in', async () => {
  await remote.signIn(personId('mira'));
  await standIns.wakeBackgroundFetch();
  expect(synced()).toEqual(expect.arrayContaining(['Sync.sync.cardmaster', 'Sync.sync.offer']));
  expect(synced()).not.toContain('Sync.sync.card');
  expect(remote.backend.received('Sync.sync.offer')[0]?.fields.background).toBe(true);
  expect(actions.processDeferredActions).toHaveBeenCalledTimes(1);
});

it('refreshes the settings before the card masters when nobody is signed in', async () => {
  await standIns.wakeBackgroundFetch();
  expect(synced()).toEqual(['Sync.sync.settings', 'Sync.sync.cardmaster']);
  expect(actions.processDeferredActions).not.toHaveBeenCalled();
});

it.each([
  { when: 'the app is on the screen', prepare: () => standIns.bringToForeground() },
  { when: 'there is no network', prepare: () => standIns.goOffline() },
])('ends at once and does nothing when $when', async ({ prepare }) => {
  prepare();
  await standIns.wakeBackgroundFetch();
  expect(synced()).toEqual([]);
});

it('ends a run when its time is up, once, and leaves the next one alone', async () => {
  let answer = (): void => undefined;
  jest.spyOn(network, 'read').mockReturnValueOnce(
    new Promise((resolve) => {
      answer = () => resolve({ isConnected: true, isInternetReachable: true, type: 'wifi' });
    }),
  );
  const first = standIns.wakeBackgroundFetch();
  await standIns.wakeBackgroundFetch();
  expect(synced()).toEqual([]);
  standIns.expireBackgroundFetch();
  await first;
  answer();
  await until(() => synced().length === 2);
});

it('gives up after 25 seconds on work that does not end', async () => {
  jest.spyOn(SecureStorageService, 'getCredentials').mockReturnValueOnce(new Promise(() => undefined));
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask', 'performance'] });
  let isOver = false;
  const run = standIns.wakeBackgroundFetch().then(() => {
    isOver = true;
  });
  await jest.advanceTimersByTimeAsync(24_999);
  expect(isOver).toBe(false);
  await jest.advanceTimersByTimeAsync(1);
  await run;
});
