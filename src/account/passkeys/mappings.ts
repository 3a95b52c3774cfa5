/**
 * Whose passkeys this phone holds: each passkey's id with its account, known before the server is
 * asked. Outlives a sign-out, so that the person can come back with the passkey.
 */
import { logger } from '@/core/log/logger';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import { CREDENTIALS_NOT_FOUND, SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { deviceFacts } from '@/platform/device';

const ENTRY = [SecurityDomain.AUTH, AUTH_STORAGE_KEYS.PASSKEY_MAPPINGS] as const;
const log = logger('PasskeyMappings');

/** By the passkey's id. What an earlier version has stored is kept as it is. */
type PasskeyMappings = Readonly<PlainObject>;

const isOf = (accountId: string) => (mapping: unknown) => getText(mapping, 'accountId') === accountId;

/** Null when the store can't be read now: nobody may take that for an empty one and write over it. */
export async function readMappings(): Promise<PasskeyMappings | null> {
  const { success, data, error } = await SecureStorageService.getCredentials(...ENTRY);
  if (!success) {
    if (error === CREDENTIALS_NOT_FOUND) return {};
    log.warn('Failed to get credential mappings', { error });
    return null;
  }
  if (!data) return {};
  if (isObject(data)) return data;
  log.warn('Invalid mappings data type, clearing corrupted data');
  await clearAllCredentialMappings();
  return {};
}

async function changeMappings(change: (mappings: PasskeyMappings) => PasskeyMappings): Promise<number> {
  const before = await readMappings();
  if (!before) throw new Error('Credential mappings are out of reach');
  const after = change(before);
  if (after === before) return 0;
  const { success, error } = await SecureStorageService.storeCredentials(...ENTRY, after);
  if (!success) throw new Error(error);
  return Object.keys(before).length - Object.keys(after).length;
}

function withoutAccount(mappings: PasskeyMappings, accountId: string): PasskeyMappings {
  const isTheirs = isOf(accountId);
  const kept = Object.entries(mappings).filter(([, mapping]) => !isTheirs(mapping));
  return kept.length === Object.keys(mappings).length ? mappings : Object.fromEntries(kept);
}

/** An account has one passkey on a phone: the newest. */
export async function storeCredentialMapping(credentialId: string, accountId: string): Promise<void> {
  const record = {
    accountId,
    createdAt: new Date().toISOString(),
    deviceName: await deviceFacts.deviceName(),
    deviceModel: deviceFacts.model,
  };
  await changeMappings((mappings) => ({ ...withoutAccount(mappings, accountId), [credentialId]: record }));
}

export async function clearAllCredentialMappings(): Promise<void> {
  const { success, error } = await SecureStorageService.deleteCredentials(...ENTRY);
  if (!success) log.warn('Failed to clear credential mappings', { error });
}

/** Never fails: what stays behind is refused by the server, and goes then. */
export async function removeCredentialMapping(credentialId: string): Promise<void> {
  try {
    await changeMappings((mappings) => {
      const { [credentialId]: gone, ...kept } = mappings;
      return gone === undefined ? mappings : kept;
    });
  } catch (cause) {
    log.warn('Failed to remove credential mapping', {}, cause);
  }
}

/** One after the other: each writes the whole list. */
export async function cleanupStaleCredentials(credentialIds: readonly string[]): Promise<void> {
  for (const id of credentialIds) await removeCredentialMapping(id);
}

/** For an account that is deleted. Answers how many passkeys it had here. */
export const removeAllCredentialsForAccount = (accountId: string): Promise<number> =>
  changeMappings((mappings) => withoutAccount(mappings, accountId));

/** The ids of the passkeys that the account has here. Fails when nobody can tell now. */
export async function findCredentials(accountId: string): Promise<string[]> {
  const mappings = await readMappings();
  if (!mappings) throw new Error('Credential mappings are out of reach');
  const isTheirs = isOf(accountId);
  return Object.keys(mappings).filter((id) => isTheirs(mappings[id]));
}

export async function hasAvailablePasskeys(): Promise<boolean> {
  return Object.keys((await readMappings()) ?? {}).length > 0;
}

export async function hasMatchingPasskey(accountId: string): Promise<boolean> {
  return accountId !== '' && Object.values((await readMappings()) ?? {}).some(isOf(accountId));
}

export async function getAllUserIdsFromStorage(): Promise<string[]> {
  const ids = Object.values((await readMappings()) ?? {}).flatMap((mapping) => getText(mapping, 'accountId') || []);
  return [...new Set(ids)];
}

export const getAccountIdForCredential = async (credentialId: string): Promise<string | null> =>
  getText((await readMappings())?.[credentialId], 'accountId') || null;
