/** What a payment is made of while it runs, and what comes of it. */
import type { PlainObject } from '@/core/util/objects';

/** The part of a payment that one method pays. */
export interface PaymentLeg {
  readonly method: string;
  readonly provider: string;
  /** Major units. */
  readonly amount: number;
  /** The code. */
  readonly currency: string;
  readonly payee?: string;
  readonly masterId?: string;
  readonly cardId?: string;
  readonly placeId?: string;
  /** As it was when the methods were listed, so that the same account gets the money. */
  readonly country?: string;
  /** False holds the money without taking it. */
  readonly capture?: boolean;
  /** The `key` of the chosen method: the voucher's offer, or the card that holds the balance. */
  readonly key?: string;
  readonly credentials?: PaymentCredentials;
  readonly details?: LegDetails;
}

/** How the money is reached: never logged, never stored. */
export interface PaymentCredentials {
  readonly personId?: string;
  readonly paymentMethodId?: string;
  readonly customerId?: string;
  /** Of money that is held already. */
  readonly intentId?: string;
  readonly paymentData?: unknown;
  readonly cardInfo?: unknown;
  readonly paymentMethod?: unknown;
  readonly transactionIdentifier?: string;
  /** Of Apple's sheet, which stays open until the server has answered. */
  readonly __applePayTxId?: string;
}

interface LegDetails {
  readonly type?: string;
  readonly totalPrice?: number;
  readonly currency?: string;
  readonly items?: readonly PlainObject[];
  readonly authorize?: string;
  readonly offerId?: string;
  /** Who took the money at the counter, and what their code said. */
  readonly staffId?: string;
  readonly intent?: PlainObject;
}

export type PaymentStatus = 'completed' | 'processing' | 'failed';

export interface PaymentResult {
  readonly success: boolean;
  /** "processing": sent, and not paid yet. */
  readonly status: PaymentStatus;
  readonly transactionStatus: 'captured' | 'authorized' | 'failed';
  /** The payment's id at the server. */
  readonly transactionId?: string;
  readonly details?: PaymentResultDetails;
  readonly error?: PaymentFailure;
  /** The rows of the reply, the most important first. They are stored already. */
  readonly syncData?: readonly PlainObject[];
}

interface PaymentResultDetails {
  readonly provider?: string;
  readonly method?: string;
  readonly amount?: number;
  readonly currency?: string;
  readonly intent?: PlainObject;
  readonly staffId?: string;
  readonly intentStatus?: string;
}

export interface PaymentFailure {
  readonly code: string;
  readonly message: string;
  readonly details?: PlainObject;
}

/** The bag that an order comes from: it stays locked until the server has decided, and is empty once paid. */
export interface OrderedBag {
  readonly cardId: string;
  readonly bagName: string;
  /** From `prepareCheckout`. */
  readonly checkoutId?: string;
}

/** What is paid for where it lies in no bag: whoever pays for it anew gives up the payment that is still open. */
export interface PaidSubject {
  readonly subject?: string;
}

export interface RunOptions {
  /** Captures and prepares only: nothing is held or sent, and the answer is the body that would have been. */
  readonly dryRun?: boolean;
}

export interface PlainPayment extends PaidSubject {
  readonly masterId?: string;
  readonly personId?: string;
  readonly placeId?: string;
  readonly order?: PlainObject;
  readonly options?: PlainObject;
}

export interface SetupRequest {
  readonly type: string;
  readonly provider: string;
  readonly masterId?: string;
  readonly personId?: string;
  readonly placeId?: string;
  readonly cardId?: string;
  readonly source: 'payment_management' | 'payment_sheet' | 'machine_auth';
  readonly saveMethod?: boolean;
}

/** A card that the person keeps for later payments. */
export interface SavedPaymentMethod {
  readonly id: string;
  readonly type: string;
  readonly provider: string;
  readonly displayName?: string;
  readonly brand?: string;
  readonly lastFourDigits?: string;
  readonly expiryMonth?: number;
  readonly expiryYear?: number;
  readonly funding?: string;
  readonly country?: string;
  readonly threeDSecureSupported?: boolean;
  /** The provider's references, by which it is paid with. */
  readonly paymentMethodId?: string;
  readonly customerId?: string;
  readonly billingDetails?: PlainObject;
  readonly isDefault: boolean;
  /** ISO texts. */
  readonly createdAt: string;
  readonly updatedAt: string;
}

export interface SetupResult {
  readonly success: boolean;
  readonly paymentMethod?: Omit<SavedPaymentMethod, 'id' | 'createdAt' | 'updatedAt'>;
  readonly error?: PaymentFailure;
}
