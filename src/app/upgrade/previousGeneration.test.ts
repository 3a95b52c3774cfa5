import { openStore } from '@/core/storage/stores';
import { verifyAuthState } from '@/data/auth/authState';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { openKeyValueStore } from '@/platform/keyValue';
import { secureStore } from '@/platform/secureStore';
import { standIns } from '@/platform/standIns';
import {
  detectV6Credentials,
  isMigrationCompleted,
  isV6AuthMigrationCompleted,
  migrateV6AuthTokenIfNeeded,
  migrateV6CredentialsIfNeeded,
  resetMigrationFlag,
  resetV6AuthMigrationFlag,
} from './previousGeneration';

const remains = openKeyValueStore('legacy-storage');
const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const tokenOf = (claims: object) => `${encode({ alg: 'HS256' })}.${encode(claims)}.signature`;
const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;
const valid = tokenOf({ exp: inSeconds(60), user: { personId: 'p' } });

beforeEach(() => openStore('orvik-migration-storage').clearAll());
afterEach(async () => {
  remains.clearAll();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token', 'onboarded']);
  await SecureStorageService.clearDomain(SecurityDomain.PAYMENT, ['p.methods', 'q.methods']);
  for (const name of await secureStore.legacy.services()) await secureStore.legacy.delete(name);
  jest.restoreAllMocks();
});

describe('the sign-in', () => {
  it.each([
    { why: 'it is signed in', token: `string:${valid}`, loggedIn: 'boolean:true', personId: 'p' },
    { why: 'it was signed out', token: valid, loggedIn: undefined, personId: null },
    { why: 'the token is over', token: tokenOf({ exp: inSeconds(-1), user: { personId: 'p' } }), personId: null },
    { why: 'the token names nobody', token: tokenOf({ exp: inSeconds(60) }), personId: null },
  ])('is $personId when $why, and the token leaves the open store', async ({ token, loggedIn = '', personId }) => {
    remains.set('account.token', token);
    remains.set('account.loggedin', loggedIn || 'boolean:false');
    await migrateV6AuthTokenIfNeeded();
    const isIn = personId !== null;
    expect(await verifyAuthState()).toEqual({ isAuthenticated: isIn, onboarded: isIn, personId });
    expect(remains.contains('account.token')).toBe(false);
    expect(isV6AuthMigrationCompleted()).toBe(true);
  });

  it('waits for the next start when the secure store refuses it', async () => {
    remains.set('account.token', valid);
    remains.set('account.loggedin', 'boolean:true');
    const refusal = jest.spyOn(secureStore, 'set').mockRejectedValue(new Error('locked'));
    await migrateV6AuthTokenIfNeeded();
    expect([remains.contains('account.token'), isV6AuthMigrationCompleted()]).toEqual([true, false]);
    refusal.mockRestore();
    await migrateV6AuthTokenIfNeeded();
    expect((await verifyAuthState()).personId).toBe('p');
  });

  it('yields to one that is newer', async () => {
    remains.set('account.token', valid);
    remains.set('account.loggedin', 'boolean:true');
    const token = tokenOf({ exp: inSeconds(60), user: { personId: 'newer' } });
    await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token });
    await migrateV6AuthTokenIfNeeded();
    expect((await verifyAuthState()).personId).toBe('newer');
    expect([remains.contains('account.token'), isV6AuthMigrationCompleted()]).toEqual([false, true]);
    resetV6AuthMigrationFlag();
    expect(isV6AuthMigrationCompleted()).toBe(false);
  });
});

describe('payment methods', () => {
  const old = { id: 'pm_1', type: 'card', brand: 'visa', last4: '4242', expiry: { month: 3, year: 2031 } };
  const leave = (entityId: string, data: unknown) =>
    standIns.leaveLegacyEntry(`me.orvik.payment.${entityId}.methods`, JSON.stringify(data));
  const stored = async (entityId: string) =>
    (await SecureStorageService.getCredentials(SecurityDomain.PAYMENT, `${entityId}.methods`)).data;

  it('take their present form, the first one as the default', async () => {
    await leave('p', { stripe: [old, { id: 'pm_2', type: 'card' }] });
    expect(await detectV6Credentials()).toMatchObject({
      merchantCredentials: [],
      paymentCredentials: [{ type: 'payment', entityId: 'p', kind: 'methods', data: { stripe: [old, {}] } }],
      totalFound: 1,
      v6ReadErrors: 0,
    });
    const counts = { merchantCount: 0, cardCount: 0 };
    expect(await migrateV6CredentialsIfNeeded()).toEqual({ migrated: true, ...counts, paymentCount: 1, errors: [] });
    expect(await stored('p')).toEqual({
      stripe: [
        expect.objectContaining({
          provider: 'stripe',
          displayName: 'Visa ••••4242',
          paymentMethodId: 'pm_1',
          expiryMonth: 3,
          isDefault: true,
        }),
        expect.objectContaining({ displayName: 'Card ••••????', paymentMethodId: 'pm_2', isDefault: false }),
      ],
    });
    expect(await secureStore.legacy.services()).toEqual([]);
    expect(isMigrationCompleted()).toBe(true);
    await leave('q', { stripe: [old] });
    expect(await migrateV6CredentialsIfNeeded()).toMatchObject({ migrated: false });
    resetMigrationFlag();
    expect(await migrateV6CredentialsIfNeeded()).toMatchObject({ migrated: true, paymentCount: 1 });
  });

  it('join those that were saved since, and replace none', async () => {
    const saved = { paymentMethodId: 'pm_1', displayName: 'Mine', isDefault: true };
    await SecureStorageService.setPaymentCredential('p', 'methods', { stripe: [saved] });
    await leave('p', { stripe: [{ id: 'pm_2' }, old], other: [{ id: 'x' }] });
    await migrateV6CredentialsIfNeeded();
    expect(await stored('p')).toEqual({
      stripe: [saved, expect.objectContaining({ paymentMethodId: 'pm_2', isDefault: false })],
      other: [expect.objectContaining({ paymentMethodId: 'x', isDefault: true })],
    });
  });

  it('come over beside an unreadable entry, which the next start tries again', async () => {
    await leave('p', { stripe: [old] });
    await standIns.leaveLegacyEntry('me.orvik.payment.q.methods', '{"secret');
    await standIns.leaveLegacyEntry('me.orvik.payment.four', '{}');
    const { paymentCount, errors } = await migrateV6CredentialsIfNeeded();
    expect([paymentCount, errors.length, isMigrationCompleted()]).toEqual([1, 1, false]);
    expect(errors.join()).not.toContain('secret');
    expect(await secureStore.legacy.services()).toEqual(['me.orvik.payment.q.methods', 'me.orvik.payment.four']);
  });
});
