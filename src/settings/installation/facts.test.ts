import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openStore } from '@/core/storage/stores';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import app from '../../../app.json';
import { PAYMENT_APPS } from '../capabilities/paymentMethods';
import {
  clearNotificationsForAndroid13,
  detectCapabilities,
  getAppInfo,
  getAuthInfo,
  initializeApp,
  initializeDevice,
  initializePayments,
  initializeTokens,
  registerInstallation,
  resetCapabilitiesCache,
  shouldClearNotificationsForAndroid13,
} from './facts';
import { getInstalledAppList, KNOWN_APPS } from './installedApps';

beforeEach(() => {
  standIns.reset();
  resetCapabilitiesCache();
  clearPartyServices();
});

describe('other apps on the phone', () => {
  it("finds those of the country's list, by any of their links", async () => {
    for (const scheme of ['whatsapp:', 'grab:', 'fb-messenger-public:', 'uber:']) standIns.installScheme(scheme);
    const config = {
      SG: ['whatsapp', 'shopee', 'unheard-of'],
      '*': ['grab', 'whatsapp', 'fb-messenger'],
      MY: ['uber'],
    };
    expect(await getInstalledAppList('SG', config)).toEqual(['fb-messenger', 'grab', 'whatsapp']);
  });

  it('asks only about the first thirty', async () => {
    standIns.installScheme('grab:');
    const others = Array.from({ length: 30 }, (_, index) => `app${index}`);
    expect(await getInstalledAppList('SG', { SG: [...others, 'grab'] })).toEqual([]);
  });

  it('are all declared by the build: the system says no to every other question', () => {
    const declared = JSON.stringify(app);
    const links = [
      ...KNOWN_APPS.flatMap(({ urlSchemes }) => urlSchemes),
      ...PAYMENT_APPS.map(({ uriScheme }) => uriScheme),
    ];
    const asked = [
      ...links.map((link) => link.replace('://', '')),
      ...PAYMENT_APPS.map(({ packageName }) => packageName),
    ];
    expect(asked.filter((name) => !declared.includes(`"${name}"`))).toEqual([]);
  });

  it('knows none while there are no settings', async () => {
    expect(await getInstalledAppList('SG')).toEqual([]);
  });
});

it.each([
  { id: 'app.x', env: 'prod' },
  { id: 'app.x.debug', env: 'dev' },
  { id: 'app.x.beta', env: 'staging' },
  { id: 'app.x.beta.dev', env: 'dev' },
])('takes the build $id for $env', ({ id, env }) => {
  standIns.setDevice({ packageId: id });
  expect(initializeApp()).toMatchObject({ id, bundleId: id, env });
  expect(getAppInfo().env).toBe('prod');
});

it('describes a device without an address', async () => {
  standIns.setDevice({ ipAddress: () => Promise.reject(new Error('offline')), uniqueId: async () => 'd1' });
  expect(await initializeDevice()).toMatchObject({ uuid: 'd1', simulator: true, ip: undefined });
});

it('asks once what the phone can do, until the mode ends', async () => {
  const before = await detectCapabilities();
  expect(before).toContainEqual({
    type: 'payment',
    available: true,
    version: '1.0',
    details: { support: expect.arrayContaining(['card']) },
  });
  standIns.setDevice({ isPackageInstalled: async () => true });
  expect(await detectCapabilities()).toBe(before);
  resetCapabilitiesCache();
  const payment = (await detectCapabilities()).find(({ type }) => type === 'payment');
  expect(payment?.details.support).toContain('alipay');
  expect(await initializePayments()).toEqual({ googlepay: {}, nfc: {}, biometric: {}, passcode: {} });
});

it('knows the push token of the phone', () => {
  const tokens = openStore('installation-tokens');
  expect(initializeTokens()).toEqual({});
  tokens.set('token_fcm', '{"token":"t","modifiedAt":"2030"}');
  expect(initializeTokens()).toEqual({ fcm: { token: 't', modifiedAt: '2030' } });
  tokens.set('token_fcm', 'broken');
  expect(initializeTokens()).toEqual({});
});

it('knows who is signed in, and registers facts with the backend', async () => {
  expect(getAuthInfo()).toEqual({ loggedIn: false, accountId: null, personId: null });
  await expect(registerInstallation({})).rejects.toThrow('Party services not initialized');
  const call = jest.fn(async () => 'ok');
  setPartyServices({
    personRepository: { getPerson: () => ({ id: 'p1' }) },
    remoteService: { call },
  } as unknown as PartyServices);
  expect(getAuthInfo()).toMatchObject({ loggedIn: true, personId: 'p1', lastAuthAt: expect.any(String) });
  await registerInstallation({ tokens: {} });
  expect(call).toHaveBeenCalledWith('Installations', 'register', { tokens: {} }, {});
});

it.each([
  ['12.1', '13', true],
  ['9', '14.0', true],
  ['13', '14', false],
  ['12', '12.1', false],
  ['', '13', false],
  [null, '13', false],
])('drops the notifications of before at the update from %s to %s: %s', (previous, current, drops) => {
  expect(shouldClearNotificationsForAndroid13(previous, current)).toBe(drops);
});

it('clears what is shown, and leaves the reminders that are planned', async () => {
  await localNotifications.show({ id: 'old' });
  await localNotifications.show({ id: 'planned', fireAt: new Date(Date.now() + 60_000) });
  await clearNotificationsForAndroid13();
  expect(await localNotifications.shown()).toEqual([]);
  expect(await localNotifications.scheduled()).toMatchObject([{ id: 'planned' }]);
});
