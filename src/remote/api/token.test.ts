import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getAPI } from '@/core/settings/baseSettings';
import { settled, until } from '@/core/testing/until';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { secureStore } from '@/platform/secureStore';
import { standIns } from '@/platform/standIns';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import type { BackendOptions } from '../../../tools/backend/server';
import { personId } from '../../../tools/backend/world/people';
import { installServerClock, resetOffset } from './clock';

const MIRA = personId('mira');
const ask = (remote: TestRemote) => remote.service.call('Persons', 'checkin', {});
const handlers: BackendOptions['handlers'] = { 'Persons.checkin': (call) => call.requirePerson() };
const start = (more: BackendOptions['handlers'] = {}) => startTestRemote({ handlers: { ...handlers, ...more } });

const storedToken = async () =>
  (await SecureStorageService.getCredentials<{ token: string }>(SecurityDomain.AUTH, 'auth-token')).data?.token;
const bearer = (remote: TestRemote, name: string) =>
  remote.backend.received(name).map(({ headers }) => headers.authorization?.replace('Bearer ', ''));

/** Signs in with a token that is due at once or after the given seconds. */
async function signInFor(remote: TestRemote, seconds: number): Promise<string> {
  remote.backend.tokens.lifetimeSeconds = seconds;
  const token = remote.backend.signIn(MIRA);
  remote.backend.tokens.lifetimeSeconds = 3600;
  await remote.service.setAuthToken(token);
  return token;
}

afterEach(() => SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token']));

it('renews a token that is due once, before anyone sends it', async () => {
  const remote = await start();
  const old = await signInFor(remote, 9);
  const started = jest.fn();
  const stop = globalEventEmitter.on(Events.AUTH_TOKEN_REFRESH_START, started);
  await Promise.all([ask(remote), ask(remote), ask(remote)]);
  stop();
  expect(bearer(remote, 'Accounts.refreshToken')).toEqual([old]);
  const renewed = await storedToken();
  expect(renewed).not.toBe(old);
  expect(bearer(remote, 'Persons.checkin')).toEqual([renewed, renewed, renewed]);
  expect(started).toHaveBeenCalledTimes(1);
  expect(JSON.stringify(started.mock.calls)).not.toContain(old);
});

it("finds out that a token has lapsed although the phone's clock is hours behind", async () => {
  const host = getAPI('host');
  const configured = host.orvik;
  const remote = await start();
  host.orvik = remote.backend.url;
  const old = await signInFor(remote, -60);
  standIns.setDeviceTime(Date.now() - 5 * 3_600_000);
  const uninstall = installServerClock();
  try {
    resetOffset();
    // This process's one clock is the backend's, too, which in truth has the right time.
    const { tokens } = remote.backend;
    const read = tokens.read.bind(tokens);
    jest
      .spyOn(tokens, 'read')
      .mockImplementation((token, forRenewal) => (token === old && !forRenewal ? null : read(token, forRenewal)));
    // One hears of it when the others have a new token already.
    remote.backend.faults.add({ call: 'Persons.checkin', times: 1, fault: { kind: 'delay', ms: 50 } });
    const mira = { personId: MIRA };
    expect(await Promise.all([ask(remote), ask(remote), ask(remote)])).toMatchObject([mira, mira, mira]);
    expect(remote.backend.received('Accounts.refreshToken')).toHaveLength(1);
  } finally {
    uninstall();
    resetOffset();
    host.orvik = configured;
  }
});

it('gets a new token for one that the server has ended early, and keeps it', async () => {
  const remote = await start();
  const old = await signInFor(remote, 3600);
  remote.backend.tokens.expireAll();
  expect(await Promise.all([ask(remote), ask(remote)])).toMatchObject([{ personId: MIRA }, { personId: MIRA }]);
  expect(bearer(remote, 'Accounts.refreshToken')).toEqual([old]);
  expect(await storedToken()).toBe(bearer(remote, 'Persons.checkin').at(-1));
});

it('asks once for a new token when the server refuses people altogether', async () => {
  const remote = await start();
  await signInFor(remote, 3600);
  remote.backend.faults.add({ fault: { kind: 'status', status: 401 } });
  for (let call = 0; call < 3; call += 1) {
    await expect(ask(remote)).rejects.toMatchObject({ statusCode: 401 });
  }
  expect(remote.backend.received('Accounts.refreshToken')).toHaveLength(1);
});

it('sends a token that is good for a while as it is, also after a restart', async () => {
  const remote = await start();
  const token = await signInFor(remote, 12);
  await ask(remote);
  const next = await start();
  next.backend.tokens.lifetimeSeconds = 12;
  await next.service.initializeToken();
  await ask(next);
  expect([...bearer(remote, 'Persons.checkin'), ...bearer(next, 'Persons.checkin')]).toEqual([token, token]);
  expect(remote.backend.received('Accounts.refreshToken')).toEqual([]);
});

it.each([
  ['is refused', () => Promise.reject(new Error('down'))],
  ['brings no token', () => ({ token: '' })],
])('signs as the installation when the renewal %s, and keeps the token', async (_why, renew) => {
  const remote = await start({ 'Accounts.refreshToken': renew, 'Persons.checkin': () => ({}) });
  const failed = jest.fn();
  const stop = globalEventEmitter.on(Events.SYSTEM_ERROR, failed);
  const old = await signInFor(remote, 5);
  await ask(remote);
  stop();
  expect(remote.backend.received('Persons.checkin')[0]?.headers).toMatchObject({
    'x-orvik-signature': expect.stringMatching(/^Bearer ./),
  });
  expect(bearer(remote, 'Persons.checkin')).toEqual([undefined]);
  expect(await storedToken()).toBe(old);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ feature: 'auth' }));
  expect(await remote.service.forceTokenRefresh()).toBe(false);
});

it('is gone after a sign-out, however long the phone takes to store it', async () => {
  const { service } = await start();
  const { set } = secureStore;
  jest.spyOn(secureStore, 'set').mockImplementationOnce(async (...entry) => {
    await settled();
    await set(...entry);
  });
  const { httpClient } = service;
  await Promise.all([httpClient.setAuthToken('slow'), httpClient.clearAuthToken()]);
  expect(await storedToken()).toBeUndefined();
});

describe('a renewal that is overtaken', () => {
  it.each<{ by: string; act: (remote: TestRemote) => unknown; left: string | undefined }>([
    { by: 'a sign-out', act: ({ service }) => service.clearAuthToken(), left: undefined },
    { by: 'a new sign-in', act: ({ service }) => service.setAuthToken('next'), left: 'next' },
    { by: 'the end of the service', act: ({ service }) => service.dispose(), left: 'old' },
  ])('by $by changes nothing', async ({ act, left }) => {
    let answer = (): void => undefined;
    const remote = await start({
      'Accounts.refreshToken': () => new Promise((resolve) => (answer = () => resolve({ token: 'late' }))),
    });
    const old = await signInFor(remote, 5);
    const renewal = remote.service.forceTokenRefresh();
    await until(() => remote.backend.received('Accounts.refreshToken').length);
    await act(remote);
    answer();
    await renewal;
    expect(await storedToken()).toBe(left === 'old' ? old : left);
  });
});
