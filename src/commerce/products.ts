/** What a brand's shop sells. */
import { getCountry } from '@/core/locale/locale';
import { getField, isObject, type PlainObject } from '@/core/util/objects';
import { call } from '@/remote/service';

/** Names and categories are searched in the shops' own language. */
const LANGUAGE = 'en';

const productsOf = (reply: unknown): PlainObject[] =>
  (Array.isArray(reply)
    ? reply
    : (getField(reply, 'products', 'list') ?? getField(reply, 'data', 'list') ?? [])
  ).filter(isObject);

export async function searchProducts(query: string, merchantId: string): Promise<PlainObject[]> {
  const fields = { merchantId, query: query.trim(), category: [], profile: {}, language: LANGUAGE };
  return productsOf(await call('Shop', 'search', fields));
}

export async function getProductsByCategory(category: string): Promise<PlainObject[]> {
  const fields = { categories: [category.trim()], merchantIds: [], include: [] };
  return productsOf(await call('Shop', 'searchCategories', { ...fields, country: getCountry(), language: LANGUAGE }));
}
