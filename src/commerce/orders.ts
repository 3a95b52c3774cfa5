/** Orders as the server takes them. */
import type { PlainObject } from '@/core/util/objects';
import type {
  BagReceipt,
  BookingSummary,
  Destination,
  DiscountApplied,
  DiscountShares,
  ScheduledTime,
  Tax,
} from './bagRecord';
import type { Through } from './through';
import type { FulfillmentStatus, FulfillmentType, OrderPaymentType, OrderState } from './vocabulary';

/** What is bought, as the server reads it: `unitPrice` holds the options and bundles that were chosen. */
export type OrderItem = PlainObject & {
  readonly id: string;
  readonly title: string;
  readonly quantity: number;
  readonly unitPrice: number;
  /** Of the line, after its own discounts. */
  readonly price: number;
  readonly sku?: string;
  readonly productId?: string;
  readonly variantId?: string;
  readonly cardId?: string;
  readonly merchantId?: string;
  readonly images?: readonly string[];
  readonly tags?: readonly string[];
  readonly kind?: string;
  readonly fulfillments?: readonly string[] | null;
  /** A booked slot, or what a card is to be made of. */
  readonly custom?: PlainObject;
};

export type OrderFulfillment = {
  readonly type: FulfillmentType;
  readonly title?: string;
  readonly variantId?: string;
  readonly quantity?: number;
  readonly unitPrice?: number;
  readonly units?: number;
  /** After its own discounts. */
  readonly price?: number;
  readonly tax?: number;
  readonly taxes?: readonly Tax[];
  readonly discount?: DiscountShares;
  readonly status?: FulfillmentStatus;
  readonly destination?: Partial<Destination>;
  readonly recipient?: PlainObject;
  readonly scheduled?: ScheduledTime;
  readonly note?: string;
  readonly origin?: PlainObject;
};

export type Order = {
  readonly id: string;
  readonly items: readonly OrderItem[];
  /** The code. */
  readonly currency: string;
  readonly totalPrice: number;
  readonly subtotalPrice: number;
  readonly totalDiscounts: number;
  readonly totalTax: number;
  readonly taxIncluded: boolean;
  readonly taxes: readonly Tax[];
  readonly discounts: readonly DiscountApplied[];
  readonly state: OrderState;
  readonly cardId?: string;
  readonly personId?: string;
  readonly masterId?: string;
  /** Orders of bags have it. ISO texts. */
  readonly createdAt?: string;
  readonly modifiedAt?: string;
  readonly paymentMethod?: string;
  readonly transactionId?: string;
  readonly fulfillment?: OrderFulfillment;
  readonly receipt?: BagReceipt;
  readonly channel?: string;
  readonly storeId?: string;
  readonly booking?: BookingSummary;
};

export type CheckoutOptions = {
  readonly cardId?: string;
  readonly through?: Through;
  /** Take the money at once; else it is only held. */
  readonly capture?: boolean;
  readonly guest?: boolean;
  /** The order has no items yet: a machine knows them later. */
  readonly skipItems?: boolean;
  readonly saveMethod?: boolean;
};

/** What every submission of an order is made of. */
export type CheckoutPayload = {
  /** "guest" for an order without a card. */
  readonly personId: string;
  readonly type: OrderPaymentType;
  readonly order: Order;
  readonly options: CheckoutOptions;
  /** The server does the work of a key once. It refuses the key with another body. */
  readonly idempotencyKey: string;
};
