import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { newTransfer, type TransferItem, TransferPriority, TransferQueue, type TransferQueueConfig } from './queue';

interface Transfer {
  url: string;
  succeed(result?: unknown): void;
  fail(): void;
}

/** Transfers that end when the test says so. */
class HeldQueue extends TransferQueue<TransferItem, TransferPriority | undefined> {
  readonly started: Transfer[] = [];

  protected override createTransferItem(id: string, url: string, priority?: TransferPriority): TransferItem {
    return newTransfer(id, url, this.config.maxRetries, priority);
  }
  protected override validateTransferItem({ url }: TransferItem): boolean {
    return url !== '';
  }
  protected override executeTransfer({ url }: TransferItem): Promise<unknown> {
    return new Promise((succeed, reject) => {
      this.started.push({ url, succeed, fail: () => reject(new Error('broken')) });
    });
  }
}

let network: { isAvailable: boolean };
let queue: HeldQueue;
let heard: Array<{ event: string; url?: string; delay?: number; removedCount?: number }>;
let stops: Array<() => void>;

function build(config: Partial<TransferQueueConfig> = {}): HeldQueue {
  queue = new HeldQueue(config, { isNetworkAvailable: () => network.isAvailable });
  return queue;
}
const pass = (ms = 1) => jest.advanceTimersByTimeAsync(ms);
const urls = () => queue.started.map(({ url }) => url);
const last = () => {
  const transfer = queue.started.at(-1);
  if (!transfer) throw new Error('Nothing was started');
  return transfer;
};
const events = () => heard.splice(0).map(({ event }) => event.replace('transfer.', ''));

beforeEach(() => {
  jest.useFakeTimers();
  network = { isAvailable: true };
  heard = [];
  stops = Object.values(Events)
    .filter((event) => event.startsWith('transfer.'))
    .map((event) => globalEventEmitter.on(event, (data) => heard.push(Object.assign({ event }, data))));
});
afterEach(() => {
  queue.dispose();
  for (const stop of stops) stop();
  jest.useRealTimers();
});

it('starts the most urgent first, the oldest among equals, and a few at once', async () => {
  network.isAvailable = false;
  build({ maxConcurrency: 2 });
  await queue.add('a', undefined);
  await queue.add('low', TransferPriority.LOW);
  await queue.add('b', undefined);
  await queue.add('high', TransferPriority.HIGH);
  expect(urls()).toEqual([]);
  network.isAvailable = true;
  globalEventEmitter.emit(Events.NETWORK_ONLINE, {});
  expect(urls()).toEqual(['high', 'a']);
  last().succeed();
  await pass();
  expect(urls()).toEqual(['high', 'a', 'b']);
});

it('takes the same only once at a time', async () => {
  build({ maxRetries: 2 });
  const id = await queue.add('a', undefined);
  expect(await queue.add('a', undefined)).toBe(id);
  expect(events()).toEqual(['item.added', 'item.started']);
  last().fail();
  await pass();
  expect(await queue.add('a', undefined)).not.toBe(id);
  await expect(queue.add('', undefined)).rejects.toThrow('Invalid transfer item: ');
});

it('tries three times, after longer waits, and then reports the failure', async () => {
  build();
  const id = await queue.add('a', undefined);
  for (const wait of [1000, 2000]) {
    last().fail();
    await pass(wait - 10);
    expect(queue.getItem(id)?.status).toBe('retrying');
    expect(heard.at(-1)).toMatchObject({ event: Events.TRANSFER_ITEM_RETRYING, delay: wait });
    await pass(20);
  }
  last().fail();
  await pass(60_000);
  expect(urls()).toEqual(['a', 'a', 'a']);
  expect(events().slice(-2)).toEqual(['item.started', 'item.failed']);
  expect(queue.getItem(id)).toMatchObject({ status: 'failed', retryCount: 3, error: new Error('broken') });
});

it('makes room by forgetting what has ended', async () => {
  build({ queueSizeLimit: 2 });
  await queue.add('a', undefined);
  last().succeed();
  await pass();
  await queue.add('b', undefined);
  await queue.add('c', undefined);
  expect(heard.find(({ event }) => event === Events.TRANSFER_QUEUE_CLEANED)).toMatchObject({ removedCount: 1 });
  await expect(queue.add('d', undefined)).rejects.toThrow('Transfer queue is full and cannot be cleaned up');
  expect(queue.getStats()).toMatchObject({ total: 2, running: 2, completed: 0 });
});

it('frees the place of a cancelled transfer at once, and ignores its end', async () => {
  build({ maxConcurrency: 1 });
  const id = await queue.add('a', undefined);
  await queue.add('b', undefined);
  const [first] = queue.started;
  expect(queue.cancel(id)).toBe(true);
  expect(queue.cancel(id)).toBe(false);
  expect(urls()).toEqual(['a', 'b']);
  events();
  first?.succeed();
  await pass();
  expect(events()).toEqual([]);
  expect(queue.getStats().runningCount).toBe(1);
});

it('does nothing more after its end', async () => {
  build({ maxConcurrency: 2 });
  await queue.add('a', undefined);
  last().fail();
  await pass();
  for (const url of ['b', 'c', 'd']) await queue.add(url, undefined);
  events();
  queue.dispose();
  expect(events()).toEqual(['item.cancelled', 'item.cancelled']);
  await pass(60_000);
  globalEventEmitter.emit(Events.NETWORK_ONLINE, {});
  expect(events()).toEqual([]);
  expect(urls()).toEqual(['a', 'b', 'c']);
});
