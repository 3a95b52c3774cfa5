import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { secureStore } from '@/platform/secureStore';
import { withoutCredentials } from './credentialRows';

const secret = { key: 'hidden' };
const typeOf = (row: object) => String(Reflect.get(row, 'type'));

afterEach(() => jest.restoreAllMocks());

it('moves secrets out of the rows into the secure store', async () => {
  const { rows, unstored } = await withoutCredentials(
    [
      { id: 's1', type: 'Settings', kind: 'Credentials', data: { orvik: secret, version: 3 } },
      { id: 's2', type: 'Settings', kind: 'App', data: { credentials: 1 } },
      { id: 'm1', type: 'CardMaster', name: 'Cups', credentials: { shop: secret } },
      { id: 'c1', type: 'Card', credentials: { remote: secret, note: 'text' } },
      { id: 'o1', type: 'Offer', credentials: {} },
    ],
    typeOf,
  );
  expect(rows).toEqual([
    { id: 's2', type: 'Settings', kind: 'App', data: { credentials: 1 } },
    { id: 'm1', type: 'CardMaster', name: 'Cups' },
    { id: 'c1', type: 'Card' },
    { id: 'o1', type: 'Offer' },
  ]);
  expect(unstored).toEqual([]);
  expect(await SecureStorageService.getCredentials(SecurityDomain.APP, 'orvik')).toMatchObject({ data: secret });
  expect(await SecureStorageService.getMerchantCredential('m1', 'shop')).toEqual(secret);
  expect(await SecureStorageService.getCardCredential('c1', 'remote')).toEqual(secret);
  expect(await SecureStorageService.getCardCredential('c1', 'note')).toBeNull();
});

it('names the rows of which a secret could not be stored', async () => {
  jest.spyOn(secureStore, 'set').mockRejectedValueOnce(new Error('locked'));
  const row = { id: 'm2', type: 'CardMaster', credentials: { shop: secret, pay: secret } };
  expect((await withoutCredentials([row], typeOf)).unstored).toEqual([{ type: 'CardMaster', id: 'm2' }]);
});
