/** What people read when a payment fails, and what a shop has run out of. */
import { AppError } from '@/core/errors/appError';
import { COMMERCE, PAYMENT, Service } from '@/core/errors/codes';
import { getField, getText, objectsIn } from '@/core/util/objects';
import type { PaymentResult } from './payment';
import type { PaymentOutcome } from './request';

type Translate = (key: string, options?: { readonly defaultValue: string }) => string;

const { ITEM_NO_STOCK, ITEM_NOT_FOUND } = Service.ORDER;
const SOLD_OUT: ReadonlySet<unknown> = new Set([ITEM_NO_STOCK, ITEM_NOT_FOUND]);
/** No other way to pay mends these: what is ordered has to change. */
const OF_THE_ORDER: ReadonlySet<unknown> = new Set([
  ...SOLD_OUT,
  Service.ORDER.DISCOUNT_CANNOT_USE,
  Service.ORDER.FULFILLMENT_UNAVAILABLE,
  COMMERCE.FULFILLMENT_EXPIRED,
  COMMERCE.ORDER_PRICE_MISMATCH,
]);

export const isAboutOrder = (code: string | undefined): boolean => OF_THE_ORDER.has(code);

type Refusal = NonNullable<PaymentResult['error']>;

/** Of vouchers that pay the server speaks as of discounts, but names none: another way to pay mends that. */
export function voucherRefusalOf(error: Refusal): Refusal {
  const isAboutDiscount = getField(error.details, 'responseData.error.details.discounts', 'list') !== undefined;
  if (error.code !== Service.ORDER.DISCOUNT_CANNOT_USE || isAboutDiscount) return error;
  return { ...error, code: PAYMENT.PAYMENT_VOUCHER_UNUSABLE };
}

export function formatPaymentError(code: string, translate: Translate): string {
  if (SOLD_OUT.has(code)) return translate('bag.insufficientStock');
  const defaultValue = translate(`err.${PAYMENT.PAYMENT_PROCESSING_ERROR}`);
  return translate(`err.${code}`, { defaultValue });
}

/** Takes what was thrown, and the `error` of a failed payment as well. */
export function buildErrorMessage(error: unknown, translate: Translate): string {
  const code = error instanceof Error && !(error instanceof AppError) ? undefined : getText(error, 'code');
  return formatPaymentError(code ?? PAYMENT.PAYMENT_PROCESSING_ERROR, translate);
}

interface OutOfStock {
  readonly variantId: string;
  readonly sku: string;
  /** What is left. */
  readonly quantity: number;
}

/** Of a refused order, free or paid. */
export function extractOOSItems(code: string | undefined, details: unknown): OutOfStock[] {
  if (!SOLD_OUT.has(code)) return [];
  return objectsIn(getField(details, 'responseData.error.details.items', 'list')).map((item) => ({
    variantId: getText(item, 'variantId') ?? '',
    sku: getText(item, 'sku') ?? '',
    quantity: code === ITEM_NOT_FOUND ? 0 : (getField(item, 'quantity', 'number') ?? 0),
  }));
}

interface OutOfStockReport {
  readonly cardId: string;
  readonly bagName: string;
  readonly items: readonly OutOfStock[];
}

/** For the bag, which then asks for no more than there is. */
export function getOOS(
  outcome: PaymentOutcome,
  cardId: string | undefined,
  bagName = 'default',
): OutOfStockReport | undefined {
  if (outcome.status !== 'failed' || !cardId) return undefined;
  const { code, details } = outcome.result.error ?? {};
  const items = extractOOSItems(code, details);
  return items.length > 0 ? { cardId, bagName, items } : undefined;
}
