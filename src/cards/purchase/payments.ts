/** What selling a card needs of payments. */
import type { PaymentMethod } from '@/payments/methods';
import type { PaymentOutcome, PaymentRequest } from '@/payments/request';
import type { PaymentMethodType } from '@/settings/capabilities/paymentMethods';

interface SaleMethodQuery {
  /** The card that is paid for; absent as long as there is none. */
  readonly cardId?: string;
  readonly masterId?: string;
  readonly personId: string;
  readonly currency: string;
  /** Any type without them. */
  readonly allowedMethodTypes?: readonly PaymentMethodType[];
}

export interface CardPayments {
  /** Empty when there is no way to pay, for whatever reason. */
  getAvailableMethods(query: SaleMethodQuery): Promise<readonly PaymentMethod[]>;
  /**
   * Opens the payment sheet and settles once nothing can be charged any more: closing the sheet while
   * a payment goes on elsewhere, at a bank for example, doesn't settle it.
   */
  show(request: PaymentRequest): Promise<PaymentOutcome>;
}

declare module '@/core/services' {
  interface PartyServices {
    cardPayments: CardPayments;
  }
}
