import { storageRegistry } from '@/core/storage/stores';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { clearKeyValueStores, exportKeyValueStores, readKeyValueStores } from './keyValueItems';
import { readSecrets } from './secrets';

beforeEach(clearKeyValueStores);

it('reads each value as what it was stored as', () => {
  const { SETTINGS } = storageRegistry;
  SETTINGS.set('json', '{"a":1}');
  SETTINGS.set('text', 'plain');
  SETTINGS.set('empty', '');
  SETTINGS.set('zero', 0);
  SETTINGS.set('no', false);
  expect(exportKeyValueStores()).toMatchObject({
    settings: { json: { a: 1 }, text: 'plain', empty: '', zero: 0, no: false },
    'offer-reservations': {},
  });
});

it('deletes what is shown: a key, a store, or stores that are shown together', () => {
  const { SETTINGS, BAG, INSTALLATION_AUTH, INSTALLATION_LOCALE } = storageRegistry;
  for (const store of [SETTINGS, BAG, INSTALLATION_AUTH, INSTALLATION_LOCALE]) {
    store.set('a', '1');
    store.set('b', '2');
  }
  const { items, keys } = readKeyValueStores();
  expect(keys).toBe(8);
  const item = (title: string) => items.find((one) => one.title === title);
  expect(item('Installation Storage')?.value).toEqual({ auth: { a: 1, b: 2 }, locale: { a: 1, b: 2 } });
  BAG.set('since', 'x');
  for (const title of ['Settings · a', 'Bag Storage', 'Installation Storage']) item(title)?.remove();
  expect(readKeyValueStores().items.map(({ title }) => title)).toEqual(['Settings · b', 'Bag Storage']);
  expect(BAG.getAllKeys()).toEqual(['since']);
});

it('finds secrets under every name that the app gives', async () => {
  const database = await openTestDatabase();
  const ids = Array.from({ length: 120 }, (_, index) => `card${index}`);
  database.write(() => {
    for (const id of ids) database.create('Card', { id, masterId: 'm', personId: 'p', createdAt: new Date() });
  });
  // An expired token still says whose payment methods there may be.
  const token = `x.${Buffer.from(JSON.stringify({ exp: 1, user: { personId: 'mira' } })).toString('base64url')}.x`;
  await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token });
  await SecureStorageService.storeCredentials(SecurityDomain.PAYMENT, 'mira.methods', ['visa']);
  await SecureStorageService.storeCredentials(SecurityDomain.CARD, 'card119.remote', 'secret');
  const found = Object.fromEntries((await readSecrets(database)).map(({ domain, secrets }) => [domain, secrets]));
  expect(found).toMatchObject({
    auth: [{ key: 'auth-token', data: { token } }],
    payment: [{ key: 'mira.methods', data: ['visa'] }],
    card: [{ key: 'card119.remote', data: 'secret' }],
    cardmaster: [],
  });
});
