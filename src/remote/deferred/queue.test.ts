import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { type DeferredActionServices, initDeferredActions } from './handlers';
import { DEFERRED_OPERATIONS } from './operations';
import { type DeferredOperation, DeferredOperationsService as queue } from './queue';

const { CARDS_ACCEPT, CARDS_DECLINE, CARDS_UPLOAD_IMAGE } = DEFERRED_OPERATIONS;
const store = openStore(MMKV_INSTANCE_IDS.DEFERRED_OPERATIONS);
const entries = () => store.getAllKeys().filter((key) => key.startsWith('op_'));

/** Card ids, in the order in which they were accepted. */
let accepted: unknown[];
let accept: (id: unknown) => Promise<unknown>;

beforeEach(async () => {
  jest.useFakeTimers();
  await NetworkMonitor.initialize();
  accepted = [];
  accept = async (id) => accepted.push(id);
  initDeferredActions(
    () => ({ cardService: { acceptCard: (id: unknown) => accept(id) } }) as unknown as Partial<DeferredActionServices>,
  );
  await queue.initialize();
});

afterEach(() => {
  queue.cleanup();
  queue.clearAll();
  initDeferredActions(null);
  NetworkMonitor.cleanup();
  standIns.reset();
  jest.useRealTimers();
});

const add = (id: string, options?: Parameters<typeof queue.add>[2]) => queue.add(CARDS_ACCEPT, { id }, options);
/** Seconds, with everything that falls due in them. */
const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

it('waits for the network, and runs the most urgent first', async () => {
  standIns.goOffline();
  add('low', { priority: 'low' });
  add('medium');
  await pass(1);
  add('later');
  add('high', { priority: 'high' });
  await pass(60);
  expect(accepted).toEqual([]);
  expect(entries()).toHaveLength(4);
  standIns.goOnline();
  await pass(0);
  expect(accepted).toEqual(['high', 'medium', 'later', 'low']);
  expect(entries()).toEqual([]);
});

it('keeps what is put off before the signed-in mode begins until it has', async () => {
  queue.cleanup();
  add('early');
  await pass(600);
  expect(accepted).toEqual([]);
  await queue.initialize();
  expect(accepted).toEqual(['early']);
});

it('takes up what an earlier process left, whatever else lies there', async () => {
  const operation = { operation: CARDS_ACCEPT, timestamp: 0, retryCount: 0, maxRetries: 3, priority: 'medium' };
  const leave = (id: string, fields: object) =>
    store.set(`op_${id}`, JSON.stringify({ ...operation, id, data: { id }, ...fields }));
  store.set('op_0', '{"id":"0",');
  leave('1', {});
  leave('2', { expiresAt: Date.now() - 1 });
  leave('3', { nextRetryAt: Date.now() + 5000 });
  // By a clock that is right again.
  leave('4', { nextRetryAt: Date.now() + 365 * 86_400_000 });
  await queue.initialize();
  expect(accepted).toEqual(['1']);
  await pass(5);
  expect(accepted).toEqual(['1', '3']);
  await pass(60);
  expect(accepted).toEqual(['1', '3', '4']);
  expect(entries()).toEqual([]);
});

it('does at once what would wait for its time when the person leaves', async () => {
  add('first', { initialDelay: 30_000 });
  await pass(1);
  expect(accepted).toEqual([]);
  await queue.forceProcess();
  expect(accepted).toEqual(['first']);
});

it('waits no longer when the clock is set back', async () => {
  add('photo', { initialDelay: 3000 });
  jest.setSystemTime(Date.now() - 365 * 86_400_000);
  await pass(4);
  expect(accepted).toEqual(['photo']);
});

it('gives nothing up for want of a server that can be reached', async () => {
  const failures = Array.from({ length: 9 }, () => new AppError({ code: NETWORK.NETWORK_TIMEOUT }));
  accept = async (id) => {
    const failure = failures.pop();
    if (failure) throw failure;
    accepted.push(id);
  };
  add('a');
  await pass(600);
  expect(accepted).toEqual(['a']);
});

it('leaves undone what has lost its meaning while it waited', async () => {
  standIns.goOffline();
  add('late', { expiresIn: 5000 });
  await pass(6);
  standIns.goOnline();
  await queue.processOperations();
  expect(accepted).toEqual([]);
  expect(entries()).toEqual([]);
});

it('runs many in batches, with a pause between them', async () => {
  standIns.goOffline();
  for (let index = 0; index < 25; index++) add(String(index));
  standIns.goOnline();
  const run = queue.processOperations();
  const counts = [];
  for (const ms of [0, 99, 1, 100]) {
    await jest.advanceTimersByTimeAsync(ms);
    counts.push(accepted.length);
  }
  await run;
  expect(counts).toEqual([10, 10, 20, 25]);
});

it.each<{ why: string; failure: unknown; attempts: number; options?: { maxRetries: number } }>([
  { why: 'an error', failure: new Error('busy'), attempts: 3 },
  { why: 'an error, more often when asked to', failure: new Error('busy'), attempts: 5, options: { maxRetries: 5 } },
  { why: 'a server at fault', failure: { type: 'api', status: 503 }, attempts: 3 },
  { why: 'a refusal', failure: { type: 'api', status: 404 }, attempts: 1 },
  { why: 'what says so itself', failure: { retryable: false }, attempts: 1 },
])('gives up after $attempts attempts: $why', async ({ failure, attempts, options }) => {
  const times: number[] = [];
  accept = async () => {
    times.push(Date.now());
    throw failure;
  };
  add('a', options);
  await pass(100);
  expect(times).toHaveLength(attempts);
  const waits = times.slice(1).map((time, index) => (time - (times[index] ?? 0)) / (2000 * 2 ** index));
  // Each twice as long as the one before, and up to a third longer by chance.
  expect(waits.filter((wait) => wait < 1 || wait > 1.3)).toEqual([]);
  expect(queue.getPendingCount()).toBe(0);
});

it('knows no operation of another version', async () => {
  queue.add('cards_fold', {});
  await pass(0);
  expect(entries()).toEqual([]);
});

describe('while an attempt is under way', () => {
  let fail: (cause: Error) => void;
  beforeEach(() => {
    accept = (id) => {
      accepted.push(id);
      return new Promise((_, reject) => {
        fail = reject;
      });
    };
  });

  it('what is removed does not come back', async () => {
    add('old photo');
    await pass(0);
    expect(queue.removeBy(CARDS_ACCEPT, ({ data }: DeferredOperation) => data.id === 'old photo')).toBe(1);
    fail(new Error('offline'));
    await pass(100);
    expect(accepted).toEqual(['old photo']);
    expect(entries()).toEqual([]);
  });

  it('signing out ends everything that would follow', async () => {
    standIns.goOffline();
    for (let index = 0; index < 11; index++) add(String(index));
    standIns.goOnline();
    accept = async (id) => accepted.push(id);
    void queue.processOperations();
    await pass(0);
    queue.cleanup();
    queue.clearAll();
    await pass(100);
    expect(accepted).toHaveLength(10);
  });
});

it('makes room for new work with what matters least, else with nothing', () => {
  standIns.goOffline();
  add('least', { priority: 'low' });
  for (let index = 1; index < 500; index++) add(String(index));
  expect(add('new')).toEqual(expect.any(String));
  expect(queue.getPendingOperations().map(({ data }) => data.id)).not.toContain('least');
  expect(add('one too many')).toBeNull();
  expect(queue.getPendingCount()).toBe(500);
});

it('takes work from those who only know the event bus', async () => {
  standIns.goOffline();
  const options = { priority: 'low', initialDelay: 30_000 } as const;
  globalEventEmitter.emit(Events.DEFERRED_OPERATION_REQUEST, { operation: CARDS_DECLINE, data: { id: 'a' }, options });
  expect(queue.getPendingOperations()).toMatchObject([
    { operation: CARDS_DECLINE, priority: 'low', maxRetries: 3, nextRetryAt: Date.now() + 30_000 },
  ]);
  expect(queue.removeByType(CARDS_UPLOAD_IMAGE)).toBe(0);
  expect(queue.removeByType(CARDS_DECLINE)).toBe(1);
});
