/**
 * What selling a card needs of payments. The start of the app hands it in, so that cards know neither a
 * payment company nor the sheet on which people pay.
 */

import type { CheckoutPayload } from '@/commerce/orders';
import type { PaymentMethodType } from '@/settings/capabilities/paymentMethods';

export interface PaymentMethod {
  readonly key: string;
  readonly type: PaymentMethodType;
}

interface PaymentMethodQuery {
  /** The card that is paid for; absent as long as there is none. */
  readonly cardId?: string;
  readonly masterId?: string;
  readonly personId: string;
  readonly currency: string;
  /** Any type without them. */
  readonly allowedMethodTypes?: readonly PaymentMethodType[];
}

/** A line of what is paid, as people read it; `price` is that of one piece. */
export interface PaymentLine {
  readonly title: string;
  readonly quantity: number;
  readonly price: number;
  readonly images?: readonly string[];
  readonly imageIndex?: string;
}

export interface PaymentRequest {
  readonly order: {
    readonly mode: 'orderpay';
    readonly payload: CheckoutPayload;
    readonly display: {
      readonly items: readonly PaymentLine[];
      readonly totalPrice: number;
      readonly currency: string;
    };
  };
  readonly context: {
    readonly masterId: string;
    readonly payerCardId?: string;
    readonly personId: string;
    readonly merchantIds?: readonly string[];
    readonly brandName: string;
  };
  readonly config: {
    readonly availableMethods: readonly PaymentMethod[];
    /** Called as soon as the payment has succeeded, while the sheet still says so. */
    readonly onSuccess?: (result: unknown) => void;
  };
}

export interface PaymentAnswer {
  readonly status: 'success' | 'failed' | 'cancelled' | 'dryrun';
  /** The server's reply to the payment; its `syncData` lists the cards that it touched. */
  readonly result?: unknown;
}

export interface CardPayments {
  /** Empty when there is no way to pay, for whatever reason. */
  getAvailableMethods(query: PaymentMethodQuery): Promise<readonly PaymentMethod[]>;
  /**
   * Opens the payment sheet and settles once nothing can be charged any more: closing the sheet while
   * a payment goes on elsewhere, at a bank for example, doesn't settle it.
   */
  show(request: PaymentRequest): Promise<PaymentAnswer>;
}

declare module '@/core/services' {
  interface PartyServices {
    cardPayments: CardPayments;
  }
}
