/** What a brand's shop sells, in the person's own language as far as the shop speaks it. */
import { AppError } from '@/core/errors/appError';
import { NETWORK, VALIDATION } from '@/core/errors/codes';
import { getCountry, getLanguage } from '@/core/locale/locale';
import { getField, getText, isObject, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import { call } from '@/remote/service';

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

const priceOf = (entry: PlainObject): number =>
  getField(entry, 'unitPrice', 'number') ?? getField(entry, 'price', 'number') ?? 0;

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

const search = (query: string, merchantId?: string): Promise<unknown> => {
  const fields = { query, category: [], profile: {}, language: getLanguage() };
  return call('Shop', 'search', merchantId ? { merchantId, ...fields } : fields);
};

/** "*" finds everything. */
export const searchProducts = async (query: string, merchantId?: string): Promise<Product[]> =>
  productsOf(await search(required(query, 'Search query'), merchantId));

export async function getProductsByCategory(category: string): Promise<Product[]> {
  const fields = { categories: [required(category, 'Category')], merchantIds: [], include: [] };
  const here = { country: getCountry(), language: getLanguage() };
  return productsOf(await call('Shop', 'searchCategories', { ...fields, ...here }));
}

export async function getProduct(productId: string): Promise<Product | null> {
  try {
    const found = productsOf(await search(required(productId, 'Product ID')));
    return found.find(({ id }) => id === productId) ?? null;
  } catch (cause) {
    if (AppError.is(cause, NETWORK.REQUEST_NOT_FOUND)) return null;
    throw cause;
  }
}

/** `tenant` is the code under which the brand's shop runs. */
export async function lookupByVariant(variantIds: readonly string[], tenant?: string): Promise<VariantState[]> {
  if (variantIds.length === 0) return [];
  const reply = await call('Product.lookup', 'variant', { ids: variantIds, tenant });
  return objectsIn(reply).map((entry) => ({
    variantId: getText(entry, 'variantId') || getText(entry, 'id') || '',
    sku: getText(entry, 'sku'),
    unitPrice: priceOf(entry),
    images: getField(entry, 'images', 'list'),
    remain: getField(entry, 'remain', 'number') ?? getField(entry, 'inventory', 'number') ?? 0,
    custom: getField(entry, 'custom', 'object'),
  }));
}
