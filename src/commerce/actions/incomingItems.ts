/** Items as links, codes, pages and servers name them, in the form in which a bag takes them. */
import { CommandError } from '@/actions/command/commandError';
import { listIn, namesIn, numberIn, recordIn, recordsIn } from '@/actions/command/data';
import { ACTION } from '@/core/errors/codes';
import { getText, getValue, isObject, type PlainObject } from '@/core/util/objects';
import type { BagItemReference } from '@/shared/bag/bagService';
import { isChosen } from '../bag/prices';

export const invalid = (message: string): CommandError => new CommandError(ACTION.ACTION_VALIDATION_ERROR, message);

/** Shops write them as texts or as numbers. */
export const normalizeVariantId = (id: unknown): string | undefined =>
  ['string', 'number'].includes(typeof id) ? String(id) : undefined;

/** Each option with only the values that the person chose. */
export const filterSelectedOptions = (options: unknown): PlainObject[] =>
  recordsIn({ options }, 'options').flatMap((option): PlainObject[] => {
    if (!listIn(option, 'values')) return [option];
    const chosen = recordsIn(option, 'values').filter(isChosen);
    return chosen.length > 0 ? [{ ...option, values: chosen }] : [];
  });

type Read = (item: PlainObject, name: string) => unknown;
const filled: Read = (item, name) => getText(item, name) || undefined;

/** Other fields are left out, and so is what is not as it should be. */
const FIELDS: Readonly<Record<string, Read>> = {
  price: numberIn,
  unitPrice: numberIn,
  quantity: numberIn,
  units: numberIn,
  merchantId: filled,
  sku: filled,
  ttl: filled,
  modifiedAt: filled,
  bundles: listIn,
  properties: listIn,
  taxes: listIn,
  configurations: recordIn,
  discount: recordIn,
  kind: (item) => item.kind || undefined,
  // Null: there is nothing to hand over.
  fulfillments: (item) => (item.fulfillments === null ? null : listIn(item, 'fulfillments')),
  productId: (item) => getText(item, 'productId') || numberIn(item, 'productId'),
  variantId: (item) => normalizeVariantId(item.variantId) || undefined,
  images: (item) => listIn(item, 'images') && namesIn(item, 'images'),
  tags: (item) => listIn(item, 'tags') && namesIn(item, 'tags'),
  options: (item) => listIn(item, 'options') && filterSelectedOptions(item.options),
};

interface IncomingItem extends PlainObject {
  readonly id: string;
  readonly title: string;
}

export function toBagItem(item: PlainObject): IncomingItem {
  const id = item.id ?? item.sku ?? item.variantId;
  if (typeof id !== 'string' || !id) throw invalid('Item id is required');
  const title = getText(item, 'title');
  if (!title) throw invalid('Item title is required');
  const fields = Object.entries(FIELDS).flatMap(([name, read]) => {
    const value = read(item, name);
    return value === undefined ? [] : [[name, value]];
  });
  const known: PlainObject = Object.fromEntries(fields);
  if (known.price === undefined && known.unitPrice === undefined) {
    throw invalid('Either price or unitPrice must be provided');
  }
  return { id, title, ...known };
}

export function validateItemsArray(items: readonly unknown[] | undefined): PlainObject[] {
  if (!items) throw invalid('Items must be an array');
  const known = items.filter(isObject);
  if (known.length < items.length) throw invalid('Each item must be an object');
  return known;
}

/** A list, or changes by item. */
export function resolveUpdateItems(data: PlainObject): PlainObject[] {
  const [items, updates] = [listIn(data, 'items'), recordIn(data, 'updates')];
  if (items) return validateItemsArray(items);
  if (!updates) throw invalid('Either items[] or updates{} is required');
  return Object.entries(updates).map(([id, changes]) => ({ ...(isObject(changes) && changes), id }));
}

export const referenceOf = (item: PlainObject): BagItemReference => ({
  id: getText(item, 'id'),
  sku: getText(item, 'sku'),
  variantId: normalizeVariantId(getValue(item, 'variantId')),
});

export function resolveRemoveRefs(data: PlainObject): BagItemReference[] {
  const items = listIn(data, 'items');
  if (items) return validateItemsArray(items).map(referenceOf);
  if (!listIn(data, 'itemIds')) throw invalid('Either items[] or itemIds[] is required');
  return namesIn(data, 'itemIds').map((id) => ({ id, sku: id }));
}
