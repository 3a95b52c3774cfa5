/**
 * What an order of goods costs by the brand's own lists. It is worked out here a second time, in cents and
 * without a line of the app's own engine, so that a wrong total can't hide.
 */
import { matchesCondition } from '@/core/util/conditions';
import { getField, getText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { cents } from '../../money';
import { partOf, type Row } from '../../records';
import { catalogue } from './catalogue';

const sumOf = (amounts: readonly number[]): number => amounts.reduce((sum, amount) => sum + amount, 0);
const numberOf = (row: PlainObject, name: string): number => getField(row, name, 'number') ?? 0;

const mismatch = (what: string, expected: number, got: number): ApiFailure =>
  new ApiFailure(422, 'order_price_mismatch', `${what}: ${got / 100} in place of ${expected / 100}`, { expected, got });

function requireEqual(what: string, expected: number, given: unknown): void {
  const got = cents(given);
  if (Math.abs(expected - got) > 0) throw mismatch(what, expected, got);
}

/** By the shop's prices, whatever the order says that they are. */
function choicePrice(chosen: PlainObject, item: PlainObject, groups: readonly PlainObject[]): number {
  // Its title is for people, and a page may write it as it likes.
  const name = chosen.name ?? chosen.title;
  const known = groups.flatMap((group) => objectsIn(group.values)).find((value) => value.name === name);
  if (!known) throw new ApiFailure(409, 'item_not_found', `"${name}" can’t be chosen`, { items: [item] });
  const quantity = getField(chosen, 'quantity', 'number') ?? 1;
  return cents(known.price) * quantity;
}

interface Shelf {
  readonly products: readonly Row[];
  readonly addons: readonly PlainObject[];
}

function linePrice(item: PlainObject, { products, addons }: Shelf): number {
  const quantity = numberOf(item, 'quantity') * (getField(item, 'units', 'number') ?? 1);
  const isSame = (other: PlainObject) =>
    item.sku !== '' && (other.sku === item.sku || other.variantId === item.variantId);
  const addon = addons.find(isSame);
  if (addon) return cents(addon.unitPrice) * quantity;
  const product = products.find(isSame);
  if (!product) throw new ApiFailure(409, 'item_not_found', 'Not sold here', { items: [item] });
  const options = objectsIn(item.options).flatMap((group) => objectsIn(group.values));
  const chosen = [
    ...options.map((value) => choicePrice(value, item, objectsIn(product.options))),
    ...objectsIn(item.bundles).map((value) => choicePrice(value, item, objectsIn(product.bundles))),
  ];
  const unitPrice = cents(product.unitPrice) + sumOf(chosen);
  requireEqual(`${item.title}, each`, unitPrice, item.unitPrice);
  return unitPrice * quantity;
}

/** What the order has left on no shelf. */
function requireStock(items: readonly PlainObject[], { products }: Shelf): void {
  const short = products.flatMap(({ sku, variantId, inventory }) => {
    const wanted = sumOf(items.filter((item) => item.sku === sku).map((item) => numberOf(item, 'quantity')));
    return wanted > Number(inventory) ? [{ sku, variantId, quantity: Number(inventory) }] : [];
  });
  if (short.length > 0) throw new ApiFailure(409, 'item_no_stock', 'Not enough left', { items: short });
}

function deliveryPrice(rules: PlainObject, destination: PlainObject): number {
  const zones = objectsIn(partOf(rules, 'pricing').zones);
  const ofCountry = zones.filter(({ countryCode }) => countryCode === destination.country);
  const open = ofCountry.length > 0 ? ofCountry : zones.filter(({ countryCode }) => !countryCode);
  const prices = open
    .filter(({ qualifier }) => matchesCondition(qualifier, destination))
    .map(({ price }) => cents(price));
  return prices.length > 0 ? Math.min(...prices) : cents(zones[0]?.price);
}

function handlingPrice(fulfillment: PlainObject, master: Row, goods: number): number {
  const type = String(fulfillment.type);
  const offered = partOf(master, 'fulfillments')[type];
  if (!offered) throw new ApiFailure(409, 'fulfillment_unavailable', `No ${type} here`);
  if (type === 'deliver' && isObject(offered)) return deliveryPrice(offered, partOf(fulfillment, 'destination'));
  if (type !== 'dinein' || !isObject(offered)) return 0;
  const { type: kind, value } = partOf(offered, 'fee');
  return kind === 'percentage' ? Math.round((goods * Number(value)) / 1 + 1e-6) : cents(value);
}

/** The person's own offer, or one that the shop gives everybody. */
function requireOffer(discount: PlainObject, master: Row, personId: string, { records }: Peer): PlainObject {
  const ofShop = objectsIn(partOf(master, 'bagPolicy').offers).find(({ id }) => id === discount.offerId);
  if (ofShop) return partOf(ofShop, 'discount');
  const stored = records.find('offer', String(discount.offerId));
  const isUsable =
    stored?.owner === personId &&
    !stored.row.deletedAt &&
    stored.row.state === 'active' &&
    !(Date.parse(String(stored.row.endTime)) < Date.now());
  if (!isUsable)
    throw new ApiFailure(409, 'discount_cannot_use', 'The offer is not to be had', { discounts: [discount] });
  return partOf(stored.row, 'discount');
}

/** With each discount that an order lists goes one use of its offer. */
function requireUses(discounts: readonly PlainObject[], { records }: Peer): void {
  const ids = discounts.map(({ offerId }) => String(offerId));
  for (const id of new Set(ids)) {
    const offer = records.find('offer', id)?.row;
    const uses = ids.filter((other) => other === id).length;
    if (offer && uses > (getField(offer, 'redemption.remain', 'number') ?? 1))
      throw new ApiFailure(409, 'discount_cannot_use', `${uses} uses are too many`, { discounts: [{ offerId: id }] });
  }
}

/** How often a sum is taken off: once, from each line, or for each piece that comes with others. */
function timesOf(rules: PlainObject, items: readonly PlainObject[]): number {
  if (rules.entitledQuantity ?? partOf(rules, 'entitled').entitledQuantity)
    return sumOf(items.map((item) => numberOf(item, 'quantity')));
  return partOf(rules, 'allocation').method === 'each' ? items.length : 1;
}

/** A discount may take its share or its sum, and not a cent more but for the rounding of each line. */
function requireModest(discount: PlainObject, rules: PlainObject, full: number, items: readonly PlainObject[]): void {
  const value = Number(rules.value);
  const isShare = rules.kind === 'percentage';
  const most = isShare ? full * value + items.length : cents(value) * timesOf(rules, items);
  if (cents(discount.amount) > Math.min(most, full)) throw mismatch(`${discount.name}`, most, cents(discount.amount));
}

const shareOf = (charge: PlainObject): number => cents(partOf(charge, 'discount').amount);

/** Refuses an order that doesn't add up, that nobody can fulfil, or whose offers are gone. Answers what is due. */
export function priceGoods(order: PlainObject, master: Row, personId: string, peer: Peer): number {
  const shelf = {
    products: catalogue(peer).filter(({ merchantId }) => merchantId === master.merchantId),
    addons: objectsIn(partOf(partOf(master, 'bagPolicy'), 'addon').items),
  };
  const items = objectsIn(order.items);
  if (items.length === 0) throw new ApiFailure(422, 'order_invalid', 'Nothing is ordered');
  const full = items.map((item) => linePrice(item, shelf));
  for (const [at, item] of items.entries()) {
    requireEqual(`${item.title}`, (full[at] ?? 0) - shareOf(item), item.price);
  }
  requireStock(items, shelf);

  const net = sumOf(full) - sumOf(items.map(shareOf));
  const addons = sumOf(
    items.flatMap((item, at) => (shelf.addons.some(({ sku }) => sku === item.sku) ? (full[at] ?? 0) : [])),
  );
  const fulfillment = partOf(order, 'fulfillment');
  const handling = fulfillment.type ? handlingPrice(fulfillment, master, net - addons) : 0;
  if (fulfillment.type) requireEqual('Delivery', Math.max(0, handling - shareOf(fulfillment)), fulfillment.price);

  const discounts = objectsIn(order.discounts);
  requireUses(discounts, peer);
  for (const discount of discounts) {
    requireModest(discount, requireOffer(discount, master, personId, peer), sumOf(full) + handling, items);
  }
  const given = sumOf(discounts.map(({ amount }) => cents(amount)));
  requireEqual('Discounts', given, order.totalDiscounts);
  const { taxes, taxIncluded } = partOf(master, 'commerce');
  const taxed = net + handling;
  // Each is a part of the whole price, whatever the others are.
  const ofRate = (rate: number): number => (taxIncluded ? taxed - taxed / (1 + rate) : taxed * rate);
  const tax = Math.round(sumOf(objectsIn(taxes).map((each) => ofRate(numberOf(each, 'rate')))) + 1e-6);
  requireEqual('Taxes', tax, order.totalTax);
  const ofOrder = given - sumOf(items.map(shareOf));
  const due = Math.max(0, taxed + (taxIncluded ? 0 : tax) - ofOrder);
  requireEqual('Total', due, order.totalPrice);
  if (getText(order, 'currency') !== 'SGD') throw new ApiFailure(422, 'order_invalid', 'Dollars only');
  return due;
}
