/** Calls about money beside the payments themselves. */
import type { PlainObject } from '@/core/util/objects';
import type { RemoteService } from '@/remote/service';

type Remote = Pick<RemoteService, 'call'>;

/** By which the server knows a payment. */
export interface PaymentName {
  readonly provider: string;
  readonly method: string;
  readonly intent: { readonly id: string };
}

interface Payer {
  readonly masterId: string;
  readonly personId: string;
}

export interface Attempt extends Payer {
  /** "pay" is money for a bill, say, and no order. */
  readonly flowMode: 'orderpay' | 'pay';
  readonly orderId: string;
  /** After a lost answer the id of the order is all that is known. */
  readonly payment?: PaymentName;
  /** "card" for a membership; goods without it. */
  readonly type?: string;
}

export const cancelAttempt = (remote: Remote, { flowMode, orderId, type = 'product', ...attempt }: Attempt) =>
  remote.call('Cards', flowMode === 'pay' ? 'payCancel' : 'orderCancel', { ...attempt, type, order: { id: orderId } });

interface Commitment extends Payer {
  readonly payment: PaymentName;
  /** Absent for what is no order. */
  readonly type?: string;
}

export const commitPayment = (remote: Remote, { type, ...commitment }: Commitment) =>
  remote.call('Cards', type ? 'orderCommit' : 'payCommit', type ? { ...commitment, type } : { ...commitment });

interface NewMethod extends Partial<Payer> {
  readonly method: PlainObject;
  readonly options?: PlainObject;
}

/** The server's permission to keep a card. */
export const createPaymentMethod = (remote: Remote, { options, ...wanted }: NewMethod) =>
  remote.call('Cards', 'paymentMethodsCreate', { ...wanted, ...(options && { options }) });
