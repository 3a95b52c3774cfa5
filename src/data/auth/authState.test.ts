import { configureStore } from '@reduxjs/toolkit';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import auth from '@/data/store/slices/auth';
import { secureStore } from '@/platform/secureStore';
import {
  clearAuthState,
  initializeAuthFromSecureStorage,
  performLogout,
  setSignOutSteps,
  verifyAuthState,
} from './authState';
import { decodeJWT } from './jwt';

const base64url = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const tokenOf = (claims: object) => `${base64url({ alg: 'HS256' })}.${base64url(claims)}.signature`;
const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;
const signedOut = { isAuthenticated: false, onboarded: false, personId: null };
const signIn = (data: unknown) => SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', data);

beforeEach(async () => {
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token', 'onboarded']);
});
afterEach(() => {
  setSignOutSteps(null);
  jest.restoreAllMocks();
  jest.useRealTimers();
});

it('reads claims beyond ASCII, and nothing from what is no token', () => {
  expect(decodeJWT(tokenOf({ user: { name: 'Zoë 王' } }))).toEqual({ user: { name: 'Zoë 王' } });
  for (const text of ['', 'a.b.c', 'plain']) expect(decodeJWT(text)).toBeNull();
});

describe('the stored sign-in', () => {
  it.each([
    { why: 'no entry', data: undefined, found: signedOut },
    { why: 'an entry without a token', data: {}, found: signedOut },
    { why: 'an unreadable token', data: { token: 'garbage' }, found: signedOut },
    {
      why: 'an expired token',
      data: { token: tokenOf({ exp: inSeconds(-1), user: { personId: 'p' } }) },
      found: signedOut,
    },
    {
      why: 'a valid token',
      data: { token: tokenOf({ exp: inSeconds(60), user: { personId: 'p' } }) },
      found: { isAuthenticated: true, onboarded: true, personId: 'p' },
    },
    {
      why: 'a token without a person',
      data: { token: tokenOf({ user: {} }) },
      found: { isAuthenticated: true, onboarded: true, personId: null },
    },
  ])('is $found.isAuthenticated with $why', async ({ data, found }) => {
    await SecureStorageService.setOnboarded(true);
    if (data) await signIn(data);
    expect(await verifyAuthState()).toEqual(found);
  });

  it('is not taken for removed when the token stays', async () => {
    await signIn({ token: tokenOf({}) });
    jest.spyOn(secureStore, 'delete').mockRejectedValueOnce(new Error('locked'));
    await expect(clearAuthState()).rejects.toThrow('locked');
    await clearAuthState();
    expect(await verifyAuthState()).toEqual(signedOut);
  });
});

describe('signing out', () => {
  const steps: string[] = [];
  const receptionAnswers = (answer: () => void) => globalEventEmitter.once(Events.AUTH_USER_LOGOUT, answer);
  const ready = () => emitSystemEvent('RECEPTION_SERVICES_READY', {});

  beforeEach(() => {
    steps.length = 0;
    setSignOutSteps({
      disableAutoLogin: () => steps.push('auto login off'),
      sendUnsent: async () => 0,
      flushLocalChanges: async () => steps.push('changes uploaded'),
      endSession: async () => {
        steps.push('session ended');
        throw new Error('no network');
      },
    });
  });

  async function signedInStore() {
    await SecureStorageService.setOnboarded(true);
    await signIn({ token: tokenOf({ user: { personId: 'p' } }) });
    const store = configureStore({ reducer: { auth } });
    await store.dispatch(initializeAuthFromSecureStorage());
    expect(store.getState().auth).toMatchObject({ isAuthenticated: true, personId: 'p', isLoading: false });
    return store;
  }

  it('uploads the changes before the session ends, and does not need the server', async () => {
    const store = await signedInStore();
    receptionAnswers(() => {
      steps.push('announced');
      ready();
    });
    await store.dispatch(performLogout()).unwrap();
    expect(steps).toEqual(['auto login off', 'changes uploaded', 'session ended', 'announced']);
    expect(store.getState().auth).toMatchObject({ ...signedOut, error: null });
  });

  it('asks the server nothing about a deleted account', async () => {
    const store = await signedInStore();
    receptionAnswers(ready);
    await store.dispatch(performLogout({ accountDeleted: true }));
    expect(steps).toEqual(['auto login off']);
  });

  it('waits for the reception, which may fail to start, but not for ever', async () => {
    const store = await signedInStore();
    jest.useFakeTimers();
    let ended = 0;
    const start = async () => {
      void store.dispatch(performLogout()).then(() => {
        ended += 1;
      });
      await jest.advanceTimersByTimeAsync(0);
    };
    await start();
    emitSystemEvent(Events.SYSTEM_ERROR, { bootstrapContext: 'other' });
    await jest.advanceTimersByTimeAsync(9_999);
    expect(ended).toBe(0);
    await jest.advanceTimersByTimeAsync(1);
    expect(ended).toBe(1);
    await start();
    emitSystemEvent(Events.SYSTEM_ERROR, { bootstrapContext: 'RECEPTION_SERVICES_BOOTSTRAP_FAILED', error: 'x' });
    await jest.advanceTimersByTimeAsync(0);
    expect(ended).toBe(2);
    expect(jest.getTimerCount()).toBe(0);
  });
});
