/** Items as links, codes, pages and servers name them, in the form in which a bag takes them. */
import { CommandError } from '@/actions/command/commandError';
import { ACTION } from '@/core/errors/codes';
import { getText, getValue, isObject, type PlainObject, textsIn } from '@/core/util/objects';
import type { BagItemReference } from '@/shared/bag/bagService';
import { isChosen } from '../bag/prices';

export const invalid = (message: string): CommandError => new CommandError(ACTION.ACTION_VALIDATION_ERROR, message);

/** Shops write them as texts or as numbers. */
export const normalizeVariantId = (id: unknown): string | undefined =>
  typeof id === 'string' || typeof id === 'number' ? String(id) : undefined;

/** Each option with only the values that the person chose. */
export function filterSelectedOptions(options: unknown): PlainObject[] {
  if (!Array.isArray(options)) return [];
  return options.filter(isObject).flatMap((option): PlainObject[] => {
    const { values } = option;
    if (!Array.isArray(values)) return [option];
    const chosen = values.filter(isObject).filter(isChosen);
    return chosen.length > 0 ? [{ ...option, values: chosen }] : [];
  });
}

type Rule = (value: unknown) => boolean;
const isText: Rule = (value) => typeof value === 'string' && value !== '';
const isNumber: Rule = (value) => typeof value === 'number';

/** Other fields are left out, and so is what is not as it should be. */
const FIELDS: Readonly<Record<string, Rule>> = {
  price: isNumber,
  unitPrice: isNumber,
  quantity: isNumber,
  units: isNumber,
  merchantId: isText,
  sku: isText,
  ttl: isText,
  modifiedAt: isText,
  bundles: Array.isArray,
  properties: Array.isArray,
  taxes: Array.isArray,
  configurations: isObject,
  discount: isObject,
  kind: Boolean,
  // Null: there is nothing to hand over.
  fulfillments: (value) => value === null || Array.isArray(value),
};

export interface IncomingItem extends PlainObject {
  readonly id: string;
  readonly title: string;
}

export function toBagItem(item: PlainObject): IncomingItem {
  const id = item.id ?? item.sku ?? item.variantId;
  if (typeof id !== 'string' || !id) throw invalid('Item id is required');
  const title = getText(item, 'title');
  if (!title) throw invalid('Item title is required');
  if (!isNumber(item.price) && !isNumber(item.unitPrice)) {
    throw invalid('Either price or unitPrice must be provided');
  }
  const { productId, images, tags, options } = item;
  const variantId = normalizeVariantId(item.variantId);
  return {
    id,
    title,
    ...Object.fromEntries(
      Object.entries(item).filter(([name, value]) => Object.hasOwn(FIELDS, name) && FIELDS[name]?.(value)),
    ),
    ...((isText(productId) || isNumber(productId)) && { productId }),
    ...(variantId && { variantId }),
    ...(Array.isArray(images) && { images: textsIn(images) }),
    ...(Array.isArray(tags) && { tags: textsIn(tags) }),
    ...(Array.isArray(options) && { options: filterSelectedOptions(options) }),
  };
}

export function validateItemsArray(items: unknown): PlainObject[] {
  if (!Array.isArray(items)) throw invalid('Items must be an array');
  if (!items.every(isObject)) throw invalid('Each item must be an object');
  return items;
}

/** A list, or changes by item. */
export function resolveUpdateItems({ items, updates }: PlainObject): PlainObject[] {
  if (Array.isArray(items)) return validateItemsArray(items);
  if (!isObject(updates)) throw invalid('Either items[] or updates{} is required');
  return Object.entries(updates).map(([id, changes]) => ({ ...(isObject(changes) && changes), id }));
}

export const referenceOf = (item: PlainObject): BagItemReference => ({
  id: getText(item, 'id'),
  sku: getText(item, 'sku'),
  variantId: normalizeVariantId(getValue(item, 'variantId')),
});

export function resolveRemoveRefs({ items, itemIds }: PlainObject): BagItemReference[] {
  if (Array.isArray(items)) return validateItemsArray(items).map(referenceOf);
  if (!Array.isArray(itemIds)) throw invalid('Either items[] or itemIds[] is required');
  return textsIn(itemIds).map((id) => ({ id, sku: id }));
}
