import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { askedSignOut } from './askedSignOut';
import { disposePartyServices, LogoutService } from './later';
import { ModeSwitch } from './modeSwitch';
import { disposeReceptionServices } from './reception/disposal';

// What the modes hold, upload and wipe has tests of its own; here only the order and the outcome count.
jest.mock('./reception/disposal', () => ({ disposeReceptionServices: jest.fn(async () => undefined) }));
jest.mock('./later', () => ({
  ...jest.requireActual('./handOff'),
  disposePartyServices: jest.fn(async () => undefined),
  resetRouterService: jest.fn(async () => undefined),
  ModalManager: { dropWaiting: jest.fn() },
  LogoutService: { flush: jest.fn(async () => undefined), logout: jest.fn(async () => undefined) },
}));

const TOKEN = `x.${Buffer.from(JSON.stringify({ exp: 4e9, user: { personId: 'p1' } })).toString('base64url')}.x`;

async function storeSignIn({ onboarded }: { onboarded: boolean }): Promise<void> {
  await SecureStorageService.storeCredentials(SecurityDomain.AUTH, AUTH_STORAGE_KEYS.AUTH_TOKEN, { token: TOKEN });
  await SecureStorageService.setOnboarded(onboarded);
}

let end: (() => void) | undefined;

/** Runs the switch and notes each mode that it comes to. */
function start() {
  const modes = new ModeSwitch();
  const seen: string[] = [modes.getState().mode];
  const waiting = new Map<string, () => void>();
  modes.subscribe(() => {
    const { mode } = modes.getState();
    if (seen.at(-1) !== mode) seen.push(mode);
    waiting.get(mode)?.();
  });
  const reached = (mode: string): Promise<void> =>
    modes.getState().mode === mode ? Promise.resolve() : new Promise((resolve) => waiting.set(mode, resolve));
  end = modes.run();
  return { modes, seen, reached };
}

afterEach(async () => {
  end?.();
  jest.clearAllMocks();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, Object.values(AUTH_STORAGE_KEYS));
});

it.each([
  { stored: 'nothing', prepare: async () => undefined, mode: 'reception' },
  { stored: 'a sign-in', prepare: () => storeSignIn({ onboarded: true }), mode: 'party' },
  { stored: 'half a sign-in', prepare: () => storeSignIn({ onboarded: false }), mode: 'reception' },
])('starts in $mode with $stored', async ({ prepare, mode }) => {
  await prepare();
  const { modes, reached } = start();
  await reached(mode);
  expect(modes.getState().launchClassification).not.toBeNull();
});

it('leads from a sign-in to the signed-in mode, however often it is reported', async () => {
  const { modes, seen, reached } = start();
  await reached('reception');
  await storeSignIn({ onboarded: false });
  globalEventEmitter.emit(Events.RECEPTION_COMPLETED, { userId: 'p1' });
  globalEventEmitter.emit(Events.RECEPTION_COMPLETED, { userId: 'p1' });
  await reached('party');
  expect(seen).toEqual(['post-logout', 'reception', 'post-login', 'party']);
  expect(modes.getState()).toMatchObject({
    postLogin: true,
    treeGeneration: 1,
    authState: { personId: 'p1', onboarded: true },
  });
});

it('goes back when the hand-off fails', async () => {
  const { seen, reached } = start();
  await reached('reception');
  globalEventEmitter.emit(Events.RECEPTION_COMPLETED, { userId: '' });
  await reached('post-login');
  await reached('reception');
  expect(seen).toEqual(['post-logout', 'reception', 'post-login', 'reception']);
});

it('wipes once and completely, whatever fails on the way', async () => {
  await storeSignIn({ onboarded: true });
  const { modes, reached } = start();
  await reached('party');
  jest.mocked(LogoutService.flush).mockRejectedValueOnce(new Error('No database'));
  globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { accountDeleted: true });
  globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'invalid_session' });
  expect(modes.getState().mode).toBe('post-logout');
  await reached('reception');
  expect(jest.mocked(LogoutService.logout).mock.calls).toEqual([[{ accountDeleted: true }]]);
  expect(disposePartyServices).toHaveBeenCalledTimes(1);
  expect(modes.getState().authState).toEqual({ isAuthenticated: false, onboarded: false, personId: null });
});

it('finishes a sign-out during which the app was closed', async () => {
  await storeSignIn({ onboarded: true });
  askedSignOut.note({ accountDeleted: true });
  const { seen, reached } = start();
  await reached('reception');
  expect(seen).toEqual(['post-logout', 'reception']);
  expect(jest.mocked(LogoutService.logout).mock.calls).toEqual([[{ accountDeleted: true }]]);
  expect(askedSignOut.read()).toBeNull();
});

it('ends signed out when that is asked for in the middle of a sign-in', async () => {
  const { seen, reached } = start();
  await reached('reception');
  await storeSignIn({ onboarded: false });
  globalEventEmitter.emit(Events.RECEPTION_COMPLETED, { userId: 'p1' });
  globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, {});
  await reached('reception');
  expect(seen).toEqual(['post-logout', 'reception', 'post-login', 'post-logout', 'reception']);
  // The overtaken sign-in has stopped, and the services of the mode that is shown again live.
  expect(disposeReceptionServices).not.toHaveBeenCalled();
});
