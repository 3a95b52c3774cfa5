/**
 * Every secret of the app: tokens, credentials, saved payment methods. One entry of the phone's
 * credential store per domain and key, wrapped in a small envelope.
 *
 * Operations answer with a result instead of throwing, because most callers go on without the
 * secret; callers for whom a failure matters must look at `success`.
 */
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { secureStore } from '@/platform/secureStore';
import type { SecureStoreOptions } from '@/platform/secureStore/types';

export const SecurityDomain = {
  APP: 'app',
  CARD_MASTER: 'cardmaster',
  CARD: 'card',
  PAYMENT: 'payment',
  AUTH: 'auth',
  ENCRYPTION: 'encryption',
} as const;
export type SecurityDomain = (typeof SecurityDomain)[keyof typeof SecurityDomain];

export interface SecureResult {
  success: boolean;
  error?: string;
}
interface SecureReadResult<T = unknown> extends SecureResult {
  data?: T;
}

interface Envelope {
  data: unknown;
  createdAt: string;
  updatedAt: string;
  domain: string;
  version: number;
}

const SERVICE_PREFIX = 'me.orvik';
const CREDENTIAL_VERSION = 1;
const USER_NAME = 'credential';
/** The answer for an entry that does not exist; any other failure says nothing about what is stored. */
export const CREDENTIALS_NOT_FOUND = 'Credentials not found';
const ONBOARDED_FAILED = 'Failed to set onboarding completed flag';

const log = logger('SecureStorage');

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

/** A kind's data, or only one provider's member of it; null when there is nothing. */
function narrowed(result: SecureReadResult, provider?: string): unknown {
  const { success, data } = result;
  if (!success || !data) return null;
  if (!provider || !isObject(data)) return data;
  return Object.hasOwn(data, provider) ? data[provider] : null;
}

async function guarded<T extends SecureResult>(
  operation: string,
  domain: SecurityDomain,
  key: string,
  work: () => Promise<T>,
): Promise<T | SecureResult> {
  try {
    return await work();
  } catch (cause) {
    log.warn(`Failed to ${operation} credentials`, { domain, key }, cause);
    return { success: false, error: messageOr(cause) };
  }
}

export class SecureStorageService {
  static buildServiceName(domain: SecurityDomain, key: string): string {
    return `${SERVICE_PREFIX}.${domain}.${key}`;
  }

  static isValidCredential(value: unknown): value is Envelope {
    return (
      isObject(value) &&
      'data' in value &&
      typeof value.createdAt === 'string' &&
      typeof value.updatedAt === 'string' &&
      typeof value.domain === 'string' &&
      typeof value.version === 'number'
    );
  }

  static storeCredentials(
    domain: SecurityDomain,
    key: string,
    data: unknown,
    options?: SecureStoreOptions,
  ): Promise<SecureResult> {
    return guarded('store', domain, key, async () => {
      const now = new Date().toISOString();
      const envelope: Envelope = { data, createdAt: now, updatedAt: now, domain, version: CREDENTIAL_VERSION };
      const entry = SecureStorageService.buildServiceName(domain, key);
      await secureStore.set(entry, USER_NAME, JSON.stringify(envelope), options);
      return { success: true };
    });
  }

  /** The caller knows what it stored under the key and names the type. */
  static getCredentials<T = unknown>(
    domain: SecurityDomain,
    key: string,
    options?: SecureStoreOptions,
  ): Promise<SecureReadResult<T>> {
    return guarded<SecureReadResult<T>>('read', domain, key, async () => {
      const entry = await secureStore.get(SecureStorageService.buildServiceName(domain, key), options);
      if (!entry) return { success: false, error: CREDENTIALS_NOT_FOUND };
      const envelope: unknown = JSON.parse(entry.password);
      if (!SecureStorageService.isValidCredential(envelope)) {
        return { success: false, error: 'Invalid credential format' };
      }
      return { success: true, data: envelope.data as T };
    });
  }

  static deleteCredentials(domain: SecurityDomain, key: string): Promise<SecureResult> {
    return guarded('delete', domain, key, async () => {
      await secureStore.delete(SecureStorageService.buildServiceName(domain, key));
      return { success: true };
    });
  }

  static async clearDomain(domain: SecurityDomain, keys: readonly string[]): Promise<SecureResult> {
    const results = await Promise.all(keys.map((key) => SecureStorageService.deleteCredentials(domain, key)));
    const failed = results.filter(({ success }) => !success).length;
    return failed ? { success: false, error: `Failed to clear ${failed} credentials` } : { success: true };
  }

  static setMerchantCredential(masterId: string, kind: string, data: unknown): Promise<SecureResult> {
    return SecureStorageService.storeCredentials(SecurityDomain.CARD_MASTER, `${masterId}.${kind}`, data);
  }

  static async getMerchantCredential(masterId: string, kind: string, provider?: string): Promise<unknown> {
    const result = await SecureStorageService.getCredentials(SecurityDomain.CARD_MASTER, `${masterId}.${kind}`);
    return narrowed(result, provider);
  }

  static setCardCredential(cardId: string, kind: string, data: unknown): Promise<SecureResult> {
    return SecureStorageService.storeCredentials(SecurityDomain.CARD, `${cardId}.${kind}`, data);
  }

  static async getCardCredential(cardId: string, kind: string, provider?: string): Promise<unknown> {
    const result = await SecureStorageService.getCredentials(SecurityDomain.CARD, `${cardId}.${kind}`);
    return narrowed(result, provider);
  }

  static clearCardCredentials(cardId: string, kind: string): Promise<SecureResult> {
    return SecureStorageService.deleteCredentials(SecurityDomain.CARD, `${cardId}.${kind}`);
  }

  static setPaymentCredential(entityId: string, kind: string, data: unknown): Promise<SecureResult> {
    return SecureStorageService.storeCredentials(SecurityDomain.PAYMENT, `${entityId}.${kind}`, data);
  }

  /** The one operation that throws: without the flag the next start would ask a member to onboard again. */
  static async setOnboarded(completed: boolean): Promise<void> {
    const key = AUTH_STORAGE_KEYS.ONBOARDED;
    const { success, error } = await SecureStorageService.storeCredentials(SecurityDomain.AUTH, key, { completed });
    if (success) return;
    log.error(ONBOARDED_FAILED, { error });
    throw new Error(error || ONBOARDED_FAILED);
  }

  static async getOnboarded(): Promise<boolean> {
    const { success, data } = await SecureStorageService.getCredentials<{ completed?: unknown } | null>(
      SecurityDomain.AUTH,
      AUTH_STORAGE_KEYS.ONBOARDED,
    );
    return success && data?.completed === true;
  }

  static async clearOnboarded(): Promise<void> {
    const result = await SecureStorageService.deleteCredentials(SecurityDomain.AUTH, AUTH_STORAGE_KEYS.ONBOARDED);
    if (!result.success) log.error('Failed to clear onboarding completed flag', { error: result.error });
  }
}
