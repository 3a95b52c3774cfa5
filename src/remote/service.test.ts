import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { addressOf } from '@/platform/address';
import { secureStore } from '@/platform/secureStore';
import { standIns } from '@/platform/standIns';
import { call, clearAuthToken, connect, hasRemoteService, send, setRemoteService } from './service';
import { startTestRemote } from './testing/testRemote';

const hasToken = async () => (await SecureStorageService.getCredentials(SecurityDomain.AUTH, 'auth-token')).success;

it('signs out on the phone before any service exists', async () => {
  await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token: 'a' });
  await SecureStorageService.setOnboarded(true);
  expect(hasRemoteService()).toBe(false);
  await expect(call('Cards', 'register')).rejects.toThrow('RemoteService not initialized');
  await clearAuthToken();
  expect(await hasToken()).toBe(false);
  expect(await SecureStorageService.getOnboarded()).toBe(false);
});

it('is not signed out while the phone keeps the token', async () => {
  await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token: 'a' });
  const refusal = jest.spyOn(secureStore, 'delete').mockRejectedValue(new Error('locked'));
  await expect(clearAuthToken()).rejects.toThrow('locked');
  refusal.mockRestore();
  await clearAuthToken();
  expect(await hasToken()).toBe(false);
});

it('calls through the latest service and ends the one before', async () => {
  await startTestRemote();
  const socket = await connect(addressOf('wss://sales.example'));
  const { service, backend } = await startTestRemote({ handlers: { 'Cards.register': () => ({ id: 'c1' }) } });
  await expect(send(socket, '')).rejects.toThrow('Socket not found');
  expect(standIns.socketPeers).toHaveLength(1);
  setRemoteService(service);
  expect(await call('Cards', 'register', {})).toEqual({ id: 'c1' });
  expect(backend.received()).toHaveLength(1);
  await service.setAuthToken('a');
  await clearAuthToken();
  expect(await hasToken()).toBe(false);
});

it('asks for the phone’s owner before it gives away something of value, or the account', async () => {
  const { service, backend } = await startTestRemote({ handlers: { 'Accounts.changeMobile': () => ({}) } });
  standIns.answerBiometrics({ success: false, error: 'user_cancel' });
  await expect(service.call('Accounts', 'changeMobile', {})).rejects.toMatchObject({ code: 'cancelled' });
  await expect(service.call('Cards', 'shareToMany', { id: 'c' })).rejects.toMatchObject({ code: 'cancelled' });
  expect(backend.received()).toEqual([]);
  standIns.answerBiometrics({ success: true });
  expect(await service.call('Accounts', 'changeMobile', {})).toEqual({});
});
