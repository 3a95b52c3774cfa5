/**
 * Decides when the sync engine runs. Anybody asks by event, for everything, for single models or
 * for single records; a full synchronisation goes from what the wallet shows first to what can
 * wait, and leaves that out when its time is used up.
 */
import { toAppError } from '@/core/errors/appError';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { debounce } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import type { SyncEngine, SyncResult } from './engine/engine';
import { getPlaceSyncCoordinator } from './models/places';
import { atMostEvery, firstAndLast } from './requestGates';

const TIME_BUDGET_MS = 10_000;
/** What must be left of the budget for another phase to begin. */
const PHASE_MS = 3000;
const FULL_SYNC_EVERY_MS = 15_000;
const MODEL_REQUESTS_MS = 5000;
const FETCH_REQUESTS_MS = 100;

const HIGH_PRIORITY = ['Settings', 'CardMaster', 'Card', 'UserSettings'];
const MEDIUM_PRIORITY = ['Offer', 'Reward', 'Message', 'WidgetData', 'Action', 'DiscoverMessage', 'Merchant'];
const LOGGED_OUT = ['CardMaster', 'Settings'];

type PhaseName = 'high-priority' | 'medium-priority' | 'low-priority';

interface PhaseResult {
  phase: PhaseName;
  results: Record<string, SyncResult>;
  /** Milliseconds. */
  duration: number;
  /** There was no time for it. */
  skipped?: true;
}

interface FullSyncResult {
  highPriority: PhaseResult;
  mediumPriority: PhaseResult;
  lowPriority: PhaseResult;
}

const log = logger('SyncOrchestrator');

export class TimeManager {
  private startedAt = clock.monotonic();

  constructor(private readonly totalMs = TIME_BUDGET_MS) {}

  reset(): void {
    this.startedAt = clock.monotonic();
  }

  getRemainingTime(): number {
    return Math.max(0, this.totalMs - (clock.monotonic() - this.startedAt));
  }

  hasMinimumTime(ms: number): boolean {
    return this.getRemainingTime() >= ms;
  }
}

const stopwatch = () => {
  const startedAt = clock.monotonic();
  return () => Math.round(clock.monotonic() - startedAt);
};

const skippedPhase = (phase: PhaseName): PhaseResult => ({ phase, results: {}, duration: 0, skipped: true });
const written = (itemCount: number): SyncResult => ({ success: true, itemCount, createdCount: 0, duration: 0 });

interface FetchOutcome {
  readonly success: boolean;
  readonly duration?: number;
  readonly error?: string;
  /** Of the failure, for whoever tells people of it. */
  readonly code?: string;
}

export class SyncOrchestrator {
  private readonly budget: TimeManager;
  private pendingModels = new Set<string>();
  private pendingFetches = new Map<string, Set<string>>();
  /** Undo what `initialize` did; empty before it. */
  private cleanups: ReadonlyArray<() => void> = [];

  constructor(
    private readonly engine: SyncEngine,
    timeBudgetMs?: number,
  ) {
    this.budget = new TimeManager(timeBudgetMs);
  }

  /** From now on requests by event are served. */
  initialize(): void {
    if (this.cleanups.length > 0) {
      log.warn('Already initialized');
      return;
    }
    const all = atMostEvery(FULL_SYNC_EVERY_MS, () => void this.syncAllRequested());
    const models = firstAndLast(MODEL_REQUESTS_MS, () => void this.syncPendingModels());
    const fetches = debounce(() => void this.fetchPending(), FETCH_REQUESTS_MS);
    this.cleanups = [
      globalEventEmitter.on(Events.SYNC_ALL_REQUESTED, all),
      globalEventEmitter.on(Events.SYNC_MODEL_REQUESTED, ({ models: requested }) => {
        for (const model of [requested].flat()) this.pendingModels.add(model);
        models();
      }),
      globalEventEmitter.on(Events.SYNC_FETCH_REQUESTED, ({ model, ids }) => {
        this.pendingFetches.set(model, new Set([...(this.pendingFetches.get(model) ?? []), ...ids]));
        fetches();
      }),
      models.cancel,
      fetches.cancel,
    ];
  }

  cleanup(): void {
    for (const undo of this.cleanups) undo();
    this.cleanups = [];
    this.pendingModels.clear();
    this.pendingFetches.clear();
  }

  /** Everything, most urgent first, as far as the time reaches. */
  async syncAll(): Promise<FullSyncResult> {
    const elapsed = stopwatch();
    this.budget.reset();
    const highPriority = await this.syncHighPriority();
    const mediumPriority = this.budget.hasMinimumTime(PHASE_MS)
      ? await this.syncMediumPriority()
      : skippedPhase('medium-priority');
    const lowPriority = this.budget.hasMinimumTime(PHASE_MS)
      ? await this.syncLowPriority()
      : skippedPhase('low-priority');
    log.debug('Full sync complete', { duration: elapsed() });
    return { highPriority, mediumPriority, lowPriority };
  }

  syncHighPriority(): Promise<PhaseResult> {
    return this.syncPhase('high-priority', HIGH_PRIORITY);
  }

  syncMediumPriority(): Promise<PhaseResult> {
    return this.syncPhase('medium-priority', MEDIUM_PRIORITY);
  }

  async syncLowPriority(): Promise<PhaseResult> {
    const elapsed = stopwatch();
    const [Person, places] = await Promise.all([
      this.engine.sync('Person'),
      getPlaceSyncCoordinator(this.engine).sync(),
    ]);
    const { placeListCount, placeCount } = places;
    const results = { Person, PlaceList: written(placeListCount), Place: written(placeCount) };
    return { phase: 'low-priority', results, duration: elapsed() };
  }

  /** The same phases with a time of their own; answers those that ran. */
  async syncBackground(): Promise<PhaseResult[]> {
    const budget = new TimeManager();
    const results = [await this.syncHighPriority()];
    for (const next of [() => this.syncMediumPriority(), () => this.syncLowPriority()]) {
      if (budget.hasMinimumTime(PHASE_MS)) results.push(await next());
    }
    return results;
  }

  /** What everybody may see, signed in or not. */
  syncLoggedOut(): Promise<PhaseResult> {
    return this.syncPhase('high-priority', LOGGED_OUT);
  }

  private async syncPhase(phase: PhaseName, models: readonly string[]): Promise<PhaseResult> {
    const elapsed = stopwatch();
    return { phase, results: await this.syncModels(models), duration: elapsed() };
  }

  private async syncModels(models: readonly string[]): Promise<Record<string, SyncResult>> {
    const results = models.map(async (model) => [model, await this.engine.sync(model)] as const);
    return Object.fromEntries(await Promise.all(results));
  }

  private async syncAllRequested(): Promise<void> {
    try {
      await this.syncAll();
    } catch (cause) {
      log.error('SYNC_ALL failed', cause);
    }
  }

  private async syncPendingModels(): Promise<void> {
    const models = [...this.pendingModels];
    this.pendingModels = new Set();
    if (models.length === 0) return;
    const elapsed = stopwatch();
    try {
      const results = await this.syncModels(models);
      const failed = models.filter((model) => !results[model]?.success);
      if (failed.length > 0) log.warn('SYNC_MODEL partial failure', { models: failed.join(', '), duration: elapsed() });
    } catch (cause) {
      log.error('SYNC_MODEL sync failed', { models }, cause);
    }
  }

  private async fetchPending(): Promise<void> {
    const pending = [...this.pendingFetches];
    this.pendingFetches = new Map();
    await Promise.all(pending.map(([model, ids]) => this.fetchModel(model, [...ids])));
  }

  /** Who asked refreshes on success only, and is told of a failure, too. */
  private async fetchModel(model: string, ids: string[]): Promise<void> {
    const elapsed = stopwatch();
    const complete = (outcome: FetchOutcome): void =>
      emitSystemEvent(Events.SYNC_FETCH_COMPLETED, { model, ids, ...outcome }, undefined, 'SyncOrchestrator');
    try {
      const { success, appError } = await this.engine.fetch(model, ids);
      complete(
        success ? { success, duration: elapsed() } : { success, error: appError?.message, code: appError?.code },
      );
    } catch (cause) {
      const { message, code } = toAppError(cause);
      complete({ success: false, error: message, code });
      log.error(`SYNC_FETCH failed for ${model}`, { ids }, cause);
    }
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.SYNC_MODEL_REQUESTED]: { models: string | readonly string[] };
    [Events.SYNC_FETCH_REQUESTED]: { model: string; ids: readonly string[] };
    [Events.SYNC_FETCH_COMPLETED]: { model: string; ids: readonly string[] } & FetchOutcome;
  }
}
