/** The ways in which what is in a bag can reach the person. */

import type { BagFulfillment, BagItem } from '../bagRecord';
import type { BagPolicy, FulfillmentRules, PickupRules } from '../policy/bagPolicy';
import { FulfillmentType, isFulfillmentType, isPickupLocationType, PickupLocationType } from '../vocabulary';

/** A way that the rules of the bag offer. */
export type FulfillmentMethod = Pick<PickupRules, 'prescheduled' | 'scheduleDayRange' | 'leadTime' | 'timeslot'> &
  Pick<PickupRules, 'images' | 'lookup' | 'brands'> & {
    readonly type: FulfillmentType;
    readonly pickupType?: PickupLocationType;
  };

/** "none": there is nothing to hand over. "nomatch": no way suits everything. "implicit": it comes by itself. */
export type FulfillmentMode = 'none' | 'nomatch' | 'implicit' | 'select';

const DIGITAL_KINDS: ReadonlySet<unknown> = new Set([
  'booking',
  'membership',
  'storedvalue',
  'donation',
  'ticket',
  'offer',
  'widget',
]);

export const itemRequiresFulfillment = ({ kind, fulfillments }: Pick<BagItem, 'kind' | 'fulfillments'>): boolean =>
  !DIGITAL_KINDS.has(kind) && fulfillments !== null;

/** What products call the three ways to pick something up. */
const PICKUPS: Readonly<Record<string, PickupLocationType | undefined>> = {
  storepickup: PickupLocationType.STORE,
  vendingpickup: PickupLocationType.VENDING,
  cstorepickup: PickupLocationType.CSTORE,
};
const pickupOf = (name: string) => (Object.hasOwn(PICKUPS, name) ? PICKUPS[name] : undefined);

function normalizeFulfillmentType(name: string): FulfillmentType | undefined {
  if (pickupOf(name)) return FulfillmentType.PICKUP;
  return isFulfillmentType(name) ? name : undefined;
}

function itemSupportsMethod({ fulfillments }: BagItem, type: FulfillmentType, pickupType?: unknown): boolean {
  if (!fulfillments?.length) return true;
  return fulfillments.some((name) => {
    if (normalizeFulfillmentType(name) !== type) return false;
    const place = pickupOf(name);
    return type !== FulfillmentType.PICKUP || !pickupType || !place || place === pickupType;
  });
}

const schedulingOf = ({ prescheduled, scheduleDayRange, leadTime, timeslot }: PickupRules) => ({
  prescheduled,
  scheduleDayRange,
  leadTime,
  timeslot,
});

type Settings = NonNullable<FulfillmentRules['deliver' | 'dinein']> | PickupRules;

/** Of one way; of several places to pick something up, those of the first that is meant. */
export function getFulfillmentPolicy(
  fulfillments: FulfillmentRules | null | undefined,
  type: FulfillmentType,
  pickupType?: unknown,
): Settings | undefined {
  const rules = fulfillments?.[type] ?? undefined;
  if (!Array.isArray(rules)) return rules as Settings | undefined;
  return rules.find((place: PickupRules) => !place.type || place.type === pickupType);
}

const SIMPLE_WAYS = [
  FulfillmentType.STORE,
  FulfillmentType.DINEIN,
  FulfillmentType.VENDING,
  FulfillmentType.DIGITAL,
] as const;

export function policyFulfillmentMethods(policy: BagPolicy | undefined): FulfillmentMethod[] {
  const { deliver, pickup, ...others } = policy?.fulfillments ?? {};
  return [
    ...(deliver ? [{ type: FulfillmentType.DELIVER, ...schedulingOf(deliver) }] : []),
    ...(Array.isArray(pickup) ? pickup : []).map((rules: PickupRules) => ({
      type: FulfillmentType.PICKUP,
      pickupType: rules.type,
      images: rules.images,
      lookup: rules.lookup,
      brands: rules.brands,
      ...schedulingOf(rules),
    })),
    ...SIMPLE_WAYS.filter((type) => others[type]).map((type) => ({ type })),
  ];
}

/** Those of the rules that suit everything which has to be handed over. */
export function intersectedFulfillmentMethods(
  items: readonly BagItem[],
  policy: BagPolicy | undefined,
): FulfillmentMethod[] {
  const handedOver = items.filter(itemRequiresFulfillment);
  return policyFulfillmentMethods(policy).filter(({ type, pickupType }) =>
    handedOver.every((item) => itemSupportsMethod(item, type, pickupType)),
  );
}

export function fulfillmentModeOf(items: readonly BagItem[], policy: BagPolicy | undefined): FulfillmentMode {
  if (policyFulfillmentMethods(policy).length === 0) return 'none';
  if (items.length > 0 && !items.some(itemRequiresFulfillment)) return 'none';
  const methods = intersectedFulfillmentMethods(items, policy);
  if (methods.length === 0) return 'nomatch';
  return methods.every(({ type }) => type === FulfillmentType.DIGITAL) ? 'implicit' : 'select';
}

/** What the chosen way can't serve. */
export function mismatchedItems(items: readonly BagItem[], fulfillment: BagFulfillment | undefined): BagItem[] {
  const type = normalizeFulfillmentType(fulfillment?.type ?? '');
  if (!type) return [];
  const place = fulfillment?.destination?.type;
  const pickupType = isPickupLocationType(place) ? place : undefined;
  return items.filter((item) => itemRequiresFulfillment(item) && !itemSupportsMethod(item, type, pickupType));
}
