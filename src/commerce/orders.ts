/** Orders as the server takes them. */

import { requireCurrency, roundToCurrency } from '@/core/money/money';
import { isOver } from '@/core/time/period';
import { generateId } from '@/core/util/ids';
import { sumOf } from '@/core/util/numbers';
import type { PlainObject } from '@/core/util/objects';
import { taxOf } from './bag/prices';
import type {
  AddonItem,
  BagFulfillment,
  BagItem,
  BagReceipt,
  BagRecord,
  BookingSummary,
  Destination,
  DiscountApplied,
  DiscountShares,
  ScheduledTime,
  Tax,
} from './bagRecord';
import { orderLine } from './orders/lines';
import type { Through } from './through';
import { FulfillmentStatus, type FulfillmentType, OrderPaymentType, OrderState } from './vocabulary';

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
  /** The server reads it like any other line, so it has what they have. */
  readonly images?: readonly string[];
  readonly tags?: readonly string[];
  readonly options?: readonly PlainObject[];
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
  readonly personId: string;
  readonly masterId: string;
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

type CheckoutOptions = {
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

interface ItemInput extends Partial<OrderItem> {
  readonly title: string;
}

interface OrderInput {
  readonly masterId: string;
  /** Absent for somebody who has no account yet. */
  readonly personId: string;
  readonly cardId?: string;
  readonly orderId?: string;
  /** The code. */
  readonly currency: string | undefined;
  readonly state?: OrderState;
  readonly fulfillment?: OrderFulfillment;
  readonly storeId?: string;
}

interface ItemsInput extends OrderInput {
  readonly items: readonly ItemInput[];
  readonly taxIncluded?: boolean;
  readonly taxes?: readonly Tax[];
  /** For who has worked the taxes out already. */
  readonly totalTaxOverride?: number;
  readonly discounts?: readonly DiscountApplied[];
  readonly receipt?: BagReceipt;
  readonly booking?: BookingSummary;
  readonly channel?: string;
}

const normalizedItem = (item: ItemInput, currency: string): OrderItem => {
  const { sku, productId, variantId, cardId, merchantId, images, tags, kind, fulfillments, custom } = item;
  const quantity = Math.max(1, item.quantity ?? 1);
  const unitPrice = item.unitPrice ?? item.price ?? 0;
  const price = roundToCurrency(unitPrice * quantity, currency);
  const known = { sku, productId, variantId, cardId, merchantId, images, tags, kind, fulfillments, custom };
  return { id: generateId(), title: item.title, quantity, unitPrice, price, ...known };
};

/** An order of things that lie in no bag: a membership, a top-up, what an action names. */
export function fromItems(input: ItemsInput): Order {
  const { items: given, taxIncluded = false, taxes = [], totalTaxOverride, discounts = [], orderId, ...facts } = input;
  const currency = requireCurrency(input.currency, 'OrderDataEngine.fromItems');
  const round = (amount: number): number => roundToCurrency(amount, currency);
  const items = given.map((item) => normalizedItem(item, currency));
  const subtotalPrice = round(sumOf(items.map(({ price }) => price)));
  const taxed = subtotalPrice + (input.fulfillment?.price ?? 0);
  const totalTax = totalTaxOverride ?? round(taxOf(taxed, taxes, taxIncluded));
  const totalDiscounts = round(sumOf(discounts.map(({ amount }) => amount ?? 0)));
  const due = taxed + (taxIncluded ? 0 : totalTax) - Math.max(0, totalDiscounts);
  return {
    state: OrderState.NOT_STARTED,
    ...facts,
    id: orderId ?? generateId(),
    items,
    currency,
    subtotalPrice,
    totalPrice: round(Math.max(0, due)),
    totalTax,
    taxIncluded,
    taxes,
    totalDiscounts,
    discounts,
  };
}

/** An order of one sum, for whatever it is. */
export const fromAmount = ({
  title,
  amount,
  sku,
  ...facts
}: Omit<ItemsInput, 'items'> & { readonly title: string; readonly amount: number; readonly sku?: string }): Order =>
  fromItems({ ...facts, items: [{ title, quantity: 1, unitPrice: amount, sku }] });

/** Money that a machine holds until it knows what was taken out. */
export function fromHold({ amount, orderId, ...facts }: OrderInput & { readonly amount: number }): Order {
  return {
    state: OrderState.NOT_STARTED,
    ...facts,
    id: orderId ?? generateId(),
    items: [],
    currency: requireCurrency(facts.currency, 'OrderDataEngine.fromHold'),
    subtotalPrice: amount,
    totalPrice: amount,
    totalTax: 0,
    taxIncluded: true,
    taxes: [],
    totalDiscounts: 0,
    discounts: [],
  };
}

const TITLES: Readonly<Record<FulfillmentType, string>> = {
  store: 'In-Store',
  pickup: 'Pickup',
  deliver: 'Delivery',
  dinein: 'Dine In',
  vending: 'Vending',
  digital: 'Digital',
};

function fulfillmentLine(fulfillment: BagFulfillment, bag: BagRecord): OrderFulfillment {
  const { type, title = TITLES[type], quantity = 1, unitPrice, price, discount } = fulfillment;
  const { destination, recipient, scheduled, note } = fulfillment;
  const due = roundToCurrency(Math.max(0, price - (discount?.amount ?? 0)), bag.currency);
  return {
    variantId: type,
    title,
    quantity,
    unitPrice: unitPrice ?? price,
    price: due,
    units: 1,
    images: [],
    tags: [],
    options: [],
    tax: roundToCurrency(taxOf(due, bag.taxes, bag.taxIncluded), bag.currency),
    taxes: [],
    discount: discount ?? { amount: 0, allocations: [] },
    type,
    status: FulfillmentStatus.PENDING,
    destination,
    recipient,
    scheduled,
    note,
    origin: {},
  };
}

/** People take their time to pay. Nobody can have the order ready at a time that has passed meanwhile. */
export const isTooLate = ({ fulfillment }: Pick<Order | BagRecord, 'fulfillment'>): boolean =>
  isOver(fulfillment?.scheduled?.minTime);

const addonLine = ({ tags = ['addon'], images = [], ...item }: AddonItem & Partial<BagItem>): BagItem => ({
  ...item,
  id: item.id ?? item.variantId ?? '',
  title: item.title ?? '',
  quantity: item.quantity ?? 1,
  price: item.price ?? 0,
  tags,
  images,
  options: [],
});

/** The bag's totals are taken as they are: what the person has seen is what they pay. */
export function fromBag({
  bag,
  cardId,
  personId,
  guest = false,
}: {
  readonly bag: BagRecord;
  readonly cardId: string;
  readonly personId: string;
  readonly guest?: boolean;
}): Order {
  const { currency, totalPrice, subtotalPrice, totalDiscounts, totalTax, taxIncluded, taxes, fulfillment } = bag;
  const lines = [...bag.items, ...(bag.addon?.items ?? []).map(addonLine)];
  return {
    id: generateId(),
    items: lines.map((item) => orderLine(item, bag)),
    currency: currency.code,
    totalPrice,
    subtotalPrice,
    totalDiscounts,
    totalTax,
    taxIncluded,
    taxes,
    discounts: bag.discountsApplied,
    state: OrderState.ACTIVE,
    ...(!guest && { cardId }),
    personId,
    createdAt: new Date().toISOString(),
    ...(fulfillment && { fulfillment: fulfillmentLine(fulfillment, bag) }),
    receipt: bag.receipt,
    channel: bag.policy?.channel ?? undefined,
    storeId: fulfillment?.destination?.placeId,
    masterId: bag.masterId ?? '',
    booking: bag.booking,
  };
}

type PayloadInput = Pick<CheckoutPayload, 'order'> &
  CheckoutOptions &
  Partial<Pick<CheckoutPayload, 'type' | 'idempotencyKey'>>;

export function toCheckoutPayload({ order, type, idempotencyKey, ...options }: PayloadInput): CheckoutPayload {
  const given = Object.entries(options).filter(([, value]) => value !== undefined);
  return {
    personId: order.personId,
    type: type ?? OrderPaymentType.PRODUCT,
    order,
    options: Object.fromEntries(given),
    idempotencyKey: idempotencyKey ?? generateId(),
  };
}
