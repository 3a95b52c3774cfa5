import { secureStore } from '@/platform/secureStore';
import { SecureStorageService, SecurityDomain } from './secureStorage';

const { APP, AUTH, CARD, CARD_MASTER } = SecurityDomain;
const entry = (key: string) => SecureStorageService.buildServiceName(APP, key);

afterEach(() => jest.restoreAllMocks());

it.each([{ token: 'abc' }, ['a', 1], 'text', 0, false])('gives back %j as it was stored', async (data) => {
  expect(await SecureStorageService.storeCredentials(APP, 'value', data)).toEqual({ success: true });
  expect(await SecureStorageService.getCredentials(APP, 'value')).toEqual({ success: true, data });
});

it('keeps an entry under its domain and key, in a dated envelope', async () => {
  await SecureStorageService.setCardCredential('card1', 'remote', 'secret');
  const stored = await secureStore.get('me.orvik.card.card1.remote');
  expect(stored?.username).toBe('credential');
  const envelope = JSON.parse(stored?.password ?? '');
  expect(Object.keys(envelope)).toEqual(['data', 'createdAt', 'updatedAt', 'domain', 'version']);
  expect(envelope).toMatchObject({ data: 'secret', domain: CARD, version: 1 });
});

const envelope = { data: 1, createdAt: 'now', updatedAt: 'now', domain: APP, version: 1 };
it.each([
  { why: 'an absent entry', password: null, result: { success: false, error: 'Credentials not found' } },
  { why: 'a newer version', password: { ...envelope, version: 2 }, result: { success: true, data: 1 } },
  {
    why: 'a version that is no number',
    password: { ...envelope, version: '1' },
    result: { success: false, error: 'Invalid credential format' },
  },
  {
    why: 'text that is no JSON',
    password: 'plain',
    result: { success: false, error: expect.stringContaining('JSON') },
  },
])('reads $why', async ({ password, result }) => {
  await secureStore.delete(entry('odd'));
  const text = typeof password === 'string' ? password : JSON.stringify(password);
  if (password) await secureStore.set(entry('odd'), 'credential', text);
  expect(await SecureStorageService.getCredentials(APP, 'odd')).toEqual(result);
});

it.each([
  { data: { stripe: { key: 1 } }, provider: 'stripe', found: { key: 1 } },
  { data: { stripe: { key: 1 } }, provider: '', found: { stripe: { key: 1 } } },
  { data: { stripe: { key: 1 } }, provider: 'toString', found: null },
  { data: 'text', provider: 'stripe', found: 'text' },
  { data: '', provider: undefined, found: null },
])('narrows $data to the provider "$provider"', async ({ data, provider, found }) => {
  await SecureStorageService.setMerchantCredential('master', 'payments', data);
  expect(await SecureStorageService.getMerchantCredential('master', 'payments', provider)).toEqual(found);
});

it('answers a failing store with a result, also after trying every key of a domain', async () => {
  const remove = jest.spyOn(secureStore, 'delete').mockImplementation(async (name) => {
    if (name.endsWith('.b')) throw new Error('locked');
  });
  expect(await SecureStorageService.deleteCredentials(CARD_MASTER, 'b')).toEqual({ success: false, error: 'locked' });
  remove.mockClear();
  const result = await SecureStorageService.clearDomain(AUTH, ['a', 'b', 'c']);
  expect(result).toEqual({ success: false, error: 'Failed to clear 1 credentials' });
  expect(remove).toHaveBeenCalledTimes(3);
});

it('remembers the end of onboarding, and throws when it could not', async () => {
  await SecureStorageService.storeCredentials(AUTH, 'onboarded', { completed: 'true' });
  expect(await SecureStorageService.getOnboarded()).toBe(false);
  await SecureStorageService.setOnboarded(true);
  expect(await SecureStorageService.getOnboarded()).toBe(true);
  await SecureStorageService.clearOnboarded();
  expect(await SecureStorageService.getOnboarded()).toBe(false);
  jest.spyOn(secureStore, 'set').mockRejectedValue(new Error('full'));
  await expect(SecureStorageService.setOnboarded(true)).rejects.toThrow('full');
});
