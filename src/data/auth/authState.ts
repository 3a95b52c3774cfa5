/**
 * The stored sign-in: reading it at the start of a mode, removing it, and signing out.
 */
import { createAsyncThunk } from '@reduxjs/toolkit';
import { type EventHandler, EventSource, emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { getText, isObject } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { decodeJWT, isJWTExpired } from './jwt';

/** What the stored token and flag say about the sign-in. */
export interface AuthRecord {
  isAuthenticated: boolean;
  onboarded: boolean;
  personId: string | null;
}

const SIGNED_OUT: AuthRecord = { isAuthenticated: false, onboarded: false, personId: null };

const log = logger('verifyAuthState');
const sliceLog = logger('authSlice');

/** Never fails: a sign-in that can't be read counts as none. */
export async function verifyAuthState(): Promise<AuthRecord> {
  try {
    const { success, data } = await SecureStorageService.getCredentials(
      SecurityDomain.AUTH,
      AUTH_STORAGE_KEYS.AUTH_TOKEN,
    );
    const token = success && isObject(data) ? data.token : null;
    if (typeof token !== 'string' || !token || isJWTExpired(token)) return SIGNED_OUT;
    const user = decodeJWT(token)?.user;
    const personId = isObject(user) && typeof user.personId === 'string' ? user.personId : null;
    return { isAuthenticated: true, onboarded: await SecureStorageService.getOnboarded(), personId };
  } catch (cause) {
    log.error('Error verifying auth state', cause);
    return SIGNED_OUT;
  }
}

export interface Account {
  accountId: string;
  personId: string;
}

/** Whose sign-in is stored. Never fails. */
export async function readAccount(): Promise<Account | undefined> {
  const { data } = await SecureStorageService.getCredentials(SecurityDomain.AUTH, AUTH_STORAGE_KEYS.AUTH_TOKEN);
  const claims = decodeJWT(getText(data, 'token') ?? '');
  const [accountId, personId] = [getText(claims, 'user.accountId'), getText(claims, 'user.personId')];
  return accountId && personId ? { accountId, personId } : undefined;
}

/** Fails when the token is still there afterwards: the next start would be signed in again. */
export async function clearAuthState(): Promise<void> {
  try {
    const { success, error } = await SecureStorageService.deleteCredentials(
      SecurityDomain.AUTH,
      AUTH_STORAGE_KEYS.AUTH_TOKEN,
    );
    if (!success) throw new Error(error);
    await SecureStorageService.clearOnboarded();
  } catch (cause) {
    log.error('Error clearing auth state', cause);
    throw cause;
  }
}

function reported<A, R>(failureMessage: string, work: (argument: A) => Promise<R>): (argument: A) => Promise<R> {
  return async (argument) => {
    try {
      return await work(argument);
    } catch (cause) {
      sliceLog.error(failureMessage, cause);
      throw cause;
    }
  };
}

export const initializeAuthFromSecureStorage = createAsyncThunk<AuthRecord>(
  'auth/initializeFromSecureStorage',
  reported('Auth initialization failed', verifyAuthState),
);

interface SignOutOptions {
  accountDeleted?: boolean;
  /** The server can't be told of everything now, and the person leaves all the same. */
  leavesUnsent?: boolean;
}

/** What signing out asks of the floors above; the app's start fills it in. */
interface SignOutSteps {
  /** Ends the passkey sign-in by itself for the rest of the run. */
  disableAutoLogin(): void;
  /** Uploads what the server does not have yet, and answers how much of the person's it still lacks. */
  sendUnsent(): Promise<number>;
  flushLocalChanges(options: SignOutOptions): Promise<unknown>;
  /** Tells the server that the session is over. */
  endSession(): Promise<unknown>;
}

let steps: SignOutSteps | null = null;

export function setSignOutSteps(next: SignOutSteps | null): void {
  steps = next;
}

/** What the person would lose by signing out now. Their sign-out begins with it, while they can still stay. */
export const sendUnsent = async (): Promise<number> => (await steps?.sendUnsent()) ?? 0;

const RECEPTION_READY = 'RECEPTION_SERVICES_READY';
const RECEPTION_FAILED = 'RECEPTION_SERVICES_BOOTSTRAP_FAILED';
const RECEPTION_TIMEOUT_MS = 10_000;

/** Settles when the mode before sign-in is up, has failed to start, or takes too long. */
function receptionStarted(): Promise<void> {
  return new Promise((resolve) => {
    const end = (): void => {
      clearTimeout(timer);
      for (const unsubscribe of subscriptions) unsubscribe();
      resolve();
    };
    const onError: EventHandler<typeof Events.SYSTEM_ERROR> = ({ bootstrapContext, error }) => {
      if (bootstrapContext !== RECEPTION_FAILED) return;
      sliceLog.error('Reception bootstrap failed after logout', { error });
      end();
    };
    const subscriptions = [
      globalEventEmitter.on(RECEPTION_READY, end),
      globalEventEmitter.on(Events.SYSTEM_ERROR, onError),
    ];
    const timer = setTimeout(() => {
      sliceLog.warn(`Reception not ready ${RECEPTION_TIMEOUT_MS / 1000} s after logout, going on`);
      end();
    }, RECEPTION_TIMEOUT_MS);
  });
}

/** A step that concerns the server must never keep a person signed in. */
async function attempt(failureMessage: string, step: () => Promise<unknown> | undefined): Promise<void> {
  try {
    await step();
  } catch (cause) {
    sliceLog.warn(failureMessage, {}, cause);
  }
}

async function signOut({ accountDeleted = false, leavesUnsent }: SignOutOptions = {}): Promise<void> {
  steps?.disableAutoLogin();
  if (!accountDeleted) {
    // First the changes: once the server has ended the session it takes none.
    await attempt('Local changes not uploaded before logout', () =>
      steps?.flushLocalChanges({ accountDeleted, leavesUnsent }),
    );
    await attempt('Server not told of the logout', () => steps?.endSession());
  }
  // Subscribed before the announcement, whose answer may come at once.
  const started = receptionStarted();
  const timestamp = new Date().toISOString();
  emitSystemEvent(Events.AUTH_USER_LOGOUT, { timestamp, accountDeleted }, EventSource.SYSTEM, 'authSlice');
  await started;
}

export const performLogout = createAsyncThunk<void, SignOutOptions | undefined>(
  'auth/logout',
  reported('Logout failed', signOut),
);

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.AUTH_USER_LOGOUT]: { accountDeleted?: boolean; reason?: string; timestamp?: string };
  }
}
