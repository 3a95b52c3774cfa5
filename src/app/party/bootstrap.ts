/**
 * Builds the services of the signed-in mode. The shell waits for them before it shows a screen;
 * what the first screens do not need begins afterwards, in `backgroundStart`.
 *
 * The person can sign out while this still runs. So each start has a lifetime of its own, asked
 * after every wait: one that is over registers nothing and ends what it has built.
 */
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { isDoneWithin } from '@/core/util/timing';
import { DatabaseManager } from '@/data/database/manager';
import { hasCapturedDirtyRecords } from '@/data/database/upgrade';
import { clock } from '@/platform/clock';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncOrchestrator } from '@/remote/sync/models/models';
import { cleanupLaunchTracker } from '../background/launchReport';
import { disposeServices, Lifetime, runAll } from '../services/lifetime';
import { beginAreas } from './areas/begin';
import { startBackground } from './backgroundStart';
import { registerServices } from './services/registerServices';

/** While nothing is drawn no frame comes; the background work must begin all the same. */
const FRAMES_OVERDUE_MS = 3000;
/** Nobody is kept from signing out by something that doesn't end. */
const LONGEST_END_MS = 3000;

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
  private screens?: Lifetime;

  constructor(readonly isReinstall: boolean) {
    this.outcome = this.run();
  }

  private async run(): Promise<PartyServices> {
    const startedAt = clock.monotonic();
    const built: object[] = [];
    try {
      const services = await registerServices(this, built);
      // Stored actions run as soon as the network is there, which can be before the first screen.
      initDeferredActions(() => services);
      this.lifetime.atEnd(() => initDeferredActions(null));
      // Whoever waited for the services may ask for records at once.
      getSyncOrchestrator().initialize();
      void beginAreas('ready', this, services);
      this.scheduleBackground(services);
      return services;
    } catch (cause) {
      const elapsed = `${(clock.monotonic() - startedAt).toFixed(1)}ms`;
      if (this.lifetime.isOver) log.info(`Party bootstrap given up after ${elapsed}`);
      else log.error(`Party bootstrap failed: ${elapsed}`, cause);
      disposeServices(built, 'Failed to dispose a service of a failed start');
      void this.lifetime.end();
      throw cause;
    }
  }

  /** They can be drawn anew over the same services: what the earlier ones have begun ends first. */
  async takeScreens(screens: Lifetime): Promise<void> {
    const earlier = this.screens;
    this.screens = screens;
    this.lifetime.atEnd(() => screens.end());
    if (earlier) await endInTime(earlier);
  }

  /** After the second frame: by then the first screen is drawn. */
  private scheduleBackground(services: PartyServices): void {
    const isUploadDue = DatabaseManager.upgradeOccurred || hasCapturedDirtyRecords();
    const background = new Promise<void>((resolve) => {
      const begin = (): void => {
        cancel();
        void startBackground(services, this).then(resolve);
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

async function endInTime(lifetime: Lifetime): Promise<void> {
  if (!(await isDoneWithin(LONGEST_END_MS, lifetime.end()))) log.warn('Something of an ended mode takes too long');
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

/** What the screens begin ends with them, or at the latest with their services. */
export const takeScreens = async (screens: Lifetime): Promise<void> => current?.takeScreens(screens);

export function resetPartyBootstrap(): Promise<void> {
  const ended = current;
  current = null;
  return runAll([() => ended && endInTime(ended.lifetime), cleanupLaunchTracker, () => NetworkMonitor.cleanup()]);
}
