/**
 * Money that is held on a card before an order takes it. Each hold is noted until the server has taken it or given
 * it back: a phone that dies in between gives it back when it is on again. The note lets nobody pay.
 */
import { toAppError } from '@/core/errors/appError';
import { PAYMENT } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { getText, isObject, parseJson } from '@/core/util/objects';
import type { RemoteService } from '@/remote/service';
import { isVerdict } from '@/remote/verdict';

export interface Hold {
  readonly intentId: string;
  readonly masterId: string;
  readonly personId: string;
  readonly storeId: string;
}

const PREFIX = 'payment_hold:';
const log = logger('PaymentHolds');

export const noteHold = (hold: Hold): void => cacheStorage.set(PREFIX + hold.intentId, JSON.stringify(hold));
/** An order has it now, or nobody. */
export const forgetHold = (intentId: string): void => cacheStorage.delete(PREFIX + intentId);

const isHold = (value: unknown): value is Hold =>
  isObject(value) && ['intentId', 'masterId', 'personId', 'storeId'].every((name) => getText(value, name));

function readHolds(): Hold[] {
  const keys = cacheStorage.getAllKeys().filter((key) => key.startsWith(PREFIX));
  return keys.map((key) => parseJson(cacheStorage.getString(key))).filter(isHold);
}

type Remote = Pick<RemoteService, 'call'>;

/** Never fails: what can't be given back now is tried again at the next start. */
export async function cancelHold(remoteService: Remote, hold: Hold, reason: string): Promise<void> {
  const { masterId, personId, intentId, storeId } = hold;
  const body = { masterId, personId, payment: { intentId, storeId, reason } };
  try {
    await remoteService.call('Cards', 'payIntentCancel', body);
    forgetHold(intentId);
  } catch (cause) {
    if (isVerdict(cause)) forgetHold(intentId);
    const { code } = toAppError(cause);
    // An order has taken it.
    if (code !== PAYMENT.PAYMENT_INTENT_ALREADY_CLAIMED) {
      log.warn('cancelPreflight failed', { intentId, reason, code });
    }
  }
}

/** At the start, when no payment can be under way. */
export async function cancelLeftHolds(remoteService: Remote, personId: string | undefined): Promise<void> {
  const left = readHolds().filter((hold) => hold.personId === personId);
  await Promise.all(left.map((hold) => cancelHold(remoteService, hold, 'app_closed')));
}

export function forgetHolds(): void {
  for (const { intentId } of readHolds()) forgetHold(intentId);
}
