import type { Events } from '@/core/events/catalogue';
import type { PaymentResult } from './payment';
import type { PendingPayment } from './pendingPayments';

/** A link from a wallet or a bank has brought the person back. It claims; only the server knows. */
export interface PaymentReturn {
  readonly correlationId: string;
  readonly success: boolean;
  readonly error?: string;
  readonly method?: string;
  readonly provider?: string;
  readonly paymentId?: string;
  readonly pathname?: string;
  readonly status?: string;
}

interface Payer {
  readonly method: string;
  readonly provider: string;
}

/** Apple's payment sheet; without a payment yet where the server has still to take the order. */
interface NativeSheet extends Payer {
  readonly paymentId: string;
  readonly holdOpen?: boolean;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.PAYMENT_NATIVE_SHEET_STARTED]: NativeSheet;
    [Events.PAYMENT_NATIVE_SHEET_CONFIRMED]: NativeSheet;
    [Events.PAYMENT_NATIVE_SHEET_FAILED]: NativeSheet;
    [Events.PAYMENT_REDIRECT_RECEIVED]: PaymentReturn;
    [Events.PAYMENT_REDIRECT_REQUIRED]: Payer & {
      readonly correlationId: string;
      readonly paymentId: string;
      readonly returnURL: string;
    };
    /** The person is back, and the payment is being finished. */
    [Events.PAYMENT_RECOVERY_STARTED]: {
      readonly pending: PendingPayment;
      /** Left by an earlier start: it waits for the person, or nobody knows yet. */
      readonly left?: 'open' | 'unknown';
    };
    /** A payment has ended that nobody waits for: after a restart, or because the person came back late. */
    [Events.PAYMENT_RECOVERY_COMPLETED]: {
      readonly pending: PendingPayment;
      readonly success: boolean;
      readonly result: PaymentResult;
      readonly recoverySource: 'fallback' | 'unmounted';
    };
    [Events.PAYMENT_PREFLIGHT_AUTHORIZED]: {
      readonly intentId: string;
      readonly masterId: string;
      readonly personId: string;
      readonly storeId: string;
      readonly method: string;
    };
    /** The server has the order. It ends a visit to a shop, and says nothing about the money. */
    [Events.ORDER_COMMITTED]: Payer & { readonly cardId?: string; readonly paymentId: string };
  }
}
