/** Orders for cards, as the server takes them. Nothing is added to the prices: no taxes, discounts or delivery. */
import { requireCurrency, roundToDecimal } from '@/core/money/money';
import { generateId } from '@/core/util/ids';
import { getField, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';

export interface OrderItem {
  readonly title: string;
  readonly quantity: number;
  readonly unitPrice: number;
  readonly sku?: string;
  readonly variantId?: string;
  readonly productId?: string;
  readonly cardId?: string;
  readonly images?: readonly string[];
  readonly custom?: Readonly<Record<string, string>>;
}

interface OrderRequest {
  readonly master: Pick<CardMaster, 'id' | 'commerce'>;
  readonly personId: string;
  /** The card that is paid for, renewed or upgraded; absent for new ones. */
  readonly cardId?: string;
  readonly items: readonly OrderItem[];
  readonly currency: string | undefined;
  readonly recipient?: { readonly name: string; readonly phone: string; readonly email: string };
}

export interface CheckoutPayload {
  readonly personId: string;
  readonly type: 'card';
  readonly order: ReturnType<typeof buildOrder>;
  readonly options: { readonly cardId?: string; readonly through?: PlainObject };
  /** The server charges for a key only once. */
  readonly idempotencyKey: string;
}

/** No currency has more decimals, and sums of binary fractions have far more. */
const MOST_DECIMALS = 4;
const sum = (amounts: readonly number[]): number =>
  roundToDecimal(
    amounts.reduce((total, amount) => total + amount, 0),
    MOST_DECIMALS,
  );

function buildOrder({ master, personId, cardId, items, currency, recipient }: OrderRequest) {
  const lines = items.map((item) => ({
    ...item,
    id: generateId(),
    price: sum([item.unitPrice * item.quantity]),
  }));
  const total = sum(lines.map(({ price }) => price));
  return {
    id: generateId(),
    masterId: master.id,
    personId,
    ...(cardId && { cardId }),
    items: lines,
    currency: requireCurrency(currency, 'card order'),
    subtotalPrice: total,
    totalPrice: total,
    totalTax: 0,
    taxIncluded: false,
    taxes: [],
    totalDiscounts: 0,
    discounts: [],
    state: 'active',
    ...(recipient && { fulfillment: { type: 'digital', recipient } }),
  };
}

export function buildCheckoutPayload(request: OrderRequest): CheckoutPayload {
  const { master, personId, cardId } = request;
  const attributedTo = getField(master.commerce, 'attributedTo', 'object');
  return {
    personId,
    type: 'card',
    order: buildOrder(request),
    options: {
      ...(cardId && { cardId }),
      ...(attributedTo && { through: { type: 'orvik', format: 'shop', attributedTo: { ...attributedTo } } }),
    },
    idempotencyKey: generateId(),
  };
}
