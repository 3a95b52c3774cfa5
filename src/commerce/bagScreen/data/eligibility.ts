/** Whether a bag can be ordered as it is, and if not, what is in the way. */
import { getField, getText } from '@/core/util/objects';
import type { RemoteService } from '@/remote/service';
import type { Bag } from '../../bag';
import { isChosen } from '../../bag/prices';
import type { BagPolicy, Range } from '../../bagPolicy';
import type { BagFulfillment, BagItem, ChoiceGroup } from '../../bagRecord';
import { FulfillmentType } from '../../vocabulary';

const MINUTE = 60_000;
const USUAL_DURATION = 60;

/** The beginning can no longer be met, even if the end still lies ahead. */
export function isTimeWindowExpired({ scheduled }: BagFulfillment): boolean {
  const start = scheduled?.minTime ?? scheduled?.maxTime;
  return start !== undefined && Date.now() + (scheduled?.leadTime ?? 0) * MINUTE > Date.parse(start);
}

export type Obstacle =
  | { readonly reason: 'inactive' | 'stock' | 'choices' | 'expired' | 'fulfillment' | 'mismatch' | 'nomatch' }
  /** Fewer or more than may be ordered at once. */
  | { readonly reason: 'quantity' | 'total'; readonly min?: number; readonly max?: number };

function breaches({ min, max }: Range, value: number): { min: number } | { max: number } | undefined {
  if (min != null && value < min) return { min };
  return max != null && value > max ? { max } : undefined;
}

function isBundleIncomplete(group: ChoiceGroup): boolean {
  const chosen = (group.values ?? []).filter(isChosen).reduce((sum, { quantity }) => sum + (quantity ?? 1), 0);
  return (
    breaches({ min: getField(group, 'min', 'number'), max: getField(group, 'max', 'number') }, chosen) !== undefined
  );
}

const hasGaps = ({ bundles }: BagItem): boolean => (bundles ?? []).some(isBundleIncomplete);

/** The first of them; undefined when the bag can be ordered. */
export function findObstacle(bag: Bag, hasStockContention: boolean): Obstacle | undefined {
  const { items, policy, totalPrice, totalDiscounts, fulfillment, fulfillmentMode } = bag;
  if (bag.isExpired) return { reason: 'inactive' };
  if (hasStockContention) return { reason: 'stock' };
  if (items.some(hasGaps)) return { reason: 'choices' };
  const { quantity, totalPrice: total } = policy?.limit ?? {};
  const wrongQuantity = quantity && breaches(quantity, bag.itemCount);
  if (wrongQuantity) return { reason: 'quantity', ...wrongQuantity };
  // Whoever has a discount need not buy more for it.
  const wrongTotal = total && breaches(total, totalPrice + totalDiscounts);
  if (wrongTotal) return { reason: 'total', ...wrongTotal };
  if (fulfillment && isTimeWindowExpired(fulfillment)) return { reason: 'expired' };
  if (fulfillmentMode === 'nomatch') return { reason: 'nomatch' };
  if (bag.fulfillmentMismatchedItemIds.length > 0) return { reason: 'mismatch' };
  return fulfillmentMode === 'select' && !fulfillment ? { reason: 'fulfillment' } : undefined;
}

function isCheckWanted({ type, destination }: BagFulfillment, { fulfillments }: BagPolicy): boolean {
  const rules =
    type === FulfillmentType.PICKUP
      ? fulfillments?.pickup?.find((place) => !place.type || place.type === destination?.type)
      : fulfillments?.[type];
  return rules?.availability?.check === true;
}

export interface Availability {
  readonly isBusy: boolean;
  /** When they could begin. */
  readonly firstStart?: number;
}

/** Asks the place whether it can serve the bag then. Nothing where nobody knows. */
export async function checkFulfillmentAvailability(
  remote: Pick<RemoteService, 'call'>,
  personId: string,
  { masterId, fulfillment, items, policy }: Pick<Bag, 'masterId' | 'fulfillment' | 'items' | 'policy'>,
): Promise<Availability | undefined> {
  const placeId = fulfillment?.destination?.placeId;
  if (!masterId || !fulfillment || !policy || !placeId || !isCheckWanted(fulfillment, policy)) return undefined;
  const [from, to] = [fulfillment.scheduled?.minTime, fulfillment.scheduled?.maxTime].map((time) =>
    Date.parse(time ?? ''),
  );
  const minutes = Math.round(((to ?? Number.NaN) - (from ?? Number.NaN)) / MINUTE);
  try {
    const reply = await remote.call('Cards', 'fulfillmentsAvailability', {
      masterId,
      type: fulfillment.type,
      personId,
      placeId,
      items: items.map(({ id, variantId = '', sku, quantity, title }) => ({
        variantId,
        sku: sku || id,
        quantity,
        title,
      })),
      from: fulfillment.scheduled?.minTime ?? new Date().toISOString(),
      duration: Number.isNaN(minutes) ? USUAL_DURATION : minutes,
    });
    const firstStart = Date.parse(getText(reply, 'first.startTime') ?? '');
    return {
      isBusy: getField(reply, 'busy', 'flag') === true,
      firstStart: Number.isNaN(firstStart) ? undefined : firstStart,
    };
  } catch {
    return undefined;
  }
}
