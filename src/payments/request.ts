/** What whoever sells something asks of the payment sheet, and the answer. */
import type { CheckoutPayload } from '@/commerce/orders';
import type { PlainObject } from '@/core/util/objects';
import { isPartial } from '@/settings/capabilities/paymentMethods';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import type { PaymentLimits, PaymentMethod } from './methods';
import type { PaymentResult } from './payment';

/** A line of what is paid, as people read it; `price` is that of one piece. */
export interface PaymentLine {
  readonly title: string;
  readonly quantity: number;
  readonly price: number;
  readonly images?: readonly string[];
  readonly imageIndex?: string;
  readonly sku?: string;
  readonly variantId?: string;
}

interface Shown {
  /** Major units. */
  readonly totalPrice: number;
  /** The code. */
  readonly currency: string;
  readonly items?: readonly PaymentLine[];
}

interface PlainOrder extends Shown {
  readonly mode: 'pay';
  readonly id?: string;
  /** `capture` false only holds the money. */
  readonly options?: PlainObject & { readonly capture?: boolean; readonly storeId?: string };
}

interface PaidOrder {
  readonly mode: 'orderpay';
  readonly payload: CheckoutPayload;
  /** Shown in place of what the payload says. */
  readonly display?: Partial<Shown>;
}

export interface PaymentContext {
  /** The program that is paid. */
  readonly masterId: string;
  /** The card that pays or is paid for. */
  readonly payerCardId?: string;
  readonly merchantIds?: readonly string[];
  readonly personId?: string;
  readonly placeId?: string;
  readonly country?: string;
  readonly fulfillmentType?: string;
  readonly brandName?: string;
  /** As `PaymentMethodQuery` has them. */
  readonly explicitPayments?: PlainObject;
  /** The bag that is ordered, and its checkout: the payment empties it. */
  readonly bagName?: string;
  readonly checkoutId?: string;
}

export interface PaymentConfig extends Spoken {
  readonly availableMethods: readonly PaymentMethod[];
  readonly limits?: PaymentLimits;
  /** The items are shown before the person chooses how to pay. */
  readonly showItems?: boolean;
  /** Nobody has shown the person the amount yet: nothing begins before they press the button that names it. */
  readonly mustPress?: boolean;
  /** Nobody pays: what would be sent is the answer. */
  readonly dryRun?: boolean;
  /** As soon as it is paid, while the sheet still says so. */
  readonly onSuccess?: (result: PaymentResult) => void;
  /** The person has closed the sheet while the payment goes on: they may turn to something else now. */
  readonly onLeft?: () => void;
  /** The sheet has closed, however that came. */
  readonly onDismiss?: () => void;
}

export interface PaymentRequest {
  readonly order: PlainOrder | PaidOrder;
  readonly context: PaymentContext;
  readonly config: PaymentConfig;
}

/**
 * What is paid for, by which one payment knows another, also after a restart. Nothing for bags, whose orders are found
 * by the bag.
 */
export function subjectOf({ order, context }: PaymentRequest): string | undefined {
  const { masterId, payerCardId, bagName } = context;
  if (bagName) return undefined;
  return JSON.stringify([masterId, payerCardId, order.mode === 'pay' ? order.totalPrice : order.payload.type]);
}

export type PaymentOutcome =
  | { readonly status: 'success' | 'failed'; readonly result: PaymentResult }
  | { readonly status: 'cancelled'; readonly result?: undefined }
  | { readonly status: 'dryrun'; readonly body: PlainObject; readonly result?: undefined };

const atLeastOne = (quantity: unknown): number =>
  typeof quantity === 'number' && Number.isFinite(quantity) ? Math.max(1, quantity) : 1;

/** Refuses what nobody could pay. Pages write the lines of plain payments. */
export function buildPaymentRequest({ order, context, config }: PaymentRequest): PaymentRequest {
  if (!context.masterId) throw new Error('buildPaymentRequest: context.masterId is required');
  if (!config.availableMethods) throw new Error('buildPaymentRequest: config.availableMethods is required');
  if (order.mode !== 'pay' || !order.items) return { order, context, config };
  const items = order.items.map((item) => ({ ...item, quantity: atLeastOne(item.quantity) }));
  return { order: { ...order, items }, context, config };
}

/** A selection is a list of them, in the order in which they were chosen. */
export interface SelectedPayment {
  readonly method: PaymentMethod;
  /** Major units. */
  readonly amount: number;
}

/** Vouchers and balances pay parts; whatever pays the rest decides what is asked, and who is paid. */
export const primaryMethodOf = (payments: readonly SelectedPayment[]): PaymentMethod | undefined =>
  (payments.find(({ method }) => !isPartial(method.type)) ?? payments[0])?.method;
