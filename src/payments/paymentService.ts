/** The one object through which people pay. */
import type { CheckoutPayload } from '@/commerce/orders';
import type { PlainObject } from '@/core/util/objects';
import type { PaymentMethod, PaymentMethodQuery, ResolvedPaymentConfiguration } from './methods';
import type {
  OrderedBag,
  PaymentLeg,
  PaymentResult,
  PlainPayment,
  SavedPaymentMethod,
  SetupRequest,
  SetupResult,
} from './run';

export interface ConfigurationQuery {
  readonly masterId?: string;
  readonly cardId?: string;
  readonly placeId?: string;
  readonly country?: string;
}

export interface PaymentService {
  /** Best first; empty when there is no way to pay, for whatever reason. */
  getAvailableMethods(query: PaymentMethodQuery): Promise<readonly PaymentMethod[]>;
  /** Of the given types, or of all, those that this phone can pay with. */
  getSupportedMethods(types?: readonly string[]): Promise<readonly string[]>;
  resolvePaymentConfiguration(query: ConfigurationQuery): Promise<ResolvedPaymentConfiguration>;

  /**
   * Pays an order with one or more methods. Settles only when the server has decided, so that whoever tries
   * again never pays twice: a lost answer is asked for until there is one, which can take long. "processing"
   * is a payment that the person still makes elsewhere. Once it is paid, the bag is emptied.
   */
  processOrderPayment(
    payload: CheckoutPayload,
    legs: readonly PaymentLeg[],
    masterId: string,
    bag?: OrderedBag,
  ): Promise<PaymentResult>;
  /** Pays something that is no order: a result for each leg, up to the first that fails. */
  processPayments(legs: readonly PaymentLeg[], context?: PlainPayment): Promise<readonly PaymentResult[]>;

  /** Gives back what is held for a machine that was left. Never fails. */
  cancelPreflight(hold: {
    readonly intentId: string;
    readonly masterId: string;
    readonly personId: string;
    readonly storeId: string;
    readonly reason: string;
  }): Promise<void>;
  /** Moves a balance to another card or to somebody's number. */
  sendPayment(transfer: {
    readonly masterId: string;
    readonly personId: string;
    readonly cardId: string;
    readonly amount: number;
    readonly toCardId?: string;
    readonly toMobile?: string;
    readonly idempotencyKey?: string;
  }): Promise<void>;

  /** Lets the person add a card. Fails with `PAYMENT_CANCELED` when they close the sheet. */
  setupPaymentMethod(request: SetupRequest): Promise<SetupResult>;
  getSavedMethods(personId: string, type?: string, provider?: string): Promise<readonly SavedPaymentMethod[]>;
  removeSavedMethod(personId: string, provider: string, id: string): Promise<void>;
  /** At the provider; `removeSavedMethod` forgets it here. */
  deletePaymentMethod(masterId: string, personId: string, method: PlainObject): Promise<void>;
}
