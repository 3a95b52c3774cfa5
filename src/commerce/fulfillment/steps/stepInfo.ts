/** What each step is headed by. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { FulfillmentType, PickupLocationType } from '../../vocabulary';
import { getFulfillmentIcon } from '../types';

export type StepName = 'type' | 'details' | 'cstoreLookup' | 'recipient' | 'notes' | 'timing';

interface StepInfo {
  readonly titleKey: TranslationKey;
  readonly icon: Pick<IconDescription, 'name' | 'type'>;
}

const material = (name: string): StepInfo['icon'] => ({ name, type: 'material' });

const STORE: StepInfo = { titleKey: 'bag.steps.selectStore', icon: { name: 'storefront' } };

export function getStepInfo(step: StepName, type?: FulfillmentType, pickupType?: PickupLocationType): StepInfo {
  const isDelivered = type === FulfillmentType.DELIVER;
  switch (step) {
    case 'type':
      return { titleKey: 'bag.steps.fulfillment', icon: material('local_shipping') };
    case 'details':
      if (isDelivered) return { titleKey: 'bag.steps.deliveryAddress', icon: { name: 'truck-delivery' } };
      return pickupType === PickupLocationType.VENDING
        ? { titleKey: 'bag.steps.selectVending', icon: { name: 'vending-machine' } }
        : STORE;
    case 'cstoreLookup':
      return STORE;
    case 'recipient':
      return { titleKey: 'bag.steps.recipientInfo', icon: material('person') };
    case 'notes':
      return {
        titleKey: 'bag.recipientSpecialInstructions',
        icon: type ? getFulfillmentIcon(type, pickupType) : material('edit_note'),
      };
    case 'timing':
      return {
        titleKey: isDelivered ? 'bag.steps.deliveryTime' : 'bag.steps.pickupTime',
        icon: material('schedule'),
      };
  }
}
