/** What the phones of a person fill together in bags, and order. */
import { isObject } from '@/core/util/objects';
import { pathTo, type Step } from '../base/members';
import type { Row } from '../base/rows';

/** What a line costs in its bag, and what is left of it, each phone works out by itself. */
const wantedOf = ({ price: _price, discount: _discount, status: _status, ...line }: Row): Row => line;

/** The things in a list by what they are known by. Null where that doesn't tell them apart. */
function thingsBy(name: 'id' | 'name', list: unknown): Row[] | null {
  if (!Array.isArray(list)) return null;
  const known = new Set(list.map((thing) => isObject(thing) && typeof thing[name] === 'string' && thing[name]));
  return known.size === list.length && !known.has(false) ? list : null;
}

/** Each line of a bag, and whatever else it says, by the way that leads there. */
function partsOfBag(bag: Row, ...way: Step[]): Row {
  const lines = thingsBy('id', bag.items);
  const parts = Object.entries(bag).filter(([name]) => !lines || name !== 'items');
  return Object.fromEntries([
    ...parts.map(([name, part]) => [pathTo(...way, name), part]),
    ...(lines ?? []).map((line) => [pathTo(...way, 'items', { id: line.id }), wantedOf(line)]),
  ]);
}

/** Two phones may have begun a bag: it goes by its name. */
export function partsOfBags(document: Row): Row {
  const bags = thingsBy('name', document.bags);
  if (!bags) return document;
  const { bags: _bags, ...others } = document;
  return Object.assign(others, ...bags.map((bag) => partsOfBag(bag, 'bags', { name: bag.name })));
}

/** One may be made on each phone. */
export function partsOfOrders(document: Row): Row {
  const orders = thingsBy('id', document.orders);
  if (!orders) return document;
  const { orders: _orders, ...others } = document;
  return { ...others, ...Object.fromEntries(orders.map((order) => [pathTo('orders', { id: order.id }), order])) };
}

/** A message can keep a bag of its own beside what its page does. */
export function partsOfStates(states: unknown): Row {
  const { bag, ...others } = isObject(states) ? states : {};
  return isObject(bag) ? { ...others, ...partsOfBag(bag, 'bag') } : { ...others, bag };
}
