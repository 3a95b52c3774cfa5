/** Makes the person's choice, or a check-in, the way in which a bag reaches them, and says what that costs. */

import { AppError } from '@/core/errors/appError';
import { VALIDATION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { capitalized } from '@/core/util/text';
import { DiscountKind } from '@/data/records/offers/offerVocabulary';
import type { Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';
import type { Bag } from '../bag';
import { resolveEffectiveFee } from '../bag/fees';
import { getMatchingZones } from '../bag/zones';
import type { BagFulfillment, Destination } from '../bagRecord';
import type { FulfillmentChoice } from '../fulfillment/fulfillmentChoice';
import type { BagPolicy, Fee } from '../policy/bagPolicy';
import { validateFulfillment } from '../storage/bagDataService';
import { FulfillmentType, isPickupLocationType, type PickupLocationType } from '../vocabulary';
import { atPlace, destinationOf } from './destinations';

const log = logger('BagDataService');

const invalid = (message: string): AppError => new AppError({ code: VALIDATION.VALIDATION_REQUIRED, message });

/** What a table costs now: by the place's own rules, else by the bag's. */
export function tableFeeOf(policy: BagPolicy | undefined, place: Place | null): Fee | undefined {
  const { fee } = place?.dinein ?? {};
  const ofPlace = typeof fee === 'object' && fee !== null ? fee : undefined;
  return resolveEffectiveFee(
    policy?.fulfillments?.dinein?.fee,
    ofPlace,
    new Date(),
    place?.locale?.timeZone ?? undefined,
  );
}

function deliveryPriceOf(policy: BagPolicy | undefined, address: Destination | undefined): number {
  const { pricing, countries } = policy?.fulfillments?.deliver ?? {};
  const zones = pricing?.zones ?? [];
  try {
    const [cheapest] = address
      ? getMatchingZones(
          address,
          zones.filter(({ price }) => price != null),
          address.country || countries?.[0],
        )
      : [];
    return cheapest?.price ?? zones[0]?.price ?? 0;
  } catch (cause) {
    log.warn('error resolving fulfillment price', {}, cause);
    return 0;
  }
}

function pickupPriceOf(policy: BagPolicy | undefined, pickupType: PickupLocationType | undefined): number {
  const rules = policy?.fulfillments?.pickup?.find(({ type }) => pickupType && type === pickupType);
  return rules?.pricing?.zones?.[0]?.price ?? 0;
}

function priceOf(
  { type, pickupType }: FulfillmentChoice,
  policy: BagPolicy | undefined,
  to?: Destination,
  fee?: Fee,
): number {
  if (type === FulfillmentType.DELIVER) return deliveryPriceOf(policy, to);
  if (type === FulfillmentType.PICKUP || type === FulfillmentType.STORE) return pickupPriceOf(policy, pickupType);
  // A part of what is ordered is worked out with the totals.
  return type === FulfillmentType.DINEIN && fee?.type !== DiscountKind.PERCENTAGE ? (fee?.value ?? 0) : 0;
}

/** When it is to be ready. Older versions read the times beside their own field. */
export function scheduleAt({
  minTime,
  maxTime,
  leadTime,
}: NonNullable<FulfillmentChoice['scheduledRange']>): Pick<BagFulfillment, 'scheduled' | 'minTime' | 'maxTime'> {
  const window = { minTime: minTime.toISOString(), maxTime: maxTime?.toISOString() };
  return { scheduled: { ...window, leadTime }, ...window };
}

/** `place` is the one that the choice names, if the card's program has it. */
export function mapMethodToFulfillmentInfo(
  choice: FulfillmentChoice,
  { policy, masterId }: Pick<Bag, 'policy' | 'masterId'>,
  place: Place | null,
): BagFulfillment {
  const { type, recipient, note, scheduledRange, metadata } = choice;
  const chosen = type === FulfillmentType.DIGITAL ? undefined : destinationOf(choice);
  const destination = chosen && place && !metadata?.cstore ? atPlace(chosen, place, type, masterId) : chosen;
  if (!destination && type !== FulfillmentType.DIGITAL) throw invalid('Destination is required for fulfillment');
  const fee = type === FulfillmentType.DINEIN ? tableFeeOf(policy, place) : undefined;
  const price = priceOf(choice, policy, destination, fee);
  const image = metadata?.cstore?.brand?.logo ?? metadata?.cstore?.brand?.logos?.[0]?.thumbnail;
  const fulfillment: BagFulfillment = {
    type,
    price,
    title: capitalized(type),
    quantity: 1,
    unitPrice: price,
    ...(destination && { destination }),
    ...(recipient && { recipient }),
    ...(note && { note }),
    ...(scheduledRange && scheduleAt(scheduledRange)),
    ...(metadata?.sessionId && { spot: { id: metadata.sessionId, expiresAt: destination?.expiresAt } }),
    ...(image && { image }),
    ...(fee && { fee }),
  };
  validateFulfillment(fulfillment);
  return fulfillment;
}

/** By the rules that hold now: those under which it was chosen may have been others, or none yet. */
export function repriceFulfillment(bag: Bag): void {
  const { fulfillment, policy } = bag;
  if (!fulfillment?.destination || !policy?.fulfillments) return;
  const { type, destination } = fulfillment;
  if (type !== FulfillmentType.DELIVER && type !== FulfillmentType.PICKUP) return;
  const pickupType = isPickupLocationType(destination.type) ? destination.type : undefined;
  const price = priceOf({ type, pickupType }, policy, destination);
  bag.fulfillment = { ...fulfillment, price, unitPrice: price };
}

/** Somebody who is checked in gets it there. */
export const spotSessionToFulfillmentMethod = (
  { sessionId, spot }: Pick<SpotSession, 'sessionId' | 'spot'>,
  type: FulfillmentType,
  pickupType?: PickupLocationType,
): FulfillmentChoice => ({
  type,
  pickupType,
  location: { id: spot.placeId, name: spot.name || 'Location', address: '', position: spot.position },
  metadata: { sessionId },
});
