/**
 * Keeps one record type in step with the server, both ways, one model a call: what was changed on
 * the device goes up, what changed on the server since the model's cursor comes down.
 *
 * Three things must never happen, whatever the network does and whenever the person taps:
 * - an edit is lost: a field counts as uploaded only if it still holds the value that was sent;
 * - rows are missed: the cursor moves last, when everything before it has succeeded;
 * - data of somebody who has signed out comes back: after `dispose` a late reply changes nothing.
 */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { NETWORK, REPOSITORY } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { getRealmInstance } from '@/data/database/handle';
import { overtakeUnsent } from '@/data/database/unsent';
import { UPLOADED_TYPES } from '@/data/database/upgrade';
import type { Row } from '@/data/records/base/rows';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import { clock } from '@/platform/clock';
import type { Database } from '@/platform/database/types';
import { shouldAutoDefer } from '@/remote/api/retry';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { SyncModelConfig, SyncModelConfigs } from '../models/modelConfig';
import { SyncCursors } from './cursors';
import { LocalChanges } from './localChanges';
import { overtakenCalls, type SyncedMeanwhile, timesOf } from './overtaken';
import { deferSyncWork, nextSyncTick } from './pacing';
import { RowWriter, type WrittenRows } from './rows';
import type { SyncStateManager } from './stateManager';
import type { SyncReply, SyncRequest, SyncTransport } from './transport';

const PAGE_SIZE = 100;
/** So a chain has at most eleven requests. */
const MAX_PARTIAL_CONTINUATIONS = 10;
/** Between two chains of one backlog, for whoever else wants the network and the screen. */
const BETWEEN_CHAINS_MS = 1000;
/** As long as the client spares a host that has failed too often. */
const UNTIL_RETRY_MS = 60_000;
/** Another run of the model is under way; it comes back by itself. */
const BOUNCED = 102;
const EMITTER = 'SyncEngine';

const log = logger(EMITTER);

interface SyncOptions {
  /** Tells the server that nobody waits. */
  background?: boolean;
  /** Waits for a running synchronisation of the model instead of being refused. */
  force?: boolean;
}

export interface SyncResult {
  success: boolean;
  itemCount: number;
  /** Counted by `fetch` only. */
  createdCount: number;
  /** Milliseconds. */
  duration: number;
  appError?: AppError;
  bounceCode?: number;
}

const NOT_RUN: SyncResult = { success: false, itemCount: 0, createdCount: 0, duration: 0 };

/** A failure that has been logged where it happened, or needs no log. */
class Told extends Error {
  constructor(readonly appError: AppError) {
    super(appError.message);
  }
}

const timeSince = (startedAt: number): number => Math.round(clock.monotonic() - startedAt);

function requireNetwork(): void {
  if (NetworkMonitor.isNetworkAvailable()) return;
  throw new Told(
    new AppError({ code: NETWORK.NETWORK_OFFLINE, message: 'Network unavailable', source: Source.DEVICE }),
  );
}

export class SyncEngine {
  private hasEnded = false;
  /** One for each call under way: many listeners on one signal pass for a leak. */
  private readonly calls = new Set<AbortController>();
  /** What each model has asked the server and waits for. */
  private readonly questions = new Map<string, AbortController>();
  private readonly continuations = new Map<string, number>();
  /** Where the last chain of each long backlog ended. */
  private readonly chainEnds = new Map<string, number>();
  /** Models whose changes wait for another try. */
  private readonly retries = new Set<string>();
  private readonly mastersInHydration = new Set<string>();
  private readonly writings = new Set<Promise<unknown>>();
  private readonly changes: LocalChanges;
  private readonly cursors: SyncCursors;
  private readonly rows: RowWriter;

  constructor(
    private readonly transport: SyncTransport,
    private readonly state: SyncStateManager,
    private readonly configs: SyncModelConfigs,
    private readonly database: Database = getRealmInstance(),
  ) {
    this.changes = new LocalChanges(database);
    this.cursors = new SyncCursors(database);
    this.rows = new RowWriter(database, () => this.hasEnded);
  }

  get disposed(): boolean {
    return this.hasEnded;
  }

  /** Ends with the person's session; there is no way back. */
  dispose(): void {
    this.hasEnded = true;
    for (const call of this.calls) call.abort();
    this.continuations.clear();
  }

  getTransport(): SyncTransport {
    return this.transport;
  }

  /** Fails only for a model without configuration. */
  async sync(modelType: string, options: SyncOptions = {}): Promise<SyncResult> {
    if (this.disposed) return NOT_RUN;
    const config = this.configOf(modelType);
    const { canProceed, operationId = '' } = await this.state.startOperation(modelType, options);
    if (!canProceed) return { ...NOT_RUN, bounceCode: BOUNCED };

    const startedAt = clock.monotonic();
    try {
      requireNetwork();
      const { objects, partial } = await this.exchange(modelType, config, options);
      this.complete(operationId, true);
      const itemCount = objects.length;
      const result = { success: true, itemCount, createdCount: 0, duration: timeSince(startedAt) };
      if (this.mayContinue(modelType, partial, itemCount)) return await this.continue(modelType, result, startedAt);
      this.announce(modelType, result);
      return result;
    } catch (cause) {
      this.complete(operationId, false);
      this.continuations.delete(modelType);
      if (this.disposed) return NOT_RUN;
      const appError = cause instanceof Told ? cause.appError : toAppError(cause);
      if (!(cause instanceof Told)) logFailedSync(modelType, appError);
      if (canSucceedLater(appError)) void this.retryUpload(modelType, config);
      const result = { ...NOT_RUN, duration: timeSince(startedAt), appError };
      this.announce(modelType, result);
      return result;
    }
  }

  /** For people who ask again: what the server has not answered is asked anew, however long it could still take. */
  askAfresh(modelType: string): void {
    this.questions.get(modelType)?.abort();
  }

  /** Nothing tells that a network which was there all the time works again, and what people changed must not wait for it. */
  private async retryUpload(modelType: string, { modelName }: SyncModelConfig): Promise<void> {
    const isPersonal = UPLOADED_TYPES.some((uploaded) => uploaded === modelName);
    if (!isPersonal || this.retries.has(modelType) || !NetworkMonitor.isNetworkAvailable()) return;
    this.retries.add(modelType);
    try {
      await this.inSession((abort) => delay(UNTIL_RETRY_MS, abort));
      this.retries.delete(modelType);
      if ((await this.getChangeCount(modelType)) > 0) await this.sync(modelType);
    } catch {
      // The session has ended.
    }
  }

  /** Writes the server's present rows of the given ids; the cursor and the device's changes stay as they are. */
  async fetch(modelType: string, objectIds: readonly string[], options: PlainObject = {}): Promise<SyncResult> {
    if (this.disposed) return NOT_RUN;
    const config = this.configOf(modelType);
    const { syncUntil, ...others } = options;
    const overtaken: SyncedMeanwhile = [];
    overtakenCalls.add(overtaken);
    try {
      requireNetwork();
      const request = {
        modelType,
        objectIds,
        options: others,
        syncUntil: typeof syncUntil === 'number' ? syncUntil : undefined,
      };
      const { objects } = await this.inSession((abort) => this.transport.fetch({ ...request, abort }));
      const startedAt = clock.monotonic();
      const synced = timesOf(overtaken);
      const latest = objects.filter(({ id }) => !synced.has(id));
      const { rows, createdCount } = await this.write(modelType, config, latest);
      // A synchronisation has brought some of them in a newer state and is still storing it. The caller reads the
      // records next, so they have to be there.
      if (latest.length < objects.length) await Promise.allSettled(this.writings);
      return { success: true, itemCount: rows.length, createdCount, duration: timeSince(startedAt) };
    } catch (cause) {
      if (this.disposed) return NOT_RUN;
      if (cause instanceof Told) return { ...NOT_RUN, appError: cause.appError };
      log.error('fetch.failed', { modelType, idCount: objectIds.length }, cause);
      return { ...NOT_RUN, appError: toAppError(cause) };
    } finally {
      overtakenCalls.delete(overtaken);
    }
  }

  /** Up to when the model is synchronised, in milliseconds on the server's clock; 0 for never. */
  getLastSyncTimestamp(modelType: string): number {
    return this.cursors.read(modelType);
  }

  setLastSyncTimestamp(modelType: string, value: number): void {
    if (!this.disposed) this.cursors.store(modelType, value);
  }

  /** The next synchronisation of the model begins with its first record, also when one is under way now. */
  resetCursor(modelType: string): void {
    this.cursors.reset(modelType);
  }

  /** How many records wait for their upload. */
  async getChangeCount(modelType: string): Promise<number> {
    const config = this.configs[modelType];
    return config ? this.changes.count(config) : 0;
  }

  async getSyncStatus(): Promise<Record<string, { pendingChanges: number; lastSync: number }>> {
    const entries = Object.keys(this.configs).map(async (modelType) => {
      const pendingChanges = await this.getChangeCount(modelType);
      return [modelType, { pendingChanges, lastSync: this.getLastSyncTimestamp(modelType) }] as const;
    });
    return Object.fromEntries(await Promise.all(entries));
  }

  /** The records' changes are not uploaded any more. */
  clearDeltas(modelType: string, ids: readonly string[]): void {
    this.changes.clear(this.configOf(modelType), ids);
  }

  private configOf(modelType: string): SyncModelConfig {
    const config = Object.hasOwn(this.configs, modelType) ? this.configs[modelType] : undefined;
    if (!config) throw new Error(`Unknown model: ${modelType}`);
    return config;
  }

  private async exchange(modelType: string, config: SyncModelConfig, options: SyncOptions): Promise<SyncReply> {
    const changes = await this.changes.collect(config);
    const objectsUp = changes.length > 0 && config.prepareSyncData ? await config.prepareSyncData(changes) : changes;
    const { contexts, signals } = (await config.getSyncOptions?.()) ?? {};
    await overtakeUnsent(config.modelName, changes);
    this.requireSession();

    const since = this.cursors.begin(modelType);
    const request = {
      modelType,
      objectsUp,
      syncUntil: since || this.cursors.earliest(modelType),
      limit: PAGE_SIZE,
      background: options.background === true,
      contexts,
      signals,
    };
    const reply = await this.ask(request);
    for (const overtaken of overtakenCalls) overtaken.push(changes, reply.objects);
    this.changes.tickOff(config, changes);

    const { rows } = await this.write(modelType, config, reply.objects);
    const written = { ...reply, objects: [...rows], since };
    await config.afterSync?.(written, changes);
    // The cursor is kept elsewhere. With it, but without the rows, the next process would never ask for them.
    await this.database.saved();
    this.requireSession();
    this.cursors.advance(modelType, reply.syncUntil || Date.now());
    return written;
  }

  private async ask(request: SyncRequest): Promise<SyncReply> {
    const { modelType } = request;
    const question = new AbortController();
    this.questions.set(modelType, question);
    try {
      return await this.inSession((abort) => this.transport.sync({ ...request, abort }), question);
    } catch (cause) {
      if (this.disposed || !question.signal.aborted) throw cause;
      return await this.ask(request);
    } finally {
      if (this.questions.get(modelType) === question) this.questions.delete(modelType);
    }
  }

  /** For after each wait: what belongs to an ended session must go no further. */
  private requireSession(): void {
    if (this.disposed) throw new Error('The session has ended');
  }

  private async inSession<T>(call: (abort: AbortSignal) => Promise<T>, controller = new AbortController()): Promise<T> {
    this.calls.add(controller);
    try {
      return await call(controller.signal);
    } finally {
      this.calls.delete(controller);
      this.requireSession();
    }
  }

  private async write(modelType: string, { modelName }: SyncModelConfig, rows: readonly Row[]): Promise<WrittenRows> {
    this.requireSession();
    const writing = this.rows.bulkUpdate(modelName, rows);
    this.writings.add(writing);
    const written = await writing.finally(() => this.writings.delete(writing));
    this.requireSession();
    if (written.appError) {
      const { message } = written.appError;
      const code = REPOSITORY.REPOSITORY_OPERATION_FAILED;
      throw new Told(
        new AppError({
          code,
          message: message || `Failed to apply ${modelType} server changes`,
          cause: written.appError,
        }),
      );
    }
    if (modelType === 'Card') await this.hydrateManagedCardMasters(written.rows);
    return written;
  }

  /** Cards are drawn from their card masters, and those that a brand manages change with its cards. */
  private async hydrateManagedCardMasters(cards: readonly Row[]): Promise<void> {
    const masterIds = new Set<string>();
    for (const { masterId, deletedAt } of cards) {
      if (typeof masterId !== 'string' || !masterId || deletedAt || this.mastersInHydration.has(masterId)) continue;
      const master = this.database.objectForPrimaryKey<CardMaster>('CardMaster', masterId);
      if (!master || isManagedCard(master)) masterIds.add(masterId);
    }
    if (masterIds.size === 0) return;
    const ids = [...masterIds];
    for (const id of ids) this.mastersInHydration.add(id);
    try {
      const { success, itemCount } = await this.fetch('CardMaster', ids);
      if (!success && !this.disposed)
        log.warn('managed-cardmaster-hydration.fetch_failed', { masterIds: ids, itemCount });
    } catch (cause) {
      log.error('managed-cardmaster-hydration.failed', { masterIds: ids }, cause);
    } finally {
      for (const id of ids) this.mastersInHydration.delete(id);
    }
  }

  /** Ends the run for the state manager, and runs again whoever was refused meanwhile. */
  private complete(operationId: string, success: boolean): void {
    const { reboundOperations } = this.state.completeOperation(operationId, success);
    if (reboundOperations.length === 0 || this.disposed) return;
    deferSyncWork(() => {
      for (const { modelType } of reboundOperations) void this.sync(modelType, { force: true });
    });
  }

  /** Counts the continuations of a chain; false when it ends here. */
  private mayContinue(modelType: string, partial: boolean, itemCount: number): boolean {
    const continuations = (this.continuations.get(modelType) ?? 0) + 1;
    if (partial && continuations <= MAX_PARTIAL_CONTINUATIONS) {
      this.continuations.set(modelType, continuations);
      return true;
    }
    this.continuations.delete(modelType);
    if (partial) {
      log.warn('sync.partial.cap_exhausted', { modelType, continuations, objectsAccumulated: itemCount });
      this.goOnLater(modelType);
    } else this.chainEnds.delete(modelType);
    return false;
  }

  /** Nobody else would ask for the rest before the app is left and opened again, and then for eleven pages more. */
  private goOnLater(modelType: string): void {
    const reached = this.cursors.read(modelType);
    // A server that never gets any further would be asked for ever.
    if (this.chainEnds.get(modelType) === reached) return;
    this.chainEnds.set(modelType, reached);
    this.inSession((abort) => delay(BETWEEN_CHAINS_MS, abort)).then(
      () => this.sync(modelType),
      () => undefined,
    );
  }

  /** The last run of a chain announces it. */
  private async continue(modelType: string, result: SyncResult, startedAt: number): Promise<SyncResult> {
    await nextSyncTick();
    if (this.disposed) return result;
    const rest = await this.sync(modelType, { force: true });
    return { ...rest, itemCount: result.itemCount + rest.itemCount, duration: timeSince(startedAt) };
  }

  private announce(modelType: string, { success, duration }: SyncResult): void {
    globalEventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models: [modelType], success, duration }, EMITTER);
  }
}

const canSucceedLater = (error: AppError): boolean =>
  shouldAutoDefer(error) || error.code === NETWORK.REQUEST_CIRCUIT_OPEN;

const EXPECTED_FAILURES: ReadonlySet<string> = new Set([NETWORK.NETWORK_OFFLINE, NETWORK.NETWORK_TIMEOUT]);

function logFailedSync(modelType: string, error: AppError): void {
  if (EXPECTED_FAILURES.has(error.code)) log.warn('sync.failed', { modelType, code: error.code });
  else log.error('sync.failed', { modelType }, error);
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.SYNC_MODEL_COMPLETED]: { models: readonly string[]; success: boolean; duration?: number };
  }
}
