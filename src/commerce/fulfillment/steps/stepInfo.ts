/** What each step is headed by. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { FulfillmentType, PickupLocationType } from '../../vocabulary';

export type StepName = 'type' | 'details' | 'cstoreLookup' | 'recipient' | 'notes' | 'timing';

export function getStepTitle(step: StepName, type?: FulfillmentType, pickupType?: PickupLocationType): TranslationKey {
  const isDelivered = type === FulfillmentType.DELIVER;
  switch (step) {
    case 'type':
      return 'bag.steps.fulfillment';
    case 'details':
      if (isDelivered) return 'bag.steps.deliveryAddress';
      return pickupType === PickupLocationType.VENDING ? 'bag.steps.selectVending' : 'bag.steps.selectStore';
    case 'cstoreLookup':
      return 'bag.steps.selectStore';
    case 'recipient':
      return 'bag.steps.recipientInfo';
    case 'notes':
      return 'bag.recipientSpecialInstructions';
    case 'timing':
      return isDelivered ? 'bag.steps.deliveryTime' : 'bag.steps.pickupTime';
  }
}
