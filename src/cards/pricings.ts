/** What a card program sells, as its brand's server lists it. */
import { isOn } from '@/core/time/period';
import { getField, isObject, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';

interface SalePrice {
  readonly value: number;
  /** The sale has begun already, or never ends, without these. */
  readonly startAt?: string;
  readonly endAt?: string;
}

/** One thing for sale: "join", "renew" or "upgrade" of a membership, or a gift card of some amount. */
export interface CardMasterPricing {
  readonly name?: string;
  readonly title?: string;
  readonly sku?: string;
  readonly price?: { readonly value?: number; readonly currency?: string };
  readonly unitPrice?: number;
  readonly currency?: string;
  readonly salePrice?: SalePrice;
  /** How long a membership lasts, as an ISO duration. */
  readonly tenure?: string;
  readonly variantId?: string;
  readonly productId?: string;
  /** Ways to pay that are taken for this; any without them. */
  readonly paymentMethods?: readonly string[];
  /** The face that the card gets. */
  readonly imageIndex?: number;
}

export type Seller = Pick<CardMaster, 'commerce' | 'payments'>;

function readSale(pricing: PlainObject): SalePrice | undefined {
  const value = getField(pricing, 'salePrice.value', 'number');
  if (value === undefined) return undefined;
  return {
    value,
    startAt: getField(pricing, 'salePrice.startAt', 'text'),
    endAt: getField(pricing, 'salePrice.endAt', 'text'),
  };
}

function readPrice(pricing: PlainObject): CardMasterPricing['price'] {
  if (!isObject(pricing.price)) return undefined;
  return { value: getField(pricing, 'price.value', 'number'), currency: getField(pricing, 'price.currency', 'text') };
}

function readPricing(pricing: PlainObject): CardMasterPricing {
  const text = (name: string) => getField(pricing, name, 'text');
  const methods = getField(pricing, 'paymentMethods', 'list')?.filter((method) => typeof method === 'string');
  return {
    name: text('name'),
    title: text('title'),
    sku: text('sku'),
    price: readPrice(pricing),
    unitPrice: getField(pricing, 'unitPrice', 'number'),
    currency: text('currency'),
    salePrice: readSale(pricing),
    tenure: text('tenure'),
    variantId: text('variantId'),
    productId: text('productId'),
    paymentMethods: methods,
    imageIndex: getField(pricing, 'imageIndex', 'number'),
  };
}

/** Some programs keep their price list one level deeper. */
export function getCardMasterPricings(master: Pick<CardMaster, 'commerce'>): readonly CardMasterPricing[] {
  const lists = ['pricings', 'commerce.pricings'].map((path) => getField(master.commerce, path, 'list') ?? []);
  const [pricings = []] = lists.filter((list) => list.length > 0);
  return pricings.filter(isObject).map(readPricing);
}

/** Undefined when nobody says in which money the program is paid. */
export const currencyOf = ({ price, currency }: CardMasterPricing, { payments }: Seller): string | undefined =>
  price?.currency || currency || getField(payments, 'currency.code', 'text') || undefined;

/** What is charged for one now. */
export interface Charge {
  readonly amount: number;
  /** The usual price, while a sale is on. */
  readonly originalAmount?: number;
  readonly currency?: string;
}

const counts = ({ value, startAt: startTime, endAt: endTime }: SalePrice, now: number): boolean =>
  value > 0 && isOn({ startTime, endTime }, now);

export function chargeFor(pricing: CardMasterPricing, seller: Seller, now = Date.now()): Charge {
  const { unitPrice, price, salePrice } = pricing;
  const usual = unitPrice ?? price?.value ?? 0;
  const currency = currencyOf(pricing, seller);
  if (!salePrice || !counts(salePrice, now)) return { amount: usual, currency };
  return { amount: salePrice.value, originalAmount: usual, currency };
}

const KNOWN_METHODS: ReadonlySet<string> = new Set(Object.values(PaymentMethodType));
const isKnownMethod = (method: string): method is PaymentMethodType => KNOWN_METHODS.has(method);

/** The ways to pay that a pricing allows, as far as the app knows them; any when it names none. */
export function allowedMethodsOf({ paymentMethods }: Pick<CardMasterPricing, 'paymentMethods'>) {
  const known = paymentMethods?.filter(isKnownMethod) ?? [];
  return known.length > 0 ? known : undefined;
}
