/**
 * App-level credentials, in named buckets. The server's replace the ones that the build brought
 * along; both have the same shape.
 */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { isObject, type PlainObject } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from './secureStorage';

/** Kinds under which single cards and card masters keep credentials. */
export const CredentialKind = { API: 'api', REMOTE: 'remote' } as const;
export type CredentialKind = (typeof CredentialKind)[keyof typeof CredentialKind];

const PAYMENTS_BUCKET = 'payments';
const ORVIK_BUCKET = 'orvik';

function member(bucket: PlainObject, name: string): PlainObject {
  const value = Object.hasOwn(bucket, name) ? bucket[name] : undefined;
  return isObject(value) ? value : {};
}

export async function getAppCredentialBucket(name: string): Promise<PlainObject> {
  const { success, data } = await SecureStorageService.getCredentials(SecurityDomain.APP, name);
  if (success && isObject(data)) return data;
  return member(BASE_SETTINGS.Credentials ?? {}, name);
}

export async function getAppPaymentCredentials(provider?: string): Promise<PlainObject> {
  const bucket = await getAppCredentialBucket(PAYMENTS_BUCKET);
  return provider ? member(bucket, provider) : bucket;
}

/** Only the kind "api" has a bucket for the whole app. */
export async function getAppCredentialsForKind(kind: string, provider?: string): Promise<PlainObject> {
  return kind === CredentialKind.API ? getAppPaymentCredentials(provider) : {};
}

/** The key of the product's own code format. */
export async function getOrvikCodeEncryptionKey(fallback = ''): Promise<string> {
  const { key } = member(await getAppCredentialBucket(ORVIK_BUCKET), 'orvikcode');
  return typeof key === 'string' && key ? key : fallback;
}
