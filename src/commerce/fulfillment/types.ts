/** How the ways to get an order are called and shown, and which of them happen at a place of the brand. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { getField } from '@/core/util/objects';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import type { BagFulfillment } from '../bagRecord';
import type { FulfillmentRules } from '../policy/bagPolicy';
import { FulfillmentType, isPickupLocationType, PickupLocationType } from '../vocabulary';

interface Look {
  readonly icon: Pick<IconDescription, 'name' | 'type'>;
  readonly label: TranslationKey;
}

const LOOKS: Readonly<Record<FulfillmentType, Look>> = {
  pickup: { icon: { name: 'takeaway' }, label: 'fulfillmentType.pickup' },
  deliver: { icon: { name: 'truck-delivery' }, label: 'fulfillmentType.deliver' },
  store: { icon: { name: 'storefront' }, label: 'fulfillmentType.store' },
  dinein: { icon: { name: 'dine-in-with-service' }, label: 'fulfillmentType.dineIn' },
  vending: { icon: { name: 'vending-machine' }, label: 'fulfillmentType.vending' },
  digital: { icon: { name: 'alternate_email', type: 'material' }, label: 'fulfillmentType.digital' },
};
const OTHER: Look = { icon: { name: 'help_outline', type: 'material' }, label: 'fulfillmentType.other' };

const lookOf = (type: string): Look => (Object.hasOwn(LOOKS, type) ? LOOKS[type as FulfillmentType] : OTHER);

export const getFulfillmentIcon = (type: string, pickupType?: PickupLocationType): Look['icon'] =>
  lookOf(type === FulfillmentType.PICKUP && pickupType === PickupLocationType.VENDING ? FulfillmentType.VENDING : type)
    .icon;
export const getFulfillmentLabelKey = (type: string): TranslationKey => lookOf(type).label;

export function pickupTypeOf(fulfillment: BagFulfillment | undefined): PickupLocationType | undefined {
  const type = fulfillment?.destination?.type;
  return isPickupLocationType(type) ? type : undefined;
}

const ON_PREMISE: readonly FulfillmentType[] = [FulfillmentType.DINEIN, FulfillmentType.STORE, FulfillmentType.VENDING];

/** By which means people can check in; undefined where the brand doesn't say. */
export const checkInMethodsOf = (type: FulfillmentType, rules: FulfillmentRules | null | undefined) =>
  getField(rules, `${type}.methods`, 'list');

/** At a place of the brand a code says where the person is, unless the brand wants none. */
export const requiresCheckIn = (type: FulfillmentType, rules: FulfillmentRules | null | undefined): boolean =>
  ON_PREMISE.includes(type) && checkInMethodsOf(type, rules)?.length !== 0;
