/** Items as links, codes, pages and servers name them, in the form in which a bag takes them. */
import { CommandError } from '@/actions/command/commandError';
import {
  asRead,
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  sealed,
  textIn,
} from '@/actions/command/data';
import { ACTION } from '@/core/errors/codes';
import { isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { BagItemReference } from '@/shared/bag/bagService';
import { isChosen } from '../bag/prices';

export const invalid = (message: string): CommandError => new CommandError(ACTION.ACTION_VALIDATION_ERROR, message);

/** Shops write them as texts or as numbers. */
export const variantIdOf = (item: CommandData): string | undefined =>
  textIn(item, 'variantId') ?? numberIn(item, 'variantId')?.toString();

type Read = (item: CommandData, name: string) => unknown;

/** Options or bundles. Values cost something and can have options in turn. */
export const choicesIn: Read = (item, name) =>
  listIn(item, name) && recordsIn(item, name).map((option) => asRead(option, { values: valuesIn }));
const valuesIn: Read = (option, name) =>
  listIn(option, name) &&
  recordsIn(option, name).map((value) =>
    asRead(value, { selected: flagIn, quantity: numberIn, price: numberIn, options: choicesIn, bundles: choicesIn }),
  );

/** Each option with only the values that the person chose. */
export const filterSelectedOptions = (options: unknown): PlainObject[] =>
  objectsIn(options).flatMap((option): PlainObject[] => {
    if (!Array.isArray(option.values)) return [option];
    const chosen = objectsIn(option.values).filter(isChosen);
    return chosen.length > 0 ? [{ ...option, values: chosen }] : [];
  });

const filled: Read = (item, name) => textIn(item, name) || undefined;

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
  bundles: choicesIn,
  properties: listIn,
  taxes: listIn,
  configurations: recordIn,
  discount: recordIn,
  kind: filled,
  // Null: there is nothing to hand over.
  fulfillments: (item) => (asWritten(item).fulfillments === null ? null : listIn(item, 'fulfillments')),
  productId: (item) => textIn(item, 'productId') || numberIn(item, 'productId'),
  variantId: (item) => variantIdOf(item) || undefined,
  images: (item) => listIn(item, 'images') && namesIn(item, 'images'),
  tags: (item) => listIn(item, 'tags') && namesIn(item, 'tags'),
  options: (item) => listIn(item, 'options') && filterSelectedOptions(choicesIn(item, 'options')),
};

interface IncomingItem extends PlainObject {
  readonly id: string;
  readonly title: string;
}

export function toBagItem(item: CommandData): IncomingItem {
  const id = ['id', 'sku', 'variantId'].map((name) => textIn(item, name)).find(Boolean);
  if (!id) throw invalid('Item id is required');
  const title = textIn(item, 'title');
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

export function validateItemsArray(data: CommandData): CommandData[] {
  const items = listIn(data, 'items');
  if (!items) throw invalid('Items must be an array');
  const known = recordsIn(data, 'items');
  if (known.length < items.length) throw invalid('Each item must be an object');
  return known;
}

/** A list, or changes by item. */
export function resolveUpdateItems(data: CommandData): CommandData[] {
  if (listIn(data, 'items')) return validateItemsArray(data);
  const updates = asWritten(recordIn(data, 'updates'));
  if (!updates) throw invalid('Either items[] or updates{} is required');
  return Object.entries(updates).map(([id, changes]) => sealed({ ...(isObject(changes) && changes), id }));
}

export const referenceOf = (item: CommandData): BagItemReference => ({
  id: textIn(item, 'id'),
  sku: textIn(item, 'sku'),
  variantId: variantIdOf(item),
});

export function resolveRemoveRefs(data: CommandData): BagItemReference[] {
  if (listIn(data, 'items')) return validateItemsArray(data).map(referenceOf);
  if (!listIn(data, 'itemIds')) throw invalid('Either items[] or itemIds[] is required');
  return namesIn(data, 'itemIds').map((id) => ({ id, sku: id }));
}
