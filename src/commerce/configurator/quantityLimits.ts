/** How many of a thing a person can have: by the rules of the bag, and by what is left of it. */
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { BagPolicy } from '../bagPolicy';

export interface QuantityLimits {
  readonly min: number;
  readonly max: number;
  /** Sold in sixes, for example. */
  readonly increment: number;
}

/** More than anybody orders, where nobody says how many there are. */
const MOST = 99;

/** `max` is 0 where less is left than one has to take. */
export function getQuantityConstraints(item: PlainObject, policy: BagPolicy | undefined): QuantityLimits {
  const variantId = getText(item, 'variantId');
  const limit = variantId ? policy?.limit?.variants?.[variantId] : undefined;
  const stock = Math.max(0, getField(item, 'status.inventory', 'number') ?? MOST);
  const increment = Math.max(1, limit?.increment ?? 1);
  const most = Math.min(limit?.max ?? MOST, stock);
  return {
    min: Math.max(1, Math.ceil((limit?.min ?? 1) / increment)) * increment,
    max: Math.floor(most / increment) * increment,
    increment,
  };
}

/** The next quantity that the bag takes, also from one that it doesn't. */
export function nextQuantity(quantity: number, direction: 1 | -1, { min, max, increment }: QuantityLimits): number {
  const steps = quantity / increment;
  const next = (direction > 0 ? Math.floor(steps) + 1 : Math.ceil(steps) - 1) * increment;
  return Math.max(min, Math.min(max, next));
}
