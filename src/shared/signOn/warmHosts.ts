/** Remembers at which sites the person is signed in, and until when; it outlives the process. */
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

const log = logger('SignOn');
const SIX_HOURS_MS = 21_600_000;

const store = () => openStore(MMKV_INSTANCE_IDS.SSO_COOKIE);

/** The host of an address; a text that is none stands for itself. */
export const hostOf = (text: string): string => (URL.canParse(text) ? new URL(text).hostname : text);

export function isHostWarm(host: string): boolean {
  return Number(store().getString(host) ?? Number.NaN) > Date.now();
}

/** A time of 0 or less forgets the host. */
export function recordSSOSuccess(host: string, ttlMs: number = SIX_HOURS_MS): boolean {
  try {
    if (ttlMs <= 0) store().delete(host);
    else store().set(host, String(Date.now() + ttlMs));
    return true;
  } catch (cause) {
    log.warn('Sign-on not remembered', { host }, cause);
    return false;
  }
}
