/** What a checkout is asked for, and what comes of it. */
import type { PlainObject } from '@/core/util/objects';
import type { PaymentMethod } from '@/payments/methods';
import type { SelectedPayment } from '@/payments/request';
import type { BagFulfillment, BagRecord } from '../bagRecord';
import type { CheckoutPayload } from '../orders';
import type { Through } from '../through';
import type { CheckoutMode, CheckoutState, CheckoutType, OrderPaymentType } from '../vocabulary';

export interface CheckoutRequest {
  readonly cardId: string;
  readonly bagData: BagRecord;
  readonly mode: CheckoutMode;
  /** Of the person who checks out, for a guest order, too. */
  readonly userId: string;
  readonly through?: Through;
  readonly guest?: boolean;
  /** Goods, unless it says otherwise. */
  readonly type?: OrderPaymentType;
  /** With what it is paid, where that is settled already: `executeCheckout` then pays as well. */
  readonly payments?: readonly SelectedPayment[];
}

export interface CheckoutDecision {
  readonly type: CheckoutType;
  /** There is nothing to pay: the person is only asked whether to order. */
  readonly skipPayment: boolean;
  readonly totalPrice: number;
  readonly paymentsEnabled: boolean;
}

export interface PreparedCheckout {
  readonly checkoutId: string;
  readonly decision: CheckoutDecision;
  readonly payload: CheckoutPayload;
}

/** From its preparation until it has ended. */
export interface CheckoutSession extends PreparedCheckout {
  readonly request: CheckoutRequest;
  /** As it was ordered, whatever becomes of the stored one. */
  readonly bagData: BagRecord;
  readonly stateHash: string;
  readonly state: CheckoutState;
  /** Milliseconds. */
  readonly initiatedAt: number;
  /** Of the try to order it. */
  readonly transactionId?: string;
  /** As the server calls the order. */
  readonly orderId?: string;
  /** As the payment sheet gave it. */
  readonly paymentResult?: unknown;
}

export interface CheckoutErrorEntry {
  readonly timestamp: string;
  /** How far the checkout had come. */
  readonly stage: CheckoutState;
  readonly message: string;
  readonly code: string;
  /** What the server said; for sold-out things their `items`. */
  readonly details: PlainObject;
}

/** `success` is false for what the person can mend; `errors` say what. Other failures are thrown. */
export interface CheckoutResult {
  readonly success: boolean;
  readonly checkoutId: string;
  readonly orderId?: string;
  readonly transactionId?: string;
  readonly totalAmount: number;
  readonly discountAmount: number;
  readonly taxAmount: number;
  readonly finalAmount: number;
  readonly paymentMethod?: PaymentMethod;
  readonly fulfillmentMethod?: BagFulfillment;
  /** As the payment sheet gave it. */
  readonly paymentResult?: unknown;
  readonly errors: readonly CheckoutErrorEntry[];
  /** Why there is no order, for the person. */
  readonly userMessage?: { readonly title: string; readonly message: string };
}
