/**
 * Moves files one after the other: the most urgent first, a few at once, each again after a
 * failure, and none while the phone has no network. What a transfer is, a queue built on this
 * one says. Nothing outlives the process.
 */
import { EventSource, emitSystemEvent, offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { clock } from '@/platform/clock';

export const TransferPriority = { LOW: -1, NORMAL: 0, HIGH: 1 } as const;
export type TransferPriority = (typeof TransferPriority)[keyof typeof TransferPriority];

export const TransferStatus = {
  PENDING: 'pending',
  RUNNING: 'running',
  COMPLETED: 'completed',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
  RETRYING: 'retrying',
} as const;
export type TransferStatus = (typeof TransferStatus)[keyof typeof TransferStatus];

export interface TransferItem {
  readonly id: string;
  /** What is moved; the same is not moved twice at once. */
  readonly url: string;
  readonly priority: TransferPriority;
  status: TransferStatus;
  /** 0 to 100. */
  progress: number;
  /** Failed attempts so far. */
  retryCount: number;
  /** Attempts in all. */
  readonly maxRetries: number;
  readonly createdAt: Date;
  startedAt?: Date;
  completedAt?: Date;
  error?: unknown;
}

export interface TransferQueueConfig {
  maxConcurrency: number;
  maxRetries: number;
  /** Milliseconds before the first retry; doubled for each further one. */
  retryDelay: number;
  /** Goes on by itself when the network returns. */
  enableNetworkAware: boolean;
  queueSizeLimit: number;
}

interface NetworkChecker {
  isNetworkAvailable(): boolean;
}

type TransferStats = Record<TransferStatus | 'total' | 'runningCount' | 'maxConcurrency', number>;

const DEFAULTS: TransferQueueConfig = {
  maxConcurrency: 6,
  maxRetries: 3,
  retryDelay: 1000,
  enableNetworkAware: true,
  queueSizeLimit: 200,
};

const { PENDING, RUNNING, COMPLETED, FAILED, CANCELLED, RETRYING } = TransferStatus;
const ENDED: readonly TransferStatus[] = [COMPLETED, FAILED, CANCELLED];

/** The fields that every new item begins with. */
export const newTransfer = (
  id: string,
  url: string,
  maxRetries: number,
  priority: TransferPriority = TransferPriority.NORMAL,
): TransferItem => ({
  id,
  url,
  priority,
  status: PENDING,
  progress: 0,
  retryCount: 0,
  maxRetries,
  createdAt: new Date(),
});

export abstract class TransferQueue<Item extends TransferItem, Options> {
  protected readonly config: TransferQueueConfig;
  /** In the order of adding. An item that is gone from here has nothing more to report. */
  private readonly items = new Map<string, Item>();
  private readonly running = new Set<string>();
  private readonly retryTimers = new Map<string, ReturnType<typeof setTimeout>>();
  private readonly subscription: string | null;
  private isScheduling = false;

  constructor(
    config: Partial<TransferQueueConfig>,
    private readonly network: NetworkChecker,
  ) {
    this.config = { ...DEFAULTS, ...config };
    this.subscription = this.config.enableNetworkAware
      ? onSystemEvent(Events.NETWORK_ONLINE, () => this.processQueue(), {
          id: `transfer_queue_network_monitor_${generateId()}`,
        })
      : null;
  }

  protected abstract createTransferItem(id: string, url: string, options: Options): Item;
  protected abstract validateTransferItem(item: Item): boolean;
  /** Yields the transfer's result; a failure is thrown. */
  protected abstract executeTransfer(item: Item): Promise<unknown>;

  /** The id of the new item, or of one that moves the same already. */
  async add(url: string, options: Options): Promise<string> {
    const item = this.createTransferItem(generateId(), url, options);
    if (!this.validateTransferItem(item)) throw new Error(`Invalid transfer item: ${url}`);
    const known = this.all().find((held) => held.url === url && (held.status === PENDING || held.status === RUNNING));
    if (known) return known.id;
    if (this.isFull()) this.cleanup();
    if (this.isFull()) throw new Error('Transfer queue is full and cannot be cleaned up');
    this.items.set(item.id, item);
    this.publish(Events.TRANSFER_ITEM_ADDED, item);
    this.processQueue();
    return item.id;
  }

  /** A transfer under way is not interrupted, but its outcome no longer counts. */
  cancel(id: string): boolean {
    const item = this.items.get(id);
    if (!item) return false;
    item.status = CANCELLED;
    this.items.delete(id);
    this.running.delete(id);
    this.dropTimer(id);
    this.publish(Events.TRANSFER_ITEM_CANCELLED, item);
    this.processQueue();
    return true;
  }

  getItem(id: string): Item | undefined {
    return this.items.get(id);
  }

  getStats(): TransferStats {
    const count = (status: TransferStatus) => this.all().filter((item) => item.status === status).length;
    return {
      total: this.items.size,
      pending: count(PENDING),
      running: count(RUNNING),
      completed: count(COMPLETED),
      failed: count(FAILED),
      cancelled: count(CANCELLED),
      retrying: count(RETRYING),
      runningCount: this.running.size,
      maxConcurrency: this.config.maxConcurrency,
    };
  }

  /** Forgets the items that have ended. */
  cleanup(): void {
    const ended = this.all().filter(({ status }) => ENDED.includes(status));
    for (const { id } of ended) this.items.delete(id);
    emitSystemEvent(Events.TRANSFER_QUEUE_CLEANED, { removedCount: ended.length }, EventSource.SYSTEM);
  }

  dispose(): void {
    if (this.subscription) offSystemEvent(this.subscription);
    for (const id of [...this.retryTimers.keys()]) this.dropTimer(id);
    // First what waits: it would take the places of the cancelled ones.
    for (const id of this.items.keys()) if (!this.running.has(id)) this.items.delete(id);
    for (const id of [...this.running]) this.cancel(id);
  }

  private all(): Item[] {
    return [...this.items.values()];
  }

  private isFull(): boolean {
    return this.items.size >= this.config.queueSizeLimit;
  }

  /** Fills the free places. Followers of its events may come back here while it runs. */
  private processQueue(): void {
    if (this.isScheduling || !this.network.isNetworkAvailable()) return;
    this.isScheduling = true;
    try {
      for (let next = this.next(); next; next = this.next()) void this.processItem(next);
    } finally {
      this.isScheduling = false;
    }
  }

  private next(): Item | undefined {
    if (this.running.size >= this.config.maxConcurrency) return undefined;
    const pending = this.all().filter(({ status }) => status === PENDING);
    // Stable: among equals the one that was added first.
    return pending.sort((a, b) => b.priority - a.priority)[0];
  }

  private async processItem(item: Item): Promise<void> {
    const began = clock.monotonic();
    const isHeld = () => this.items.get(item.id) === item;
    item.status = RUNNING;
    item.startedAt = new Date();
    this.running.add(item.id);
    this.publish(Events.TRANSFER_ITEM_STARTED, item);
    try {
      const result = await this.executeTransfer(item);
      if (!isHeld()) return;
      Object.assign(item, { status: COMPLETED, completedAt: new Date(), progress: 100 });
      this.publish(Events.TRANSFER_ITEM_COMPLETED, item, { result, duration: clock.monotonic() - began });
    } catch (cause) {
      if (isHeld()) this.handleFailure(item, cause);
    } finally {
      this.running.delete(item.id);
      clock.nextTurn(() => this.processQueue());
    }
  }

  private handleFailure(item: Item, cause: unknown): void {
    item.error = cause;
    item.retryCount += 1;
    const { id, retryCount, maxRetries } = item;
    if (retryCount >= maxRetries) {
      Object.assign(item, { status: FAILED, completedAt: new Date() });
      this.publish(Events.TRANSFER_ITEM_FAILED, item, { error: cause, retryCount, maxRetries });
      return;
    }
    const delay = this.config.retryDelay * 2 ** (retryCount - 1);
    item.status = RETRYING;
    const retry = () => {
      this.retryTimers.delete(id);
      item.status = PENDING;
      this.processQueue();
    };
    this.retryTimers.set(id, setTimeout(retry, delay));
    this.publish(Events.TRANSFER_ITEM_RETRYING, item, { retryCount, delay, maxRetries });
  }

  private dropTimer(id: string): void {
    clearTimeout(this.retryTimers.get(id));
    this.retryTimers.delete(id);
  }

  private publish(event: string, { id, url, status, progress }: Item, facts: PlainObject = {}): void {
    emitSystemEvent(event, { itemId: id, url, status, progress, ...facts }, EventSource.SYSTEM);
  }
}
