import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { getAppCredentialsForKind, getAppPaymentCredentials, getOrvikCodeEncryptionKey } from './appCredentials';
import { SecureStorageService, SecurityDomain } from './secureStorage';

const store = (bucket: string, data: unknown) =>
  SecureStorageService.storeCredentials(SecurityDomain.APP, bucket, data);
const builtIn = BASE_SETTINGS.Credentials.payments;

it.each([
  { stored: { stripe: { publishableKey: 'pk' } }, provider: 'stripe', found: { publishableKey: 'pk' } },
  { stored: { stripe: { publishableKey: 'pk' } }, provider: 'other', found: {} },
  { stored: ['a list'], provider: '', found: builtIn },
  { stored: null, provider: 'stripe', found: builtIn.stripe },
])('finds payment credentials of "$provider" in $stored, else in the build', async ({ stored, provider, found }) => {
  await store('payments', stored);
  expect(await getAppPaymentCredentials(provider)).toEqual(found);
  expect(await getAppCredentialsForKind('api', provider)).toEqual(found);
  expect(await getAppCredentialsForKind('remote', provider)).toEqual({});
});

it.each([
  { key: 'secret', found: 'secret' },
  { key: '', found: 'fallback' },
])('reads the own-code key "$key" as "$found"', async ({ key, found }) => {
  await store('orvik', { orvikcode: { key } });
  expect(await getOrvikCodeEncryptionKey('fallback')).toBe(found);
});
