/**
 * Builds the services of the signed-in mode. The shell waits for them before it shows a screen;
 * what the first screens do not need begins afterwards, in `backgroundStart`.
 *
 * The person can sign out while this still runs. So each start has a lifetime of its own, asked
 * after every wait: one that is over registers nothing and ends what it has built.
 */
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import { hasCapturedDirtyRecords } from '@/data/database/upgrade';
import { clock } from '@/platform/clock';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncOrchestrator } from '@/remote/sync/models/models';
import { cleanupLaunchTracker } from '../background/launchReport';
import { disposeServices, Lifetime, runAll } from '../services/lifetime';
import {
  cleanupImageWarmup,
  cleanupNotificationEventListeners,
  cleanupReminders,
  fetchRemoteOrvikCodeIfNeeded,
  SpotlightService,
} from '../services/pending';
import { startBackground } from './backgroundStart';
import { registerServices } from './services/registerServices';

/** While nothing is drawn no frame comes; the background work must begin all the same. */
const FRAMES_OVERDUE_MS = 3000;

const log = logger('bootstrapParty');

interface BootstrapOptions {
  /** The app was installed anew and found the person's sign-in. */
  isReinstall?: boolean;
}

class Start {
  readonly lifetime = new Lifetime();
  readonly outcome: Promise<PartyServices>;
  /** Settles when what a replaced database left to upload has been sent, or can't be sent now. */
  upgradeUpload?: Promise<void>;

  constructor(private readonly isReinstall: boolean) {
    this.outcome = this.run();
  }

  private async run(): Promise<PartyServices> {
    const startedAt = clock.monotonic();
    const built: object[] = [];
    try {
      const services = await registerServices(this.lifetime, built);
      // Stored actions run as soon as the network is there, which can be before the first screen.
      initDeferredActions(() => services);
      this.lifetime.atEnd(() => initDeferredActions(null));
      // Whoever waited for the services may ask for records at once.
      getSyncOrchestrator().initialize();
      void fetchRemoteOrvikCodeIfNeeded(services);
      this.scheduleBackground(services);
      return services;
    } catch (cause) {
      const elapsed = `${(clock.monotonic() - startedAt).toFixed(1)}ms`;
      if (this.lifetime.isOver) log.info(`Party bootstrap given up after ${elapsed}`);
      else log.error(`Party bootstrap failed: ${elapsed}`, cause);
      disposeServices(built, 'Failed to dispose a service of a failed start');
      this.lifetime.end();
      throw cause;
    }
  }

  /** After the second frame: by then the first screen is drawn. */
  private scheduleBackground(services: PartyServices): void {
    const isUploadDue = DatabaseManager.upgradeOccurred || hasCapturedDirtyRecords();
    const background = new Promise<void>((resolve) => {
      const begin = (): void => {
        cancel();
        void startBackground(services, this.lifetime, this.isReinstall).then(resolve);
      };
      let cancelFrame = clock.nextFrame(() => {
        cancelFrame = clock.nextFrame(begin);
      });
      const overdue = setTimeout(() => {
        log.warn('Phase 1B/3 fallback: requestAnimationFrame did not fire within 3s, executing directly');
        begin();
      }, FRAMES_OVERDUE_MS);
      const cancel = (): void => {
        cancelFrame();
        clearTimeout(overdue);
      };
      this.lifetime.atEnd(cancel, resolve);
    });
    if (isUploadDue) this.upgradeUpload = background;
  }
}

let current: Start | null = null;

/** One start at a time; its outcome is everybody's until the mode ends or the start fails. */
export function bootstrapParty({ isReinstall = false }: BootstrapOptions = {}): Promise<PartyServices> {
  if (current) {
    if (isReinstall) {
      log.warn('isReinstall requested but cached promise will be returned — reinstall path will not run');
    }
    return current.outcome;
  }
  const start = new Start(isReinstall);
  current = start;
  start.outcome.catch(() => {
    if (current === start) current = null;
  });
  return start.outcome;
}

export const getPendingUpgradeUpload = (): Promise<void> | undefined => current?.upgradeUpload;

export function resetPartyBootstrap(): Promise<void> {
  const ended = current;
  current = null;
  return runAll([
    () => ended?.lifetime.end(),
    cleanupLaunchTracker,
    cleanupNotificationEventListeners,
    cleanupReminders,
    cleanupImageWarmup,
    SpotlightService.stop,
    () => NetworkMonitor.cleanup(),
  ]);
}
