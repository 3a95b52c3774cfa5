/** An item as screens, pages and servers give it, made a line of a bag. */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { readOpen } from '@/actions/asker';
import { AppError } from '@/core/errors/appError';
import { COMMERCE, VALIDATION } from '@/core/errors/codes';
import { getField, getText, getValue, isObject, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import type { NewBagItem } from '../bag';

const SMALLEST_DIFFERENCE = 0.01;

const refuse = (code: string, message: string): AppError => new AppError({ code, message });

const listOf = (item: PlainObject, name: string): readonly unknown[] => getField(item, name, 'list') ?? [];
/** Shops write ids as numbers, too. */
const idOf = (value: unknown): string | undefined =>
  typeof value === 'number' || typeof value === 'string' ? String(value) : undefined;

/** Empty for nothing. The order in which a choice names its fields doesn't matter. */
function hashValue(value: unknown): string {
  const sorted = isObject(value)
    ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1)))
    : value;
  const text = JSON.stringify(sorted ?? null);
  return ['null', '{}', '[]'].includes(text) ? '' : bytesToHex(sha256(utf8ToBytes(text))).slice(0, 12);
}

/** The same product, chosen in the same way, is the same line. */
function generateStableItemId(item: PlainObject): string {
  const isNamed = [item.productId, item.sku, item.variantId].some(idOf);
  const product = idOf(item.productId) || idOf(item.sku) || (isNamed ? 'unknown' : hashValue(item.title));
  const choices = [item.options, item.configurations, item.bundles].map(hashValue);
  return ['item', product, idOf(item.variantId), ...choices].filter(Boolean).join('_');
}

function pricesOf(item: PlainObject, quantity: number, units: number): { unitPrice: number; price: number } {
  const [unitPrice, price] = ['unitPrice', 'price'].map((name) => getField(item, name, 'number'));
  if (unitPrice !== undefined) return { unitPrice, price: unitPrice * quantity * units };
  if (price !== undefined) return { unitPrice: price / quantity, price };
  throw refuse(VALIDATION.VALIDATION_REQUIRED, 'Either price or unitPrice must be provided');
}

/** A booked slot, and for how many people. */
function metadataOf({ metadata, custom, admit }: PlainObject): PlainObject | undefined {
  const known = isObject(metadata) ? metadata : undefined;
  if (!isObject(custom) && admit == null) return known;
  const slot = {
    slotId: getValue(custom, 'id'),
    bookingStart: getValue(custom, 'start'),
    bookingEnd: getValue(custom, 'end'),
    duration: getValue(custom, 'duration'),
    admissionCount: admit,
  };
  return { ...known, ...Object.fromEntries(Object.entries(slot).filter(([, value]) => value != null)) };
}

export function transformItem(item: PlainObject): NewBagItem {
  const quantity = getField(item, 'quantity', 'number') ?? 1;
  const units = getField(item, 'units', 'number') ?? 1;
  if (!(quantity > 0) || units < 0) throw refuse(VALIDATION.VALIDATION_REQUIRED, 'Quantity must be > 0');
  const { unitPrice, price } = pricesOf(item, quantity, units);
  // What an option takes off may not exceed the price; that is for the bag to work out.
  if (!(unitPrice >= 0 && unitPrice <= Number.MAX_SAFE_INTEGER)) {
    throw refuse(VALIDATION.VALIDATION_CONFIG, `UnitPrice must be non-negative and a sum of money, got ${unitPrice}`);
  }
  const expected = unitPrice * quantity * units;
  if (Math.abs(price - expected) > SMALLEST_DIFFERENCE) {
    const message = `Price invariant violated: expected ${expected}, got ${price}`;
    throw refuse(COMMERCE.ORDER_PRICE_MISMATCH, message);
  }
  const text = (name: string) => getText(item, name);
  const discount = getField(item, 'discount', 'object');
  return {
    id: text('id') || idOf(getValue(item, 'custom.id')) || generateStableItemId(item),
    productId: idOf(item.productId),
    variantId: idOf(item.variantId),
    merchantId: text('merchantId'),
    sku: text('sku') ?? '',
    title: text('title') ?? '',
    quantity,
    units,
    unitPrice,
    price,
    kind: text('kind') || 'product',
    images: textsIn(item.images),
    tags: textsIn(item.tags).map((tag) => tag.toLowerCase()),
    options: objectsIn(item.options),
    bundles: objectsIn(item.bundles),
    properties: listOf(item, 'properties'),
    taxes: objectsIn(item.taxes),
    // Null says that there is nothing to hand over.
    fulfillments: item.fulfillments === null ? null : textsIn(item.fulfillments),
    discount: { amount: getField(discount, 'amount', 'number') ?? 0, allocations: [] },
    ttl: text('ttl'),
    unitPriceMeasure: getField(item, 'unitPriceMeasure', 'object'),
    configurations: item.configurations,
    metadata: metadataOf(item),
    ...(item.injected === true && { injected: true }),
    offerMasterId: text('offerMasterId'),
    saidBy: readOpen(item.saidBy),
    status: getField(item, 'status', 'object'),
  };
}
