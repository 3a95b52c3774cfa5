/** Of the ways that suit everything in the bag, those for which the card has a place. */
import { useEffect, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Bag } from '../bag';
import type { FulfillmentMethod } from '../bag/methods';
import { FulfillmentType, PickupLocationType } from '../vocabulary';
import { takesMoneyOf } from './handover';

const log = logger('useBagData');
const AT_A_PLACE: readonly FulfillmentType[] = [FulfillmentType.PICKUP, FulfillmentType.STORE, FulfillmentType.VENDING];
const CHECK_INS = [
  Events.LOCATION_SPOT_CHECK_IN,
  Events.LOCATION_SPOT_CHECK_OUT,
  Events.LOCATION_SPOT_EXPIRED,
] as const;

const isPickupAtMachine = ({ type, pickupType }: FulfillmentMethod): boolean =>
  type === FulfillmentType.PICKUP && pickupType === PickupLocationType.VENDING;

/** Whoever stands at the machine takes it out at once; everybody else orders it for later. */
function withOneMachine(methods: readonly FulfillmentMethod[], isAtMachine: boolean): readonly FulfillmentMethod[] {
  const hasBoth = methods.some(({ type }) => type === FulfillmentType.VENDING) && methods.some(isPickupAtMachine);
  if (!hasBoth) return methods;
  return methods.filter((method) =>
    isAtMachine ? !isPickupAtMachine(method) : method.type !== FulfillmentType.VENDING,
  );
}

export async function findOptions(bag: Bag): Promise<readonly FulfillmentMethod[]> {
  const { cardId, masterId, fulfillments, currency } = bag;
  if (!cardId || !masterId || fulfillments.length === 0) return fulfillments;
  const { placeListService, spotSessionManager } = getPartyServices();
  const session = await spotSessionManager.getActiveSession(cardId);
  const methods = withOneMachine(fulfillments, session?.fulfillments.includes(FulfillmentType.VENDING) ?? false);
  const isToBeHad = async (method: FulfillmentMethod): Promise<boolean> => {
    // Convenience stores are no places of the brand.
    if (!AT_A_PLACE.includes(method.type) || method.pickupType === PickupLocationType.CSTORE) return true;
    const { type, pickupType } = method;
    return placeListService.checkPlaceAvailability(cardId, masterId, type, pickupType, (place) =>
      takesMoneyOf(place, currency.code),
    );
  };
  const answers = await Promise.all(methods.map(isToBeHad));
  return methods.filter((_, index) => answers[index]);
}

/** Undefined until it is known. */
export function useFulfillmentOptions(bag: Bag): readonly FulfillmentMethod[] | undefined {
  const [options, setOptions] = useState<readonly FulfillmentMethod[]>();
  const [checkIns, setCheckIns] = useState(0);
  useEventSubscriptions(CHECK_INS.map((event) => ({ event, handler: () => setCheckIns((count) => count + 1) })));
  const key = JSON.stringify(bag.fulfillments);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a bag that is read anew mostly offers the same ways.
  useEffect(() => {
    let isLatest = true;
    findOptions(bag).then(
      (found) => isLatest && setOptions(found),
      (cause: unknown) => {
        log.warn('options filtering error', { cardId: bag.cardId }, cause);
        if (isLatest) setOptions(bag.fulfillments);
      },
    );
    return () => {
      isLatest = false;
    };
  }, [key, bag.cardId, checkIns]);
  return options;
}
