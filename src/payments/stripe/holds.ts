/** Money that is held on a card before an order takes it. */
import { toAppError } from '@/core/errors/appError';
import { PAYMENT } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import type { RemoteService } from '@/remote/service';

export interface Hold {
  readonly intentId: string;
  readonly masterId: string;
  readonly personId: string;
  readonly storeId: string;
  readonly reason: string;
}

const log = logger('PaymentHolds');

/** Never fails: what is not given back now, the bank gives back by itself. */
export async function cancelHold(
  remoteService: Pick<RemoteService, 'call'>,
  { masterId, personId, intentId, storeId, reason }: Hold,
): Promise<void> {
  const body = { masterId, personId, payment: { intentId, storeId, reason } };
  try {
    await remoteService.call('Cards', 'payIntentCancel', body, { idempotencyKey: `preflight-cancel:${intentId}` });
  } catch (cause) {
    const { code } = toAppError(cause);
    // An order has taken it.
    if (code !== PAYMENT.PAYMENT_INTENT_ALREADY_CLAIMED) {
      log.warn('cancelPreflight failed', { intentId, reason, code });
    }
  }
}
