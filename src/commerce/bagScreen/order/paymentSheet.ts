import type { PaymentOutcome, PaymentRequest } from '@/payments/request';

/** On which people choose how to pay. */
export interface PaymentSheet {
  /** Settles when the sheet has closed; a payment that goes on elsewhere empties its bag by itself. */
  show(request: PaymentRequest): Promise<PaymentOutcome>;
}

declare module '@/core/services' {
  interface PartyServices {
    paymentSheet: PaymentSheet;
  }
}
