/**
 * Decides which of its modes the app shows, and leads from one to the next.
 *
 * A change of mode takes several waits, and another one can be asked for meanwhile. Signing out
 * takes over from everything; whatever it overtakes changes nothing any more.
 */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { setupLocaleChangeListener } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { delay } from '@/core/util/timing';
import { type AuthRecord, verifyAuthState } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { clock } from '@/platform/clock';
import { askedSignOut, type SignOutRequest } from './askedSignOut';
import type { ReceptionContext } from './handOff';
import { disposeReceptionServices } from './reception/disposal';
import { migrateV6AuthTokenIfNeeded } from './upgrade/previousGeneration';
import {
  classifyLaunch,
  detectLegacyUpgradeArtifacts,
  getImmediateLaunchClassification,
  getVersionTracker,
  type LaunchClassification,
  type VersionInfo,
  type VersionTracker,
} from './upgrade/versions';

interface ModeState {
  readonly mode: 'post-logout' | 'reception' | 'post-login' | 'party';
  /** The signed-in mode follows a sign-in of this moment. */
  readonly postLogin: boolean;
  readonly authState: AuthRecord;
  /** Null for a first launch until the sign-in has been read. */
  readonly launchClassification: LaunchClassification | null;
  /** Each number has a tree of components of its own, so that nothing of one person reaches the next. */
  readonly treeGeneration: number;
}

const SOURCE = 'App';
const TARGET_MS = 150;
/** The splash comes to rest before the signed-in mode begins its work. */
const SETTLING_MS = 100;
/** Frames don't come while the app is not on the screen. */
const FRAMES_OVERDUE_MS = 200;
const SIGNED_OUT: AuthRecord = { isAuthenticated: false, onboarded: false, personId: null };
const UNKNOWN_VERSION: VersionInfo = {
  currentVersion: '',
  previousVersion: null,
  buildNumber: '',
  isFirstLaunch: false,
  isUpgrade: false,
};

const log = logger(SOURCE);

function readVersionInfo(tracker: VersionTracker): VersionInfo {
  try {
    return tracker.getVersionInfo();
  } catch (cause) {
    log.warn('Version state read failed during initial render', {}, cause);
    return UNKNOWN_VERSION;
  }
}

const twoFrames = (): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, FRAMES_OVERDUE_MS);
    clock.nextFrame(() => clock.nextFrame(resolve));
  });

export class ModeSwitch {
  private readonly tracker = getVersionTracker(globalEventEmitter);
  readonly versionInfo = readVersionInfo(this.tracker);
  private readonly listeners = new Set<() => void>();
  private state: ModeState = {
    mode: 'post-logout',
    postLogin: false,
    authState: SIGNED_OUT,
    launchClassification: getImmediateLaunchClassification(this.versionInfo),
    treeGeneration: 0,
  };
  /** The change under way, or the last one. */
  private change: symbol | null = null;
  private isSigningOut = false;

  readonly getState = (): ModeState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Starts the app; returns the function that ends all that this object does. */
  readonly run = (): (() => void) => {
    const releases = [
      globalEventEmitter.on(Events.RECEPTION_COMPLETED, this.signIn, SOURCE),
      globalEventEmitter.on(Events.AUTH_USER_LOGOUT, this.signOut, SOURCE),
    ];
    void this.start();
    return () => {
      for (const release of releases) release();
      this.change = null;
    };
  };

  private set(changes: Partial<ModeState>): void {
    this.state = { ...this.state, ...changes };
    for (const listener of this.listeners) listener();
  }

  /** Answers whether the change that begins here still counts. */
  private begin(name: string): () => boolean {
    const change = Symbol(name);
    this.change = change;
    return () => this.change === change;
  }

  private async start(): Promise<void> {
    const isCurrent = this.begin('start');
    const startedAt = clock.monotonic();
    // Most starts are a signed-in person's: their mode is fetched while the sign-in is read.
    if (!this.versionInfo.isFirstLaunch) import('./later').catch(() => undefined);
    try {
      const authState = await this.readSignIn(isCurrent);
      if (!isCurrent()) return;
      const asked = askedSignOut.read();
      if (asked) await this.signOut(asked);
      else this.enter(authState);
      const elapsed = Math.round(clock.monotonic() - startedAt);
      if (elapsed > TARGET_MS) log.warn(`Initialization took ${elapsed}ms (target: ≤${TARGET_MS}ms)`);
      setupLocaleChangeListener();
    } catch (cause) {
      log.error('Initialization failed', cause);
      // A later sign-in can't wait for an answer that will not come.
      const launchClassification = classifyLaunch(this.versionInfo, SIGNED_OUT, false);
      this.set(isCurrent() ? { mode: 'reception', launchClassification } : { launchClassification });
    }
  }

  private enter({ isAuthenticated, onboarded, personId }: AuthRecord): void {
    const isSignedIn = isAuthenticated && onboarded;
    if (isSignedIn && this.state.launchClassification?.isReinstallReturningUser) {
      log.debug('Reinstall detected — emitting APP_REINSTALL_AUTHENTICATED');
      globalEventEmitter.emit(Events.APP_REINSTALL_AUTHENTICATED, { userId: personId }, SOURCE);
    }
    this.set({ mode: isSignedIn ? 'party' : 'reception' });
  }

  private async readSignIn(isCurrent: () => boolean): Promise<AuthRecord> {
    const hasLegacyArtifacts = await detectLegacyUpgradeArtifacts(this.versionInfo);
    await migrateV6AuthTokenIfNeeded();
    const authState = await verifyAuthState();
    const launchClassification = classifyLaunch(this.versionInfo, authState, hasLegacyArtifacts);
    // What kind of start this is holds for the whole process, whoever signs in or out meanwhile.
    this.set(isCurrent() ? { authState, launchClassification } : { launchClassification });
    this.tracker.checkVersion().catch((cause) => log.warn('Version tracking persistence failed', {}, cause));
    // The signed-in shell takes over this opening; the other one begins its own.
    if (authState.isAuthenticated && authState.onboarded) {
      DatabaseManager.initialize().catch((cause) => log.error('Database initialization failed', cause));
    }
    return authState;
  }

  /** Both ways to sign in report, and either may be the last thing that the mode before sign-in does. */
  private readonly signIn = async (context: ReceptionContext): Promise<void> => {
    if (this.state.mode !== 'reception') return;
    const isCurrent = this.begin('signIn');
    this.set({ postLogin: true, mode: 'post-login', treeGeneration: this.state.treeGeneration + 1 });
    try {
      await SecureStorageService.setOnboarded(true);
      const { executeReceptionToPartyHandoff } = await import('./later');
      const { authState } = await executeReceptionToPartyHandoff(context);
      if (!isCurrent()) return;
      this.set({ authState });
      await disposeReceptionServices().catch((cause) =>
        log.warn('Reception disposal failed during handoff (non-fatal)', {}, cause),
      );
      await delay(SETTLING_MS);
      if (isCurrent()) this.set({ mode: 'party' });
    } catch (cause) {
      log.error('Reception → Party handoff failed', cause);
      if (isCurrent()) this.set({ postLogin: false, mode: 'reception' });
      const context = { metadata: { source: 'receptionHandoff' } };
      await ErrorHandler.handleError(cause, ErrorCategory.SYSTEM, ErrorSeverity.CRITICAL, context);
    }
  };

  /** Several places ask for it, sometimes at once. */
  private readonly signOut = async ({ accountDeleted }: SignOutRequest = {}): Promise<void> => {
    if (this.isSigningOut) return;
    this.isSigningOut = true;
    askedSignOut.note({ accountDeleted });
    const isCurrent = this.begin('signOut');
    this.set({ mode: 'post-logout' });
    // The screens are gone before their records are.
    await twoFrames();
    await this.wipe({ accountDeleted });
    askedSignOut.forget();
    this.isSigningOut = false;
    if (!isCurrent()) return;
    const treeGeneration = this.state.treeGeneration + 1;
    this.set({ treeGeneration, authState: SIGNED_OUT, postLogin: false, mode: 'reception' });
  };

  /** Each step counts by itself: a failing upload must not leave the token and the records behind. */
  private async wipe(request: SignOutRequest): Promise<void> {
    const steps: ReadonlyArray<() => unknown> = [
      async () => (await import('./later')).LogoutService.flush(request),
      async () => (await import('./later')).LogoutService.logout(request),
      async () => (await import('./later')).disposePartyServices(),
      async () => (await import('./later')).resetRouterService(),
      // Nobody could show it meanwhile, and the next screens would.
      async () => (await import('./later')).ModalManager.dropWaiting(),
    ];
    for (const step of steps) {
      try {
        await step();
      } catch (cause) {
        log.error('Logout cleanup failed', cause);
      }
    }
  }
}
