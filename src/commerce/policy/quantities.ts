/** How many of a thing a bag may hold: by its rules, and by what is left of it. */
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { BagItem } from '../bagRecord';
import type { BagPolicy, VariantLimit } from './bagPolicy';

export const invalidOrder = (message: string): AppError => new AppError({ code: Service.ORDER.ORDER_INVALID, message });

const limitOf = (variantId: string | undefined, policy: BagPolicy | undefined): VariantLimit | undefined =>
  variantId ? policy?.limit?.variants?.[variantId] : undefined;

function validateVariantLimit(quantity: number, { min, max, increment }: VariantLimit): void {
  if (min != null && quantity < min) throw invalidOrder(`Minimum quantity ${min} required for this item`);
  if (max != null && quantity > max) throw invalidOrder(`Maximum quantity ${max} allowed for this item`);
  if (increment && increment > 0 && quantity % increment !== 0) {
    throw invalidOrder(`Quantity must be in multiples of ${increment}`);
  }
}

/** Some things may only be so many together: at most twelve of the bakery. */
const clustersOf = (variantId: string | undefined, policy: BagPolicy | undefined) =>
  (policy?.limit?.clusters ?? []).flatMap(({ variants, max }) =>
    max != null && variantId && variants?.includes(variantId) ? [{ variants, max }] : [],
  );
const countOf = (variants: readonly string[], items: readonly BagItem[]): number =>
  items
    .filter(({ variantId }) => variantId && variants.includes(variantId))
    .reduce((sum, { quantity }) => sum + quantity, 0);

/** `items` as they would be. Less of a thing never goes against what several may be together. */
export function validateQuantity(
  { variantId }: Pick<BagItem, 'variantId'>,
  { quantity, before }: { readonly quantity: number; readonly before: number },
  items: readonly BagItem[],
  policy: BagPolicy | undefined,
): void {
  const limit = limitOf(variantId, policy);
  if (limit) validateVariantLimit(quantity, limit);
  if (quantity <= before) return;
  for (const { variants, max } of clustersOf(variantId, policy)) {
    if (countOf(variants, items) <= max) continue;
    throw invalidOrder(`Maximum ${max} items allowed across variants: ${variants.join(', ')}`);
  }
}

/** How many of a line there can be beside the others; endless where nobody counts them together. */
export function roomFor({ id, variantId }: BagItem, items: readonly BagItem[], policy: BagPolicy | undefined): number {
  const others = items.filter((line) => line.id !== id);
  const rooms = clustersOf(variantId, policy).map(({ variants, max }) => Math.max(0, max - countOf(variants, others)));
  return Math.min(Number.POSITIVE_INFINITY, ...rooms);
}

interface QuantityLimits {
  readonly min: number;
  readonly max: number;
  /** Sold in sixes, for example. */
  readonly increment: number;
}

/** More than anybody orders, where nobody says how many there are. */
const MOST = 99;

/** `max` is 0 where less is left than one has to take. */
export function getQuantityConstraints(item: PlainObject, policy: BagPolicy | undefined): QuantityLimits {
  const limit = limitOf(getText(item, 'variantId'), policy);
  const stock = Math.max(0, getField(item, 'status.inventory', 'number') ?? MOST);
  const increment = Math.max(1, limit?.increment ?? 1);
  const most = Math.min(limit?.max ?? MOST, stock);
  return {
    min: Math.max(1, Math.ceil((limit?.min ?? 1) / increment)) * increment,
    max: Math.floor(most / increment) * increment,
    increment,
  };
}

/**
 * For a thing of which nothing but its id is known. Of a line, screens also count what is left of it and what lies beside
 * it: `getQuantityConstraints` and `roomFor`.
 */
export const canIncreaseQuantity = (quantity: number, policy: BagPolicy | undefined, variantId?: string): boolean =>
  quantity < getQuantityConstraints({ variantId }, policy).max;
export const canDecreaseQuantity = (quantity: number, policy: BagPolicy | undefined, variantId?: string): boolean =>
  quantity > getQuantityConstraints({ variantId }, policy).min;

/** The next quantity that the bag takes, also from one that it doesn't. */
export function nextQuantity(quantity: number, direction: 1 | -1, { min, max, increment }: QuantityLimits): number {
  const steps = quantity / increment;
  const next = (direction > 0 ? Math.floor(steps) + 1 : Math.ceil(steps) - 1) * increment;
  return Math.max(min, Math.min(max, next));
}
