/**
 * The phone's credential store can't say what it holds. So all names that the app may have given are tried:
 * the fixed ones, and those made of the ids of people, cards and card masters.
 */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { APP_STORAGE_KEYS, AUTH_STORAGE_KEYS, ENCRYPTION_STORAGE_KEYS } from '@/core/storage/catalogue';
import { filledText, getText } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { Database } from '@/platform/database/types';

interface Secret {
  readonly key: string;
  readonly data: unknown;
}

export interface DomainSecrets {
  readonly domain: SecurityDomain;
  readonly secrets: readonly Secret[];
}

const { APP, AUTH, CARD, CARD_MASTER, ENCRYPTION, PAYMENT } = SecurityDomain;
const RECORD_KINDS = ['api', 'payments', 'remote'];
/** So many reads at a time. */
const BATCH = 150;

async function readExisting(domain: SecurityDomain, keys: readonly string[]): Promise<DomainSecrets> {
  const secrets: Secret[] = [];
  for (let from = 0; from < keys.length; from += BATCH) {
    const read = async (key: string) => ({ key, ...(await SecureStorageService.getCredentials(domain, key)) });
    const answers = await Promise.all(keys.slice(from, from + BATCH).map(read));
    secrets.push(...answers.flatMap(({ key, success, data }) => (success ? { key, data } : [])));
  }
  return { domain, secrets };
}

/** Also of a token that is over: what it opened may still be there. */
async function signedInPerson(): Promise<string | undefined> {
  const { data } = await SecureStorageService.getCredentials(AUTH, AUTH_STORAGE_KEYS.AUTH_TOKEN);
  return filledText(getText(decodeJWT(getText(data, 'token') ?? ''), 'user.personId'));
}

export async function readSecrets(database: Database): Promise<DomainSecrets[]> {
  const idsOf = (type: string): string[] => database.objects<{ id: string }>(type).map(({ id }) => id);
  const ofRecords = (type: string): string[] =>
    idsOf(type).flatMap((id) => RECORD_KINDS.map((kind) => `${id}.${kind}`));
  const person = await signedInPerson();
  const people = new Set([...(person ? [person] : []), ...idsOf('Person')]);

  const candidates: ReadonlyArray<readonly [SecurityDomain, readonly string[]]> = [
    [AUTH, [...Object.values(AUTH_STORAGE_KEYS), 'test-token']],
    [CARD_MASTER, ofRecords('CardMaster')],
    [CARD, ofRecords('Card')],
    [PAYMENT, [...people].map((id) => `${id}.methods`)],
    [ENCRYPTION, Object.values(ENCRYPTION_STORAGE_KEYS)],
    [APP, [...Object.values(APP_STORAGE_KEYS), ...Object.keys(BASE_SETTINGS.Credentials)]],
  ];
  const domains: DomainSecrets[] = [];
  for (const [domain, keys] of candidates) domains.push(await readExisting(domain, keys));
  return domains;
}
