/** What a brand's shop sells, in the person's own language as far as the shop speaks it. */
import { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { NETWORK, SYSTEM, VALIDATION } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getCountry, getLanguage } from '@/core/locale/locale';
import { toNumber } from '@/core/util/numbers';
import { getField, getText, isGiven, isObject, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import { call } from '@/remote/service';
import { getQuantityConstraints } from '../policy/quantities';

export type Product = {
  readonly id: string;
  readonly title: string;
  readonly description?: string;
  readonly unitPrice: number;
  readonly category: string;
  readonly images: readonly string[];
  /** Each with an `id`, a `price` and the `inventory` that is left. */
  readonly variants?: readonly PlainObject[];
  readonly tags: readonly string[];
  readonly properties?: unknown;
  readonly merchantId?: string;
  /** The trade's number of the article. */
  readonly gtin?: string;
  readonly currency?: unknown;
  readonly soldAt?: unknown;
};

/** Price and stock of one variant, as they are now. */
export interface VariantState {
  readonly variantId: string;
  readonly sku?: string;
  readonly unitPrice: number;
  readonly images?: readonly unknown[];
  /** How many are left. */
  readonly remain: number;
  readonly custom?: PlainObject;
}

/** Some shops write numbers as texts. */
const priceOf = ({ unitPrice, price }: PlainObject): number => toNumber(unitPrice) ?? toNumber(price) ?? 0;

/** How many are left. */
export const getStock = ({ remain, inventory }: PlainObject): number => toNumber(remain) ?? toNumber(inventory) ?? 0;

function toProduct(entry: unknown): Product {
  if (!isObject(entry)) {
    throw new AppError({ code: VALIDATION.VALIDATION_FORMAT, message: 'Invalid product data in API response' });
  }
  const { properties, currency, soldAt, variants } = entry;
  return {
    id: getText(entry, 'productId') || getText(entry, 'id') || '',
    title: getText(entry, 'title') || getText(entry, 'name') || '',
    description: getText(entry, 'description'),
    unitPrice: priceOf(entry),
    category: getText(entry, 'category') || 'uncategorized',
    images: textsIn(entry.images),
    variants: Array.isArray(variants) ? objectsIn(variants) : undefined,
    tags: textsIn(entry.tags),
    merchantId: getText(entry, 'merchantId'),
    gtin: getText(entry, 'gtin'),
    properties,
    currency,
    soldAt,
  };
}

function productsOf(reply: unknown): Product[] {
  const entries = Array.isArray(reply)
    ? reply
    : (getField(reply, 'products', 'list') ?? getField(reply, 'data', 'list') ?? []);
  return entries.map(toProduct);
}

function required(text: string, what: string): string {
  const given = text.trim();
  if (given) return given;
  throw new AppError({ code: VALIDATION.VALIDATION_REQUIRED, message: `${what} is required` });
}

const tell = (event: string, facts: PlainObject): void =>
  globalEventEmitter.emit<string>(event, facts, 'ProductService');

interface Inquiry<Question, Answer> {
  readonly kind: 'SEARCH' | 'GET' | 'CATEGORY_SEARCH' | 'VARIANT_LOOKUP';
  /** As the caller has given them. */
  readonly facts: PlainObject;
  /** Fails for a question that makes no sense, which is never begun. */
  readonly question: () => Question;
  readonly ask: (question: Question) => Promise<Answer>;
  readonly refuse: (cause: unknown) => AppError;
}

/** Says when a shop is asked, and what comes of it. */
async function inquire<Question, Answer>({ kind, facts, question, ask, refuse }: Inquiry<Question, Answer>) {
  try {
    const asked = question();
    tell(Events[`PRODUCT_${kind}_STARTED`], facts);
    const answer = await ask(asked);
    if (Array.isArray(answer)) tell(Events[`PRODUCT_${kind}_COMPLETED`], { ...facts, resultCount: answer.length });
    return answer;
  } catch (cause) {
    tell(Events[`PRODUCT_${kind}_FAILED`], { ...facts, error: messageOr(cause) });
    throw refuse(cause);
  }
}

const serverError =
  (message: string) =>
  (cause: unknown): AppError =>
    cause instanceof AppError ? cause : new AppError({ code: NETWORK.REQUEST_SERVER_ERROR, message, cause });

const search = (query: string, merchantId?: string): Promise<unknown> => {
  const fields = { query, category: [], profile: {}, language: getLanguage() };
  return call('Shop', 'search', merchantId ? { merchantId, ...fields } : fields);
};

/** "*" finds everything. */
export const searchProducts = (query: string, merchantId?: string): Promise<Product[]> =>
  inquire({
    kind: 'SEARCH',
    facts: { query, merchantId },
    question: () => required(query, 'Search query'),
    ask: async (asked) => productsOf(await search(asked, merchantId)),
    refuse: serverError('Failed to search products'),
  });

export const getProductsByCategory = (category: string): Promise<Product[]> =>
  inquire({
    kind: 'CATEGORY_SEARCH',
    facts: { category },
    question: () => ({ categories: [required(category, 'Category')], merchantIds: [], include: [] }),
    ask: async (fields) => {
      const here = { country: getCountry(), language: getLanguage() };
      return productsOf(await call('Shop', 'searchCategories', { ...fields, ...here }));
    },
    refuse: serverError('Failed to get products by category'),
  });

export const getProduct = (productId: string): Promise<Product | null> =>
  inquire({
    kind: 'GET',
    facts: { productId },
    question: () => required(productId, 'Product ID'),
    ask: async (asked) => {
      const found = await search(asked).catch((cause: unknown) => {
        if (AppError.is(cause, NETWORK.REQUEST_NOT_FOUND)) return [];
        throw cause;
      });
      const product = productsOf(found).find(({ id }) => id === productId) ?? null;
      if (product) tell(Events.PRODUCT_GET_COMPLETED, { productId, productName: product.title });
      else tell(Events.PRODUCT_NOT_FOUND, { productId });
      return product;
    },
    refuse: serverError('Failed to get product'),
  });

/** `tenant` is the code under which the brand's shop runs. */
export async function lookupByVariant(variantIds: readonly string[], tenant?: string): Promise<VariantState[]> {
  if (variantIds.length === 0) return [];
  return inquire({
    kind: 'VARIANT_LOOKUP',
    facts: { variantIds, tenant },
    question: () => ({ ids: variantIds, tenant }),
    ask: async (fields) =>
      objectsIn(await call('Product.lookup', 'variant', fields)).map((entry) => ({
        variantId: getText(entry, 'variantId') || getText(entry, 'id') || '',
        sku: getText(entry, 'sku'),
        unitPrice: priceOf(entry),
        images: getField(entry, 'images', 'list'),
        remain: getStock(entry),
        custom: getField(entry, 'custom', 'object'),
      })),
    refuse: (cause) => {
      const message = `Failed to lookup variants: ${messageOr(cause)}`;
      return new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message, cause });
    },
  });
}

export const getVariant = ({ variants = [] }: Product, variantId: string): PlainObject | null =>
  variants.find(({ id }) => id === variantId) ?? null;

/** The product's own where the variant has none. */
export const getVariantPrice = (product: Product, variantId: string): number =>
  toNumber(getVariant(product, variantId)?.price) ?? product.unitPrice;

/** As many as a bag takes of it. Where nobody counts the stock, there is enough. */
export function isVariantInStock(product: Product, variantId: string, quantity = 1): boolean {
  const variant = getVariant(product, variantId);
  if (!variant) return false;
  const isCounted = isGiven(variant.remain) || isGiven(variant.inventory);
  const status = isCounted ? { inventory: getStock(variant) } : undefined;
  return quantity <= getQuantityConstraints({ status }, undefined).max;
}
