/** The push tokens that the phone was given, one for each provider. Notifications writes them. */
import { app, IS_IOS } from '@/core/device/deviceFacts';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isObject } from '@/core/util/objects';

export interface PushToken {
  token: string;
  /** ISO time at which the phone got it. */
  modifiedAt: string;
}

const log = logger('tokenStorage');

const pushTokenKey = (provider: string): string => `token_${provider}`;

/** The push service of the phone: builds for China can't reach the usual one, iPhones have Apple's everywhere. */
export function getPlatformPushProvider(): 'apns' | 'jpush' | 'fcm' {
  if (IS_IOS) return 'apns';
  return app.isCN ? 'jpush' : 'fcm';
}

export function getToken(provider: string): PushToken | null {
  try {
    const stored: unknown = JSON.parse(
      openStore(MMKV_INSTANCE_IDS.INSTALLATION_TOKENS).getString(pushTokenKey(provider)) || 'null',
    );
    return isObject(stored) && typeof stored.token === 'string' ? (stored as unknown as PushToken) : null;
  } catch (cause) {
    log.warn('Failed to get token', { provider }, cause);
    return null;
  }
}

/** In the order in which the phone keeps them. */
export function getAllTokens(): PushToken[] {
  try {
    const keys = openStore(MMKV_INSTANCE_IDS.INSTALLATION_TOKENS).getAllKeys();
    const providers = keys
      .filter((key) => key.startsWith(pushTokenKey('')))
      .map((key) => key.slice(pushTokenKey('').length));
    return providers.flatMap((provider) => getToken(provider) ?? []);
  } catch (cause) {
    log.error('Failed to get all tokens', {}, cause);
    return [];
  }
}

export const hasTokenChanged = (provider: string, token: string): boolean => getToken(provider)?.token !== token;

export function storeToken(provider: string, token: PushToken): void {
  openStore(MMKV_INSTANCE_IDS.INSTALLATION_TOKENS).set(pushTokenKey(provider), JSON.stringify(token));
}

export const forgetToken = (provider: string): void =>
  openStore(MMKV_INSTANCE_IDS.INSTALLATION_TOKENS).delete(pushTokenKey(provider));

/** At sign-out: the next person's notifications must not go by the last one's registration. */
export function clearAllTokens(): void {
  const store = openStore(MMKV_INSTANCE_IDS.INSTALLATION_TOKENS);
  for (const key of store.getAllKeys()) if (key.startsWith(pushTokenKey(''))) store.delete(key);
}
