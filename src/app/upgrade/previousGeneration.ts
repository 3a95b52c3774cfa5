/**
 * Takes over what the previous generation of the app left on the phone: the sign-in and the saved
 * payment methods. Each is done once; what fails is tried again by the next start, which then only
 * finds what is still in the old place.
 */
import { messageOf } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { AUTH_STORAGE_KEYS, MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isObject, type PlainObject } from '@/core/util/objects';
import { decodeJWT, isJWTExpired } from '@/data/auth/jwt';
import { CREDENTIALS_NOT_FOUND, SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { legacyStorage } from '@/platform/keyValue';
import { secureStore } from '@/platform/secureStore';
import { convertPaymentMethods, withOlderMethods } from './oldPaymentMethods';

const TOKEN_KEY = 'account.token';
const SIGNED_IN_KEY = 'account.loggedin';
const TOKEN_DONE = 'v6_auth_token_migrated';
const CREDENTIALS_DONE = 'v6_credentials_migrated';
const PAYMENT_ENTRY = /^me\.orvik\.payment\.([^.]*)\.([^.]*)$/;

/** The kind of credential that holds the saved payment methods. */
const METHODS = 'methods';

const log = logger('V6Migration');
const flags = openStore(MMKV_INSTANCE_IDS.MIGRATION);

/** What the present store has already is newer, and stays: also when it only can't be read now, which fails here. */
async function readPresent(domain: SecurityDomain, key: string): Promise<unknown> {
  const { success, data, error } = await SecureStorageService.getCredentials(domain, key);
  if (!success && error !== CREDENTIALS_NOT_FOUND) throw new Error(error);
  return data;
}

// --- the sign-in

export const isV6AuthMigrationCompleted = (): boolean => flags.getBoolean(TOKEN_DONE) === true;

/** The next start looks again. */
export const resetV6AuthMigrationFlag = (): void => flags.delete(TOKEN_DONE);

export async function hasV6AuthTokenSource(): Promise<boolean> {
  try {
    return Boolean(await legacyStorage.getItem(TOKEN_KEY));
  } catch {
    return false;
  }
}

function isUsable(token: string): boolean {
  const { exp, user } = decodeJWT(token) ?? {};
  const hasPerson = isObject(user) && typeof user.personId === 'string' && user.personId !== '';
  return hasPerson && typeof exp === 'number' && exp > 0 && !isJWTExpired(token);
}

/** Never fails. */
export async function migrateV6AuthTokenIfNeeded(): Promise<void> {
  if (isV6AuthMigrationCompleted()) return;
  try {
    const stored = await legacyStorage.getItem(TOKEN_KEY);
    const token = stored?.replace(/^string:/, '') ?? '';
    const isSignedIn = (await legacyStorage.getItem(SIGNED_IN_KEY)) === 'boolean:true';
    const key = AUTH_STORAGE_KEYS.AUTH_TOKEN;
    if (isUsable(token) && isSignedIn && !(await readPresent(SecurityDomain.AUTH, key))) {
      const { success } = await SecureStorageService.storeCredentials(SecurityDomain.AUTH, key, { token });
      if (!success) return;
      await SecureStorageService.setOnboarded(true);
    }
    // Also one that is of no use to the app: it lies there in the clear and may still be valid.
    if (stored) await legacyStorage.removeItem(TOKEN_KEY);
    flags.set(TOKEN_DONE, true);
  } catch {
    // The next start tries again.
  }
}

// --- payment methods

interface OldCredential {
  /** The name of its service. */
  key: string;
  type: 'payment';
  entityId: string;
  kind: string;
  data: PlainObject;
}

/** The previous generation kept credentials of merchants and cards elsewhere: there are none to find. */
interface Detection {
  merchantCredentials: readonly never[];
  cardCredentials: readonly never[];
  paymentCredentials: OldCredential[];
  totalFound: number;
  /** Entries that could not be read now. */
  v6ReadErrors: number;
}

interface MigrationResult {
  migrated: boolean;
  merchantCount: 0;
  cardCount: 0;
  /** Entries written to the present store. */
  paymentCount: number;
  errors: string[];
}

const NOT_MIGRATED = { migrated: false, merchantCount: 0, cardCount: 0, paymentCount: 0 } as const;

export const isMigrationCompleted = (): boolean => flags.getBoolean(CREDENTIALS_DONE) === true;

/** The next start looks again. */
export function resetMigrationFlag(): void {
  flags.delete(CREDENTIALS_DONE);
  log.debug('Reset migration flag');
}

export async function hasV6Credentials(): Promise<boolean> {
  try {
    return (await secureStore.legacy.services()).some((name) => name.startsWith('me.orvik.payment'));
  } catch (cause) {
    log.error('Credentials of the former app could not be looked for', cause);
    return false;
  }
}

async function readOldData(name: string): Promise<unknown> {
  const entry = await secureStore.legacy.get(name);
  return entry && JSON.parse(entry.password);
}

/** Fails when the old store can't be listed. */
export async function detectV6Credentials(): Promise<Detection> {
  const paymentCredentials: OldCredential[] = [];
  let v6ReadErrors = 0;
  for (const key of await secureStore.legacy.services()) {
    const [, entityId, kind] = PAYMENT_ENTRY.exec(key) ?? [];
    if (entityId === undefined || kind === undefined) continue;
    try {
      const data = await readOldData(key);
      if (isObject(data)) paymentCredentials.push({ key, type: 'payment', entityId, kind, data });
    } catch {
      // Not the error itself: parsers quote the text that they could not read.
      log.error(`A credential of the former app could not be read: ${key}`, { reason: 'unreadable' });
      v6ReadErrors += 1;
    }
  }
  const { length: totalFound } = paymentCredentials;
  return { merchantCredentials: [], cardCredentials: [], paymentCredentials, totalFound, v6ReadErrors };
}

async function takeOver({ entityId, kind, data }: OldCredential): Promise<void> {
  const older = kind === METHODS ? convertPaymentMethods(data) : data;
  const present = await readPresent(SecurityDomain.PAYMENT, `${entityId}.${kind}`);
  if (isObject(present) && kind !== METHODS) return;
  const merged = isObject(present) ? withOlderMethods(present, older) : older;
  const { success, error } = await SecureStorageService.setPaymentCredential(entityId, kind, merged);
  if (!success) throw new Error(error || `SecureStorage write failed for payment ${entityId}.${kind}`);
}

async function clearOldEntry({ key }: OldCredential): Promise<void> {
  try {
    await secureStore.legacy.delete(key);
  } catch (cause) {
    log.error(`Failed to clear ${key}`, cause);
  }
}

/** Never fails: what went wrong stands in the result. */
export async function migrateV6CredentialsIfNeeded(): Promise<MigrationResult> {
  if (isMigrationCompleted()) return { ...NOT_MIGRATED, errors: [] };
  try {
    const { paymentCredentials, v6ReadErrors } = await detectV6Credentials();
    const errors = v6ReadErrors
      ? [`${v6ReadErrors} credentials of the former app could not be read: tried again at the next launch`]
      : [];
    let paymentCount = 0;
    for (const credential of paymentCredentials) {
      try {
        await takeOver(credential);
        await clearOldEntry(credential);
        paymentCount += 1;
      } catch (cause) {
        const failure = `Failed to migrate payment ${credential.entityId}: ${messageOf(cause)}`;
        log.error(failure);
        errors.push(failure);
      }
    }
    if (errors.length === 0) flags.set(CREDENTIALS_DONE, true);
    return { ...NOT_MIGRATED, migrated: true, paymentCount, errors };
  } catch (cause) {
    log.error('Migration failed', cause);
    return { ...NOT_MIGRATED, errors: [`Migration failed: ${messageOf(cause)}`] };
  }
}
