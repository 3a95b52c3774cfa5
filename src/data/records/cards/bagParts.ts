/** What the phones of a person fill together in bags. */
import { isObject } from '@/core/util/objects';
import { pathTo, type Step, thingsBy } from '../base/members';
import type { Row } from '../base/rows';

/** What a line costs in its bag, and what is left of it, each phone works out by itself. */
const wantedOf = ({ price: _price, discount: _discount, status: _status, ...line }: Row): Row => line;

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

/** A message can keep a bag of its own beside what its page does. */
export function partsOfStates(states: unknown): Row {
  const { bag, ...others } = isObject(states) ? states : {};
  return isObject(bag) ? { ...others, ...partsOfBag(bag, 'bag') } : { ...others, bag };
}
