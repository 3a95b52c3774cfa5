/**
 * Keeps writes that failed for want of the network, and makes them later: in order of their
 * urgency, in small batches, a few times with growing pauses. Nobody waits for them.
 *
 * Each operation is mirrored in a store of its own entry, so it survives the process. An attempt
 * can outlast what it belongs to (a newer photo replaces the old one, the person signs out), so
 * whether the operation is still held is asked again after each wait.
 */

import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isDeferredOperationEventData } from '@/core/events/payloads';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isOver } from '@/core/time/period';
import { generateShortId } from '@/core/util/ids';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import type { DeferOptions } from '@/settings/deferredOperations';
import { isConnectionLevelError, shouldAutoDefer } from '../api/retry';
import { NetworkMonitor } from '../network/networkMonitor';
import { splitIntoBatches } from '../sync/engine/pacing';
import { runOperation } from './operations';

type Priority = NonNullable<DeferOptions['priority']>;

export interface DeferredOperation {
  id: string;
  operation: string;
  data: PlainObject;
  /** When it was added. */
  timestamp: number;
  /** Attempts that failed and may be repeated. */
  retryCount: number;
  /** Attempts in all. */
  maxRetries: number;
  /** Failed attempts that no server has dealt with. They say nothing against the work, and do not count. */
  unheard?: number;
  priority: Priority;
  expiresAt?: number;
  /** At once without it. */
  nextRetryAt?: number;
}

const KEY_PREFIX = 'op_';
const CAPACITY = 500;
const BATCH_SIZE = 10;
const BATCH_PAUSE_MS = 100;
const LONGEST_BACKOFF_MS = 60_000;
/** Timers do not reach much further. */
const LONGEST_WAIT_MS = 86_400_000;
const URGENCY: Readonly<Record<Priority, number>> = { high: 3, medium: 2, low: 1 };

const log = logger('DeferredOperations');
const store = openStore(MMKV_INSTANCE_IDS.DEFERRED_OPERATIONS);

const isExpired = ({ expiresAt }: DeferredOperation): boolean => isOver(expiresAt);

const mostUrgentFirst = (one: DeferredOperation, other: DeferredOperation): number =>
  URGENCY[other.priority] - URGENCY[one.priority] || one.timestamp - other.timestamp;

/** Out of reach, spared after failures, or in trouble. What fails for a day is the work's own fault. */
function isUnheard(cause: unknown, { timestamp }: DeferredOperation): boolean {
  if (!(cause instanceof AppError)) return false;
  const { code, statusCode } = cause;
  if (code === NETWORK.REQUEST_CIRCUIT_OPEN || (isConnectionLevelError(cause) && !statusCode)) return true;
  return shouldAutoDefer(cause) && Date.now() - timestamp < LONGEST_WAIT_MS;
}

const waitOf = ({ nextRetryAt = 0 }: DeferredOperation): number => Math.max(0, nextRetryAt - Date.now());

/** With a random share, so that devices that lost the network together do not return together. */
function backoff(retryCount: number): number {
  const base = Math.min(1000 * 2 ** retryCount, LONGEST_BACKOFF_MS);
  return Math.floor(base + base * 0.3 * Math.random());
}

/** What nothing speaks against is tried again. */
function isRetryable(failure: unknown): boolean {
  const read = (path: string): unknown => getValue(failure, path);
  if (read('retryable') === false || read('code') === 'REQUEST_CANCELLED' || read('code') === 'ERR_CANCELED')
    return false;
  const status = read('status');
  if (read('type') !== 'api' || typeof status !== 'number') return true;
  return status < 400 || status >= 500 || status === 408 || status === 429;
}

function readOperation(key: string): DeferredOperation | null {
  try {
    const operation: unknown = JSON.parse(store.getString(key) ?? '');
    if (isObject(operation) && isObject(operation.data)) return operation as unknown as DeferredOperation;
    throw new Error('Not an operation');
  } catch (cause) {
    log.error('deferred.storage.load.failed', { key }, cause);
    return null;
  }
}

class DeferredOperationsQueue {
  private readonly held = new Map<string, DeferredOperation>();
  /** When each may run. The time of day can be set back for years, by a person or by a server's reply. */
  private readonly due = new Map<string, number>();
  private readonly listeners = new Set<() => unknown>();
  private subscriptions: ReadonlyArray<() => void> = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private pass: Promise<void> | null = null;

  /** After each sign-in: takes up what earlier runs left, and follows the network. */
  async initialize(): Promise<void> {
    this.load();
    for (const unsubscribe of this.subscriptions) unsubscribe();
    this.subscriptions = [
      globalEventEmitter.on(Events.DEFERRED_OPERATION_REQUEST, (request) => {
        this.add(request.operation, request.data, request.options);
      }),
      globalEventEmitter.on(Events.DEFERRED_OPERATION_ADDED, (added: unknown) => {
        if (isDeferredOperationEventData(added)) void this.processOperations();
        else log.error('deferred.operation.event.invalid', { added });
      }),
      globalEventEmitter.on(Events.NETWORK_ONLINE, () => this.onOnline()),
    ];
    await this.processOperations();
  }

  /** The operation's id; nothing when the queue is full. */
  add(operation: string, data: PlainObject, options: DeferOptions = {}): string | null {
    if (!this.makeRoom()) {
      log.warn('deferred.operation.cap.reached', { size: this.held.size, operation });
      return null;
    }
    const { priority = 'medium', maxRetries = 3, expiresIn, initialDelay } = options;
    const id = generateShortId();
    const now = Date.now();
    this.hold({
      id,
      operation,
      data,
      timestamp: now,
      retryCount: 0,
      maxRetries,
      priority,
      ...(expiresIn !== undefined && { expiresAt: now + expiresIn }),
      ...(initialDelay !== undefined && { nextRetryAt: now + initialDelay }),
    });
    // The queue itself follows the news, too, and begins.
    emitSystemEvent(Events.DEFERRED_OPERATION_ADDED, { operationId: id, operation, data, priority });
    return id;
  }

  remove(id: string): boolean {
    try {
      store.delete(KEY_PREFIX + id);
    } catch (cause) {
      log.warn('deferred.storage.remove.failed', { operationId: id }, cause);
    }
    this.due.delete(id);
    return this.held.delete(id);
  }

  removeByType(operation: string): number {
    return this.removeBy(operation, () => true);
  }

  removeBy(operation: string, predicate: (operation: DeferredOperation) => boolean): number {
    return this.removeWhere((candidate) => candidate.operation === operation && predicate(candidate));
  }

  purgeExpired(): void {
    this.removeWhere(isExpired);
  }

  /** One pass at a time; whoever calls during one waits for it. */
  processOperations(): Promise<void> {
    if (this.pass) return this.pass;
    // Work can be put off before the mode begins whose services do it, and would fail for want of them.
    const isStarted = this.subscriptions.length > 0;
    if (!isStarted || !NetworkMonitor.isNetworkAvailable()) return Promise.resolve();
    clearTimeout(this.timer);
    const pass = this.runReady().finally(() => {
      // After `cleanup` another pass may run, or none is wanted.
      if (this.pass !== pass) return;
      this.pass = null;
      this.schedule();
    });
    this.pass = pass;
    return pass;
  }

  /** Also what would wait for its time: the person leaves, and later it could not be done any more. */
  async forceProcess(): Promise<void> {
    await this.pass;
    for (const id of this.held.keys()) this.due.set(id, 0);
    await this.processOperations();
  }

  getPendingCount(): number {
    return this.held.size;
  }

  getPendingOperations(): DeferredOperation[] {
    return [...this.held.values()];
  }

  /** Called when the network is back and the queue has run. Returns the function that ends it. */
  addNetworkListener(listener: () => unknown): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  cleanup(): void {
    for (const unsubscribe of this.subscriptions) unsubscribe();
    this.subscriptions = [];
    this.listeners.clear();
    clearTimeout(this.timer);
    this.pass = null;
  }

  /** Nothing of the person who signs out is sent for the next one. */
  clearAll(): void {
    this.held.clear();
    this.due.clear();
    for (const key of store.getAllKeys()) if (key.startsWith(KEY_PREFIX)) store.delete(key);
  }

  private load(): void {
    for (const key of store.getAllKeys()) {
      if (!key.startsWith(KEY_PREFIX) || this.held.has(key.slice(KEY_PREFIX.length))) continue;
      const operation = readOperation(key);
      if (!operation || isExpired(operation)) store.delete(key);
      else this.take(operation, Math.min(waitOf(operation), LONGEST_BACKOFF_MS));
    }
  }

  private take(operation: DeferredOperation, wait: number): void {
    this.held.set(operation.id, operation);
    this.due.set(operation.id, clock.monotonic() + wait);
  }

  private hold(operation: DeferredOperation): void {
    this.take(operation, waitOf(operation));
    try {
      store.set(KEY_PREFIX + operation.id, JSON.stringify(operation));
    } catch (cause) {
      log.warn('deferred.storage.persist.failed', { operationId: operation.id }, cause);
    }
  }

  private removeWhere(isUnwanted: (operation: DeferredOperation) => boolean): number {
    const unwanted = this.getPendingOperations().filter(isUnwanted);
    for (const { id } of unwanted) this.remove(id);
    return unwanted.length;
  }

  /** Only what nobody will miss makes room. */
  private makeRoom(): boolean {
    if (this.held.size >= CAPACITY) this.purgeExpired();
    if (this.held.size >= CAPACITY) {
      const [oldest] = this.getPendingOperations()
        .filter(({ priority }) => priority === 'low')
        .sort((one, other) => one.timestamp - other.timestamp);
      if (oldest) this.remove(oldest.id);
    }
    return this.held.size < CAPACITY;
  }

  private async runReady(): Promise<void> {
    const now = clock.monotonic();
    const ready = this.getPendingOperations().filter(({ id }) => (this.due.get(id) ?? 0) <= now);
    for (const [index, batch] of splitIntoBatches(ready.sort(mostUrgentFirst), BATCH_SIZE).entries()) {
      if (index > 0) await delay(BATCH_PAUSE_MS);
      await Promise.all(batch.map((operation) => this.attempt(operation)));
    }
  }

  private async attempt(operation: DeferredOperation): Promise<void> {
    const isHeld = (): boolean => this.held.get(operation.id) === operation;
    if (!isHeld()) return;
    if (isExpired(operation)) {
      this.remove(operation.id);
      return;
    }
    try {
      await runOperation(operation.operation, operation.data);
      if (isHeld()) this.remove(operation.id);
    } catch (cause) {
      const { id, operation: name, retryCount } = operation;
      log.warn('deferred.operation.failed', { operation: name, id, retryCount }, cause);
      if (isHeld()) this.retryLater(operation, cause);
    }
  }

  private retryLater(operation: DeferredOperation, cause: unknown): void {
    const { id, operation: name, maxRetries } = operation;
    const retryCount = operation.retryCount + 1;
    const unheard = (operation.unheard ?? 0) + (isUnheard(cause, operation) ? 1 : 0);
    if (!isRetryable(cause)) {
      log.error('deferred.operation.failed.non_retryable', { operation: name, id }, cause);
      this.remove(id);
    } else if (retryCount - unheard >= maxRetries) {
      log.error('deferred.operation.failed.permanent', { operation: name, id, attempts: retryCount }, cause);
      this.remove(id);
    } else this.hold({ ...operation, retryCount, unheard, nextRetryAt: Date.now() + backoff(retryCount) });
  }

  private schedule(): void {
    clearTimeout(this.timer);
    if (this.held.size === 0) return;
    const wait = Math.min(Math.max(0, Math.min(...this.due.values()) - clock.monotonic()), LONGEST_WAIT_MS);
    this.timer = setTimeout(() => void this.processOperations(), wait);
  }

  private async onOnline(): Promise<void> {
    await this.processOperations();
    for (const listener of [...this.listeners]) {
      try {
        await listener();
      } catch (cause) {
        log.error('deferred.listener.error', cause);
      }
    }
  }
}

interface DeferralRequest {
  operation: string;
  data: PlainObject;
  options?: DeferOptions;
}

export const DeferredOperationsService = new DeferredOperationsQueue();

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.DEFERRED_OPERATION_REQUEST]: DeferralRequest;
  }
}
