/**
 * The short runs that the system grants the app now and then, also without its screens: they bring
 * the records forward and send what waits.
 *
 * The system must be told of each run that it is over, once and in time, or it grants fewer. Work
 * that outlasts its run goes on unobserved.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { logger } from '@/core/log/logger';
import { isDoneWithin } from '@/core/util/timing';
import { verifyAuthState } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { appState } from '@/platform/appState';
import { backgroundFetch } from '@/platform/backgroundFetch';
import type { BackgroundFetchOptions, BackgroundFetchStatus } from '@/platform/backgroundFetch/types';
import { network } from '@/platform/network';
import { localNotifications } from '@/platform/notifications';
import type { DeferredActions } from '@/remote/api/replySync';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { createRemoteService, hasRemoteService, setRemoteService } from '@/remote/service';
import { runBackgroundCleanup, syncBackgroundResources } from '@/remote/sync/lifecycle';
import { getSyncEngine } from '@/remote/sync/models/models';
import { createSettingsService } from '@/settings/service/settingsService';
import { countNow } from './badge';

const DEFAULTS: BackgroundFetchOptions = {
  minimumFetchInterval: 15,
  stopOnTerminate: false,
  startOnBoot: true,
  enableHeadless: true,
};
const BUDGET_MS = 25_000;

const log = logger('BackgroundTaskManager');

async function isDatabaseOpen(): Promise<boolean> {
  try {
    await DatabaseManager.getInitializationPromise();
    DatabaseManager.getInstance();
    return true;
  } catch {
    return false;
  }
}

/** Without screens nobody follows the network, and it has to be asked. */
async function isOnline(): Promise<boolean> {
  return NetworkMonitor.getCurrentState() ? NetworkMonitor.isNetworkAvailable() : (await network.read()).isConnected;
}

async function workSignedIn(taskId: string, actions?: DeferredActions): Promise<void> {
  const steps: ReadonlyArray<readonly [failure: string, step: () => Promise<unknown> | undefined]> = [
    ['background.sync.failed', () => syncBackgroundResources(getSyncEngine())],
    ['background.cleanup.failed', runBackgroundCleanup],
    ['background.deferred.failed', () => DeferredOperationsService.processOperations()],
    ['background.actions.failed', () => actions?.processDeferredActions()],
    // People see the number without opening the app.
    [
      'background.badge.failed',
      async () => localNotifications.setBadge(countNow(await localNotifications.readBadge())),
    ],
  ];
  for (const [failure, step] of steps) {
    try {
      await step();
    } catch (cause) {
      log.error(failure, { taskId }, cause);
    }
  }
}

async function workSignedOut(): Promise<void> {
  const engine = getSyncEngine();
  await engine.sync('Settings');
  await engine.sync('CardMaster');
}

class BackgroundTaskManager {
  isInitialized = false;
  private actions: DeferredActions | undefined;
  private run: { readonly taskId: string; isReported: boolean } | null = null;

  /** Once a process: sign-out does not end the runs, and the next sign-in finds them set up. Never fails. */
  async initialize(config: Partial<BackgroundFetchOptions> = {}, actions?: DeferredActions): Promise<void> {
    if (this.isInitialized) {
      log.warn('background.already_initialized');
      return;
    }
    this.isInitialized = true;
    this.actions = actions;
    try {
      const status = await backgroundFetch.configure(
        { ...DEFAULTS, ...config },
        (taskId) => void this.handleBackgroundTask(taskId),
        (taskId) => this.handleTaskTimeout(taskId),
      );
      log.info('background.initialized', { status });
    } catch (cause) {
      log.warn('background.refresh.unavailable', {}, cause);
    }
  }

  async handleBackgroundTask(taskId: string): Promise<void> {
    const refusal = this.refusal();
    if (refusal) {
      log.info(refusal, { taskId });
      backgroundFetch.finish(taskId);
      return;
    }
    const run = { taskId, isReported: false };
    this.run = run;
    try {
      if (!(await isDatabaseOpen())) log.warn('background.skipped.db_not_ready');
      else if (!(await isOnline())) log.info('background.network.unavailable');
      else if (!(await isDoneWithin(BUDGET_MS, this.work(taskId)))) log.warn('background.task.timeout', { taskId });
    } catch (cause) {
      log.error('background.task.failed', { taskId }, cause);
    } finally {
      this.finish(run);
      if (this.run === run) this.run = null;
    }
  }

  /** The system takes the time back. The run goes on, as far as it gets. */
  handleTaskTimeout(taskId: string): void {
    if (this.run?.taskId === taskId) this.finish(this.run);
    else backgroundFetch.finish(taskId);
  }

  /** Whether the system lets the app run in the background at all. */
  getStatus(): Promise<BackgroundFetchStatus> {
    return backgroundFetch.status();
  }

  async cleanup(): Promise<void> {
    if (!this.isInitialized) return;
    try {
      await backgroundFetch.stop();
      this.isInitialized = false;
      this.actions = undefined;
      this.run = null;
    } catch (cause) {
      log.error('background.stop.failed', cause);
    }
  }

  private refusal(): string | null {
    if (appState.current === 'active') return 'background.skipped.android_active';
    return this.run && 'background.skipped.already_processing';
  }

  private async work(taskId: string): Promise<void> {
    const { isAuthenticated } = await verifyAuthState();
    await (isAuthenticated ? workSignedIn(taskId, this.actions) : workSignedOut());
  }

  private finish(run: NonNullable<typeof this.run>): void {
    if (run.isReported) return;
    run.isReported = true;
    backgroundFetch.finish(run.taskId);
  }
}

export const backgroundTaskManager = new BackgroundTaskManager();

export const initializeBackgroundTasks = (
  config: Partial<BackgroundFetchOptions>,
  actions: DeferredActions,
): Promise<void> => backgroundTaskManager.initialize(config, actions);

export const getBackgroundTaskStatus = (): Promise<BackgroundFetchStatus> => backgroundTaskManager.getStatus();

/** For work without a mode, whose start would have done it. */
export async function startRemoteCalls(): Promise<void> {
  if (hasRemoteService()) return;
  const settingsService = createSettingsService(globalEventEmitter);
  await settingsService.initCritical();
  const remoteService = await createRemoteService(settingsService);
  await remoteService.initializeToken();
  // The app may have been opened meanwhile.
  if (hasRemoteService()) remoteService.dispose();
  else setRemoteService(remoteService);
}

/** Runs while no screen has been started; the entry registers it with the system. */
export async function headlessTask({ taskId, timeout }: { taskId: string; timeout: boolean }): Promise<void> {
  if (timeout) {
    backgroundTaskManager.handleTaskTimeout(taskId);
    return;
  }
  try {
    await DatabaseManager.initialize();
    await startRemoteCalls();
  } catch (cause) {
    log.error('headless.bootstrap.failed', cause);
  }
  await backgroundTaskManager.handleBackgroundTask(taskId);
}
