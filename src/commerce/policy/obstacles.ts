/** Whether a bag can be ordered as it is, and if not, what is in the way. */

import { parseValueToDate } from '@/core/time/dateValues';
import { isOver } from '@/core/time/period';
import { getField } from '@/core/util/objects';
import type { Bag } from '../bag';
import { isChosen } from '../bag/prices';
import type { BagFulfillment, BagItem, ChoiceGroup } from '../bagRecord';
import type { BagPolicy, Range } from './bagPolicy';
import { convertBagPolicyToRules } from './rules';
import { validateRules } from './validation';

const MINUTE = 60_000;

/**
 * Why the beginning can no longer be met, even if the end still lies ahead: it has passed, or nobody could have
 * the order ready by then.
 */
export function latenessOf({ scheduled }: BagFulfillment): 'expired' | 'tooSoon' | undefined {
  const start = scheduled?.minTime ?? scheduled?.maxTime;
  if (isOver(start)) return 'expired';
  return isOver(start, Date.now() + (scheduled?.leadTime ?? 0) * MINUTE) ? 'tooSoon' : undefined;
}

export const isTimeWindowExpired = (fulfillment: BagFulfillment): boolean => latenessOf(fulfillment) !== undefined;

export interface CheckoutPeriod {
  readonly state: ReturnType<Bag['getBagCheckoutState']>;
  /** When the state changes. */
  readonly deadline?: Date;
}

/** For brands that take orders only for a while. */
export function checkoutPeriodOf(bag: Bag): CheckoutPeriod {
  const state = bag.getBagCheckoutState();
  const { startTime, endTime } = bag.policy?.checkout ?? {};
  return { state, deadline: parseValueToDate(state === 'notStarted' ? startTime : endTime) ?? undefined };
}

export type Obstacle =
  | {
      readonly reason:
        | 'inactive'
        | 'stock'
        | 'choices'
        | 'period'
        | 'expired'
        | 'tooSoon'
        | 'fulfillment'
        | 'mismatch'
        | 'nomatch';
    }
  /** Fewer or more than may be ordered at once. */
  | { readonly reason: 'quantity' | 'total'; readonly min?: number; readonly max?: number };

function isBundleIncomplete(group: ChoiceGroup): boolean {
  const chosen = (group.values ?? []).filter(isChosen).reduce((sum, { quantity }) => sum + (quantity ?? 1), 0);
  const [min, max] = ['min', 'max'].map((bound) => getField(group, bound, 'number'));
  return chosen < (min ?? 0) || chosen > (max ?? chosen);
}

const hasGaps = ({ bundles }: BagItem): boolean => (bundles ?? []).some(isBundleIncomplete);

const boundOf = (range: Range | null | undefined, end: 'min' | 'max') => ({ [end]: range?.[end] ?? 0 });

/** The rules that the person can do something about. */
const BROKEN: Readonly<Record<string, ((limit: NonNullable<BagPolicy['limit']>) => Obstacle) | undefined>> = {
  'min-quantity-limit': ({ quantity }) => ({ reason: 'quantity', ...boundOf(quantity, 'min') }),
  'max-quantity-limit': ({ quantity }) => ({ reason: 'quantity', ...boundOf(quantity, 'max') }),
  'min-price-limit': ({ totalPrice }) => ({ reason: 'total', ...boundOf(totalPrice, 'min') }),
  'max-price-limit': ({ totalPrice }) => ({ reason: 'total', ...boundOf(totalPrice, 'max') }),
  'checkout-time-restriction': () => ({ reason: 'period' }),
};

/** The first of them; undefined when the bag can be ordered. */
export function findObstacle(bag: Bag, hasStockContention: boolean): Obstacle | undefined {
  const { items, policy = {}, fulfillment, fulfillmentMode } = bag;
  if (bag.isExpired) return { reason: 'inactive' };
  if (hasStockContention) return { reason: 'stock' };
  if (items.some(hasGaps)) return { reason: 'choices' };
  const { violations } = validateRules(convertBagPolicyToRules(policy), bag);
  const [broken] = violations.flatMap(({ ruleId }) => BROKEN[ruleId]?.(policy.limit ?? {}) ?? []);
  if (broken) return broken;
  const lateness = fulfillment && latenessOf(fulfillment);
  if (lateness) return { reason: lateness };
  if (fulfillmentMode === 'nomatch') return { reason: 'nomatch' };
  if (bag.fulfillmentMismatchedItemIds.length > 0) return { reason: 'mismatch' };
  return fulfillmentMode === 'select' && !fulfillment ? { reason: 'fulfillment' } : undefined;
}
